#pragma once
#include <string>

class Sheet;

/// The map's pages: the land behind them, a picture of each page for the shelf, and one of each kind of mine.
void saveMaps(const std::string& content);
void addMapMarks(Sheet& sheet);
