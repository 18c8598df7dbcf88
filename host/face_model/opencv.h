#pragma once

// OpenCV has its own types of these names.
#define int64 OpenCV_int64
#define uint64 OpenCV_uint64
#include <opencv2/imgcodecs.hpp>
#include <opencv2/imgproc.hpp>
#include <opencv2/objdetect.hpp>
#undef int64
#undef uint64
