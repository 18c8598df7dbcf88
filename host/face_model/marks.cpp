#include "host/face_model/marks.h"

#include <sstream>
#include <stdexcept>

#include "host/face_model/files.h"

namespace face_model {

egp_SpatialGraph GraphOf(const Marks& marks) {
  egp_SpatialGraph graph;
  for (size_t i = 0; i < marks.size(); ++i) {
    egp_SpatialNode& node = graph.addNode();
    node.id = kMarkedNodes[i];
    node.position = {marks[i].x, marks[i].y, 0};
  }
  return graph;
}

MarkedFaces ReadMarks(const std::string& file) {
  std::istringstream stream(ReadFile(file));
  MarkedFaces marked;
  for (std::string line; std::getline(stream, line);) {
    if (line.empty() || line[0] == '#') continue;
    std::istringstream words(line);
    std::string picture;
    words >> picture;
    for (ets_Float2DVec& point : marked[picture].emplace_back()) words >> point.x >> point.y;
    if (!words) throw std::runtime_error(file + ": " + line);
  }
  return marked;
}

std::vector<Marks> MarksIn(const std::string& picture, const MarkedFaces& marked) {
  const size_t folder = picture.rfind('/', picture.rfind('/') - 1);
  for (const std::string& name : {picture.substr(folder + 1), NameOf(picture)}) {
    const auto marks = marked.find(name);
    if (marks != marked.end()) return marks->second;
  }
  return {};
}

}  // namespace face_model
