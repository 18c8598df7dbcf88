#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/image/imgproc/pixel_storage.h"
#include "base/image/pixel_rect.h"
#include "base/thread/bands.h"

// A small graph of operations on images: the tone map of graduated edit is made by one.
namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph {

using base::image::imgproc::PixelStorage;

using TileRect = base::image::PixelRect;  // counted from the region of the image that it refers to

// A number that nodes know by name.
class GraphParameter {
 public:
  GraphParameter() = default;
  GraphParameter(std::string name, int32_t value) : name_(std::move(name)), value_(value) {}
  GraphParameter(std::string name, float value) : name_(std::move(name)), value_(value) {}

  const std::string& name() const { return name_; }
  double value() const { return value_; }
  float AsFloat() const { return static_cast<float>(value_); }
  int32_t AsInt() const;  // without its fraction

 private:
  std::string name_;
  double value_ = 0;
};

// Owns the views that the jobs of a graph work on. It must outlive the nodes.
class ViewRegistry {
 public:
  PixelStorage* Insert(PixelStorage view);
  void Erase(PixelStorage* view) { views_.erase(view); }
  void Clear() { views_.clear(); }
  size_t size() const { return views_.size(); }

 private:
  std::map<PixelStorage*, std::unique_ptr<PixelStorage>> views_;
};

// What one tile of an output is made of.
struct TileWork {
  std::vector<TileRect> input_rects;
  std::vector<PixelStorage*> inputs;  // these rectangles of them
  TileRect tile, extended_tile;       // at the border of the region it takes the output's margin in
  PixelStorage* output = nullptr;     // the extended tile, with the tile as its region
};

class FilterJobInterface {
 public:
  virtual ~FilterJobInterface() = default;
  virtual bool ProcessTile(const TileWork& work) = 0;
  // For views with pixels of their own.
  virtual void CopyTileBack(const TileRect& extended_tile, const PixelStorage& view) = 0;
  virtual void ReleaseView(PixelStorage* view) = 0;
};

class FilterJob : public base::thread::Job {
 public:
  FilterJob(FilterJobInterface* node, TileWork work) : node_(node), work_(std::move(work)) {}
  ~FilterJob() override;

  void Run(void*) override;
  bool succeeded() const { return succeeded_; }

 private:
  FilterJobInterface* const node_;
  const TileWork work_;
  bool succeeded_ = false;
};

// A node: one operation, whose inputs are the outputs of others.
class FilterBase2 : public FilterJobInterface {
 public:
  // Tiles are computed side by side. Without a tile size the output is a single one, and its node runs alone: it may
  // share its work through its job processor. An output that is not kept goes as soon as all who read it have run.
  FilterBase2(ViewRegistry* views, int32_t input_count, bool keeps_output, int32_t tile_width = 0,
              int32_t tile_height = 0);
  ~FilterBase2() override;
  FilterBase2(const FilterBase2&) = delete;
  FilterBase2& operator=(const FilterBase2&) = delete;

  virtual std::string GetName() const = 0;

  void SetInput(int32_t index, std::shared_ptr<FilterBase2> producer);
  void SetParameter(const GraphParameter& parameter);
  // Changes it in this node and in all before it, where there is one of that name. What depends on it runs again.
  void PropagateParameter(const GraphParameter& parameter);
  // One after another on the calling thread, unless it is told otherwise.
  void SetJobProcessor(std::unique_ptr<base::thread::JobProcessor> processor, int32_t job_count);

  bool ProcessTile(const TileWork& work) override { return Process(work); }
  void CopyTileBack(const TileRect& extended_tile, const PixelStorage& view) override;
  void ReleaseView(PixelStorage* view) override { views_->Erase(view); }

 protected:
  // Null, or without data, when there is no memory for it.
  virtual std::shared_ptr<PixelStorage> CreateOutput() const = 0;
  virtual bool Process(const TileWork& work) const = 0;
  // The part of an input that a tile needs.
  virtual TileRect GetInputRect(int32_t index, const TileRect& tile) const = 0;

  const std::shared_ptr<PixelStorage>& InputImage(int32_t index) const { return inputs_[index]->output_; }
  const PixelStorage& Input(int32_t index) const { return *InputImage(index); }
  const GraphParameter& Parameter(const std::string& name) const { return parameters_.at(name); }
  base::thread::Parallel parallel() const { return {job_count_, job_processor_.get()}; }

 private:
  friend class GraphRun;

  void MarkDirty();
  bool IsTiled() const { return tile_width_ > 0 && tile_height_ > 0; }
  bool PrepareOutput();
  std::vector<TileRect> Tiles() const;
  std::unique_ptr<FilterJob> MakeJob(const TileRect& tile);

  ViewRegistry* const views_;
  const bool keeps_output_;
  const int32_t tile_width_, tile_height_;
  bool is_dirty_ = true;
  int32_t level_ = -1;  // the longest way from the root
  std::vector<FilterBase2*> consumers_;
  std::vector<std::shared_ptr<FilterBase2>> inputs_;
  std::shared_ptr<PixelStorage> output_;
  std::map<std::string, GraphParameter> parameters_;
  std::unique_ptr<base::thread::JobProcessor> job_processor_;
  int32_t job_count_ = 1;
};

}  // namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph
