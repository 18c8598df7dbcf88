#include "pipelines/definition.h"

// Smooths an image and keeps its edges. Each pixel takes over a share of its neighbour, the less the more their colours
// differ: along the rows to and fro, then along the columns, and all of it three times with ever smaller shares.
class DomainTransformInteractive : public Generator<DomainTransformInteractive> {
 public:
  Input<Buffer<uint8_t>> input{"input", 3};
  Input<float> range_sigma{"range_sigma", 1, 0, 50};
  Input<float> spatial_sigma{"spatial_sigma", 1, 0, 50};
  Output<Buffer<uint8_t>> output{"output", 3};

  void generate() {
    Func image("input_norm");
    image(x, y, c) = input(x, y, c) * 0.003921568859368563f;
    // sqrt( 3 ) * 2^( 2 - i ) / sqrt( 63 )
    const float parts[] = {0.8728715181350708f, 0.4364357590675354f, 0.2182178795337677f};
    for (int i = 0; i < 3; ++i) {
      const Func shares = Shares(spatial_sigma * parts[i]);
      const std::string iteration = "iter" + std::to_string(i);
      image = Swept(Swept(image, 0, shares, iteration + "_h"), 1, shares, iteration + "_v");
    }
    output(x, y, c) = cast<uint8_t>(cast<int>(image(x, y, c) * 255.0f + 0.5f));

    const Var row("row");
    output.bound(c, 0, 3).vectorize(x, 4);
    output.specialize(output.height() >= 4).parallel(y);
    output.split(y, y, row, 4);  // never runs, but asks for 4 rows
  }

 private:
  // What a pixel takes over from one whose channels differ from its own by so many levels altogether.
  Func Shares(const Expr& sigma) {
    const Var difference("difference");
    const Expr decay = -1.4142135381698608f / sigma;
    const Expr decay_by_color = (spatial_sigma / max(range_sigma, 0.0010000000474974513f)) * decay;
    const Expr share = ExpBySteps(decay + (cast<float>(difference) * decay_by_color) * 0.003921568859368563f);
    Func shares("shares");
    shares(difference) = select(spatial_sigma > 0, share, 0.0f);
    shares.compute_root().vectorize(difference, 8);
    return shares;
  }

  // The image after a sweep to and one fro, along its rows (dimension 0) or columns (1).
  Func Swept(const Func& image, int dimension, const Func& shares, const std::string& pass) {
    // A place on the pixel's own row or column.
    const auto at = [&](const Expr& place) -> std::vector<Expr> {
      return dimension == 0 ? std::vector<Expr>{place, y} : std::vector<Expr>{x, place};
    };
    const auto channel_at = [&](const Expr& place, const Expr& channel) {
      std::vector<Expr> pixel = at(place);
      pixel.push_back(channel);
      return pixel;
    };
    const Expr first = input.dim(dimension).min(), last = input.dim(dimension).max();

    Func diffs("diff_sums"), weights(pass + "_weights"), swept(pass + "_result_recursive"), results(pass + "_results");
    const Expr before = max((dimension == 0 ? x : y) - 1, first);
    const auto diff = [&](int c) { return cast<uint16_t>(absd(input(x, y, c), input(channel_at(before, c)))); };
    diffs(x, y) = diff(0) + diff(1) + diff(2);
    weights(x, y) = shares(diffs(x, y));

    const auto mixed = [&](const Expr& place, const Expr& neighbour, const Expr& link) {
      const Expr weight = weights(at(link));
      return (1.0f - weight) * swept(channel_at(place, c)) + weight * swept(channel_at(neighbour, c));
    };
    const RDom step(1, last - first);
    const Expr to = first + step, fro = last - step;
    swept(x, y, c) = image(x, y, c);
    swept(channel_at(to, c)) = mixed(to, to - 1, to);
    swept(channel_at(fro, c)) = mixed(fro, fro + 1, fro + 1);
    results(x, y, c) = swept(x, y, c);

    // 1600 x 1200 pixels, all in all: 60 ms. A step waits for the one before it: several lines and three channels keep
    // the processor busy meanwhile.
    const Var across = dimension == 0 ? y : x, along = dimension == 0 ? x : y, lines("lines");
    results.compute_root().split(across, lines, across, dimension == 0 ? 8 : 32, TailStrategy::GuardWithIf);
    results.reorder(x, y, c, lines).vectorize(x, 8, TailStrategy::GuardWithIf).parallel(lines);
    // Whole rows are promised to need eight columns.
    diffs.compute_at(results, lines).vectorize(x, 8, dimension == 0 ? TailStrategy::Auto : TailStrategy::GuardWithIf);
    weights.compute_at(results, lines).reorder_storage(across, along).unroll(x, 8, TailStrategy::GuardWithIf);
    swept.compute_at(results, lines).reorder_storage(across, along, c).bound_extent(c, 3);
    swept.vectorize(x, 8, TailStrategy::GuardWithIf);
    for (const int i : {0, 1}) {
      swept.update(i).reorder(across, c, step).unroll(c).vectorize(across, 8, TailStrategy::GuardWithIf);
    }
    return results;
  }
};
HALIDE_REGISTER_GENERATOR(DomainTransformInteractive, domain_transform_interactive)
