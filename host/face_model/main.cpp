#include <cstdio>
#include <exception>
#include <string>
#include <vector>

#include "host/face_model/files.h"
#include "host/face_model/finder.h"
#include "host/face_model/judge.h"
#include "host/face_model/landmarks.h"
#include "vtk_Module.h"

namespace {

using namespace face_model;

constexpr char kUsage[] =
    "face_model train FOLDER PATCHES PHOTO...           makes FOLDER/face_finder.bin and FOLDER/face_landmarks.bin\n"
    "face_model judge FOLDER [--hits LIMIT] [--beside XML] PHOTO...\n"
    "    runs both over photos, the finder with that hit limit or its own, and a cascade of OpenCV beside them\n"
    "PATCHES is a NumPy file of faces and as many other things. FOLDER/marks.txt tells where the faces\n"
    "to train on are, FOLDER/portraits.txt where those to judge by are; photos that are not in there have none.\n";

// Photos of one name are told apart by their folders.
MarkedFaces::const_iterator FindMarks(const MarkedFaces& marked, const std::string& photo) {
  const size_t folder = photo.rfind('/', photo.rfind('/') - 1);
  const auto marks = marked.find(photo.substr(folder + 1));
  return marks == marked.end() ? marked.find(NameOf(photo)) : marks;
}

void Run(const std::vector<std::string>& words) {
  const std::string& folder = words[1];
  std::vector<std::string> photos(words.begin() + 2, words.end());
  if (words[0] == "judge") {
    const auto option = [&photos](const char* name) {
      if (photos.size() < 2 || photos[0] != name) return std::string();
      const std::string value = photos[1];
      photos.erase(photos.begin(), photos.begin() + 2);
      return value;
    };
    const std::string hits = option("--hits"), rival = option("--beside");
    return Judge(folder, rival, hits.empty() ? 0 : std::stoi(hits), photos);
  }
  const MarkedFaces marked = ReadMarks(folder + "/marks.txt");
  std::vector<Face> faces;
  std::vector<eim_ByteImage> background;
  ReadPatches(photos[0], marked, &faces, &background);
  const egp_SpatialGraph mean_face = MeanFace(faces);
  std::vector<std::string> photos_without_faces;
  for (size_t i = 1; i < photos.size(); ++i) {
    const auto marks = FindMarks(marked, photos[i]);
    if (marks == marked.end()) {
      photos_without_faces.push_back(photos[i]);
    } else {
      const std::vector<Face> more = CutOut(photos[i], marks->second, mean_face);
      faces.insert(faces.end(), more.begin(), more.end());
    }
  }
  std::vector<eim_ByteImage> lookalikes;
  WriteFile(folder + "/face_finder.bin", TrainFinder(faces, background, photos_without_faces, mean_face, &lookalikes));
  WriteFile(folder + "/face_landmarks.bin", TrainLandmarks(faces, lookalikes));
}

}  // namespace

int main(int count, char** arguments) {
  const std::vector<std::string> words(arguments + 1, arguments + count);
  if (words.size() < 3 || (words[0] != "train" && words[0] != "judge")) {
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
