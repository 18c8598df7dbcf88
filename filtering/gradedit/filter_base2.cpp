/*
 * Holds what one node of the image graph does for itself: it keeps its links, parameters and
 * output, and cuts that output into jobs. Changing an input, or propagating a new value, marks the
 * node dirty and, through the raw consumer links, those that read from it. PrepareOutput() has to
 * succeed before Tiles() and MakeJob(), which read the size and region of the output. Jobs work on
 * views that lie in the shared registry until the job is destroyed.
 */
#include "filtering/gradedit/filter_base2.h"

#include <algorithm>
#include <cmath>

#include "base/math/trunc_to_int.h"

namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph {
namespace {

// The rectangle of an image, as far as it lies inside.
PixelStorage Window(const PixelStorage& image, const TileRect& rect) {
  PixelStorage part = image.View();
  // The rectangle counts from the image's region, SetRegion() from its first allocated pixel. With
  // a margin of 1, x = -1 thus becomes column 0.
  const int32_t left = image.region().first_column + rect.x, top = image.region().first_row + rect.y;
  part.ResetRegion();
  part.SetRegion({top, top + rect.height - 1, left, left + rect.width - 1});
  PixelStorage window;
  // Laid over the pixels of the image with its strides, so that what a job writes here lands in
  // the output itself.
  window.Init(part.columns(), part.rows(), part.channels(), part.type(), part.Pixel(0, 0), part.row_stride(),
              part.pixel_stride());
  return window;
}

}  // namespace

int32_t GraphParameter::AsInt() const { return base::TruncToInt(value_); }

PixelStorage* ViewRegistry::Insert(PixelStorage view) {
  auto owned = std::make_unique<PixelStorage>(std::move(view));
  // Taken before the move empties the owner. The object stays at this address, which is both its
  // key and the handle for Erase().
  PixelStorage* const inserted = owned.get();
  views_[inserted] = std::move(owned);
  return inserted;
}

FilterJob::~FilterJob() {
  // The node must still be alive when its jobs go.
  node_->ReleaseView(work_.output);
  for (PixelStorage* view : work_.inputs) node_->ReleaseView(view);
}

void FilterJob::Run(void*) {
  succeeded_ = node_->ProcessTile(work_);
  // A view that borrows its pixels has already written into the output; one that owns them has
  // not.
  if (work_.output->OwnsData()) node_->CopyTileBack(work_.extended_tile, *work_.output);
}

FilterBase2::FilterBase2(ViewRegistry* views, int32_t input_count, bool keeps_output, int32_t tile_width,
                         int32_t tile_height)
    : views_(views),
      keeps_output_(keeps_output),
      tile_width_(tile_width),
      tile_height_(tile_height),
      inputs_(input_count),
      job_processor_(std::make_unique<base::thread::SequentialJobProcessor>()) {}

FilterBase2::~FilterBase2() {
  // Producers hold plain pointers to their readers, so each has to forget this node before it is
  // gone.
  for (size_t i = 0; i < inputs_.size(); ++i) SetInput(i, nullptr);
}

void FilterBase2::SetInput(int32_t index, std::shared_ptr<FilterBase2> producer) {
  // Unlinked before the assignment below, which may destroy the replaced node. A producer read
  // through two inputs is listed twice, and one entry goes here.
  if (const auto& replaced = inputs_[index]) {
    auto& readers = replaced->consumers_;
    readers.erase(std::find(readers.begin(), readers.end(), this));
  }
  inputs_[index] = std::move(producer);
  if (inputs_[index]) inputs_[index]->consumers_.push_back(this);
  MarkDirty();
}

// Marks nothing dirty, so an output that is already there stays valid, unlike with
// PropagateParameter().
void FilterBase2::SetParameter(const GraphParameter& parameter) { parameters_[parameter.name()] = parameter; }

void FilterBase2::PropagateParameter(const GraphParameter& parameter) {
  const auto own = parameters_.find(parameter.name());
  // A node reached along two paths finds its value equal the second time and is not marked again
  // by that call.
  if (own != parameters_.end() && std::abs(own->second.value() - parameter.value()) > 1e-9) {
    own->second = parameter;
    MarkDirty();
  }
  for (const auto& input : inputs_) input->PropagateParameter(parameter);
}

void FilterBase2::SetJobProcessor(std::unique_ptr<base::thread::JobProcessor> processor, int32_t job_count) {
  job_processor_ = std::move(processor);
  job_count_ = job_count;
}

void FilterBase2::CopyTileBack(const TileRect& extended_tile, const PixelStorage& view) {
  PixelStorage from = view.View(), to = Window(*output_, extended_tile);
  // The region of a job's view is the bare tile. Without this reset the margin would be left out
  // and the copy shifted.
  from.ResetRegion();
  from.CopyRegion({0, 0, to.columns(), to.rows()}, &to, 0, 0);
}

void FilterBase2::MarkDirty() {
  is_dirty_ = true;
  for (FilterBase2* consumer : consumers_) consumer->MarkDirty();
}

bool FilterBase2::PrepareOutput() {
  is_dirty_ = true;  // until all of it is there
  // Let go first, so that old and new need not both fit into memory.
  output_.reset();
  output_ = CreateOutput();
  if (output_ && !output_->HasData()) output_.reset();
  return output_ != nullptr;
}

std::vector<TileRect> FilterBase2::Tiles() const {
  const int32_t width = output_->columns(), height = output_->rows();
  if (!IsTiled()) return {{0, 0, width, height}};
  std::vector<TileRect> tiles;
  // Steps by the clipped size, so the last tile ends exactly at the edge: 5 columns in tiles of 2
  // give 2, 2 and 1.
  for (int32_t y = 0; y < height; y += std::min(tile_height_, height - y)) {
    for (int32_t x = 0; x < width; x += std::min(tile_width_, width - x)) {
      tiles.push_back({x, y, std::min(tile_width_, width - x), std::min(tile_height_, height - y)});
    }
  }
  return tiles;
}

std::unique_ptr<FilterJob> FilterBase2::MakeJob(const TileRect& tile) {
  const base::image::imgproc::Region& region = output_->region();
  const bool at_right = tile.x + tile.width == output_->columns();
  const bool at_bottom = tile.y + tile.height == output_->rows();
  // Only tiles at an edge take in the margin there, so extended tiles never overlap and jobs can
  // write side by side. For 5 x 4 pixels with a margin of 1, tile {4, 2, 1, 2} becomes {4, 2, 2,
  // 3}.
  const int32_t left = tile.x == 0 ? region.first_column : 0, top = tile.y == 0 ? region.first_row : 0;
  const int32_t right = at_right ? output_->allocated_columns() - 1 - region.last_column : 0;
  const int32_t bottom = at_bottom ? output_->allocated_rows() - 1 - region.last_row : 0;

  TileWork work;
  work.tile = tile;
  work.extended_tile = {tile.x - left, tile.y - top, tile.width + left + right, tile.height + top + bottom};
  work.output = views_->Insert(Window(*output_, work.extended_tile));
  // Negative growth shrinks the region back from the extended tile to the tile.
  work.output->GrowRegion(-top, -bottom, -left, -right);
  for (size_t i = 0; i < inputs_.size(); ++i) {
    work.input_rects.push_back(GetInputRect(i, tile));
    work.inputs.push_back(views_->Insert(Window(Input(i), work.input_rects[i])));
  }
  return std::make_unique<FilterJob>(this, std::move(work));
}

}  // namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph
