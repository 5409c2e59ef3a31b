#pragma once
#include <string>

/// Draws the film that greets a new player, frame by frame, and writes it as the game plays it.
void saveIntro(const std::string& path);
/// And the one that is watched for a reward where no advertising network is.
void saveAdvert(const std::string& path);
