/*
 * Builds a tracker as one long text that the library parses and stores in binary. The detector is
 * taken out of the finder's own text, and its reference graph then serves throughout: for the
 * flow, for the filter and for the box. What the flow follows is laid out in a small square
 * picture, whose side and eye distance are also written into the text, so these have to change
 * together.
 */
#include "host/face_model/tracker.h"

#include "ege_Cluster2D.h"
#include "host/face_model/marks.h"
#include "host/face_model/stored.h"
#include "vde_Detector.h"
#include "vde_TrackerModule.h"
#include "vfr_VdeFaceFinder.h"

namespace face_model {
namespace {

constexpr int kWorkSide = 64;       // of the small upright picture in which the points of a face are followed
constexpr float kEyeDistance = 20;  // there

ebs_ObjectRef DetectorOf(const std::string& finder) {
  // The finder is printed as text, and what follows the first "detector = " is read back as an
  // object. The stream runs on to the end of the text, so the reading has to end with the object.
  const std::string text = Description<vfr_VdeFaceFinder>(finder), field = "detector = ";
  const size_t begin = text.find(field) + field.size();
  esm_InMemStream in(text.data() + begin, int64(text.size() - begin), esm_IO_ASCII);
  ebs_ObjectRef detector;
  detector.read(in);
  return detector;
}

// The eyes, the nose and the mouth in the small picture, whose middle is that of the face.
ege_Cluster2D FollowedPoints(const egp_SpatialGraph& face) {
  const auto place = [&face](int id) { return ets_xy(face.node(face.nodeIndex(id)).position); };
  // Scales the distance of nodes 0 and 1 to 20 pixels. If they are 10 apart the scale is 2, and a
  // point 5 to the right of the centre of the graph lands at 32 + 2 * 5 = 42.
  const float scale = kEyeDistance / float(ets_float2DVecDiff(place(0), place(1)).norm());
  const ets_Float2DVec middle = ets_xy(face.centroid());
  ege_Cluster2D points;
  for (const int id : kMarkedNodes) {
    points.append({kWorkSide / 2 + scale * (place(id).x - middle.x), kWorkSide / 2 + scale * (place(id).y - middle.y)});
  }
  return points;
}

// Makes the boxes of tracked faces those of the finder, which are its windows.
vde_BoxParam Box(const vde_Detector& detector) {
  const egp_SpatialGraph& face = detector.refGraph();
  const float side = float(detector.patchWidth());
  vde_BoxParam box;
  // The box is measured with its default scale first, and the ratio then makes it as wide as the
  // detector's patch.
  box.scale = side / box.box(face).width();
  // The offset is counted in sides of the box: a difference of 2 pixels at a side of 40 becomes
  // 0.05.
  box.offset = ets_float2DVecDiff({side / 2, side / 2}, ets_xy(face.centroid())) *= 1 / side;
  return box;
}

}  // namespace

std::string MakeTracker(const std::string& finder) {
  const ebs_ObjectRef detector = DetectorOf(finder);
  // Refers into the detector, which the reference above keeps alive until the text is complete.
  const egp_SpatialGraph& face = detector.object<vde_Detector>().refGraph();
  // This text goes into both the flow and the filter, so that they measure against the same graph.
  const std::string graph = Reference(face), side = std::to_string(kWorkSide);
  const std::string eyes = "vde_RefDistance 1.00 id1 = 0 id2 = 1 value = ";
  // The pieces are joined without separators, so each one that another follows has to end in a
  // blank. Work width, reference distance and first cluster belong together: the cluster is laid
  // out for exactly this side and eye distance.
  const std::string flow =
      "vtr_GaborFlow 1.01 gabor param = egc_GaborParam 1.00 levels = 4 directions = 8 maximum = 1.5708"
      " factor = 0.70711 sigma = 6.2832 precision = 2 ref graph = " +
      graph + " ref distance = " + eyes + std::to_string(kEyeDistance) + " work width = " + side +
      " y offs = 0 init cluster = " + Description(FollowedPoints(face)) +
      " disp iterations = 3 sim thr = 0.7 conf offset = -0.6 track type = ets_RIGID ";
  const std::string revisor =
      "vtr_ScanRevisor 1.01 region = vde_BoxParam 1.01 aspect ratio = 1 scale = 5 offset = ( 0, 0 ) ref distance = " +
      eyes + "0 size ratio = 2 roll range = 0 pan range = 0 sensitivity = 0 ";
  // Used twice, for x and for y. Scale and roll get no filter.
  const std::string smooth = "vtr_KalmanScalarFilter 1.00 p init = ( 1, 1, 0 ) q = ( 1, 1, 0 ) r = 0.1 ";
  const std::string filter = "vtr_RigidPlanarFilter 1.00 ref graph = " + graph + " x filter = " + smooth +
                             "y filter = " + smooth + "scale filter = NULL roll filter = NULL smoothness = 1 ";
  // Stored() parses this into a module and writes it out again, so names, versions and the order
  // of fields have to be those that the library reads.
  return Stored<vde_TrackerModule>(
      "vde_TrackerModule epi_Module version = 2.01 module id = 0 process approved only = 1 1.02 tracker = "
      "vtr_MultiTracker 1.00 detector = " +
      Reference(*detector.get()) + " track = vtr_StdTrack 1.01 revisor = " + revisor + "flow = " + flow +
      "filter = " + filter +
      "graph sim thr = [ 0.8, 0.9 ] revision interval = [ 0.3, 0.3 ] quality = 1 smoothness = 1"
      " match graph sim thr = 0.5 identity graph sim thr = 0.7 detection interval = [ 1, 1 ] blind region = NULL"
      " scale range = [ 20, 1000 ] roll range = [ 0, 0 ] pan range = [ 0, 0 ] tilt range = [ 0, 0 ]"
      " detector sensitivity = 0 detector sensitivity offset = 0 quality = 1 smoothness = 1 frame rate = 25"
      " pass color image = 0 allow region change = 1 allow roll change = 1 allow pan change = 0"
      " allow tilt change = 0 allow sensitivity change = 0 allow smoothness change = 1 allow quality change = 1"
      " box param = " +
      Description(Box(detector.object<vde_Detector>())));
}

}  // namespace face_model
