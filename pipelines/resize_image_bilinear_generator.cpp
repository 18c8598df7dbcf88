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

  void generate() {
    const Position column(x, src_width, dst_width), row(y, src_height, dst_height);

    // Two neighbours in a row are read at once. So the first must leave room for the second: at the right edge it is
    // the last but one, and the second has all the weight.
    const Expr last = input.dim(0).max();
    const Expr has_neighbours = input.dim(0).extent() > 1;
    Func left("left"), weight("weight");
    left(x) = column.first;
    left(x) = max(min(left(x), last - 1), input.dim(0).min());
    weight(x) = select(column.first == last, 255, column.first == column.second, 0, column.weight);

    const Var side("side");
    const Expr pair_row = select(side == 0, row.first, row.second), channel = clamp(c, 0, src_channels - 1);
    const auto neighbour = [&](const Expr& offset) {
      // Halide can't see into the table: these are the columns to ask of the input.
      const Expr at = unsafe_promise_clamped(left(x) + offset, column.first, column.second);
      return cast<uint16_t>(input(at, pair_row, channel));
    };
    Func pair("pair");
    pair(x, side, y, c) = neighbour(0) | neighbour(cast<int>(has_neighbours)) << 8;

    const auto blend_row = [&](int side) {
      return Blend(pair(x, side, y, c) & 255, pair(x, side, y, c) >> 8, weight(x));
    };
    output(x, y, c) = select(c < src_channels, Blend(blend_row(0), blend_row(1), row.weight), 255);

    input.dim(0).set_stride(Expr());
    output.dim(0).set_stride(Expr());
    left.compute_root();
    weight.compute_root();

    // From 12 megapixels to 1600 x 1200: 5 ms, 0.8 ms on 8 cores.
    const Var vector("vector"), lane("lane"), tile("tile"), strip("strip");
    const Expr is_wide = output.dim(0).extent() >= 32, is_high = output.dim(1).extent() >= 4;
    output.specialize(is_wide && is_high && dst_height > 4)
        .split(x, vector, lane, 32)
        .split(vector, tile, vector, 8, TailStrategy::GuardWithIf)
        .reorder(lane, vector, c, tile, y)
        .vectorize(lane)
        .parallel(y, 4, TailStrategy::GuardWithIf)
        .specialize(output.dim(0).stride() == 1);
    // Small results. Those that should have more than 4 rows are refused with fewer.
    output.split(x, tile, x, 256, TailStrategy::GuardWithIf).reorder(x, c, tile, y);
    output.specialize(dst_height <= 4);
    output.split(y, strip, y, 4);

    pair.compute_at(output, tile).reorder(x, c, side, y).bound_storage(x, 256).bound(side, 0, 2).unroll(side);
    // Planes of red, green and blue share the look at a column's place.
    pair.specialize(input.dim(0).stride() == 1 && has_neighbours && output.dim(2).extent() == 3)
        .reorder(c, side, x, y)
        .unroll(c, 3, TailStrategy::GuardWithIf)
        .unroll(x, 2, TailStrategy::GuardWithIf);
    pair.specialize(input.dim(0).stride() == 1 && has_neighbours).unroll(x, 4, TailStrategy::GuardWithIf);
  }

 private:
  struct Position {
    Position(const Expr& at, const Expr& src_size, const Expr& dst_size) {
      const Expr steps = max(dst_size - 1, 1);
      const Expr step = (cast<int64_t>(src_size - 1) * 65536 + steps / 2) / steps;
      const Expr position = at * step;  // in 65536ths of a pixel
      first = clamp(cast<int>(position >> 16), 0, src_size - 1);
      second = clamp(cast<int>(position >> 16) + 1, 0, src_size - 1);
      weight = cast<uint8_t>(cast<uint16_t>(position & 0xFFFF) / 257);
    }
    Expr first, second;  // the source pixels around it
    Expr weight;         // of the second, out of 255
  };
};
HALIDE_REGISTER_GENERATOR(ResizeImageBilinear, resize_image_bilinear)
