#pragma once
#include "desk/art/Picture.h"
#include <string>

/// What a mine is remembered by: pictures of many cells, which come to light block by block. Some of them move.
void saveLandmarks(const std::string& content);
/// One of them as large as it fits into a picture of that size, standing on its lower edge.
Picture drawLandmark(const std::string& name, int width, int height);
