#include "pipelines/definition.h"
#include "pipelines/gabor_kernels.h"

// Tells how much fine texture surrounds each pixel of a photo: 0 in flat areas and in faces, up to 255 where stripes of
// 4 to 6 points stand out on a grid of mask_width x mask_height points. The face mask may have a size of its own.
class StructureMask : public Generator<StructureMask> {
 public:
  Input<Buffer<uint8_t>> face_mask{"face_mask", 2};
  Input<Buffer<uint8_t>> input{"input", 3};
  Input<int> mask_height{"mask_height"};
  Input<int> mask_width{"mask_width"};
  Output<Buffer<uint8_t>> f225{"f225", 2};

  void generate() {
    const Expr width = max(mask_width, 1), height = max(mask_height, 1);
    // Outside the grid its edge goes on, so that the filters need not care.
    const auto endless = [&](const Func& grid) {
      return BoundaryConditions::repeat_edge(grid, {{0, width}, {0, height}})(x, y);
    };

    Func luminance("luminance"), downscaled("downscaled"), downscaled_face_mask("downscaled_face_mask");
    luminance(x, y) =
        cast<uint8_t>(input(x, y, 0) * 0.212656f + input(x, y, 1) * 0.715158f + input(x, y, 2) * 0.0721856f);
    downscaled(x, y) = Downscaled(luminance, input, width, height);
    downscaled_face_mask(x, y) = Downscaled(face_mask, face_mask, width, height);

    Func signal("signal");
    signal(x, y) = endless(downscaled) * (2 / 255.0f) - 1.0f;
    Expr strongest = 0.0f;
    for (const GaborKernels& kernels : kGaborKernels) {
      const Expr energy = max(GaborEnergy(signal, kernels, x, y), GaborEnergy(signal, kernels, y, x));
      strongest = max(strongest, energy * float(kernels.wavelength + 1));
    }
    const Expr gabor_response = min(strongest * 465000.0f, 255.0f);
    Func gabor_response_without_faces("gabor_response_without_faces");
    gabor_response_without_faces(x, y) = max(gabor_response - endless(downscaled_face_mask), 0.0f);

    // The mean of 15 x 15 points: the sums add up what is divided already.
    constexpr float kShare = 1 / 15.0f;
    const std::vector<float> ones(15, 1.0f);
    Func share("share"), row_share("row_share"), structure("structure");
    share(x, y) = endless(gabor_response_without_faces) * kShare;
    row_share(x, y) = Filtered(share, ones, x) * kShare;
    const Expr mean = Filtered(row_share, ones, y);
    structure(x, y) = mean * mean * (1 / 255.0f);

    Func enlarged_row("enlarged_row");
    const Position across(x, width, input.width()), down(y, height, input.height());
    enlarged_row(x, y) = cast<uint8_t>(across.fraction * structure(across.second, y) +
                                       (1.0f - across.fraction) * structure(across.first, y));
    f225(x, y) = Blend(enlarged_row(x, down.first), enlarged_row(x, down.second), down.weight);

    // 12 megapixels with a grid of 400 x 300: 5 ms on one core. Only two small grids are kept whole; all else
    // stays in a core's cache.
    const Var strip("strip"), tile("tile");
    Func& response = gabor_response_without_faces;
    for (Func* grid : {&downscaled, &downscaled_face_mask}) {
      grid->compute_root().bound(x, 0, width).vectorize(x, 8, TailStrategy::GuardWithIf).parallel(y);
    }
    const Expr tile_width = (width + 31) / 32 * 16, tile_height = (height + 3) / 4;
    response.compute_root().tile(x, y, tile, strip, x, y, tile_width, tile_height, TailStrategy::RoundUp);
    response.fuse(tile, strip, tile).parallel(tile);
    signal.compute_at(response, tile);
    for (Func& wave : waves_) wave.store_at(response, tile).compute_at(response, y);
    f225.split(y, strip, y, 128, TailStrategy::GuardWithIf).parallel(strip);
    for (Func* stage : {&share, &row_share, &structure, &enlarged_row}) stage->compute_at(f225, strip);
    structure.reorder_storage(y, x);
    enlarged_row.reorder(y, x).vectorize(y, 8, TailStrategy::RoundUp);

    std::vector<Func> stages = {response, signal, share, row_share, structure};
    stages.insert(stages.end(), waves_.begin(), waves_.end());
    for (Func& stage : stages) stage.vectorize(x, 16, TailStrategy::RoundUp);
    VectorizeRows(f225, 4, 32);
  }

 private:
  // Where a point of one grid lies on another whose corners are the same.
  struct Position {
    Position(const Expr& at, const Expr& size, const Expr& from_size) {
      const Expr scale = select(from_size > 1, cast<float>(size - 1) / cast<float>(from_size - 1), 0.0f);
      const Expr position = at * scale, whole = cast<int>(position);
      first = clamp(whole, 0, size - 1);
      second = clamp(whole + 1, 0, size - 1);
      fraction = position - whole;
      weight = cast<uint8_t>(fraction * 255.0f);
    }
    Expr first, second;  // the points around it
    Expr fraction;       // of the way to the second
    Expr weight;         // the same in 255ths
  };

  static Expr Downscaled(const Func& picture, const OutputImageParam& source, const Expr& width, const Expr& height) {
    const Position across(x, source.width(), width), down(y, source.height(), height);
    const auto in_row = [&](const Expr& row) {
      return Blend(picture(across.first, row), picture(across.second, row), across.weight);
    };
    return Blend(in_row(down.first), in_row(down.second), down.weight);
  }

  // The weighted sum of the values around a point, along x or y.
  static Expr Filtered(const Func& values, const std::vector<float>& weights, const Var& along) {
    const int middle = weights.size() / 2;
    Expr sum = 0.0f;
    for (int i = 0; i <= 2 * middle; ++i) {
      const int dx = along.same_as(x) ? i - middle : 0, dy = along.same_as(y) ? i - middle : 0;
      sum += values(x + dx, y + dy) * weights[i];
    }
    return sum;
  }

  // How strong the waves in one direction are.
  Expr GaborEnergy(const Func& signal, const GaborKernels& kernels, const Var& along, const Var& across) {
    const auto response = [&](const std::vector<float>& kernel) {
      Func wave("wave");
      wave(x, y) = Filtered(signal, kernel, along);
      waves_.push_back(wave);
      return Filtered(wave, kernels.gaussian, across);
    };
    const Expr even = response(kernels.even), odd = response(kernels.odd);
    return even * even + odd * odd;
  }

  std::vector<Func> waves_;
};
HALIDE_REGISTER_GENERATOR(StructureMask, structure_mask)
