#include "pipelines/definition.h"

// Scales an image in any layout to another size. The corners of both images lie on each other. Channels that the source
// lacks become 255.
class ResizeImageBilinear : public Generator<ResizeImageBilinear> {
 public:
  Input<Buffer<uint8_t>> input{"input", 3};
  Input<int> src_width{"src_width"};
  Input<int> src_height{"src_height"};
  Input<int> src_channels{"src_channels"};
  Input<int> dst_width{"dst_width"};
  Input<int> dst_height{"dst_height"};
  Input<int> dst_channels{"dst_channels"};  // the output tells
  Output<Buffer<uint8_t>> output{"resize_image_bilinear_output", 3};

  // Where pixels are taken apart or put together, LLVM finds better vectors than Halide does.
  void configure() { target.set(get_target().with_feature(Target::EnableLLVMLoopOpt)); }

  void generate() {
    const Position column(x, src_width, dst_width), row(y, src_height, dst_height);

    // First the two source rows are put together, which reads them in order. Then one look finds all four neighbours.
    // "likely" gives what lies outside and repeats the edges loops of its own.
    const Expr at = max(likely(min(likely(x), src_width - 1)), 0), channel = clamp(c, 0, src_channels - 1);
    const auto source = [&](int offset) {
      return cast<uint16_t>(input(at, clamp(row.before + offset, 0, src_height - 1), channel));
    };
    const Var side("side");
    Func rows("rows"), left("left"), weight("weight"), square("square");
    rows(x, y, c) = source(0) | source(1) << 8;

    left(x) = column.before;
    weight(x) = column.weight;
    // Halide can't see into the table: these are the columns to ask of the source.
    square(side, x, y, c) = rows(unsafe_promise_clamped(left(x) + side, column.before, column.before + 1), y, c);

    const Expr upper = WideBlend(square(0, x, y, c) & 255, square(1, x, y, c) & 255, weight(x));
    const Expr lower = WideBlend(square(0, x, y, c) >> 8, square(1, x, y, c) >> 8, weight(x));
    output(x, y, c) = select(c < src_channels, Blend(upper, lower, row.weight), 255);

    input.dim(0).set_stride(Expr());
    output.dim(0).set_stride(Expr());
    left.compute_root();
    weight.compute_root();

    // From 12 megapixels to 1600 x 1200: 3.5 ms, 0.5 ms on 8 cores; from a bitmap 5 and 0.8 ms.
    const Var vector("vector"), lane("lane"), tile("tile"), strip("strip");
    const Expr is_large = output.dim(0).extent() >= 32 && output.dim(1).extent() >= 4 && dst_height > 4;
    output.specialize(is_large)
        .split(x, vector, lane, 32)
        .split(vector, tile, vector, kTile / 32, TailStrategy::GuardWithIf)
        .split(y, strip, y, 4, TailStrategy::GuardWithIf)
        .reorder(lane, vector, tile, c, y, strip)
        .vectorize(lane)
        .parallel(strip)
        .specialize(output.dim(0).stride() == 1);
    // Small results. Those that should have more than 4 rows are refused with fewer.
    output.split(x, tile, x, kTile, TailStrategy::GuardWithIf)
        .split(y, strip, y, select(dst_height > 4, 4, 1))
        .reorder(x, tile, c, y, strip);

    // Red, green and blue are read side by side: more of the memory is under way at a time.
    rows.compute_at(output, y);
    const Expr is_rgb = is_large && output.dim(2).extent() == 3;
    for (const int stride : {1, 4}) {
      rows.specialize(is_rgb && input.dim(0).stride() == stride)
          .reorder(c, x, y)
          .unroll(c, 3, TailStrategy::GuardWithIf);
    }
    square.compute_at(output, tile)
        .bound_storage(x, kTile)
        .bound(side, 0, 2)
        .vectorize(side)
        .unroll(x, 4, TailStrategy::GuardWithIf);
  }

 private:
  static constexpr int kTile = 256;  // columns

  struct Position {
    Position(const Expr& at, const Expr& src_size, const Expr& dst_size) {
      const Expr steps = max(dst_size - 1, 1);
      const Expr step = (cast<int64_t>(src_size - 1) * 65536 + steps / 2) / steps;
      const Expr position = at * step;  // in 65536ths of a pixel
      before = cast<int>(position >> 16);
      weight = cast<uint8_t>(cast<uint16_t>(position & 0xFFFF) / 257);
    }
    Expr before;  // the source pixel at or before it
    Expr weight;  // of the one after, out of 255
  };
};
HALIDE_REGISTER_GENERATOR(ResizeImageBilinear, resize_image_bilinear)
