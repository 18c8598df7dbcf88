#pragma once

#include <functional>

// Splits 0 to size and runs band( first, end ) for each part, side by side on the threads that pipelines share. Returns
// when all are done.
void RunBands(int size, const std::function<void(int first, int end)>& band, int most_bands = 32);
