#include "host/face_model/landmarks.h"

#include <cmath>
#include <cstdio>
#include <random>

#include "ebs_ObjectArr.h"
#include "editing/face_detection/mean_head.h"
#include "est_Svd.h"
#include "host/face_model/boosting.h"
#include "host/face_model/stored.h"
#include "vde_LandmarkSearch.h"
#include "vde_LandmarkerModule.h"
#include "vde_PoseEstimator.h"
#include "vpf_EigenShapeMap.h"
#include "vpf_LocalDetector.h"

namespace face_model {
namespace {

constexpr int kZoom = 2;         // of the window that is searched, against the training patches
constexpr int kPatchSide = 24;   // of what a feature sees around its landmark
constexpr int kSearchSide = 14;  // of the places that are tried

egp_SpatialGraph Head() {
  using namespace brisel_editing_face_detection;
  egp_SpatialGraph graph;
  for (int i = 0; i < kMainLandmarkCount; ++i) {
    egp_SpatialNode& node = graph.addNode();
    node.id = kMeanHead[i].id;
    node.position = {kMeanHead[i].x, kMeanHead[i].y, kMeanHead[i].z};
  }
  return graph;
}

Marks Mirrored(const Marks& marks) {
  constexpr size_t kOther[] = {1, 0, 2, 4, 3};
  Marks mirrored;
  for (size_t i = 0; i < kMarkedNodes.size(); ++i) {
    mirrored[i] = {kFaceSide - marks[kOther[i]].x, marks[kOther[i]].y};
  }
  return mirrored;
}

vde_LandmarkModel Model(const egp_SpatialGraph& mean_face) {
  vde_LandmarkModel model;
  model.refGraph = mean_face;
  for (const int id : kMarkedNodes)
    model.scanPositions.append(ets_xy(mean_face.node(mean_face.nodeIndex(id)).position));
  return model;
}

// What the features of the marked landmarks are to tell apart.
struct Examples {
  std::vector<Patches> there, beside;
};

// The mean face around the middle of a picture, a little off, as a finder would lay it over a face of that size.
egp_SpatialGraph Guess(const egp_SpatialGraph& mean_face, float middle, float enlargement, std::mt19937* random) {
  const float roll = Within(0.2f, random), size = (1 + Within(0.08f, random)) * enlargement / kZoom;
  const float cosine = size * std::cos(roll), sine = size * std::sin(roll);
  const ets_Float2DAlt to_picture({0, 0}, {cosine, -sine, sine, cosine});
  egp_SpatialGraph guess = mean_face;
  guess.map(to_picture);
  const ets_Float2DVec center = to_picture.apply({kZoom * kFaceSide / 2.0f, kZoom * kFaceSide / 2.0f});
  const float dx = Within(enlargement, random), dy = Within(enlargement, random);
  guess.translate({middle - center.x + dx, middle - center.y + dy, 0});
  return guess;
}

void AddPatch(const eim_ByteImage& window, float center_x, float center_y, Patches* patches) {
  const int left = int(std::lround(center_x - kPatchSide / 2.0f)), top = int(std::lround(center_y - kPatchSide / 2.0f));
  const bool is_within =
      left >= 0 && top >= 0 && left + kPatchSide <= window.width() && top + kPatchSide <= window.height();
  if (is_within) patches->Add(window.row(top) + left, window.width());
}

// Cuts the patches out of windows that the landmark search itself lays around a rough guess.
Examples Collect(const std::vector<Face>& faces, const std::vector<eim_ByteImage>& lookalikes,
                 const egp_SpatialGraph& mean_face) {
  constexpr int kVariants = 16, kBeside = 8;
  constexpr float kReach = (kPatchSide + kSearchSide) / 2.0f, kTooClose = 2.5f;
  const vde_LandmarkModel model = Model(mean_face);
  const std::vector<Patches> none(kMarkedNodes.size(), Patches(kPatchSide));
  Examples examples = {none, none};
  std::mt19937 random(11);
  vde_LandmarkSearch search;
  const auto look_at = [&](const eim_ByteImage& patch, const Marks* marks, bool is_mirrored) {
    Variant variant = InAnyLight(&random);
    variant.mirrored = is_mirrored;
    const int side = 50 + int(random() % 60), margin = side / 2;
    const float enlargement = float(side) / kFaceSide;
    const egp_SpatialGraph guess = Guess(mean_face, margin + side / 2.0f, enlargement, &random);
    search.open(model, Enlarged(patch, variant, side, margin), guess, {kReach, kReach});

    const ets_Float2DAlt to_model = egp_alt2D(guess, mean_face, ets_RIGID_MIRROR);
    const ets_Float2DVec to_window = ets_float2DVecDiff(search.predicted[0], model.scanPositions[0]);
    for (size_t k = 0; k < kMarkedNodes.size(); ++k) {
      ets_Float2DVec center = search.predicted[int32(k)];
      if (marks) {
        const ets_Float2DVec& mark = (*marks)[k];
        center = to_model.apply({margin + mark.x * enlargement, margin + mark.y * enlargement});
        center += to_window;
        AddPatch(search.window, center.x, center.y, &examples.there[k]);
      }
      for (int other = 0; other < kBeside; ++other) {
        const float dx = Within(kSearchSide * 0.8f, &random), dy = Within(kSearchSide * 0.8f, &random);
        if (!marks || std::hypot(dx, dy) > kTooClose) {
          AddPatch(search.window, center.x + dx, center.y + dy, &examples.beside[k]);
        }
      }
    }
  };
  for (const Face& face : faces) {
    const Marks mirrored = Mirrored(face.marks);
    for (int i = 0; i < kVariants; ++i) look_at(face.patch, i % 2 ? &mirrored : &face.marks, i % 2);
  }
  for (const eim_ByteImage& lookalike : lookalikes) look_at(lookalike, nullptr, false);
  return examples;
}

// The ways in which marked faces differ from the mean one.
vpf_EigenShapeMap Shapes(const std::vector<Face>& faces, const egp_SpatialGraph& mean_face) {
  constexpr int kShapes = 10;
  vpf_EigenShapeMap map;
  map.refGraph = mean_face;
  map.subDim = kShapes;
  const int size = 2 * mean_face.nodeCount();
  std::vector<ets_FloatVec> shapes;
  for (const Face& face : faces) {
    for (const Marks& marks : {face.marks, Mirrored(face.marks)}) {
      egp_SpatialGraph graph = GraphOf(marks);
      graph.map(egp_alt2D(graph, mean_face, ets_RIGID_MIRROR));
      ege_Cluster2D points = mean_face.cluster2D();
      points.map(egp_rbfMap2D(mean_face, graph, ets_RIGID_MIRROR, ege_RBF_LINEAR));
      ets_FloatVec& shape = shapes.emplace_back();
      for (const ets_Float2DVec& point : points) {
        shape.append(point.x);
        shape.append(point.y);
      }
    }
  }
  map.avg.size(size);
  for (int i = 0; i < size; ++i) {
    double sum = 0;
    for (const ets_FloatVec& shape : shapes) sum += shape[i];
    map.avg[i] = float(sum / double(shapes.size()));
  }
  ets_FloatMat covariance(size, size);
  for (int i = 0; i < size; ++i) {
    for (int k = 0; k < size; ++k) {
      double sum = 0;
      for (const ets_FloatVec& shape : shapes) sum += double(shape[i] - map.avg[i]) * (shape[k] - map.avg[k]);
      covariance[i][k] = float(sum / double(shapes.size()));
    }
  }
  ebs_FloatArr variances;
  est_symmetricEigen(covariance, variances, map.eigenMat, 0, kShapes, 0);
  return map;
}

}  // namespace

egp_SpatialGraph MeanFace(const std::vector<Face>& faces) {
  Marks mean = {};
  for (const Face& face : faces) {
    for (const Marks& marks : {face.marks, Mirrored(face.marks)}) {
      for (size_t i = 0; i < mean.size(); ++i) mean[i] += marks[i];
    }
  }
  for (ets_Float2DVec& point : mean) point *= 0.5f / float(faces.size());
  egp_SpatialGraph graph = Head();
  graph.map(egp_alt2D(graph, GraphOf(mean), ets_RIGID));
  return graph;
}

std::string TrainLandmarks(const std::vector<Face>& faces, const std::vector<eim_ByteImage>& lookalikes) {
  egp_SpatialGraph mean_face = MeanFace(faces);
  mean_face.scale(kZoom, {}, egp_SpatialGraph(mean_face));
  const Examples examples = Collect(faces, lookalikes, mean_face);
  ebs_ObjectArr features;
  std::string nodes;
  for (size_t i = 0; i < kMarkedNodes.size(); ++i) {
    Booster booster(kPatchSide, 4000, uint32_t(i));
    booster.AddStage(examples.there[i], examples.beside[i], 60, Patches(kPatchSide), 0);
    // A doubt makes few places count, but not so few that chance decides.
    constexpr float kCertainty = 20, kDoubt = -1.7f;
    features.append() = booster.Sum(kCertainty, kDoubt);
    const ets_Float3DVec& place = mean_face.node(mean_face.nodeIndex(kMarkedNodes[i])).position;
    char line[80];
    std::snprintf(line, sizeof line, "\"f\" \"%i\" \"\" ( %.3f, %.3f )\n", kMarkedNodes[i], double(place.x),
                  double(place.y));
    nodes += line;
  }

  vde_LinearPoseEstimator pose;
  pose.refGraph = Head();
  const std::string size = std::to_string(kPatchSide), search = std::to_string(kSearchSide);
  const std::string detector =
      "vpf_LocalDetector 1.03 patch width = " + size + " patch height = " + size + " scan width = " + search +
      " scan height = " + search +
      " interpolated warping = true warp scale threshold = 2 ref graph = " + Reference(mean_face) +
      " feature arr = " + Reference(features) +
      " outlier distance = 6 shape map = " + Reference(Shapes(faces, mean_face)) +
      " nodes = " + std::to_string(kMarkedNodes.size()) + "\n" + nodes +
      " weighted position = true reset undetected positions = true keep input nodes = false"
      " compact features = false min contrast = 0 ref pose = ( 0, 0, 0 )";
  // The editor acts on faces from a confidence of 0.2 on. What has less than about four of the five landmarks in their
  // places mostly is none: so the fewest mistakes are made on ./photos choose.
  return Stored<vde_LandmarkerModule>(
      "vde_LandmarkerModule epi_Module version = 2.01 module id = 0 process approved only = false 1.03 {"
      " allow color = false local detector = ebs_ObjectRef to " +
      detector + " pose estimator = " + Reference(pose) +
      " conf map = ebs_ObjectRef to vop_LinInterpSclOp 1.00 size = 3 0 --> 0 0.74 --> 0.2 1 --> 1 }");
}

}  // namespace face_model
