#pragma once
#include <string>

/// The lower camp's buildings, as files of the delivery network. Each is as wide as its slots and no higher than its line.
void saveBuildings(const std::string& content);
