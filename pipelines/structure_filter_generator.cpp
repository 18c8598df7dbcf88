#include "pipelines/definition.h"

// Brings out local contrast where the structure mask lets it, lights up (or dims) what is dark among its surroundings,
// and warms (or cools) the colours. Strengths run from -1 to 1.
//
// All of it compares a pixel with its local level: the mean of those tones around it that are like its own.
class StructureFilter : public Generator<StructureFilter> {
 public:
  Input<Buffer<uint8_t>> input{"input", 3};
  Input<Buffer<uint8_t>> structure_mask{"structure_mask", 2};
  Input<float> fill_light_strength{"fill_light_strength"};
  Input<bool> preview_quality{"preview_quality"};  // does without the gradient fix
  Input<bool> scurve_fill_light_correction{"scurve_fill_light_correction"};
  Input<float> structure_strength{"structure_strength"};
  Input<float> warmth_strength{"warmth_strength"};
  Output<Buffer<uint8_t>> output{"output", 3};

  void generate() {
    width = input.width();
    height = input.height();
    fill_light = clamp(ZeroIfNan(fill_light_strength), -1.0f, 1.0f);
    structure = clamp(ZeroIfNan(structure_strength), -1.0f, 1.0f);
    structure *= select(structure < 0.0f, 0.5f, 1.0f);
    warmth = clamp(ZeroIfNan(warmth_strength), -1.0f, 1.0f);
    has_fill_light = HasEffect(fill_light_strength);
    has_structure = HasEffect(structure_strength);
    is_local = has_fill_light || has_structure;

    const Expr weighted = cast<uint32_t>(input(x, y, 0)) * 19595 + cast<uint32_t>(input(x, y, 1)) * 38469 +
                          cast<uint32_t>(input(x, y, 2)) * 7471;
    lum16(x, y) = cast<uint16_t>((weighted + 128) / 255);
    DefineHistogramRatio();
    DefineStructureCurve();
    histogram_interpolated = HistogramInterpolated();
    DefineFillLight();
    DefineStructuredResult();
    DefineTintedResult();
    output(x, y, c) = mux(c, {tinted_result(x, y)[0], tinted_result(x, y)[1], tinted_result(x, y)[2]});
    Schedule();
  }

 private:
  static constexpr float k255 = 1 / 255.0f, k65535 = 1 / 65535.0f;
  static constexpr int kBins = 64;

  // Neither 0 nor NaN. Told from its bits: Halide leaves out what depends on a condition only if that has no floats.
  static Expr HasEffect(const Expr& strength) {
    return (reinterpret<uint32_t>(strength) & 0x7FFFFFFF) - 1 < 0x7F800000;
  }

  // For each tone in each tile the mean of the tones that are like it there. Tones are counted in 64 bins.
  void DefineHistogramRatio() {
    const Expr diagonal = sqrt(cast<float>(cast<int64_t>(width) * width + cast<int64_t>(height) * height));
    tile_size = max(cast<int>(diagonal * 0.05f + 0.5f), 1);
    last_tile_x = (width - 1) / tile_size;
    last_tile_y = (height - 1) / tile_size;

    // A pixel counts for the two bins around its tone. Both sums of a bin are kept apart up to the end.
    const RDom pixel(0, tile_size, 0, tile_size);
    pixel_ = pixel;
    const Expr in_bins = lum16(clamp(likely(x), 0, width - 1), clamp(y, 0, height - 1)) * (63 / 65535.0f);
    tone(x, y) = Tuple(cast<int>(in_bins), in_bins - floor(in_bins));
    const FuncRef at = tone(tile_x * tile_size + pixel.x, tile_y * tile_size + pixel.y);
    const Expr lower_bin = unsafe_promise_clamped(at[0], 0, kBins - 1), upper_share = at[1];
    shares(side, bin, tile_x, tile_y) = 0.0f;
    const Expr sum = shares(side, lower_bin, tile_x, tile_y);
    shares(side, lower_bin, tile_x, tile_y) =
        sum + select(side == 0, -upper_share, upper_share) + select(side == 0, 1.0f, 0.0f);

    count(bin, tile_x, tile_y) =
        select(bin == 0, 0.0f, shares(1, max(bin - 1, 0), tile_x, tile_y)) + shares(0, bin, tile_x, tile_y);
    const RDom any(0, kBins);
    peak(tile_x, tile_y) = 0.0f;
    peak(tile_x, tile_y) = max(peak(tile_x, tile_y), count(any, tile_x, tile_y));
    const Expr norm = sqrt(count(bin, tile_x, tile_y)) * (254 / 255.0f) / sqrt(peak(tile_x, tile_y));
    histogram(bin, tile_x, tile_y) = cast<int>(norm * 255.0f + 1.5f) * k255;

    const RDom offset(-17, 35);
    weight(x) = ExpBySteps(x * x * -0.0144434040f);
    const Expr neighbour = bin + offset, nearest = clamp(neighbour, 0, kBins - 1);
    const Expr its_weight = select(neighbour == nearest, weight(offset), 0.0f);
    const Expr centre = (nearest + 0.5f) / kBins;
    weights(bin) = 0.0f;
    weights(bin) += its_weight;
    means(bin, tile_x, tile_y) = Tuple(0.0f, 0.0f);
    const Expr value = histogram(nearest, tile_x, tile_y);
    means(bin, tile_x, tile_y) = Tuple(means(bin, tile_x, tile_y)[0] + its_weight * value,
                                       means(bin, tile_x, tile_y)[1] + its_weight * (value * centre));
    const Expr blurred = means(bin, tile_x, tile_y)[0] / weights(bin),
               blurred_product = means(bin, tile_x, tile_y)[1] / weights(bin);
    histogram_ratio(bin, tile_x, tile_y) = clamp(blurred_product / (blurred + 0.00001f), 0.0f, 1.0f);
  }

  // The local level: what the nine tiles around a pixel tell of its tone, the nearer the more.
  Func HistogramInterpolated() {
    Func nearness("nearness"), lum_row("lum_row");
    const Var tile("tile");
    const Expr row = clamp(y, 0, height - 1) / tile_size;
    const Expr middle = tile_size * 0.5f, i = x - middle, j = (y - (row + tile) * tile_size) - middle;
    const Expr distance = (j * j + i * i) / cast<float>(tile_size * tile_size);  // squared, in tiles
    nearness(x, tile, y) = select(
        distance < 2.25f, ((distance * -0.105302788f + 0.656415045f) * distance - 1.38828290f) * distance + 1.0f, 0.0f);
    lum_row(x, y) = lum16(clamp(likely(x), 0, width - 1), clamp(y, 0, height - 1));

    // Tile by tile, so that vectors of pixels share their tiles. The last one may reach into the next tile, which is
    // computed later.
    const RDom r(0, 8, 0, (tile_size + 7) / 8, 0, last_tile_x + 1);
    const Expr in_tile = r.y * 8 + r.x, column = r.z * tile_size + in_tile;
    const Expr at = lum_row(column, y) * (63 / 65535.0f);
    const Expr upper = clamp(cast<int>(floor(at + 0.5f)), 0, kBins - 1);
    const Expr lower = clamp(cast<int>(floor(at - 0.5f)), 0, kBins - 1);
    const Expr upper_weight = at - lower;
    Expr sum = 0.0f, weights = 0.0f;
    for (int dy = -1; dy <= 1; ++dy) {
      for (int dx = -1; dx <= 1; ++dx) {
        const auto ratio = [&](const Expr& bin) {
          return histogram_ratio(bin, clamp(r.z + dx, 0, last_tile_x), clamp(row + dy, 0, last_tile_y));
        };
        const Expr weight = nearness(in_tile - dx * tile_size, dy, y);
        sum += weight * (ratio(upper) * upper_weight + ratio(lower) * (1.0f - upper_weight));
        weights += weight;
      }
    }
    Func level("histogram_interpolated");
    level(x, y) = undef<float>();
    level(column, y) = sum / weights;
    level.update().allow_race_conditions().vectorize(r.x);
    lum_row.compute_at(level, y).vectorize(x, 8, TailStrategy::GuardWithIf);
    nearness.compute_at(level, y).vectorize(x, 8, TailStrategy::GuardWithIf);
    return level;
  }

  // Tables hold every 256th of 65536 values. Between two entries.
  static Expr Mix(const Expr& low, const Expr& high, const Expr& part) {
    return high * part * k255 + (1.0f - part * k255) * low;
  }
  static Expr Div65535(const Expr& value) {  // rounded
    const Expr rounded = value + 32768;
    return (rounded + (rounded >> 16)) >> 16;
  }

  // An S through the local level (the row): tones below it get darker, those above it lighter.
  void DefineStructureCurve() {
    constexpr float kMargin = 1.025f - 1;
    const Expr level = y * 256 * (1.05f / 65535), value = x * 256 * k65535;
    const Expr above = 1.025f - level, pivot = level - kMargin;
    const Expr power = 2.0f - ExpBySteps(above * above * -82.0f) - ExpBySteps(pivot * pivot * -82.0f);
    const auto raised = [&](const Expr& base) {
      return select(base <= 0.0f, 0.0f, ExpBySteps(power * LogBySteps(base) * 2.0f));
    };
    const Expr lower = pivot * raised(value / pivot);
    const Expr upper = level + above * (1.0f - raised(1.0f - (value - level + kMargin) / above)) - kMargin;
    structure_curve(x, y) = cast<uint16_t>(cast<int>(select(pivot > value, lower, upper) * 65535.0f + 0.5f));
  }

  // The luminance with the S of its local level, from 0 to 65535.
  Expr StrucClamped(const Func& level) {
    const Expr local = cast<uint32_t>(cast<int>(level(x, y) * 65535.0f + 0.5f));
    const Expr lum = cast<uint32_t>(lum16(x, y));
    const Expr row = clamp(cast<int>(local >> 8), 0, 255), column = cast<int>(lum >> 8);
    const auto mix = [](const Expr& low, const Expr& high, const Expr& part) {
      return Div65535(part * 257 * cast<uint32_t>(high) + (65535 - part * 257) * cast<uint32_t>(low));
    };
    const auto in_column = [&](const Expr& column) {
      return mix(structure_curve(column, row), structure_curve(column, row + 1), local & 255);
    };
    return cast<float>(cast<int>(mix(in_column(column), in_column(column + 1), lum & 255)));
  }

  // Brings the differences between neighbours near those of the data, but gives each the direction of the input's and a
  // size between fixed multiples of it. Solves (I + strictness * D'D) result = data + strictness * D' differences for
  // every line along x or y, D being the difference between neighbours.
  Func FixGradients(const Func& data, const Var& along) {
    const bool in_rows = along.same_as(x);
    const Expr size = in_rows ? width : height;
    const auto at = [&](const Func& f, const Expr& i) { return in_rows ? f(i, y) : f(x, i); };
    const auto change = [&](const Func& f) {
      const auto value = [&](const Expr& i) { return cast<float>(at(f, clamp(i, 0, size - 1))); };
      return value(along) - value(along - 1);
    };
    Func gradient("gradient"), solution("solution"), pivot("pivot"), fixed("fixed");
    const Expr input_change = change(lum16), input_size = abs(input_change * k65535);
    const Expr most = min(input_size * 15.0f, 1.0f), least = min(min(input_size * 1.5f, most), 20 / 255.0f);
    gradient(x, y) = select(input_change < 0.0f, -1.0f, 1.0f) * max(min(abs(change(data)), most), least);

    const Expr strictness = select(structure > 0.0f, 10.0f, 0.0f);
    const Expr end = 1.0f + strictness;
    const RDom next(1, size - 1), previous(0, size - 1);
    pivot(x) = select(x == 0 || x == size - 1, end, strictness + end);
    pivot(next) -= strictness * strictness / pivot(next - 1);

    solution(x, y) = data(x, y) + strictness * (gradient(x, y) - at(gradient, along + 1));
    at(solution, next) += strictness * at(solution, next - 1) / pivot(next - 1);
    const Expr i = size - 2 - previous;
    at(solution, i) += strictness * at(solution, i + 1) / pivot(i + 1);
    fixed(x, y) = clamp(solution(x, y) / pivot(along), 0.0f, 1.0f);

    // 16 lines side by side.
    const Var strip("strip"), across = in_rows ? y : x;
    const auto tail = TailStrategy::GuardWithIf;
    pivot.compute_root();
    fixed.compute_root().split(across, strip, across, 16, tail).reorder(across, along, strip).parallel(strip);
    fixed.vectorize(across, 8, tail);
    solution.compute_at(fixed, strip).reorder_storage(across, along);
    solution.reorder(across, along).vectorize(across, 8, tail);
    solution.update(0).reorder(across, next).vectorize(across, 8, tail);
    solution.update(1).reorder(across, previous).vectorize(across, 8, tail);
    return fixed;
  }

  // fill_light_curve sends a tone (the column) to its lit one, given the local level (the row).
  void DefineFillLight() {
    {
      const Expr level16 = cast<float>(y * 256), level = level16 * k65535;
      const Expr share = (1.0f - cos(level16 * (3.1415f / 65535))) * 0.5f;
      const Expr dark = 1.0f / (level16 * level * (800 / 65535.0f) + 1.0f);
      const Expr lift = (dark + (PowBySteps(share, 0.4f) + 1.0f)) * 0.5f - 1.0f;
      const Expr m = clamp((1.0f - level) * (abs(fill_light) * lift + 1.0f), 0.0f, 1.0f);
      curve_base(y) = m;
      const Expr slope = (1.0f - curve_base(y)) / (level + 1e-6f);
      const Expr value = cast<float>(x * 256);
      const Expr lit = (value - level16) * k65535 * slope - curve_base(y) + 1.0f;
      fill_light_curve(x, y) = select(fill_light < 0.0f, value * (2 / 65535.0f) - lit, lit);
    }
    const Expr local = cast<int>(histogram_interpolated(x, y) * 65535.0f + 0.5f), lum = cast<int>(lum16(x, y));
    const Expr row = clamp(local >> 8, 0, 255), column = lum >> 8;
    const auto in_column = [&](const Expr& column) {
      return Mix(fill_light_curve(column, row), fill_light_curve(column, row + 1), cast<float>(local & 255));
    };
    const Expr lit = Mix(in_column(column), in_column(column + 1), cast<float>(lum & 255));

    log_of_channel(x) = LogBySteps(x * k255);
    const Expr luminance = lum * k65535, log_luminance = LogBySteps(luminance), log_lit = LogBySteps(lit);
    const Expr surroundings = lum * (28.125f / 65535) - histogram_interpolated(x, y) * 60.0f + 4.0f;
    scurve(x, y) = 1.0f / (1.0f + ExpBySteps(surroundings));
    const Expr correction = select(scurve_fill_light_correction, scurve(x, y), 1.0f);
    std::vector<Expr> mixed;
    for (int c = 0; c < 3; ++c) {
      const Expr value = input(x, y, c) * k255, scaled = lit * input(x, y, c) * k255;
      const Expr powered =
          select(lit == 0.0f, 0.0f, ExpBySteps(log_lit * (log_of_channel(cast<int>(input(x, y, c))) / log_luminance)));
      const Expr colour = select(lum > 65469, scaled, lum < 66, 0.0f, (scaled / luminance + powered) * 0.5f);
      const Expr difference = (clamp(colour, 0.0f, 1.0f) - value) * abs(fill_light) * correction;
      mixed.push_back(value + difference);
    }
    fill_light_mixed(x, y) = Tuple(mixed);
  }

  void DefineStructuredResult() {
    Expr lit[3];
    for (int c = 0; c < 3; ++c) lit[c] = select(has_fill_light, fill_light_mixed(x, y)[c], input(x, y, c) * k255);
    const Expr luminance = lit[1] * 0.587f + lit[0] * 0.299f + lit[2] * 0.114f;
    const Expr mask = structure_mask(x, y) * k255;
    Func level = HistogramInterpolated(), struc_clamped("struc_clamped");
    struc_clamped(x, y) = StrucClamped(level) * k65535;
    level.compute_at(struc_clamped, y);
    struc_clamped.compute_root().vectorize(x, 8, TailStrategy::GuardWithIf).parallel(y);
    Func fixed = struc_clamped;
    for (const Var& along : {x, y, x, y}) fixed = FixGradients(fixed, along);
    const Expr luminance16 = cast<float>(lum16(x, y));
    const Expr detail = select(preview_quality, (StrucClamped(histogram_interpolated) - luminance16) * k65535,
                               fixed(x, y) - luminance16 * k65535);
    added(x, y) = mask * structure * detail;
    const Expr new_luminance = luminance + select(has_structure, added(x, y), 0.0f);
    // Colours keep their saturation: they get the room that is left between black and white.
    const auto room = [](const Expr& luminance) { return 0.275f - (luminance - 0.5f) * (luminance - 0.5f); };
    const Expr gain = min(room(new_luminance) * (mask * max(structure, 0.0f) * 0.2f + 1.0f) / room(luminance), 5.0f);
    std::vector<Expr> result;
    for (int c = 0; c < 3; ++c) {
      const Expr value = clamp(new_luminance + gain * (lit[c] - luminance), 0.0f, 1.0f);
      result.push_back(cast<int>(value * 65535.0f + 0.5f));
    }
    structured_result(x, y) = Tuple(result);
  }

  void DefineTintedResult() {
    const Expr t = warmth * 0.1f + warmth * 0.3f * abs(warmth * 0.4f);
    const Expr strongest = max(t, 0.0f), red = t - strongest, green = t * 0.4f - strongest;
    warmth_exponent(c) = ExpBySteps(red + green - strongest + (mux(c, {t, t * 0.4f, 0.0f}) - strongest) * -4.0f);
    tint_weight() = cast<uint16_t>(
        cast<int>(ExpBySteps(-sqrt(strongest * strongest + (red * red + green * green))) * 65535.0f + 0.5f));

    // What each channel's power makes of every 256th value. The exponents lie between rows of a table too.
    const Expr key = cast<int>(warmth_exponent(c) * (65535 / 64.0f) + 0.5f), part = (key & 255) * k255;
    const auto power = [&](const Expr& row) {
      const Expr exponent = cast<float>(row * 256);
      return select(x == 0, 0.0f, ExpBySteps(exponent * LogBySteps(x * 256 * k65535) * (64 / 65535.0f)));
    };
    power_curve(x, c) = part * power((key >> 8) + 1) + (1.0f - part) * power(key >> 8);

    Expr value[3];
    for (int c = 0; c < 3; ++c) {
      value[c] = select(is_local, structured_result(x, y)[c], cast<int>(input(x, y, c)) * 257);
    }
    Expr powered[3];
    for (int c = 0; c < 3; ++c) {
      const Expr column = clamp(value[c] >> 8, 0, 255);
      powered[c] = Mix(power_curve(column, c), power_curve(column + 1, c), cast<float>(value[c] & 255));
    }
    const Expr mean = cast<uint32_t>(value[0] + value[1] + value[2]) / 3, tint = cast<uint32_t>(tint_weight());
    const Expr colour16 = cast<float>(cast<int>(Div65535(65535 * tint + (65535 - tint) * mean)));
    const Expr grey = (powered[1] + powered[0] + powered[2]) * (1 / 3.0f);
    std::vector<Expr> result;
    for (int c = 0; c < 3; ++c) {
      const Expr tinted = grey * (1.0f - colour16 * k65535) + powered[c] * colour16 * k65535;
      result.push_back(cast<uint8_t>(cast<int>(tinted * 255.0f + 0.5f)));
    }
    tinted_result(x, y) = Tuple(result);
  }

  void Schedule() {
    const auto tail = TailStrategy::GuardWithIf;
    const Var xo("xo"), group("group");
    shares.compute_root().bound(side, 0, 2).vectorize(side);
    shares.update()
        .split(tile_x, group, tile_x, 4, tail)
        .reorder(side, tile_x, pixel_.x, pixel_.y, group, tile_y)
        .vectorize(side)
        .unroll(tile_x)
        .fuse(group, tile_y, group)
        .parallel(group);
    tone.compute_at(shares, pixel_.y).vectorize(x, 8, tail);
    histogram.compute_root();
    peak.compute_root();
    weight.compute_root();
    weights.compute_root();
    means.compute_root();
    histogram_ratio.compute_root();

    histogram_interpolated.compute_at(output, y);

    structure_curve.compute_root().vectorize(x, 8, tail).parallel(y, 16, tail);
    curve_base.compute_root();
    fill_light_curve.compute_root().vectorize(x, 8, tail).parallel(y, 16, tail);
    log_of_channel.compute_root().vectorize(x, 8, tail);
    warmth_exponent.compute_root();
    tint_weight.compute_root();
    power_curve.compute_root().vectorize(x, 8, tail);

    output.bound(c, 0, 3);
    output.specialize(output.dim(0).extent() >= 8)
        .split(x, xo, x, 8)
        .reorder(x, c, xo, y)
        .vectorize(x)
        .unroll(c)
        .parallel(y);
    output.split(x, xo, x, 4).reorder(x, c, xo, y).vectorize(x).unroll(c).parallel(y);
    for (Func* stage : {&tinted_result, &structured_result, &added, &fill_light_mixed, &scurve}) {
      stage->compute_at(output, xo).vectorize(x, 8, tail);
    }
  }

  const Var side{"side"}, bin{"bin"}, tile_x{"tile_x"}, tile_y{"tile_y"};
  Expr width, height, fill_light, structure, warmth, has_fill_light, has_structure, is_local;
  Expr tile_size, last_tile_x, last_tile_y;
  RDom pixel_;
  Func lum16{"lum16"}, tone{"tone"}, shares{"shares"}, count{"count"}, peak{"peak"}, histogram{"histogram"};
  Func weight{"weight"}, weights{"weights"}, means{"means"}, histogram_ratio{"histogram_ratio"};
  Func histogram_interpolated{"histogram_interpolated"}, structure_curve{"structure_curve"};
  Func curve_base{"curve_base"}, fill_light_curve{"fill_light_curve"};
  Func log_of_channel{"log_of_channel"}, fill_light_mixed{"fill_light_mixed"}, structured_result{"structured_result"};
  Func warmth_exponent{"warmth_exponent"}, tint_weight{"tint_weight"}, power_curve{"power_curve"};
  Func tinted_result{"tinted_result"}, added{"added"}, scurve{"scurve"};
};
HALIDE_REGISTER_GENERATOR(StructureFilter, structure_filter)
