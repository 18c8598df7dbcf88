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
    "face_model finder FOLDER PATCHES PHOTO...          trains FOLDER/face_finder.bin on photos without faces\n"
    "face_model landmarks FOLDER PATCHES                trains FOLDER/face_landmarks.bin\n"
    "face_model judge FOLDER [--beside XML] PHOTO...    runs both over photos, and a cascade of OpenCV beside them\n"
    "FOLDER holds marks.txt and portraits.txt too. PATCHES is a NumPy file of faces and as many other things.\n";

void Run(const std::vector<std::string>& words) {
  const std::string& folder = words[1];
  std::vector<std::string> photos(words.begin() + 2, words.end());
  if (words[0] == "judge") {
    std::string rival;
    if (photos[0] == "--beside" && photos.size() > 1) {
      rival = photos[1];
      photos.erase(photos.begin(), photos.begin() + 2);
    }
    return Judge(folder, rival, photos);
  }
  photos.erase(photos.begin());
  const std::vector<Marks> marks = ReadMarks(folder + "/marks.txt");
  const std::vector<eim_ByteImage> patches = ReadPatches(words[2]);
  if (words[0] == "landmarks") {
    WriteFile(folder + "/face_landmarks.bin", TrainLandmarks(patches, marks));
  } else {
    const auto middle = patches.begin() + int64_t(patches.size() / 2);
    WriteFile(folder + "/face_finder.bin",
              TrainFinder({patches.begin(), middle}, {middle, patches.end()}, photos, MeanFace(marks)));
  }
}

}  // namespace

int main(int count, char** arguments) {
  const std::vector<std::string> words(arguments + 1, arguments + count);
  if (words.size() < 3 || (words[0] != "finder" && words[0] != "landmarks" && words[0] != "judge")) {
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
