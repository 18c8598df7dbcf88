#pragma once

#include "pipelines/definition.h"

// The colour of a pixel as the definitions that look for skin see it.
struct SkinColor {
  SkinColor(const Expr& red, const Expr& green, const Expr& blue) {
    const Expr r = 257 * cast<uint32_t>(red), g = 257 * cast<uint32_t>(green), b = 257 * cast<uint32_t>(blue);
    const Expr cb = cast<float>(Quotient(2147450879 + 32768 * b - 11075 * r - 21692 * g));
    const Expr cr = cast<float>(Quotient(2147450879 + 32768 * r - 27459 * g - 5308 * b));
    luma = Quotient(19595 * r + 38469 * g + 7471 * b + 32767);
    cb_minus_cr = cb - cr;

    const float sine = 0.7193398f, cosine = 0.6946584f;  // of 46 degrees
    const Expr u = cb * cosine + cr * sine - 183.86554f;
    const Expr v = cb * sine - cr * cosine + 39.930702f;
    distance = v * v * 400.0f + u * u * 1600.0f;
  }

  // Neither almost black nor almost white, and inside an ellipse in the chroma plane. That comes close to grey, so
  // users set a limit of their own below which cb_minus_cr must lie.
  Expr IsLikely() const { return distance <= 640000.0f && cb_minus_cr >= -100.0f && luma >= 20 && luma <= 245; }

  Expr luma, cb_minus_cr;

 private:
  // n / (2^24 - 1), exactly, as a signed number.
  static Expr Quotient(const Expr& n) { return cast<int>((n + 1 + (n >> 24)) >> 24); }

  Expr distance;
};

// The colour of a pixel as people see it. Dark colours count as less saturated than they are by the numbers.
struct PerceptualHsv {
  // From channels between 0 and 1. Their differences are given apart, because the definitions round them differently.
  PerceptualHsv(const Expr& red, const Expr& green, const Expr& blue, const Expr& green_minus_blue,
                const Expr& blue_minus_red, const Expr& red_minus_green)
      : value(max(red, green, blue)) {
    const Expr chroma = value - min(red, green, blue);
    const Expr is_red = value == red, is_green = value == green;
    const Expr difference = select(is_red, green_minus_blue, is_green, blue_minus_red, red_minus_green);
    const Expr start = select(is_red, 0.0f, is_green, 2.0f, 4.0f);
    const Expr sixths = select(chroma <= 0.0f, 0.0f, difference / chroma + start);
    hue = sixths * 0.33333334f - select(sixths >= 3.0f, 2.0f, 0.0f);

    const Expr brightness = min(value + value, 1.0f);
    saturation = select(value < 1e-6f, 0.0f, (1.0f - brightness) * chroma + brightness * chroma / value);
  }

  Expr hue;  // in units of 180 degrees, from -1 to 1; red is 0, green above it
  Expr saturation, value;
};
