#pragma once
#include <string>

/// The picture of the program's start, and those of the loading screen: a cave with the hero, the game's name, the bar. `assets` is the folder
/// of the shipped files. Weak devices get the same at half the size.
void saveLoading(const std::string& assets);
