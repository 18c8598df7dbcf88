/*
 * Checks which nodes of a graph run, in which order and in how many jobs, and what comes out.
 * Nodes add a number of their own to their inputs, so the value at the root shows whether each
 * input was counted, while the list of names shows what was computed again. Tests build a small
 * graph, evaluate it through Value(), change a parameter, an input or a failure flag, and evaluate
 * it again.
 */
#include "filtering/gradedit/filter_base2.h"

#include <gmock/gmock.h>

#include "filtering/filter/fake_application_if.h"
#include "filtering/gradedit/graph_run.h"

namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph {
namespace {

using base::image::imgproc::ElementType;
using testing::ElementsAre;

// Adds its parameter, and its inputs where it has any. Its output has a margin of one pixel.
class Sum : public FilterBase2 {
 public:
  // The parameter bears the name of the node, so a propagated change hits just the nodes of that
  // name. A tile of 0 leaves the output in one piece.
  Sum(ViewRegistry* views, std::vector<std::string>* ran, std::string name, std::vector<std::shared_ptr<Sum>> inputs,
      bool keeps_output = false, int32_t tile = 0)
      : FilterBase2(views, inputs.size(), keeps_output, tile, tile), ran_(ran), name_(std::move(name)) {
    SetParameter({name_, 1});
    for (size_t i = 0; i < inputs.size(); ++i) SetInput(i, inputs[i]);
  }
  std::string GetName() const override { return name_; }

  // Set by tests before the evaluation; inputs and readers need the same size, since Process()
  // reads them at the same place.
  int32_t width = 5, height = 4;
  std::vector<TileWork>* works = nullptr;
  bool fails = false;

 protected:
  std::shared_ptr<PixelStorage> CreateOutput() const override {
    if (fails) return nullptr;
    // Two more each way, then the region is drawn in by one on each side: 5 x 4 pixels lie within
    // 7 x 6.
    auto output = std::make_shared<PixelStorage>(width + 2, height + 2, 1, ElementType::kUint8);
    output->GrowRegion(-1, -1, -1, -1);
    return output;
  }
  bool Process(const TileWork& work) const override {
    // Noted once per tile, without a lock: the jobs of these tests run one after another.
    ran_->push_back(name_);
    if (works) works->push_back(work);
    for (int32_t r = 0; r < work.output->rows(); ++r) {
      for (int32_t c = 0; c < work.output->columns(); ++c) {
        int32_t sum = Parameter(name_).AsInt();
        for (const PixelStorage* input : work.inputs) sum += *input->Pixel(r, c);
        *work.output->Pixel(r, c) = sum;
      }
    }
    work.output->FillBorderReplicate();
    return true;
  }
  TileRect GetInputRect(int32_t, const TileRect& tile) const override { return tile; }

 private:
  std::vector<std::string>* const ran_;
  const std::string name_;
};

// Notes how many jobs come at a time.
class CountingProcessor : public base::thread::SequentialJobProcessor {
 public:
  void Process(const std::vector<base::thread::Job*>& jobs) override {
    batches.push_back(jobs.size());
    SequentialJobProcessor::Process(jobs);
  }
  std::vector<int> batches;
};

// The nodes are locals of the tests and so go before the registry, which has to outlive them.
class FilterGraph : public testing::Test {
 protected:
  std::shared_ptr<Sum> Make(const std::string& name, std::vector<std::shared_ptr<Sum>> inputs,
                            bool keeps_output = false, int32_t tile = 0) {
    return std::make_shared<Sum>(&views_, &ran_, name, std::move(inputs), keeps_output, tile);
  }

  // The value that all pixels have, -1 if there are none.
  int Value(FilterBase2* root, const rendering::JobProviderIF* canceller = nullptr) {
    // Afterwards the list holds the names from this evaluation alone.
    ran_.clear();
    const auto output = Evaluate(root, 4, &processor_, canceller);
    // Jobs release their views when they are destroyed, so none may be left, not even after a
    // cancelled or failed run.
    EXPECT_EQ(views_.size(), 0u);
    if (!output) return -1;
    for (int32_t r = 0; r < output->rows(); ++r) {
      for (int32_t c = 0; c < output->columns(); ++c) EXPECT_EQ(*output->Pixel(r, c), *output->Pixel(0, 0));
    }
    return *output->Pixel(0, 0);
  }

  std::vector<std::string> ran_;
  ViewRegistry views_;
  CountingProcessor processor_;
};

TEST_F(FilterGraph, RunsWhatHasChangedAndWhatThatNeeds) {
  // "shared" is read by two nodes, of which one is nearer to the root.
  const auto shared = Make("shared", {}), kept = Make("kept", {shared}, true), other = Make("other", {kept, shared});
  const auto root = Make("root", {other, kept});
  // shared is 1, kept 1 + 1 = 2, other 1 + 2 + 1 = 4, and root 1 + 4 + 2 = 7.
  EXPECT_EQ(Value(root.get()), 7);
  EXPECT_THAT(ran_, ElementsAre("shared", "kept", "other", "root"));
  EXPECT_EQ(Value(root.get()), 7);
  EXPECT_THAT(ran_, ElementsAre());

  // Each case starts from the state that the one before it left. With root at 2 the sum is 2 + 4 +
  // 2 = 8; with kept at 3, kept gives 4 and other 6, so it is 2 + 6 + 4 = 12. In the second case
  // the tiny addend is lost in the float, and a name that no node has changes nothing.
  const struct {
    GraphParameter parameter;
    int value;
    std::vector<std::string> ran;
  } cases[] = {
      {{"root", 2}, 8, {"shared", "other", "root"}},  // what was let go comes back, what was kept does not run
      {{"root", 2.0f + 1e-10f}, 8, {}},
      {{"none", 9}, 8, {}},
      {{"kept", 3}, 12, {"shared", "kept", "other", "root"}},
  };
  for (const auto& c : cases) {
    root->PropagateParameter(c.parameter);
    EXPECT_EQ(Value(root.get()), c.value) << c.parameter.name();
    EXPECT_EQ(ran_, c.ran) << c.parameter.name();
  }
}

TEST_F(FilterGraph, GoesOnWhereItWasCancelled) {
  const auto first = Make("first", {}), second = Make("second", {first}), root = Make("root", {second});
  filter::FakeJobProvider canceller(nullptr);
  canceller.should_cancel = true;
  EXPECT_EQ(Value(root.get(), &canceller), -1);
  EXPECT_THAT(ran_, ElementsAre("first"));
  canceller.should_cancel = false;
  EXPECT_EQ(Value(root.get(), &canceller), 3);
  // The output of first was still waiting for its reader, so it is not computed again although it
  // is not a kept one.
  EXPECT_THAT(ran_, ElementsAre("second", "root"));
  // Nor does it answer what it had before.
  root->PropagateParameter({"first", 5});
  // Uncancelled, this would give 7; the 3 from before must not come back either.
  canceller.should_cancel = true;
  EXPECT_EQ(Value(root.get(), &canceller), -1);
}

TEST_F(FilterGraph, EndsWithoutAResultWhereMemoryIsLacking) {
  const auto first = Make("first", {}), root = Make("root", {first});
  first->fails = true;
  EXPECT_EQ(Value(root.get()), -1);
  first->fails = false;
  // The failed attempt left both nodes dirty, so a second one starts over and gives 1 + 1.
  EXPECT_EQ(Value(root.get()), 2);
}

TEST_F(FilterGraph, CutsOutputsIntoTilesThatTakeTheMarginIn) {
  std::vector<TileWork> works;
  const auto source = Make("source", {}), root = Make("root", {source}, true, 2);
  source->width = root->width = 5, source->height = root->height = 4;
  root->works = &works;
  for (int run = 0; run < 2; ++run) {  // a kept output is tiled as before
    works.clear(), processor_.batches.clear();
    root->PropagateParameter({"root", 7 + run});
    EXPECT_EQ(Value(root.get()), 8 + run);
    // One job for the untiled source, then the six tiles of root, at most four at a time.
    EXPECT_THAT(processor_.batches, ElementsAre(1, 4, 2));
    // The views that the noted works point to are gone by now, so only the rectangles may be
    // looked at.
    ASSERT_EQ(works.size(), 6u);
    EXPECT_EQ(works[0].tile, (TileRect{0, 0, 2, 2}));
    EXPECT_EQ(works[0].extended_tile, (TileRect{-1, -1, 3, 3}));
    // In the middle of the top edge: it takes in the margin above, but none at its sides.
    EXPECT_EQ(works[1].extended_tile, (TileRect{2, -1, 2, 3}));
    EXPECT_EQ(works[5].tile, (TileRect{4, 2, 1, 2}));
    EXPECT_EQ(works[5].extended_tile, (TileRect{4, 2, 2, 3}));
  }
}

TEST_F(FilterGraph, ForgetsInputsThatWereReplaced) {
  const auto old = Make("old", {}), other = Make("other", {}), root = Make("root", {old});
  EXPECT_EQ(Value(root.get()), 2);
  root->SetInput(0, other);
  EXPECT_EQ(Value(root.get()), 2);
  // The sum is 2 with either input, so only the names prove that the new one was read.
  EXPECT_THAT(ran_, ElementsAre("other", "root"));
  // Had root stayed among the readers of old, this would mark it dirty and make it run again.
  old->PropagateParameter({"old", 9});
  EXPECT_EQ(Value(root.get()), 2);
  EXPECT_THAT(ran_, ElementsAre());
}

// Writes to pixels of its own.
TEST_F(FilterGraph, CopiesBackWhatAViewOwns) {
  const auto root = Make("root", {});
  // Creates the output that the job further down copies into.
  ASSERT_EQ(Value(root.get()), 1);
  PixelStorage own(2, 1, 1, ElementType::kUint8);
  TileWork work;
  work.tile = work.extended_tile = {3, 2, 2, 1};
  work.output = views_.Insert(std::move(own));
  // Leaves root clean, so that the later Evaluate() hands out the existing output instead of
  // computing a new one full of 9.
  root->SetParameter({"root", 9});
  // The temporary job releases the view at the end of this statement.
  FilterJob(root.get(), work).Run(nullptr);
  const auto output = Evaluate(root.get(), 1, &processor_);
  // The two pixels of the view go to columns 3 and 4 of row 2; their neighbours keep the old 1.
  EXPECT_EQ(*output->Pixel(2, 2), 1);
  EXPECT_EQ(*output->Pixel(2, 3), 9);
  EXPECT_EQ(*output->Pixel(2, 4), 9);
  EXPECT_EQ(*output->Pixel(3, 3), 1);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph
