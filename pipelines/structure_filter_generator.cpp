#include "pipelines/definition.h"

// Brings out local contrast where the structure mask lets it, lights up (or dims) what is dark among its surroundings,
// and warms (or cools) the colours. Strengths run from -1 to 1.
//
// Contrast and light compare a pixel with its local level: the mean of those tones around it that are like its own.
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
    const Expr diagonal = sqrt(
        cast<float>(cast<int64_t>(input.width()) * input.width() + cast<int64_t>(input.height()) * input.height()));
    tile_size = max(cast<int>(diagonal * 0.05f + 0.5f), 1);
    last_tile_x = (input.width() - 1) / tile_size;
    last_row = max(input.height() - 1, 0);
    last_tile_y = (input.height() - 1) / tile_size;

    // What lies beyond the edge repeats it. "likely" gives the ends of rows a loop of their own.
    const Expr column = min(likely(x), max(input.width() - 1, 0)), row = min(y, last_row);
    const auto channel = [&](int c) { return cast<uint32_t>(input(column, row, c)); };
    lum16(x, y) = cast<uint16_t>((channel(0) * 19595 + channel(1) * 38469 + channel(2) * 7471 + 128) / 255);
    lum_row(x, y) = lum16(x, y);

    DefineHistogramRatio();
    DefineStructureCurve();
    Func histogram_interpolated = HistogramInterpolated(lum_row);
    DefineFillLight(histogram_interpolated);
    DefineStructure(histogram_interpolated);
    DefineWarmth();

    // Each row in many short loops, so that the processor works on several vectors at once. 12 megapixels on one core:
    // 190 ms with all strengths, 115 ms with structure alone, 35 ms with warmth alone. In full quality 300 ms more.
    output.bound(c, 0, 3).reorder(x, c, y).parallel(y);
    histogram_interpolated.compute_at(output, y);
    for (Func* stage : {&lum_row, &lit_tone, &correction, &fill_light_mixed, &added_structure, &luminance_change,
                        &structured_result, &warmth_powered, &tint}) {
      stage->compute_at(output, y).vectorize(x, 16, kTail);
    }
    VectorizeRows(output, 4, 8);
  }

 private:
  static constexpr TailStrategy kTail = TailStrategy::GuardWithIf;
  static constexpr float k255 = 1 / 255.0f, k65535 = 1 / 65535.0f;
  static constexpr int kBins = 64;

  // Neither 0 nor NaN. Told from the bits: Halide skips what hangs on a condition only if that has no floats.
  static Expr HasEffect(const Expr& strength) {
    return (reinterpret<uint32_t>(strength) & 0x7FFFFFFF) - 1 < 0x7F800000;
  }
  static Expr Clamped(const Expr& strength) { return clamp(ZeroIfNan(strength), -1.0f, 1.0f); }

  // Tables hold every 256th of 65536 values. These lie between two entries; part, 0 to 255, is that of the second.
  static Expr Mix(const Expr& first, const Expr& second, const Expr& part) {
    return second * part * k255 + (1.0f - part * k255) * first;
  }
  static Expr Div65535(const Expr& value) {  // rounded
    const Expr rounded = value + 32768;
    return (rounded + (rounded >> 16)) >> 16;
  }
  static Expr Mix16(const Expr& first, const Expr& second, const Expr& part) {
    return Div65535(second * (part * 257) + first * (65535 - part * 257));
  }

  // For each tone in each tile the mean of the tones there that are like it. Tones are counted in 64 bins.
  void DefineHistogramRatio() {
    // A pixel counts for the two bins around its tone. The sums of both sides are kept apart up to the end.
    const Var side("side");
    Func in_bins("in_bins"), tone("tone"), shares("shares");
    Func hist_sum("hist_sum"), hist_max("hist_max"), hist_norm("hist_norm");
    const RDom pixel(0, tile_size, 0, tile_size);
    in_bins(x, y) = lum16(x, y) * ((kBins - 1) / 65535.0f);
    tone(x, y) = Tuple(cast<int>(in_bins(x, y)), in_bins(x, y) - floor(in_bins(x, y)));
    const FuncRef at = tone(tile_x * tile_size + pixel.x, tile_y * tile_size + pixel.y);
    const Expr lower_bin = at[0] % kBins, upper_share = at[1];
    shares(side, bin, tile_x, tile_y) = 0.0f;
    shares(side, lower_bin, tile_x, tile_y) = shares(side, lower_bin, tile_x, tile_y) +
                                              select(side == 0, -upper_share, upper_share) +
                                              select(side == 0, 1.0f, 0.0f);
    hist_sum(bin, tile_x, tile_y) =
        select(bin == 0, 0.0f, shares(1, max(bin - 1, 0), tile_x, tile_y)) + shares(0, bin, tile_x, tile_y);

    const RDom all(0, kBins);
    hist_max(tile_x, tile_y) = 0.0f;
    hist_max(tile_x, tile_y) = max(hist_max(tile_x, tile_y), hist_sum(all, tile_x, tile_y));
    const Expr norm = sqrt(hist_sum(bin, tile_x, tile_y)) * (254 / 255.0f) / sqrt(hist_max(tile_x, tile_y));
    hist_norm(bin, tile_x, tile_y) = cast<int>(norm * 255.0f + 1.5f) * k255;

    // The histogram and its product with the tones, blurred along the bins.
    Func bin_blur_weights("bin_blur_weights"), weight_sum("weight_sum"), blurred("ColumnBlur1_blurred_histogram");
    const RDom offset(-17, 35);
    const Expr nearest = clamp(bin + offset, 0, kBins - 1), inside = nearest == bin + offset;
    bin_blur_weights(x) = ExpBySteps(x * x * -0.0144434040f);
    weight_sum(bin) = 0.0f;
    weight_sum(bin) += select(inside, bin_blur_weights(offset), 0.0f);
    const Expr counted = hist_norm(nearest, tile_x, tile_y);
    const auto weighted = [&](const Expr& value) { return select(inside, bin_blur_weights(offset) * value, 0.0f); };
    blurred(bin, tile_x, tile_y) = Tuple(0.0f, 0.0f);
    blurred(bin, tile_x, tile_y) =
        Tuple(blurred(bin, tile_x, tile_y)[0] + weighted(counted),
              blurred(bin, tile_x, tile_y)[1] + weighted(counted * ((nearest + 0.5f) / kBins)));
    const Expr blurred_count = blurred(bin, tile_x, tile_y)[0] / weight_sum(bin);
    const Expr blurred_product = blurred(bin, tile_x, tile_y)[1] / weight_sum(bin);
    histogram_ratio(bin, tile_x, tile_y) = clamp(blurred_product / (blurred_count + 0.00001f), 0.0f, 1.0f);

    // Counting takes the time. Four tiles at once, for each has to wait for its last sum.
    const Var group("group");
    shares.compute_root().bound(side, 0, 2).vectorize(side);
    shares.update()
        .split(tile_x, group, tile_x, 4, kTail)
        .reorder(side, tile_x, pixel.x, pixel.y, group, tile_y)
        .vectorize(side)
        .unroll(tile_x)
        .fuse(group, tile_y, group)
        .parallel(group);
    for (Func* stage : {&in_bins, &tone}) stage->compute_at(shares, pixel.y).vectorize(x, 8, kTail);
    bin_blur_weights.compute_root();
    weight_sum.compute_root();
    histogram_ratio.compute_root().parallel(tile_y).vectorize(bin, 8);
    hist_max.compute_at(histogram_ratio, tile_x);
    hist_norm.compute_at(histogram_ratio, tile_x).vectorize(bin, 8);
    blurred.compute_at(histogram_ratio, tile_x).vectorize(bin, 8).update().reorder(bin, offset).vectorize(bin, 8);
  }

  // The local level: what the nine tiles around a pixel tell of its tone, the nearer the more. They are summed up in
  // one vector for each pixel: fetching them for a vector of pixels takes much longer.
  Func HistogramInterpolated(const Func& lum) {
    const Var neighbour("neighbour"), in_tile("in_tile");  // 0 to 7 lie around the pixel's own tile, 8
    const Expr position = select(neighbour == 8, 4, neighbour > 3, neighbour + 1, neighbour);
    const Expr dx = position % 3 - 1, dy = position / 3 - 1;
    const Expr tile_row = min(y, last_row) / tile_size;

    Func nearness("histogram_interpolate_kernel_raw"), nearness_sum("nearness_sum");
    const Expr middle = tile_size * 0.5f;
    const Expr i = in_tile - dx * tile_size - middle, j = y - (tile_row + dy) * tile_size - middle;
    const Expr distance = (j * j + i * i) / cast<float>(tile_size * tile_size);  // squared, in tiles
    const Expr falling = ((distance * -0.105302788f + 0.656415045f) * distance - 1.38828290f) * distance + 1.0f;
    nearness(neighbour, in_tile, y) = select(distance < 2.25f, falling, 0.0f);
    nearness_sum(in_tile, y) = 0.0f;
    nearness_sum(in_tile, y) += nearness(RDom(0, 9), in_tile, y);

    // Between the bin nearest to the tone and the one below, or beyond. The first entry stands for the one below bin 0.
    Func ratios("ratios"), bins("bins");
    ratios(neighbour, bin, tile_x, tile_y) =
        histogram_ratio(max(bin - 1, 0), clamp(tile_x + dx, 0, last_tile_x), clamp(tile_y + dy, 0, last_tile_y));
    const Expr tone = lum(x, y) * ((kBins - 1) / 65535.0f), nearest = cast<int>(floor(tone + 0.5f));
    bins(x, y) = Tuple(nearest, tone - max(nearest - 1, 0));
    const FuncRef at = bins(tile_x * tile_size + in_tile, y);
    const auto term = [&](const Expr& neighbour) {
      return nearness(neighbour, in_tile, y) * (ratios(neighbour, at[0] + 1, tile_x, tile_row) * at[1] +
                                                ratios(neighbour, at[0], tile_x, tile_row) * (1.0f - at[1]));
    };
    Func eight("eight"), four("four"), two("two"), level_sum("level_sum");
    eight(neighbour, in_tile, tile_x, y) = term(neighbour);
    const auto half = [&](const Func& terms, const Expr& neighbour, int count) {
      return terms(neighbour, in_tile, tile_x, y) + terms(neighbour + count, in_tile, tile_x, y);
    };
    four(neighbour, in_tile, tile_x, y) = half(eight, neighbour, 4);
    two(neighbour, in_tile, tile_x, y) = half(four, neighbour, 2);
    level_sum(in_tile, tile_x, y) = half(two, 0, 1) + term(8);

    // Whole vectors: the last of a tile reaches into the next one, which comes later.
    Func histogram_interpolated("histogram_interpolated");
    const RDom r(0, 8, 0, (tile_size + 7) / 8, 0, last_tile_x + 1);
    const Expr pixel = r.y * 8 + r.x;
    histogram_interpolated(x, y) = undef<float>();
    histogram_interpolated(r.z * tile_size + pixel, y) = level_sum(pixel, r.z, y) / nearness_sum(pixel, y);
    histogram_interpolated.update().allow_race_conditions().vectorize(r.x);

    ratios.compute_root().bound(neighbour, 0, 9).parallel(tile_y);
    nearness.compute_at(histogram_interpolated, y).bound(neighbour, 0, 9).vectorize(in_tile, 8, kTail);
    nearness_sum.compute_at(histogram_interpolated, y);
    bins.compute_at(histogram_interpolated, y).vectorize(x, 8, kTail);
    level_sum.store_at(histogram_interpolated, y).compute_at(histogram_interpolated, r.z);
    eight.compute_at(level_sum, in_tile).bound(neighbour, 0, 8).vectorize(neighbour);
    four.compute_at(level_sum, in_tile).bound(neighbour, 0, 4).vectorize(neighbour);
    two.compute_at(level_sum, in_tile).bound(neighbour, 0, 2).vectorize(neighbour);
    return histogram_interpolated;
  }

  // An S through the local level (the row): tones below it get darker, those above it lighter. Each entry holds its
  // neighbours too, so that one look finds all four corners of a cell.
  void DefineStructureCurve() {
    constexpr float kMargin = 1.025f - 1;
    Func curve("curve");
    const Expr level = y * 256 * (1.05f / 65535), value = x * 256 * k65535;
    const Expr above = 1.025f - level, pivot = level - kMargin;
    const Expr power = 2.0f - ExpBySteps(above * above * -82.0f) - ExpBySteps(pivot * pivot * -82.0f);
    const auto raised = [&](const Expr& base) {
      return select(base <= 0.0f, 0.0f, ExpBySteps(power * LogBySteps(base) * 2.0f));
    };
    const Expr darker = pivot * raised(value / pivot);
    const Expr lighter = level + above * (1.0f - raised(1.0f - (value - level + kMargin) / above)) - kMargin;
    curve(x, y) = cast<uint16_t>(cast<int>(select(pivot > value, darker, lighter) * 65535.0f + 0.5f));
    const auto corner = [&](int dx, int dy) { return cast<uint64_t>(curve(x + dx, y + dy)) << (dy * 32 + dx * 16); };
    structure_curve(x, y) = corner(0, 0) | corner(1, 0) | corner(0, 1) | corner(1, 1);

    const Var strip("strip");
    structure_curve.compute_root().split(y, strip, y, 32, kTail).parallel(strip).vectorize(x, 8, kTail);
    curve.compute_at(structure_curve, strip).vectorize(x, 8, kTail);
  }

  // The luminance that the curve of its local level makes of a pixel's, out of 65535.
  Expr StrucClamped(const Func& histogram_interpolated, const Func& lum) {
    const Expr level = cast<int>(histogram_interpolated(x, y) * 65535.0f + 0.5f), luminance = cast<int>(lum(x, y));
    const Expr corners = structure_curve(luminance >> 8, (level >> 8) % 256);
    const Expr above = cast<uint32_t>(corners), below = cast<uint32_t>(corners >> 32);
    const Expr row_part = cast<uint32_t>(level & 255), column_part = cast<uint32_t>(luminance & 255);
    return cast<int>(
        Mix16(Mix16(above & 65535, below & 65535, row_part), Mix16(above >> 16, below >> 16, row_part), column_part));
  }

  // Gives every difference between neighbours the direction that it has in the input and a size between fixed multiples
  // of that one, as near to the data's as these allow. For every line along x or y this solves
  //   (I + strictness D'D) fixed = data + strictness D' differences
  // where D takes the differences between neighbours.
  Func FixGradients(const Func& data, const Var& along, const std::string& pass) {
    const bool in_rows = along.same_as(x);
    const Var across = in_rows ? y : x;
    const Expr size = in_rows ? input.width() : input.height();
    const auto at = [&](const Func& f, const Expr& i) { return in_rows ? f(i, y) : f(x, i); };
    const auto change = [&](const Func& f) {
      const auto value = [&](const Expr& i) { return cast<float>(at(f, clamp(i, 0, size - 1))); };
      return value(along) - value(along - 1);
    };
    Func difference(pass + "_Gx"), solution(pass + "_rhs"), pivot(pass + "_diag"), fixed(pass + "_result");
    const Expr input_change = change(lum16), input_size = abs(input_change * k65535);
    const Expr most = min(input_size * 15.0f, 1.0f), least = min(min(input_size * 1.5f, most), 20 / 255.0f);
    difference(x, y) = select(input_change < 0.0f, -1.0f, 1.0f) * max(min(abs(change(data)), most), least);

    const Expr strictness = select(Clamped(structure_strength) > 0.0f, 10.0f, 0.0f), end = 1.0f + strictness;
    const RDom next(1, size - 1), previous(0, size - 1);
    pivot(x) = select(x == 0 || x == size - 1, end, strictness + end);
    pivot(next) -= strictness * strictness / pivot(next - 1);
    solution(x, y) = data(x, y) + strictness * (difference(x, y) - at(difference, along + 1));
    at(solution, next) += strictness * at(solution, next - 1) / pivot(next - 1);
    const Expr i = size - 2 - previous;
    at(solution, i) += strictness * at(solution, i + 1) / pivot(i + 1);
    fixed(x, y) = clamp(solution(x, y) / pivot(along), 0.0f, 1.0f);

    // 16 lines side by side.
    const Var strip("strip");
    pivot.compute_root();
    fixed.compute_root().split(across, strip, across, 16, kTail).reorder(across, along, strip).parallel(strip);
    fixed.vectorize(across, 8, kTail);
    difference.compute_at(fixed, strip).vectorize(x, 8, kTail);
    solution.compute_at(fixed, strip).reorder_storage(across, along);
    solution.reorder(across, along).vectorize(across, 8, kTail);
    solution.update(0).reorder(across, next).vectorize(across, 8, kTail);
    solution.update(1).reorder(across, previous).vectorize(across, 8, kTail);
    return fixed;
  }

  void DefineFillLight(const Func& histogram_interpolated) {
    // The curve of a local level (every 256th has a row) is a line through (level, 1 - m).
    const Expr strength = Clamped(fill_light_strength);
    Func m("m"), fill_light_curve("fill_light_curve");
    const auto level16 = [](const Expr& row) { return cast<float>(row * 256); };
    const Expr level = level16(x) * k65535;
    const Expr hill = PowBySteps((1.0f - cos(level16(x) * (3.1415f / 65535))) * 0.5f, 0.4f) + 1.0f;
    const Expr dark = 1.0f / (level16(x) * level * (800 / 65535.0f) + 1.0f);
    m(x) = clamp((1.0f - level) * (abs(strength) * ((dark + hill) * 0.5f - 1.0f) + 1.0f), 0.0f, 1.0f);
    const auto slope = [&](const Expr& row) { return (1.0f - m(row)) / (level16(row) * k65535 + 1e-6f); };
    fill_light_curve(x) = Tuple(m(x), slope(x), m(x + 1), slope(x + 1));
    m.compute_root();
    fill_light_curve.compute_root();

    const Expr local = cast<int>(histogram_interpolated(x, y) * 65535.0f + 0.5f), lum = cast<int>(lum_row(x, y));
    const Expr row = (local >> 8) % 256, column = lum >> 8;
    const FuncRef line = fill_light_curve(row);
    const auto in_column = [&](const Expr& column) {
      const Expr value = cast<float>(column * 256);
      const auto in_row = [&](const Expr& row, const Expr& m, const Expr& slope) {
        const Expr lit = (value - level16(row)) * k65535 * slope - m + 1.0f;
        return select(strength < 0.0f, value * (2 / 65535.0f) - lit, lit);
      };
      return Mix(in_row(row, line[0], line[1]), in_row(row + 1, line[2], line[3]), cast<float>(local & 255));
    };
    const Expr lit = Mix(in_column(column), in_column(column + 1), cast<float>(lum & 255));

    const Expr luminance = lum * k65535;
    lit_tone(x, y) = Tuple(lit, LogBySteps(lit), LogBySteps(luminance));

    // Keeps the light off dark surroundings, and off what is much lighter than they are.
    const Expr distance = lum * (28.125f / 65535) - histogram_interpolated(x, y) * 60.0f;
    correction(x, y) = 1.0f / (1.0f + ExpBySteps(distance + 4.0f));

    // The mean of a colour with all channels scaled and one with all raised to a power.
    const FuncRef tone = lit_tone(x, y);
    Func log_of_channel("log_of_channel");
    log_of_channel(x) = LogBySteps(x * k255);
    log_of_channel.compute_root().vectorize(x, 8);
    const Expr value = input(x, y, c) * k255, scaled = tone[0] * input(x, y, c) * k255;
    const Expr powered =
        select(tone[0] == 0.0f, 0.0f, ExpBySteps(tone[1] * (log_of_channel(cast<int>(input(x, y, c))) / tone[2])));
    const Expr colour = select(lum > 65469, scaled, lum < 66, 0.0f, (scaled / luminance + powered) * 0.5f);
    fill_light_mixed(x, y, c) = value + (clamp(colour, 0.0f, 1.0f) - value) * abs(strength) *
                                            select(scurve_fill_light_correction, correction(x, y), 1.0f);
  }

  void DefineStructure(const Func& histogram_interpolated) {
    Func struc_clamped("struc_clamped"), level = HistogramInterpolated(lum16);
    struc_clamped(x, y) = StrucClamped(level, lum16) * k65535;
    struc_clamped.compute_root().vectorize(x, 8, kTail).parallel(y);
    level.compute_at(struc_clamped, y);
    Func fixed = struc_clamped;
    for (const std::string pass : {"Gradfix1", "Gradfix2"}) {
      fixed = FixGradients(FixGradients(fixed, x, pass + "h"), y, pass + "v");
    }

    const Expr strength = Clamped(structure_strength) * select(Clamped(structure_strength) < 0.0f, 0.5f, 1.0f);
    const Expr mask = structure_mask(x, y) * k255, lum = cast<float>(lum_row(x, y));
    const Expr detail = select(preview_quality, (StrucClamped(histogram_interpolated, lum_row) - lum) * k65535,
                               fixed(x, y) - lum * k65535);
    added_structure(x, y) = mask * strength * detail;

    const Expr has_fill_light = HasEffect(fill_light_strength), has_structure = HasEffect(structure_strength);
    const auto colour = [&](const Expr& c) {
      return select(has_fill_light, fill_light_mixed(x, y, c), input(x, y, c) * k255);
    };
    const Expr lum_fill_light_mixed = colour(1) * 0.587f + colour(0) * 0.299f + colour(2) * 0.114f;
    const Expr lum_struc = lum_fill_light_mixed + select(has_structure, added_structure(x, y), 0.0f);
    // Colours stay as strong as the room between black and white lets them.
    const auto room = [](const Expr& luminance) { return 0.275f - (luminance - 0.5f) * (luminance - 0.5f); };
    const Expr gain =
        min(room(lum_struc) * (mask * max(strength, 0.0f) * 0.2f + 1.0f) / room(lum_fill_light_mixed), 5.0f);
    luminance_change(x, y) = Tuple(lum_fill_light_mixed, lum_struc, gain);
    const FuncRef change = luminance_change(x, y);
    structured_result(x, y, c) =
        cast<uint16_t>(cast<int>(clamp(change[1] + change[2] * (colour(c) - change[0]), 0.0f, 1.0f) * 65535.0f + 0.5f));
    is_structured = has_fill_light || has_structure;
  }

  void DefineWarmth() {
    const Expr strength = Clamped(warmth_strength), t = strength * 0.1f + strength * 0.3f * abs(strength * 0.4f);
    const Expr most = max(t, 0.0f), red = t - most, green = t * 0.4f - most;
    Func warmth_exponent("warmth_exponent"), tint_weight("tint_weight"), power_curve("power_curve"), power("power");
    warmth_exponent(c) = ExpBySteps(red + green - most + (mux(c, {t, t * 0.4f, 0.0f}) - most) * -4.0f);
    tint_weight() =
        cast<uint32_t>(cast<int>(ExpBySteps(-sqrt(most * most + (red * red + green * green))) * 65535.0f + 0.5f));

    // Every 256th value to the power of its channel's exponent, which lies between two quarters.
    const Expr exponent = cast<int>(warmth_exponent(c) * (65535 / 64.0f) + 0.5f), part = (exponent & 255) * k255;
    const auto raised = [&](const Expr& quarters) {
      const Expr log = cast<float>(quarters * 256) * LogBySteps(x * 256 * k65535);
      return select(x == 0, 0.0f, ExpBySteps(log * (64 / 65535.0f)));
    };
    power(x, c) = part * raised((exponent >> 8) + 1) + (1.0f - part) * raised(exponent >> 8);
    power_curve(x, c) = Tuple(power(x, c), power(x + 1, c));

    const auto value = [&](const Expr& c) {
      return cast<int>(select(is_structured, structured_result(x, y, c), cast<uint16_t>(input(x, y, c)) * 257));
    };
    const FuncRef entry = power_curve(value(c) >> 8, c);
    warmth_powered(x, y, c) = Mix(entry[0], entry[1], cast<float>(value(c) & 255));

    // The dark lose part of the tint.
    const Expr mean = cast<uint32_t>(value(0) + value(1) + value(2)) / 3;
    const Expr weight = cast<float>(cast<int>(Div65535(65535 * tint_weight() + (65535 - tint_weight()) * mean)));
    const Expr grey = (warmth_powered(x, y, 1) + warmth_powered(x, y, 0) + warmth_powered(x, y, 2)) * (1 / 3.0f);
    tint(x, y) = Tuple(grey * (1.0f - weight * k65535), weight);
    const Expr tinted_result = tint(x, y)[0] + warmth_powered(x, y, c) * tint(x, y)[1] * k65535;
    output(x, y, c) = cast<uint8_t>(cast<int>(tinted_result * 255.0f + 0.5f));

    warmth_exponent.compute_root();
    tint_weight.compute_root();
    power.compute_root().vectorize(x, 8, kTail);
    power_curve.compute_root().vectorize(x, 8, kTail);
  }

  const Var bin{"bin"}, tile_x{"tile_x"}, tile_y{"tile_y"};
  Expr tile_size, last_tile_x, last_tile_y, last_row, is_structured;
  Func lum16{"lum16"}, lum_row{"lum_row"}, histogram_ratio{"histogram_ratio"}, structure_curve{"structure_curve"};
  Func lit_tone{"lit_tone"}, correction{"correction"}, fill_light_mixed{"fill_light_mixed"};
  Func added_structure{"added_structure"}, luminance_change{"luminance_change"};
  Func structured_result{"structured_result"}, warmth_powered{"warmth_powered"}, tint{"tint"};
};
HALIDE_REGISTER_GENERATOR(StructureFilter, structure_filter)
