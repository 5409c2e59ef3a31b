#pragma once
#include <string>

class Sheet;

/// The table that puzzles are played on, and the pictures that they are made of.
void saveMiniGames(const std::string& shipped, const std::string& content);
/// Rays that turn behind what was won.
void drawClaimShine(Sheet& sheet);
