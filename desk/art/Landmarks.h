#pragma once
#include <string>

/// What a mine is remembered by: pictures of many cells, which come to light block by block. Some of them move.
void saveLandmarks(const std::string& content);
