#pragma once
#include <string>

/// The loading screen's pictures: a cave with the hero in it, the name of the game, and the bar. `assets` is the folder
/// of the shipped files. Weak devices get the same at half the size.
void saveLoading(const std::string& assets);
