#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <set>
#include <string>
#include <utility>

// Writes the source of kCameraSensorSizeTable to the file that is the first argument, from the cameras in the folder
// that is the second: the database of the lensfun project (its data are under CC BY-SA 3.0).

namespace {

struct Size {
  double width_mm, height_mm;
};
using Table = std::map<std::pair<std::string, std::string>, Size>;  // by model and make

constexpr const char* kMakes[] = {"pentax", "nikon",     "canon", "sony",    "samsung",   "olympus", "leica",
                                  "ricoh",  "agfaphoto", "kodak", "minolta", "panasonic", "sigma",   "fujifilm",
                                  "sanyo",  "epson",     "casio", "kyocera", "contax",    "toshiba", "hp"};

// Sizes as their makers give them, also of cameras that the database lacks.
const Table kStatedSizes = {
    {{"*ist d", "pentax"}, {23.5, 15.7}}, {{"1 j1", "nikon"}, {13.2, 8.8}},
    {{"2000", "canon"}, {5.312, 3.984}},  {{"alpha dslr-a100", "sony"}, {23.6, 15.8}},
    {{"d70", "nikon"}, {23.7, 15.5}},     {{"d700", "nikon"}, {36, 24}},
    {{"n digital", "contax"}, {36, 24}},  {{"yashica finecam s3", "kyocera"}, {7.144, 5.358}},
};

// The text between the first two of these tags, in lower case.
std::string TextBetween(const std::string& text, const std::string& open, const std::string& close) {
  const size_t begin = text.find(open);
  if (begin == std::string::npos) return {};
  const size_t first = begin + open.size();
  std::string found = text.substr(first, text.find(close, first) - first);
  std::transform(found.begin(), found.end(), found.begin(), [](unsigned char c) { return std::tolower(c); });
  return found;
}

Size SizeOf(double crop_factor) {
  const double diagonal = std::hypot(36, 24) / crop_factor;
  // Four Thirds and the small sensors of compact cameras are less wide than the others.
  const double aspect = crop_factor == 2 || crop_factor > 2.8 ? 4 / 3.0 : 3 / 2.0;
  const double height = diagonal / std::hypot(aspect, 1);
  return {aspect * height, height};
}

void AddCamera(const std::string& camera, Table* table) {
  const std::string maker = TextBetween(camera, "<maker>", "</maker>");
  const auto make = std::find_if(std::begin(kMakes), std::end(kMakes),
                                 [&](const char* name) { return maker.find(name) != std::string::npos; });
  if (make == std::end(kMakes)) return;
  std::string model = TextBetween(camera, "<model>", "</model>");
  if (model.rfind(*make + std::string(" "), 0) == 0) model.erase(0, model.find(' ') + 1);
  table->insert({{model, *make}, SizeOf(std::stod(TextBetween(camera, "<cropfactor>", "</cropfactor>")))});
}

// The lookup is content with a part of a name. A camera must not answer for others of its make whose sensors differ.
void LeaveOutPartsOfNames(Table* table) {
  const auto area = [](const Size& size) { return size.width_mm * size.height_mm; };
  const Table all = *table;
  for (const auto& [name, size] : all) {
    const auto answers_for_others = [&, &name = name, &size = size](const auto& other) {
      const double ratio = area(other.second) / area(size);
      return other.first.second == name.second && other.first.first.find(name.first) != std::string::npos &&
             (ratio < 0.8 || ratio > 1.25);
    };
    if (std::any_of(all.begin(), all.end(), answers_for_others) && kStatedSizes.count(name) == 0) table->erase(name);
  }
}

}  // namespace

int main(int, char** arguments) {
  Table table = kStatedSizes;
  const std::set<std::filesystem::path> databases(std::filesystem::directory_iterator(arguments[2]), {});
  for (const auto& database : databases) {
    std::ifstream file(database);
    const std::string text(std::istreambuf_iterator<char>(file), {});
    const std::string open = "<camera>", close = "</camera>";
    for (size_t begin = text.find(open); begin != std::string::npos; begin = text.find(open, begin + 1)) {
      AddCamera(text.substr(begin, text.find(close, begin) - begin), &table);
    }
  }

  LeaveOutPartsOfNames(&table);

  std::ofstream file(arguments[1]);
  file << "#include \"editing/autofix/portable/util/camera_sensor_sizes.h\"\n\n"
          "const brisel_editing_autofix::CameraSensorSize brisel_editing_autofix::kCameraSensorSizeTable[] = {\n";
  for (const auto& [name, size] : table) {
    file << "    {\"" << name.second << "\", \"" << name.first << "\", " << size.width_mm << ", " << size.height_mm
         << "},\n";
  }
  file << "    {}};\n";
  return file.flush() ? 0 : 1;
}
