#pragma once

#include <string>
#include <vector>

// What was logged since the last call, each line as "priority tag text"; of very much only the newest.
__attribute__((visibility("default"))) std::vector<std::string> TakeLogLines();
