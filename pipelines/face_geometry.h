#pragma once

#include "pipelines/definition.h"

// Where faces and mouths lie. As members of definitions the structures also declare the arguments that tell; after
// Fit() the rest is known. Only what is inside an image of the size given counts.

// The edge of a box that a pipeline answers: a column or row of the image.
inline Expr BoxEdge(const Expr& at, const Expr& image_size) {
  return cast<int16_t>(clamp(cast<int>(at), 0, min(image_size - 1, 32767)));
}

inline Expr InsideImage(const Expr& at, const Expr& image_size) { return clamp(at, 0.0f, cast<float>(image_size - 1)); }

// A face: ellipses around the middle of its box, upright on the line between the eyes.
struct FaceEllipse {
  void Fit(const Expr& width, const Expr& height) {
    const Expr x1 = InsideImage(face_x1, width), x2 = InsideImage(face_x2, width);
    const Expr y1 = InsideImage(face_y1, height), y2 = InsideImage(face_y2, height);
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

// A mouth: an ellipse around the middle of its corners and lips, tilted with the line between the corners.
struct MouthEllipse {
  void Fit() {
    const Point center = Inside(mouth_center_x, mouth_center_y);
    const Point left = Inside(mouth_left_x, mouth_left_y), right = Inside(mouth_right_x, mouth_right_y);
    const Point upper = Inside(mouth_upper_x, mouth_upper_y), lower = Inside(mouth_lower_x, mouth_lower_y);
    center_x = (left.x + right.x) * 0.5f;
    center_y = (upper.y + lower.y) * 0.5f;
    along = max(max(Distance(left, center), Distance(right, center)) * 1.35f, 0.1f);
    across = max(max(Distance(upper, center), Distance(lower, center)) * 1.5f, 0.1f);
    const Expr width = Distance(left, right);
    cosine = (left.x - right.x) / width;
    sine = (left.y - right.y) / width;
  }

  GeneratorInput<int> input_height{"input_height"}, input_width{"input_width"};
  GeneratorInput<float> mouth_center_x{"mouth_center_x"}, mouth_center_y{"mouth_center_y"};
  GeneratorInput<float> mouth_left_x{"mouth_left_x"}, mouth_left_y{"mouth_left_y"};
  GeneratorInput<float> mouth_lower_x{"mouth_lower_x"}, mouth_lower_y{"mouth_lower_y"};
  GeneratorInput<float> mouth_right_x{"mouth_right_x"}, mouth_right_y{"mouth_right_y"};
  GeneratorInput<float> mouth_upper_x{"mouth_upper_x"}, mouth_upper_y{"mouth_upper_y"};

  Expr center_x, center_y;
  Expr along, across;  // half axes: along the line between the corners and across it
  Expr cosine, sine;   // of that line, from right to left

 private:
  struct Point {
    Expr x, y;
  };
  Point Inside(const Expr& x, const Expr& y) const {
    return {InsideImage(x, input_width), InsideImage(y, input_height)};
  }
  static Expr Distance(const Point& a, const Point& b) {
    return sqrt((a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y));
  }
};
