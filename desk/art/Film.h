#pragma once
#include <string>

/// Draws the film that greets a new player, frame by frame, and writes it as the game plays it.
void saveIntro(const std::string& path);
