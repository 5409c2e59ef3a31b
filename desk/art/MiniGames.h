#pragma once
#include <string>

/// The table that puzzles are played on, and the pictures that they are made of.
void saveMiniGames(const std::string& shipped, const std::string& content);
