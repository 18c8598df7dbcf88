/*
 * Checks the detector against scripted modules, so that no trained models are needed. A test
 * writes down what each module does in exa_Scripted::steps, loads the modules with Init, fills
 * confidences_ with one number per face and calls Detect. The scripts and commands are static and
 * shared by all modules, so the fixture clears them before each test. Expectations cover
 * thresholds, rounding, the order of modules, track ids, templates and the log lines of failures.
 */
#include "editing/face_detection/face_detector.h"

#include <gmock/gmock.h>

#include <cmath>

#include "ebs_ScalarObj.h"
#include "editing/face_detection/scripted_modules_testing.h"

namespace brisel_editing_face_detection {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Face = FaceDetector::Face;

// Small, yet wide and high enough for the finder's box to stick out at the left and right and lie
// inside from top to bottom.
constexpr int kWidth = 800, kHeight = 4;

// Holds a detector, its outputs and a finder that reports one face for each entry of confidences_.
// Tests add steps for the other modules they load.
class FaceDetectorTest : public testing::Test {
 protected:
  FaceDetectorTest() {
    exa_initLib();
    exa_Scripted::commands.clear();
    exa_Scripted::steps.clear();
    // Called once for each face asked for. An empty list refuses, which ends the search; the
    // entries are used up, so a test fills them again before the next picture with faces.
    exa_Scripted::steps[kFaceFinder] = [this](epi_CommonDCR& carrier) {
      carrier.newRecordSet();
      if (confidences_.empty()) return false;
      carrier.confidence(confidences_.back());
      confidences_.pop_back();
      // Picked to need both rounding and clamping in an 800 by 4 picture.
      carrier.set<ets_FloatRect>(epi_TOOLKIT_BOUNDING_BOX) = ets_FloatRect({-3.6f, 1.5f}, {800.4f, 2.4f});
      return true;
    };
  }

  // Approves of each face with that confidence.
  static void Answer(FaceModule module, float confidence) {
    // The confidence is captured by value, as the step outlives this call.
    exa_Scripted::steps[module] = [confidence](epi_CommonDCR& carrier) {
      carrier.confidence(confidence);
      return true;
    };
  }

  bool Detect() { return detector_.DetectFaces(pixels_.data(), kWidth, kHeight, 0, &faces_, &track_ids_); }

  // Errors are logged to stderr, so what the work writes there is caught and returned.
  std::string LogOf(const std::function<void()>& work) {
    testing::internal::CaptureStderr();
    work();
    return testing::internal::GetCapturedStderr();
  }

  std::vector<float> confidences_;  // of the faces that the finder finds, the last first
  // Three bytes a pixel, 9600 in all. The scripted modules don't look at them.
  const std::vector<uint8_t> pixels_ = std::vector<uint8_t>(3 * kWidth * kHeight);
  FaceDetector detector_;
  std::vector<Face> faces_;
  std::vector<int32_t> track_ids_;
};

TEST_F(FaceDetectorTest, KeepsFacesThatTheFinderIsSureOf) {
  ASSERT_TRUE(detector_.Init(ScriptedModules({kFaceFinder}), {}));
  // Taken from the back: 0.9 and 0.1 reach the default minimum of 0.1, while 0.0999 and the one
  // that is no number don't, which leaves two faces.
  confidences_ = {std::nanf(""), 0.0999f, 0.1f, 0.9f};
  ASSERT_TRUE(Detect());
  ASSERT_EQ(faces_.size(), 2u);
  // No commands are known here, so the finder is no tracker.
  EXPECT_THAT(track_ids_, ElementsAre(-1, -1));
  const Face& face = faces_[0];
  EXPECT_EQ(face.detection_confidence(), 0.9f);
  EXPECT_EQ(face.image_width(), kWidth);
  EXPECT_EQ(face.image_height(), kHeight);
  EXPECT_EQ(face.detection_bounding_box().top_left().x(), 0);
  // 1.5 is rounded up to 2 and, below, 2.4 down to 2, so the box keeps no height.
  EXPECT_EQ(face.detection_bounding_box().top_left().y(), 2);
  EXPECT_EQ(face.detection_bounding_box().bottom_right().x(), 799);
  EXPECT_EQ(face.detection_bounding_box().bottom_right().y(), 2);
  // The fitted box and the pose need what a landmark module would add, and none is loaded.
  EXPECT_FALSE(face.has_bounding_box());
  EXPECT_FALSE(face.has_pose_angle_0());
  // The confidences are used up: finding nobody is a success, and the faces of the last picture
  // are gone.
  ASSERT_TRUE(Detect());
  EXPECT_TRUE(faces_.empty());
}

TEST_F(FaceDetectorTest, TellsLandmarksPoseAndAttributes) {
  ASSERT_TRUE(detector_.Init(ScriptedModules({kFaceFinder, kLandmarks, kAge, kAnger, kBeard}), {}));
  float landmark_confidence = 0.5f;
  exa_Scripted::steps[kLandmarks] = [&](epi_CommonDCR& carrier) {
    auto& graph = carrier.set<egp_SpatialGraph>(epi_TOOLKIT_GRAPH);
    // Out of order on purpose: the detector's own lists set the order, so 0 comes before 13, and
    // 300 goes to the extended landmarks.
    for (const int id : {300, 13, 0}) {
      egp_SpatialNode& node = graph.addNode();
      node.id = id;
      node.position = {id + 0.5f, 2, 3};
    }
    carrier.set<ebs_FloatArr>(epi_FACE_POSE_INFO).size(3);
    std::fill_n(carrier.change<ebs_FloatArr>(epi_FACE_POSE_INFO).begin(), 3, 5.0f);
    carrier.confidence(landmark_confidence);
    return true;
  };
  exa_Scripted::steps[kAge] = [](epi_CommonDCR& carrier) {
    carrier.set(epi_AGE, ebs_FloatObj(31));
    return true;
  };
  // Anger stands between age and beard in the order of classifiers, so its refusal must neither
  // set a value nor keep beard from being asked.
  exa_Scripted::steps[kAnger] = [](epi_CommonDCR&) { return false; };
  Answer(kBeard, 0.75f);

  confidences_ = {1};
  ASSERT_TRUE(Detect());
  ASSERT_EQ(faces_.size(), 1u);
  const Face& face = faces_[0];
  ASSERT_EQ(face.landmarks_size(), 2);
  EXPECT_EQ(face.landmarks(1).type(), Face::RIGHT_MOUTH_CORNER);
  // Node 13 lies at 13.5, which is rounded to 14.
  EXPECT_EQ(face.landmarks(1).position().x(), 14);
  EXPECT_FALSE(face.landmarks(1).has_position_3d());
  ASSERT_EQ(face.extended_landmarks_size(), 1);
  EXPECT_EQ(face.extended_landmarks(0).type(), Face::LEFT_EYEBROW_TOP);
  EXPECT_EQ(face.landmark_confidence(), 0.5f);
  EXPECT_EQ(face.pose_angle_2(), 5);
  EXPECT_EQ(face.bounding_box().bottom_right().x(), 799) << "the finder's box when the landmarks tell none";
  EXPECT_EQ(face.age(), 31);
  EXPECT_FALSE(face.has_anger());
  EXPECT_EQ(face.beard(), 0.75f);

  confidences_ = {1};
  // The step holds this variable by reference, so it now answers just below the minimum of 0.1.
  landmark_confidence = 0.09f;
  ASSERT_TRUE(Detect());
  EXPECT_EQ(faces_[0].landmarks_size(), 0);
  EXPECT_FALSE(faces_[0].has_bounding_box());
  // The counter is never set back, so a copy made by an earlier test in the same process would
  // show here too.
  EXPECT_EQ(exa_Scripted::copies, 0) << "modules are read and used without being copied";
}

TEST_F(FaceDetectorTest, SetsUpTheFinderWithWhatItKnows) {
  FaceDetectorOptions options;
  options.minFaceSize = 30;
  options.maxFaceSize = 10;
  auto& commands = exa_Scripted::commands;
  // The keys are the commands that the finder knows; the length of each value says how many floats
  // it takes.
  commands = {{"set range", {0, 0}}, {"set quality", {0}}};
  ASSERT_TRUE(detector_.Init(ScriptedModules({kFaceFinder}), options));
  EXPECT_THAT(commands["set range"], ElementsAre(30, 30));
  // Smoothness is unknown as yet, so the finder is no tracker and the quality isn't sent.
  EXPECT_THAT(commands["set quality"], ElementsAre(0)) << "only for trackers";

  // With both tracking commands known, the next Init makes it a tracker and sends the defaults of
  // the options.
  commands["set smoothness"] = commands["set roll"] = {0};
  ASSERT_TRUE(detector_.Init(ScriptedModules({kFaceFinder, kLandmarks}), options));
  EXPECT_THAT(commands["set roll"], ElementsAre(45));
  EXPECT_THAT(commands["set quality"], ElementsAre(0.5f));
  EXPECT_THAT(commands["set smoothness"], ElementsAre(0.1f));
  // The id is added after the finder is done, to show that it is read once the other modules have
  // run.
  exa_Scripted::steps[kLandmarks] = [](epi_CommonDCR& carrier) {
    carrier.set(epi_TRACK_ID, ebs_IntObj(12));
    return true;
  };
  confidences_ = {1};
  ASSERT_TRUE(Detect());
  EXPECT_THAT(track_ids_, ElementsAre(12));
}

TEST_F(FaceDetectorTest, LeavesOutFacesWithoutTheirTemplate) {
  // Starts with one entry, so that the failed call below can be seen to empty the list.
  std::vector<std::vector<uint8_t>> templates(1);
  const auto detect = [&] {
    return detector_.DetectFaces(pixels_.data(), kWidth, kHeight, 0, &faces_, nullptr, &templates);
  };
  ASSERT_TRUE(detector_.Init(ScriptedModules({kFaceFinder}), {}));
  EXPECT_THAT(LogOf([&] { EXPECT_FALSE(detect()); }), HasSubstr("Converter module not initialized but templates"));
  EXPECT_TRUE(templates.empty());

  ASSERT_TRUE(detector_.Init(ScriptedModules({kFaceFinder, kConverter, kQuality}), {}));
  // A classifier's refusal must not reach the converter, or no face would get a template.
  exa_Scripted::steps[kQuality] = [](epi_CommonDCR&) { return false; };
  exa_Scripted::steps[kConverter] = [](epi_CommonDCR& carrier) {
    carrier.set<exa_Template>(epi_MAIN_VISUAL_CUE);
    return carrier.confidence() > 0.5f;
  };
  // From the back: 0.9 gets a template, 0.3 is refused by the converter and skipped, 0.8 gets one.
  // The search goes on after the skipped face.
  confidences_ = {0.8f, 0.3f, 0.9f};
  EXPECT_THAT(LogOf([&] { EXPECT_TRUE(detect()); }), HasSubstr("Failed to get template for this face. Skipping"));
  EXPECT_EQ(faces_.size(), 2u);
  // The words 7 and 8 as four bytes each, lowest byte first.
  EXPECT_THAT(templates, ElementsAre(ElementsAre(7, 0, 0, 0, 8, 0, 0, 0), testing::SizeIs(8)));
}

TEST_F(FaceDetectorTest, EndsInALogLineWhenModulesFail) {
  // Starts from a working finder and spoils one module, so that the log line can be put down to
  // that one.
  const auto init_log = [this](FaceModule module, const std::string& text) {
    FaceModuleData data = ScriptedModules({kFaceFinder});
    data[module] = BytesOf(text);
    return LogOf([&] { EXPECT_FALSE(detector_.Init(data, {})); });
  };
  EXPECT_THAT(init_log(kFaceFinder, ""), HasSubstr("Face detection not possible due to missing face module."));
  // In turn: an object that is no module, a text that breaks off, and a module that is no relator.
  EXPECT_THAT(init_log(kFaceFinder, "ebs_IntObj 5"), HasSubstr("invalid object 'ebs_IntObj' in memory buffer"));
  EXPECT_THAT(init_log(kLandmarks, "exa_Scripted modu"), HasSubstr("parse error"));
  EXPECT_THAT(init_log(kRelator, "exa_Scripted module = 3"), HasSubstr("invalid relator module 'exa_Scripted'"));
  EXPECT_THAT(LogOf([&] { EXPECT_FALSE(Detect()); }), HasSubstr("FaceDetector not initialized."));

  ASSERT_TRUE(detector_.Init(ScriptedModules({kFaceFinder, kLandmarks}), {}));
  exa_Scripted::steps[kLandmarks] = [this](epi_CommonDCR& carrier) {
    // The finder has taken the last entry by the time the second face gets here, so the first face
    // passes and the second raises an error.
    if (confidences_.empty()) carrier.record<ebs_FloatObj>(epi_AGE);  // isn't there
    return true;
  };
  confidences_ = {1, 1};
  EXPECT_THAT(LogOf([&] { EXPECT_FALSE(Detect()); }), HasSubstr("FaceDetector: "));
  // The first face was complete, but goes with the failed picture.
  EXPECT_TRUE(faces_.empty());
  EXPECT_TRUE(track_ids_.empty());
}

}  // namespace
}  // namespace brisel_editing_face_detection
