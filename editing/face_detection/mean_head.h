#pragma once

namespace brisel_editing_face_detection {

// Landmarks of a mean head by their ids, seen from the front: x to the right, y down, z away from the viewer. The unit
// is half the distance between the eyes.
struct HeadLandmark {
  int id;
  float x, y, z;
};
constexpr HeadLandmark kMeanHead[] = {
    {0, -1, -0.9704f, -0.1984f},
    {1, 1, -0.9704f, -0.1984f},
    {2, -1.6557f, -1.4325f, -0.0306f},
    {3, -0.5152f, -1.4235f, -0.6225f},
    {4, 0.5152f, -1.4235f, -0.6225f},
    {5, 1.6557f, -1.4325f, -0.0306f},
    {6, 0, -1.0404f, -0.6474f},
    {9, 0, 0.1801f, -1.2607f},
    {10, 0, 0.973f, -0.756f},
    {11, 0, 1.5332f, -0.6056f},
    {12, -0.775f, 1.2143f, -0.2015f},
    {13, 0.775f, 1.2143f, -0.2015f},
    {45, 0, 1.2112f, -0.5823f},
    // Those behind it are no main landmarks.
    {240, -2.2349f, 0.0892f, 2.2298f},
    {241, 2.2336f, 0.0892f, 2.2298f},
    {304, -1, -0.9704f, -0.1984f},
    {305, 1, -0.9704f, -0.1984f},
};
constexpr int kMainLandmarkCount = 13;

}  // namespace brisel_editing_face_detection
