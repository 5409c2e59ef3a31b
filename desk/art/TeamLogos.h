#pragma once
#include <string>

/// Draws the pictures that teams and their members choose from, and the badges of the leaderboards.
void saveTeamLogos(const std::string& content);
