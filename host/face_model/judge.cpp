#include "host/face_model/judge.h"

#include <array>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <functional>
#include <map>
#include <optional>
#include <sstream>
#include <stdexcept>

#include "host/face_model/files.h"
#include "host/face_model/opencv.h"
#include "host/face_model/pictures.h"
#include "vtk_Module.h"

namespace face_model {
namespace {

constexpr float kMinEyeDistance = 20;  // that the editor asks for
constexpr std::array<int, 5> kNodes = {0, 1, 9, 12, 13};
using Points = std::array<cv::Point2f, kNodes.size()>;

struct Face {
  cv::Rect2f box;
  std::map<int, cv::Point2f> landmarks;
};

// The modules as the editor uses them.
class Modules {
 public:
  Modules(const std::string& finder, const std::string& landmarks, float roll) {
    if (!finder_.read(finder.data(), uint32_t(finder.size())) ||
        !landmarker_.read(landmarks.data(), uint32_t(landmarks.size()))) {
      throw std::runtime_error("there is no model");
    }
    const float range[] = {kMinEyeDistance, 1000};
    finder_.execute("set range", range);
    finder_.execute("set roll", &roll);
  }

  std::vector<Face> Find(const Photo& photo) {
    vtk_DCR carrier;
    if (!carrier.putImage(photo.pixels.data(), photo.width, photo.height, vtk_RGB_BYTE)) {
      throw std::runtime_error("the vision library refuses " + photo.name);
    }
    finder_.in(carrier);
    std::vector<Face> faces;
    while ((carrier = finder_.out()).isApproved()) {
      Face& face = faces.emplace_back();
      float left, top, right, bottom;
      if (carrier.boundingBox(left, top, right, bottom)) face.box = {left, top, right - left, bottom - top};
      landmarker_.in(carrier);
      carrier = landmarker_.out();
      for (int i = 0; i < carrier.nodeCount(); ++i) {
        face.landmarks[*carrier.nodeID(i)] = {*carrier.nodeXPosition(i), *carrier.nodeYPosition(i)};
      }
    }
    return faces;
  }

 private:
  vtk_GeneralModule finder_, landmarker_;
};

std::map<std::string, Points> ReadPortraits(const std::string& file) {
  std::istringstream stream(ReadFile(file));
  std::map<std::string, Points> portraits;
  for (std::string line; std::getline(stream, line);) {
    if (line.empty() || line[0] == '#') continue;
    std::istringstream words(line);
    std::string name;
    words >> name;
    for (cv::Point2f& point : portraits[name]) words >> point.x >> point.y;
    if (!words) throw std::runtime_error(file + ": " + line);
  }
  return portraits;
}

// What one way of searching made of all photos.
struct Score {
  int found = 0, missed = 0, false_boxes = 0, false_photos = 0;
  double milliseconds = 0;

  // Returns the box on the face, if there is one.
  std::optional<size_t> Add(const std::vector<cv::Rect2f>& boxes, const Points* face) {
    std::optional<size_t> hit;
    int wrong = 0;
    for (size_t i = 0; i < boxes.size(); ++i) {
      const bool is_on_face = face && boxes[i].contains((*face)[0]) && boxes[i].contains((*face)[1]) &&
                              boxes[i].width < 5 * cv::norm((*face)[1] - (*face)[0]);
      if (is_on_face && !hit) {
        hit = i;
      } else {
        ++wrong;
      }
    }
    if (face) ++(hit ? found : missed);
    false_boxes += wrong;
    false_photos += wrong > 0;
    return hit;
  }
  void Print(const char* name, size_t photos) const {
    std::printf("%-24s %2i of %i faces found, %2i false boxes in %2i photos, %6.1f ms a photo\n", name, found,
                found + missed, false_boxes, false_photos, milliseconds / double(photos));
  }
};

double Milliseconds(const std::function<void()>& work) {
  const auto begin = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
}

// In percent of the distance between the eyes.
double LandmarkError(const Face& face, const Points& marks) {
  double sum = 0;
  for (size_t i = 0; i < kNodes.size(); ++i) {
    const double error = cv::norm(face.landmarks.at(kNodes[i]) - marks[i]) / cv::norm(marks[1] - marks[0]) * 100;
    std::printf(" %.0f", error);
    sum += error;
  }
  return sum / kNodes.size();
}

std::vector<cv::Rect2f> BoxesOf(const std::vector<Face>& faces) {
  std::vector<cv::Rect2f> boxes;
  for (const Face& face : faces) boxes.push_back(face.box);
  return boxes;
}

std::vector<cv::Rect> FindByCascade(cv::CascadeClassifier* cascade, const Photo& photo) {
  const cv::Mat picture(photo.height, photo.width, CV_8UC3, const_cast<uint8_t*>(photo.pixels.data()));
  cv::Mat grey;
  cv::cvtColor(picture, grey, cv::COLOR_RGB2GRAY);
  constexpr int kMinSide = int(kMinEyeDistance * 2.7f);
  std::vector<cv::Rect> boxes;
  cascade->detectMultiScale(grey, boxes, 1.1, 3, 0, {kMinSide, kMinSide});
  return boxes;
}

}  // namespace

void Judge(const std::string& folder, const std::string& cascade, const std::vector<std::string>& photos) {
  const std::string finder = ReadFile(folder + "/face_finder.bin"),
                    landmarks = ReadFile(folder + "/face_landmarks.bin");
  std::optional<Modules> all_rolls;
  const double reading = Milliseconds([&] { all_rolls.emplace(finder, landmarks, 45); });
  Modules upright(finder, landmarks, 0);
  std::map<std::string, Points> faces = ReadPortraits(folder + "/portraits.txt");
  cv::CascadeClassifier rival;
  if (!cascade.empty() && !rival.load(cascade)) throw std::runtime_error("can't read " + cascade);
  cv::setNumThreads(1);

  Score ours, ours_upright, theirs;
  double landmark_error = 0;
  for (const std::string& file : photos) {
    const Photo photo = ReadPhoto(file);
    const auto known = faces.find(photo.name);
    const Points* const marks = known == faces.end() ? nullptr : &known->second;
    if (marks) {
      for (cv::Point2f& point : known->second) point *= photo.scale;
    }
    std::printf("%-44s", photo.name.c_str());
    std::vector<Face> found;
    ours_upright.milliseconds += Milliseconds([&] { found = upright.Find(photo); });
    ours_upright.Add(BoxesOf(found), marks);
    ours.milliseconds += Milliseconds([&] { found = all_rolls->Find(photo); });
    const std::optional<size_t> hit = ours.Add(BoxesOf(found), marks);
    std::printf(" %zu", found.size());
    if (!cascade.empty()) {
      std::vector<cv::Rect> rects;
      theirs.milliseconds += Milliseconds([&] { rects = FindByCascade(&rival, photo); });
      theirs.Add({rects.begin(), rects.end()}, marks);
      std::printf(" (%zu)", rects.size());
    }
    if (hit) {
      std::printf("  landmarks off by");
      landmark_error += LandmarkError(found[*hit], *marks);
    }
    std::printf("\n");
  }
  std::printf("the models are read in %.1f ms\n", reading);
  ours.Print("heads rolled by 45", photos.size());
  ours_upright.Print("upright heads", photos.size());
  if (ours.found) {
    std::printf("landmarks are off by %.1f %% of the eyes' distance on average\n", landmark_error / ours.found);
  }
  if (!cascade.empty()) theirs.Print("OpenCV, upright heads", photos.size());
}

}  // namespace face_model
