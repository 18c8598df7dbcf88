#include "host/face_model/finder.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numeric>
#include <random>

#include "ets_Float2DAlt.h"
#include "host/face_model/boosting.h"
#include "host/face_model/parallel.h"
#include "host/face_model/photo.h"
#include "host/face_model/stored.h"
#include "host/face_model/variant.h"
#include "vfr_Image.h"
#include "vfr_VdeFaceFinder.h"
#include "vpf_SatDetector.h"

namespace face_model {
namespace {

constexpr int kSide = 24;  // of the window that the detector moves
constexpr float kMinContrast = 6;
constexpr float kMinScale = 2.2f;  // about where the editor starts to search

// Where no window shows a face, up to a scale.
struct Scene {
  eim_ByteImage picture;
  float max_scale = -1;
};

vpf_SatScanner Scanner() {
  vpf_SatScanner scanner;
  scanner.patchWidth = scanner.patchHeight = kSide;
  scanner.borderWidth = 0;
  scanner.borderHeight = 0;
  scanner.maxScale = -1;
  return scanner;
}

std::vector<Scene> Scenes(const std::vector<Face>& faces, const std::vector<eim_ByteImage>& background,
                          const std::vector<std::string>& photos) {
  std::vector<Scene> scenes(photos.size());
  ForEach(photos.size(), [&](size_t i) { scenes[i].picture = Grey(ReadPhoto(photos[i])); });
  // Parts of faces are no faces.
  for (const Face& face : faces) scenes.push_back({Enlarged(face.patch, {}, 200, 0), 4.8f});
  for (const eim_ByteImage& patch : background) scenes.push_back({Enlarged(patch, {}, 200, 0), -1});
  return scenes;
}

// Windows of a scene that the cascade takes for faces: an even choice of so many. Each seed shows other windows, since
// it turns the scene and sets the first scale.
Patches MistakesIn(const Scene& scene, const vpf_RectFeature& cascade, size_t limit, uint32_t seed) {
  std::mt19937 random(seed);
  constexpr float kMinDeviation = kSide * kSide * kMinContrast;
  const vpf_RectFeature feature = cascade;  // remembers its layout, so each thread takes its own
  vpf_SatScanner scanner = Scanner();
  scanner.maxScale = scene.max_scale;
  scanner.minScale = kMinScale * (1 + float(random() % 100) / 1000);
  eim_ByteImage picture;
  vfr_rotateImage(scene.picture, picture, Within(float(M_PI), &random));
  scanner.assign(picture, {});
  std::vector<std::vector<uint8_t>> windows;
  size_t seen = 0;
  do {
    scanner.scan({&feature}, kMinDeviation * kMinDeviation, [&](size_t, float activity) {
      if (activity < 0) return;
      const size_t place = seen++ < limit ? windows.size() : random() % seen;
      if (place >= limit) return;
      if (place == windows.size()) windows.emplace_back();
      std::vector<uint8_t>& window = windows[place];
      window.clear();
      for (int y = 0; y < kSide; ++y) {
        const uint8_t* const row = scanner.pixels() + y * scanner.workImage().width();
        window.insert(window.end(), row, row + kSide);
      }
    });
  } while (scanner.nextScale());
  Patches found(kSide);
  for (const std::vector<uint8_t>& window : windows) found.Add(window.data(), kSide);
  return found;
}

// Mistakes in scenes of all kinds. While there are many it takes few scenes to find enough, later each is seen often.
Patches Mistakes(const std::vector<Scene>& scenes, const vpf_RectFeature& cascade, size_t wanted, uint32_t seed) {
  constexpr size_t kOfEach = 25, kAtOnce = 60, kTimes = 7;
  std::vector<size_t> order(scenes.size() * kTimes);
  std::iota(order.begin(), order.end(), size_t(0));
  std::shuffle(order.begin(), order.end(), std::mt19937(seed));
  Patches all(kSide);
  for (size_t begin = 0; begin < order.size() && all.size() < wanted; begin += kAtOnce) {
    std::vector<Patches> found(std::min(kAtOnce, order.size() - begin), Patches(kSide));
    ForEach(found.size(), [&](size_t i) {
      found[i] = MistakesIn(scenes[order[begin + i] % scenes.size()], cascade, kOfEach, seed + uint32_t(begin + i));
    });
    for (const Patches& patches : found) all.Append(patches);
  }
  return all;
}

// Some faces get sunglasses, some come half into the shade.
eim_ByteImage Disguised(const Face& face, std::mt19937* random) {
  enum { kSunglasses, kShadeFromAbove, kShadeFromTheSide, kOften = 8 };
  const unsigned disguise = (*random)() % kOften;
  const float edge = kFaceSide * (0.45f + Within(0.2f, random)), shade = 0.5f + Within(0.25f, random);
  const auto light = [&](float x, float y) {
    const auto is_lens = [&](const ets_Float2DVec& eye) {
      return std::hypot((x - eye.x) / 3.4f, (y - eye.y) / 2.4f) < 1;
    };
    if (disguise == kSunglasses) return is_lens(face.marks[0]) || is_lens(face.marks[1]) ? 0.25f : 1;
    return (disguise == kShadeFromAbove && y < edge) || (disguise == kShadeFromTheSide && x < edge) ? shade : 1;
  };
  eim_ByteImage patch = face.patch;
  for (int y = 0; y < kFaceSide; ++y) {
    for (int x = 0; x < kFaceSide; ++x) patch.row(y)[x] = uint8_t(float(patch.row(y)[x]) * light(x + 0.5f, y + 0.5f));
  }
  return patch;
}

// Each face as the detector meets it in pictures: resampled from any size, a little beside its window.
Patches Windows(const std::vector<Face>& faces, int variants) {
  std::mt19937 random(7);
  Patches windows(kSide);
  vpf_SatScanner scanner = Scanner();
  constexpr int kMargin = 4;
  for (const Face& face : faces) {
    for (int i = 0; i < variants; ++i) {
      Variant variant;
      variant.roll = Within(0.17f, &random);
      variant.size = 1 + Within(0.07f, &random);
      variant.dx = Within(0.6f, &random);
      variant.dy = Within(0.6f, &random);
      variant.SetAnyLight(face.patch, &random);
      variant.width = 0.92f + Within(0.12f, &random);
      variant.mirrored = i % 2;
      const int side = int(kMinScale * kSide) + int(random() % (2 * kSide));
      const float scale = float(side) / kSide;
      scanner.assign(Enlarged(Disguised(face, &random), variant, side, int(std::ceil(kMargin * scale))), {});
      if (!scanner.goToPos({kMargin * scale, kMargin * scale, scale})) continue;
      windows.Add(scanner.pixels(), scanner.workImage().width());
    }
  }
  return windows;
}

// Close-ups of what the detector finds in scenes without faces.
std::vector<eim_ByteImage> Lookalikes(const std::vector<Scene>& scenes, vpf_SatSettings settings) {
  constexpr int kTurns = 24;
  settings.minDefScale = kMinScale;
  std::vector<std::vector<eim_ByteImage>> found(scenes.size());
  ForEach(scenes.size(), [&](size_t i) {
    if (scenes[i].max_scale > 0) return;  // shows parts of a face
    std::mt19937 random(uint32_t(i + 1));
    vpf_SatDetector detector;
    detector.setSettings(settings);
    eim_ByteImage picture;
    vde_DetInfoArr infos;
    for (int turn = 0; turn < kTurns; ++turn) {
      vfr_rotateImage(scenes[i].picture, picture, Within(float(M_PI), &random));
      detector.process(picture, infos);
      for (const vde_DetInfo& info : infos) {
        const float scale = kFaceSide / (kSide * info.uls.z);
        if (info.act > 0) {
          found[i].push_back(CloseUp(picture, {{-info.uls.x * scale, -info.uls.y * scale}, {scale, 0, 0, scale}}));
        }
      }
    }
  });
  std::vector<eim_ByteImage> lookalikes;
  for (const std::vector<eim_ByteImage>& close_ups : found) {
    lookalikes.insert(lookalikes.end(), close_ups.begin(), close_ups.end());
  }
  return lookalikes;
}

struct Cascades {
  vpf_RectFeature finder, generous;  // the other one has fewer stages, so that it finds many lookalikes
};

Cascades TrainCascades(const std::vector<Face>& faces, const std::vector<Scene>& scenes) {
  // Weak classifiers of the first stages, which see nearly all windows, and of each one after them.
  constexpr int kFirstStages[] = {4, 6, 10, 16, 24, 32, 40, 48, 56}, kLaterStage = 128;
  constexpr size_t kStages = 40, kGenerousStages = 22;
  constexpr size_t kOthers = 8000, kGroups = 5;
  constexpr float kLoss = 0.01f;
  constexpr float kCertainty = 50;  // brings the confidence of good faces close to 1
  std::vector<Patches> groups;
  for (size_t group = 0; group < kGroups; ++group) {
    std::vector<Face> members;
    for (size_t i = group; i < faces.size(); i += kGroups) members.push_back(faces[i]);
    groups.push_back(Windows(members, 24));
  }
  Booster booster(kSide, 12000, 1);
  Cascades cascades;
  Patches others(kSide);
  for (size_t stage = 0; stage < kStages; ++stage) {
    const vpf_RectFeature cascade = booster.Cascade();
    others.Keep([&](size_t i) { return others.Activity(cascade, i) >= 0; });
    const size_t left = others.size();
    if (left < kOthers) others.Append(Mistakes(scenes, cascade, kOthers - left, uint32_t(1000 * stage)));
    std::printf("stage %zu: %zu mistakes left, %zu new ones\n", stage + 1, left, others.size() - left);
    if (others.size() < 50) break;
    // Each stage learns from other faces than those that set its threshold.
    Patches learned(kSide);
    for (size_t group = 0; group < kGroups; ++group) {
      if (group != stage % kGroups) learned.Append(groups[group]);
    }
    const int classifiers = stage < std::size(kFirstStages) ? kFirstStages[stage] : kLaterStage;
    booster.AddStage(learned, others, classifiers, groups[stage % kGroups], kLoss);
    cascades.finder = booster.Cascade(kCertainty);
    if (stage < kGenerousStages) cascades.generous = cascades.finder;
  }
  return cascades;
}

}  // namespace

std::string TrainFinder(const std::vector<Face>& faces, const std::vector<eim_ByteImage>& background,
                        const std::vector<std::string>& photos, const egp_SpatialGraph& mean_face,
                        std::vector<eim_ByteImage>* lookalikes) {
  const std::vector<Scene> scenes = Scenes(faces, background, photos);
  const Cascades cascades = TrainCascades(faces, scenes);
  vpf_SatSettings settings;
  settings.scaleStep = 1.12f;
  settings.minContrast = kMinContrast;
  settings.feature = cascades.generous;
  *lookalikes = Lookalikes(scenes, settings);

  // Chosen on ./photos choose, as README.md tells.
  settings.hitLimit = 2;
  settings.scaleStep = 1.11f;
  settings.feature = cascades.finder;
  egp_SpatialGraph graph = mean_face;
  graph.scale(float(kSide) / kFaceSide, {}, mean_face);
  settings.refGraph = graph;
  vpf_SatDetector detector;
  detector.setSettings(settings);
  return Stored<vfr_VdeFaceFinder>(
      "vfr_VdeFaceFinder vfr_VdeFaceFinder version = 1.01 detector = " + Reference(detector) +
      " slant start angle deg = 0 slant step angle deg = 22.5 slant steps = 0");
}

}  // namespace face_model
