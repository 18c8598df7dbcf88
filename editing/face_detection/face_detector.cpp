/*
 * Turns the bytes of a picture into Face messages by passing one carrier through a chain of vision
 * library modules. Init reads the modules and sets up the finder, which must have succeeded before
 * DetectFaces will search. DetectFaces hands the picture to the finder once, then takes one face
 * after another from it; each goes through landmarks, pose, classifiers and, on request, the
 * template converter. As each module's output replaces carrier_, values such as the confidence
 * have to be read before the next module runs. Errors of the library end in Attempt, which turns
 * them into a log line and false.
 */
#include "editing/face_detection/face_detector.h"

#include <algorithm>
#include <initializer_list>
#include <mutex>
#include <string>
#include <utility>

#include "base/port/logging.h"
#include "base/port/system.h"
#include "editing/face_detection/face_box.h"
#include "ert_Parts.h"
#include "pipelines/runtime/run_bands.h"

namespace brisel_editing_face_detection {
namespace {

using Face = FaceDetector::Face;

// The enumerators double as node ids in the carrier: RIGHT_MOUTH_CORNER is looked up as node 13.
// Their order here is also the order of the landmarks in a Face.
constexpr Face::LandmarkType kMainLandmarks[] = {
    Face::LEFT_EYE,
    Face::RIGHT_EYE,
    Face::LEFT_EYEBROW_OUTER_END,
    Face::LEFT_EYEBROW_INNER_END,
    Face::RIGHT_EYEBROW_INNER_END,
    Face::RIGHT_EYEBROW_OUTER_END,
    Face::MIDPOINT_BETWEEN_EYES,
    Face::NOSE_TIP,
    Face::UPPER_LIP,
    Face::LOWER_LIP,
    Face::LEFT_MOUTH_CORNER,
    Face::RIGHT_MOUTH_CORNER,
    Face::MOUTH_CENTER,
};
// An enum of its own, hence the template below. These nodes take part in fitting the box only when
// all nodes are asked for.
constexpr Face::ExtendedLandmarkType kExtendedLandmarks[] = {
    Face::RIGHT_NOSE_WING,
    Face::LEFT_NOSE_WING,
    Face::NOSE_BOTTOM,
    Face::LEFT_EYE_TOP,
    Face::LEFT_EYE_INNER_CORNER,
    Face::LEFT_EYE_BOTTOM,
    Face::LEFT_EYE_OUTER_CORNER,
    Face::RIGHT_EYE_TOP,
    Face::RIGHT_EYE_OUTER_CORNER,
    Face::RIGHT_EYE_BOTTOM,
    Face::RIGHT_EYE_INNER_CORNER,
    Face::LEFT_EYEBROW_TOP,
    Face::RIGHT_EYEBROW_TOP,
    Face::LEFT_EAR,
    Face::RIGHT_EAR,
    Face::MIDPOINT_BETWEEN_EYEBROWS,
    Face::CHIN_BOTTOM,
    Face::LEFT_JAW,
    Face::RIGHT_JAW,
};

// In this order; each sees what those before it have found out.
constexpr struct {
  // A new classifier needs a line here with a setter that takes a float. The result comes from the
  // carrier's confidence, except for kAge, which RunClassifiers singles out.
  FaceModule module;
  void (Face::*set)(float);
} kClassifiers[] = {
    {kAge, &Face::set_age},
    {kAnger, &Face::set_anger},
    {kBeard, &Face::set_beard},
    {kBlurred, &Face::set_blurred},
    {kDarkGlasses, &Face::set_dark_glasses},
    {kEyesClosed, &Face::set_eyes_closed},
    {kFemale, &Face::set_female},
    {kFrontalGaze, &Face::set_frontal_gaze},
    {kGlasses, &Face::set_glasses},
    {kHeadwear, &Face::set_headwear},
    {kJoy, &Face::set_joy},
    {kLongHair, &Face::set_long_hair},
    {kMouthOpen, &Face::set_mouth_open},
    {kNonHuman, &Face::set_non_human},
    {kQuality, &Face::set_quality},
    {kSorrow, &Face::set_sorrow},
    {kSurprise, &Face::set_surprise},
    {kUnderExposed, &Face::set_under_exposed},
};

// Lends the vision library the threads that pipelines share.
void RunOnAllCores(const std::function<void()>& work) {
  // The work takes no range, so the band limits are dropped and every band makes the same call;
  // the library itself has to share out the load among them.
  const int cores = brisel_mobile_tamm::base::GetCpuCount();
  if (cores == 1) return work();
  RunBands(cores, [&](int, int) { work(); });
}

// Steps of the vision library raise an error, or answer false and leave a report. Either is logged here.
template <class Steps>
bool Attempt(const Steps& steps) {
  // Stays false when the steps raise an error, since run is then left before the assignment. So
  // this alone decides the outcome, and what ert_attempt returns is not needed.
  bool is_done = false;
  std::string error;
  const auto run = [&] {
    is_done = steps();
    if (!is_done) error = ert_terminationMessage();
  };
  ert_attempt(run, error);
  if (!is_done) LOG(ERROR) << "FaceDetector: " << error;
  return is_done;
}

// Nodes that the carrier lacks are skipped, so a landmark must be recognised by its type and not
// by its place in the list.
template <class Types, class Landmarks>
void ReadLandmarks(const vtk_DCR& carrier, const Types& types, bool with_3d_positions, Landmarks* landmarks) {
  for (const auto type : types) {
    float x, y, z;
    if (!carrier.getNode(type, &x, &y, &z)) continue;
    auto* const landmark = landmarks->Add();
    landmark->set_type(type);
    // The flat position holds whole pixels, so 13.5 becomes 14; the 3D position below keeps the
    // fraction.
    SetPoint(x, y, landmark->mutable_position());
    if (!with_3d_positions) continue;
    Face::Point3f* const position = landmark->mutable_position_3d();
    position->set_x(x);
    position->set_y(y);
    position->set_z(z);
  }
}

// Points are keyed by node id. With all_nodes whatever the carrier holds goes in, otherwise just
// those main landmarks that it has, which may be few or none; FillFaceParams then decides whether
// they suffice.
LandmarkPoints PointsToFit(const vtk_DCR& carrier, bool all_nodes) {
  LandmarkPoints points;
  if (all_nodes) {
    for (int i = 0; i < carrier.nodeCount(); ++i) {
      points[*carrier.nodeID(i)] = {*carrier.nodeXPosition(i), *carrier.nodeYPosition(i)};
    }
    return points;
  }
  for (const int id : kMainLandmarks) {
    float x, y;
    if (carrier.getNode(id, &x, &y, nullptr)) points[id] = {x, y};
  }
  return points;
}

}  // namespace

bool FaceDetector::Init(const FaceModuleData& data, const FaceDetectorOptions& options) {
  // The library and its thread function are global, so they are set up once for the process,
  // however many detectors are made, and before a module is read.
  static std::once_flag sdk_flag;
  std::call_once(sdk_flag, [] {
    vtk_initSdk();
    ert_threadsFunction = RunOnAllCores;
  });
  *this = FaceDetector();
  // Must follow the reset above, which would otherwise put the defaults back.
  options_ = options;
  if (data[kFaceFinder].empty()) {
    LOG(ERROR) << "Face detection not possible due to missing face module.";
    return false;
  }
  // The reset has left initialised_ false, and it turns true only when all modules are read and
  // the finder is set up. A single bad module is enough to make DetectFaces refuse.
  initialised_ = Attempt([&] {
    for (int i = 0; i < kFaceModuleCount; ++i) {
      if (!LoadModule(FaceModule(i), data[i])) return false;
    }
    SetUpFinder();
    return true;
  });
  return initialised_;
}

// Without bytes there is no such module.
bool FaceDetector::LoadModule(FaceModule module, const std::vector<uint8_t>& bytes) {
  if (bytes.empty()) return true;
  // The relator has a type of its own and stands outside modules_. Bytes that are no relator raise
  // an error, which ends in the Attempt of Init.
  if (module != kRelator) return modules_[module].read(bytes.data(), bytes.size());
  relator_.read(bytes.data(), bytes.size());
  return true;
}

void FaceDetector::SetUpFinder() {
  vtk_GeneralModule& finder = modules_[kFaceFinder];
  // The library gets a bare pointer without a count, so each list must hold as many floats as its
  // command reads. Commands that the finder doesn't know are passed over.
  const auto command = [&](const char* name, std::initializer_list<float> arguments) {
    if (finder.isCommand(name)) finder.execute(name, arguments.begin());
  };
  // The upper end is never below the lower: sizes of 30 and 10 give a range from 30 to 30.
  command("set range", {options_.minFaceSize, std::max(options_.minFaceSize, options_.maxFaceSize)});
  command("set roll", {options_.rollRange});
  // A finder counts as a tracker when it knows both commands; one of them is not enough. This also
  // decides whether DetectFaces gives out track ids or -1.
  tracking_ = finder.isCommand("set quality") && finder.isCommand("set smoothness");
  if (!tracking_) return;
  command("set quality", {options_.trackingQuality});
  command("set smoothness", {options_.trackingSmoothness});
}

// Whether it approves of the face.
bool FaceDetector::Run(FaceModule module) {
  // The module must be loaded; callers check that beforehand. The carrier comes back with what the
  // module has added, approval included, for the next one to see.
  modules_[module].in(carrier_);
  carrier_ = modules_[module].out();
  return carrier_.isApproved();
}

// False when the finder doesn't even tell where the face is.
bool FaceDetector::Describe(Face* face) {
  // Read first, because the landmark module and the classifiers put their own confidence in its
  // place.
  face->set_detection_confidence(carrier_.confidence());
  float x_min, y_min, x_max, y_max;
  if (!carrier_.boundingBox(x_min, y_min, x_max, y_max)) return false;
  Face::BoundingBox* const box = face->mutable_detection_bounding_box();
  SetPoint(x_min, y_min, box->mutable_top_left());
  SetPoint(x_max, y_max, box->mutable_bottom_right());
  // Clamped after rounding, so that both corners are pixels of the picture: with a width of 800,
  // 800.4 ends as 799 and -3.6 as 0.
  for (Face::Point* corner : {box->mutable_top_left(), box->mutable_bottom_right()}) {
    corner->set_x(std::clamp(corner->x(), 0, face->image_width() - 1));
    corner->set_y(std::clamp(corner->y(), 0, face->image_height() - 1));
  }

  // When the landmarks are refused or too uncertain, the face stays, without landmarks and without
  // a fitted box. A confidence that is no number fails the comparison too.
  if (modules_[kLandmarks].isLoaded() && Run(kLandmarks) && carrier_.confidence() >= options_.minLandmarkConfidence) {
    FillInLandmarks(face);
  }
  float tilt, pan, roll;
  // Without angles the pose fields stay unset and the face is kept all the same.
  if (carrier_.getPoseAngles(&tilt, &pan, &roll)) {
    face->set_pose_angle_0(tilt);
    face->set_pose_angle_1(pan);
    face->set_pose_angle_2(roll);
  } else {
    LOG(ERROR) << "FaceDetector: getPoseAngles() failed.";
  }
  RunClassifiers(face);
  return true;
}

void FaceDetector::FillInLandmarks(Face* face) const {
  ReadLandmarks(carrier_, kMainLandmarks, options_.write3dPositions, face->mutable_landmarks());
  ReadLandmarks(carrier_, kExtendedLandmarks, options_.write3dPositions, face->mutable_extended_landmarks());
  // Still the landmark module's confidence, as no classifier has run yet.
  face->set_landmark_confidence(carrier_.confidence());
  // With too little to fit a box to, the finder's box stands in, already clamped to the picture.
  if (!FillFaceParams(PointsToFit(carrier_, options_.fitBoxToAllNodes), face->mutable_bounding_box())) {
    *face->mutable_bounding_box() = face->detection_bounding_box();
  }
}

// One that doesn't approve of the face has nothing to say; those after it are asked all the same.
void FaceDetector::RunClassifiers(Face* face) {
  // Kept because Run overwrites it. If a refusal were left standing, it would reach the later
  // classifiers and the converter as if the face itself had been turned down.
  const bool is_approved = carrier_.isApproved();
  for (const auto& [module, set] : kClassifiers) {
    if (!modules_[module].isLoaded()) continue;
    if (Run(module)) {
      const auto value = module == kAge ? carrier_.age() : carrier_.confidence();
      // Without a value the field stays unset, which readers can tell from zero.
      if (value) (face->*set)(*value);
    }
    carrier_.setApproved(is_approved);
  }
}

// The size is asked first so that the buffer fits before it is filled. On false the bytes may be
// half done, and the caller drops them with the face.
bool FaceDetector::ReadTemplate(std::vector<uint8_t>* bytes) {
  if (!Run(kConverter)) return false;
  const auto size = carrier_.templateSize();
  if (!size) return false;
  bytes->resize(*size);
  return carrier_.getTemplate(bytes->data(), *size).has_value();
}

bool FaceDetector::DetectFaces(const uint8_t* rgb, int width, int height, double timestamp, std::vector<Face>* faces,
                               std::vector<int32_t>* track_ids, std::vector<std::vector<uint8_t>>* templates) {
  if (!initialised_) {
    LOG(ERROR) << "FaceDetector not initialized. Cannot detect or track faces.";
    return false;
  }
  const auto clear = [&] {
    faces->clear();
    if (track_ids) track_ids->clear();
    if (templates) templates->clear();
  };
  clear();
  // Checked before the search, since otherwise every single face would fail for want of a
  // converter.
  if (templates && !modules_[kConverter].isLoaded()) {
    LOG(ERROR) << "Converter module not initialized but templates requested.";
    return false;
  }

  const bool is_done = Attempt([&] {
    if (!carrier_.putImage(rgb, width, height, vtk_RGB_BYTE)) return false;
    carrier_.setAcquisitionTime(timestamp);
    // The picture goes in once; each out() below then yields the next face.
    modules_[kFaceFinder].in(carrier_);
    while (true) {
      carrier_ = modules_[kFaceFinder].out();
      // A refusal by the finder means that there are no more faces. That is the normal end, so a
      // picture without faces gives true and empty lists.
      if (!carrier_.isApproved()) return true;
      if (!(carrier_.confidence() >= options_.minFaceConfidence)) continue;  // nor one that is no number
      Face face;
      face.set_image_width(width);
      face.set_image_height(height);
      // This gives up the whole picture, not just this face.
      if (!Describe(&face)) return false;
      std::vector<uint8_t> bytes;
      // Comes before anything is added, so that a skipped face leaves no trace and the lists keep
      // the same length and order.
      if (templates && !ReadTemplate(&bytes)) {
        LOG(ERROR) << "Failed to get template for this face. Skipping face.";
        continue;
      }
      if (templates) templates->push_back(std::move(bytes));
      // Read after the other modules have run, so an id that one of them put into the carrier
      // counts.
      if (track_ids) track_ids->push_back(tracking_ ? carrier_.trackID() : -1);
      faces->push_back(std::move(face));
    }
  });
  // Faces finished before the failure go as well; callers get all of a picture or nothing.
  if (!is_done) clear();
  return is_done;
}

}  // namespace brisel_editing_face_detection
