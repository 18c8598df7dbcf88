/*
 * Brings the output of a graph's root up to date by running the nodes that are due, level by
 * level, from the farthest inputs to the root at level 0. Jobs of one level share batches, and an
 * output that need not be kept is dropped once its readers have run. Levels, outputs and dirty
 * flags live in the nodes and outlast the call, while the lists of nodes belong to one run.
 */
#include "filtering/gradedit/graph_run.h"

#include <algorithm>
#include <set>

#include "base/port/logging.h"

namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph {

class GraphRun {
 public:
  // A limit of 0 would never equal the size of a batch, and all tiles of a level would run at
  // once.
  GraphRun(int32_t batch_limit, base::thread::JobProcessor* processor)
      : batch_limit_(std::max(batch_limit, 1)), processor_(processor) {}

  // Only the root's own state is looked at, so a change farther down has to have marked the root
  // dirty too.
  std::shared_ptr<const PixelStorage> Evaluate(FilterBase2* root, const rendering::JobProviderIF* canceller) {
    if ((root->is_dirty_ || !root->output_) && !RunGraph(root, canceller)) return nullptr;
    return root->output_;
  }

 private:
  bool RunGraph(FilterBase2* root, const rendering::JobProviderIF* canceller) {
    FindNodes(root);
    AssignLevels(root, 0);
    FindDue(root);
    for (int32_t level = LastLevel(); level >= 0; --level) {
      if (!RunLevel(level)) return false;
      ReleaseFinishedOutputs(level);
      if (level > 0 && canceller && canceller->ShouldCancel()) return false;
    }
    for (FilterBase2* node : nodes_) {
      if (node != root && !node->keeps_output_) node->output_.reset();
    }
    return true;
  }

  void FindNodes(FilterBase2* node) {
    if (std::find(nodes_.begin(), nodes_.end(), node) != nodes_.end()) return;
    node->level_ = -1;
    nodes_.push_back(node);
    for (const auto& input : node->inputs_) FindNodes(input.get());
  }

  // A node's level is its longest path from the root. If the root reads A and B, and B reads A,
  // then A rises from 1 to 2 and runs before B. A cycle would recurse without end.
  void AssignLevels(FilterBase2* node, int32_t level) {
    if (level <= node->level_) return;
    node->level_ = level;
    for (const auto& input : node->inputs_) AssignLevels(input.get(), level + 1);
  }

  int32_t LastLevel() const {
    int32_t last = 0;
    for (const FilterBase2* node : nodes_) last = std::max(last, node->level_);
    return last;
  }

  // A node runs when one that reads it does and its own output is old or gone.
  void FindDue(FilterBase2* node) {
    if (!due_.insert(node).second) return;
    for (const auto& input : node->inputs_) {
      if (input->is_dirty_ || !input->output_) FindDue(input.get());
    }
  }

  bool RunLevel(int32_t level) {
    std::vector<FilterBase2*> running;
    for (FilterBase2* node : nodes_) {
      if (node->level_ == level && due_.count(node) > 0) running.push_back(node);
    }
    // Those without tiles come first, each alone.
    std::stable_partition(running.begin(), running.end(), [](const FilterBase2* node) { return !node->IsTiled(); });
    // Nodes on one level never read each other, so their tiles may mix: with a limit of 4, nodes
    // of 6 and 3 tiles give batches of 4, 4 and 1.
    Batch batch;
    for (FilterBase2* node : running) {
      if (!node->PrepareOutput()) {
        LOG(ERROR) << node->GetName() << " has no memory for its output.";
        return false;
      }
      for (const TileRect& tile : node->Tiles()) {
        batch.push_back(node->MakeJob(tile));
        const bool is_full = !node->IsTiled() || static_cast<int32_t>(batch.size()) == batch_limit_;
        if (is_full && !RunBatch(&batch)) return false;
      }
    }
    if (!RunBatch(&batch)) return false;
    // Reached only when the whole level has succeeded; after a failure the dirty flags stay as
    // they were.
    for (FilterBase2* node : running) {
      node->output_->ResetRegion();  // the margin is for those who read it
      node->is_dirty_ = false;
    }
    return true;
  }

  using Batch = std::vector<std::unique_ptr<FilterJob>>;

  // The processor must return only when all jobs are done, since their results are read and the
  // jobs destroyed right after.
  bool RunBatch(Batch* batch) {
    std::vector<base::thread::Job*> jobs;
    for (const auto& job : *batch) jobs.push_back(job.get());
    if (!jobs.empty()) processor_->Process(jobs);
    const bool succeeded = std::all_of(batch->begin(), batch->end(), [](const auto& job) { return job->succeeded(); });
    batch->clear();
    return succeeded;
  }

  // A node on level 3 with readers on levels 2 and 0 keeps its output until level 0 has run.
  void ReleaseFinishedOutputs(int32_t level) {
    for (FilterBase2* node : nodes_) {
      const auto has_run = [level](const FilterBase2* consumer) { return consumer->level_ >= level; };
      if (node->level_ > level && !node->keeps_output_ &&
          std::all_of(node->consumers_.begin(), node->consumers_.end(), has_run)) {
        node->output_.reset();
      }
    }
  }

  const int32_t batch_limit_;
  base::thread::JobProcessor* const processor_;
  std::vector<FilterBase2*> nodes_;
  std::set<FilterBase2*> due_;
};

std::shared_ptr<const PixelStorage> Evaluate(FilterBase2* root, int32_t thread_count,
                                             base::thread::JobProcessor* processor,
                                             const rendering::JobProviderIF* canceller) {
  return GraphRun(thread_count, processor).Evaluate(root, canceller);
}

}  // namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph
