#pragma once
#include <string>

/// Makes every sound that is shipped, and the music of the delivery network.
void saveSounds(const std::string& shipped, const std::string& content);
