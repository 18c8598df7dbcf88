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

  // Neither almost black nor almost white, and inside an ellipse in the chroma plane. It reaches into the greys, which
  // an upper limit for cb_minus_cr must keep out.
  Expr IsLikely() const { return distance <= 640000.0f && cb_minus_cr >= -100.0f && luma >= 20 && luma <= 245; }

  Expr luma, cb_minus_cr;

 private:
  // n / (2^24 - 1), exactly, as a signed number.
  static Expr Quotient(const Expr& n) { return cast<int>((n + 1 + (n >> 24)) >> 24); }

  Expr distance;
};
