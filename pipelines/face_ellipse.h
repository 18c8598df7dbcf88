#pragma once

#include "pipelines/definition.h"

// Where a face lies: inside ellipses around the middle of its box, which stand upright on the line between the eyes. As
// a member of a definition it also declares the arguments that tell.
struct FaceEllipse {
  // Only the part of the box inside an image of this size counts.
  void Fit(const Expr& width, const Expr& height) {
    const auto inside = [](const Expr& at, const Expr& size) { return clamp(at, 0.0f, cast<float>(size - 1)); };
    const Expr x1 = inside(face_x1, width), x2 = inside(face_x2, width);
    const Expr y1 = inside(face_y1, height), y2 = inside(face_y2, height);
    center_x = (x1 + x2) * 0.5f;
    center_y = (y1 + y2) * 0.5f;
    radius = sqrt(((x2 - x1) * ((x2 - x1) * 0.5f) + (y2 - y1) * ((y2 - y1) * 0.5f)) * 0.5f);

    const Expr eyes_x = right_eye_x - left_eye_x, eyes_y = left_eye_y - right_eye_y;
    const Expr distance = sqrt(eyes_x * eyes_x + eyes_y * eyes_y);
    cosine = eyes_x / distance;
    sine = eyes_y / distance;
  }

  GeneratorInput<float> face_x1{"face_x1"}, face_x2{"face_x2"}, face_y1{"face_y1"}, face_y2{"face_y2"};
  GeneratorInput<float> left_eye_x{"left_eye_x"}, left_eye_y{"left_eye_y"};
  GeneratorInput<float> right_eye_x{"right_eye_x"}, right_eye_y{"right_eye_y"};

  Expr center_x, center_y;
  Expr radius;        // half the diagonal of the box
  Expr cosine, sine;  // of the line between the eyes
};
