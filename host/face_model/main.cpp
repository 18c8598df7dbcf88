#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>
#include <vector>

#include "host/face_model/files.h"
#include "host/face_model/finder.h"
#include "host/face_model/judge.h"
#include "host/face_model/landmarks.h"
#include "host/face_model/tracker.h"
#include "vtk_Module.h"

namespace {

using namespace face_model;

constexpr char kUsage[] =
    "face_model train FOLDER PATCHES PHOTO...  makes FOLDER/face_finder.bin, face_landmarks.bin and face_tracker.bin\n"
    "face_model tracker FOLDER                 makes the last one anew, with the detector of the first\n"
    "face_model judge FOLDER [--hits LIMIT] [--beside XML] PHOTO...\n"
    "    runs the first two over photos, the finder with that hit limit or its own, and a cascade of OpenCV beside\n"
    "PATCHES is a NumPy file of faces and as many other things. FOLDER/marks.txt tells where the faces\n"
    "to train on are, FOLDER/portraits.txt where those to judge by are; photos that are not in there have none.\n";

void WriteTracker(const std::string& folder) {
  WriteFile(folder + "/face_tracker.bin", MakeTracker(ReadFile(folder + "/face_finder.bin")));
}

void Train(const std::string& folder, const std::string& patches_file, const std::vector<std::string>& photos) {
  const MarkedFaces marked = ReadMarks(folder + "/marks.txt");
  const std::vector<eim_ByteImage> patches = ReadPatches(patches_file);
  const std::vector<eim_ByteImage> background(patches.begin() + patches.size() / 2, patches.end());
  std::vector<Face> faces = FacesAmong(patches, marked);
  const egp_SpatialGraph mean_face = MeanFace(faces);
  std::vector<std::string> photos_without_faces;
  for (const std::string& photo : photos) {
    const std::vector<Marks> marks = MarksIn(photo, marked);
    if (marks.empty()) {
      photos_without_faces.push_back(photo);
    } else {
      const std::vector<Face> more = CutOut(photo, marks, mean_face);
      faces.insert(faces.end(), more.begin(), more.end());
    }
  }
  std::vector<eim_ByteImage> lookalikes;
  WriteFile(folder + "/face_finder.bin", TrainFinder(faces, background, photos_without_faces, mean_face, &lookalikes));
  WriteFile(folder + "/face_landmarks.bin", TrainLandmarks(faces, lookalikes));
  WriteTracker(folder);
}

void Run(const std::vector<std::string>& words) {
  const std::string& folder = words[1];
  if (words[0] == "tracker") return WriteTracker(folder);
  if (words[0] == "train") return Train(folder, words[2], {words.begin() + 3, words.end()});

  std::vector<std::string> photos(words.begin() + 2, words.end());
  const auto option = [&photos](const char* name) {
    const auto place = std::find(photos.begin(), photos.end(), name);
    if (photos.end() - place < 2) return std::string();
    const std::string value = place[1];
    photos.erase(place, place + 2);
    return value;
  };
  const std::string hits = option("--hits"), rival = option("--beside");
  const int hit_limit = std::atoi(hits.c_str());
  if (!hits.empty() && hit_limit < 1) throw std::runtime_error("--hits takes a number from 1 on");
  if (photos.empty()) throw std::runtime_error("there are no photos to judge by");
  Judge(folder, rival, hit_limit, photos);
}

}  // namespace

int main(int count, char** arguments) {
  const std::vector<std::string> words(arguments + 1, arguments + count);
  const bool is_tracker = words.size() == 2 && words[0] == "tracker";
  if (!is_tracker && (words.size() < 3 || (words[0] != "train" && words[0] != "judge"))) {
    std::fputs(kUsage, stderr);
    return 2;
  }
  try {
    vtk_initSdk();
    Run(words);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "face_model: %s\n", error.what());
    return 1;
  }
  return 0;
}
