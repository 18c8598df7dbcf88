#include "pipelines/definition.h"

// Copies an image from any layout into any other. Every element keeps its coordinates; what the input doesn't cover,
// such as the alpha of a picture without one, becomes 255.
class CopyImageUint8Filter : public Generator<CopyImageUint8Filter> {
 public:
  Input<Buffer<uint8_t>> copy_input{"copy_input", 4};
  Output<Buffer<uint8_t>> copy_output{"copy_output", 4};

  // Where pixels are taken apart or put together, LLVM finds better vectors than Halide does.
  void configure() { target.set(get_target().with_feature(Target::EnableLLVMLoopOpt)); }

  void generate() {
    const Var w("w");
    const auto first = [this](int d) { return copy_input.dim(d).min(); };
    const auto last = [this](int d) { return copy_input.dim(d).max(); };
    const auto covers = [&](int d, const Expr& at) { return at >= first(d) && at <= last(d); };
    const auto nearest = [&](int d, const Expr& at) { return clamp(at, first(d), last(d)); };
    // "likely" gives the ends of rows loops of their own, so that their middle is copied without looking.
    const Expr value = copy_input(nearest(0, likely(x)), nearest(1, y), nearest(2, c), nearest(3, w));
    copy_output(x, y, c, w) = select(likely(covers(0, x)) && covers(1, y) && covers(2, c) && covers(3, w), value, 255);

    copy_input.dim(0).set_stride(Expr());
    copy_output.dim(0).set_stride(Expr());

    const Expr from = copy_input.dim(0).stride(), to = copy_output.dim(0).stride();
    const Expr is_large = copy_output.dim(0).extent() >= 16 && copy_output.dim(1).extent() >= 5;
    const Expr to_bitmap = to == 4 && copy_output.dim(2).stride() == 1 && copy_output.dim(2).extent() == 4;
    const auto rows = [&](const Expr& condition) {
      Stage schedule = copy_output.specialize(is_large && condition);
      return schedule.reorder(x, c, y, w).parallel(y, 8, TailStrategy::GuardWithIf);
    };
    rows(from == 1 && to == 1).vectorize(x, 32, TailStrategy::GuardWithIf);
    rows(from == 4 && to == 1);
    rows(from == 1 && to_bitmap).reorder(c, x).unroll(c, 4);
    rows(Internal::const_true());
  }
};
HALIDE_REGISTER_GENERATOR(CopyImageUint8Filter, copy_image_uint8_filter)
