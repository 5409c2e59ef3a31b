#pragma once
#include "base/Dynamic.h"
#include <string>
#include <vector>

// The server writes numbers as numbers or as texts, and a missing value as "", "{}" or "null".

int readInt(const Dynamic& value); // 0 when there is none
double readNumber(const Dynamic& value); // the same, with its fraction
std::string readText(const Dynamic& value); // "" when there is none
std::vector<int> readIntList(const Dynamic& commaList); // "3,7", or an array; without its zeros
std::vector<Dynamic> readList(const Dynamic& value); // a single object counts as a list of one
