#pragma once
#include "desk/art/Picture.h"
#include <string>

/// What surrounds the blocks of a mine: the floor where somebody has dug, and the rock that nobody digs. Each background
/// of the table has its own, so that one knows where one is.
void saveCaves(const std::string& content);
/// A square of such rock, which may be laid beside itself.
Picture drawRock(const std::string& cave);
