#pragma once
#include <string>

class Icons;
class Sheet;

/// What lies over the ground of a mine: shadows, marks on the tiles, cracks, beams of light and the digits of prices. `assets` is the folder of
/// the shipped files.
void saveMine(const std::string& assets, const Icons& icons);
// stairs, switches and what can be moved, for the delivery network
void saveMineThings(const std::string& content);
void addHeroPointer(Sheet& sheet); // of the badge that shows where he is
