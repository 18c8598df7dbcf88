#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "brisel/editing/core/compact_face_params.pb.h"
#include "editing/face_detection/face_modules.h"
#include "vtk_Module.h"

namespace brisel_editing_face_detection {

// Finds faces with their landmarks, pose and attributes. All that it knows about faces stands in the module data, which
// may be damaged or foreign: whatever they do wrong ends in a log line and false. For one thread.
class FaceDetector {
 public:
  using Face = brisel_editing_core::CompactFaceParams;

  // Reads the modules anew. Without success nothing can be detected.
  bool Init(const FaceModuleData& data, const FaceDetectorOptions& options);

  // Searches a picture of red, green and blue bytes, whose rows follow one another. The lists are emptied first; after
  // a failure they are empty. There is one track id a face, -1 when the finder doesn't follow faces from picture to
  // picture, and one template. Faces that give no template are left out when templates are asked for.
  bool DetectFaces(const uint8_t* rgb, int width, int height, double timestamp, std::vector<Face>* faces,
                   std::vector<int32_t>* track_ids = nullptr, std::vector<std::vector<uint8_t>>* templates = nullptr);

 private:
  bool LoadModule(FaceModule module, const std::vector<uint8_t>& bytes);
  void SetUpFinder();
  bool Run(FaceModule module);
  bool Describe(Face* face);
  void FillInLandmarks(Face* face) const;
  void RunClassifiers(Face* face);
  bool ReadTemplate(std::vector<uint8_t>* bytes);

  bool initialised_ = false;
  bool tracking_ = false;
  FaceDetectorOptions options_;
  std::array<vtk_GeneralModule, kFaceModuleCount> modules_;
  vtk_Relator relator_;
  vtk_DCR carrier_;  // goes from module to module and gathers what they find out about a face
};

}  // namespace brisel_editing_face_detection
