#pragma once
#include <string>

/// Draws the upper camps: one for each region and the tutorial's, with sky, ground, buildings and skins. The shapes are
/// the same everywhere; a region has its colours and landmarks.
void saveCamps(const std::string& assets);

/// The pictures over the production screens, for each region.
void saveProductionHeaders(const std::string& content);

/// The towns: their streets as pictures of the delivery network, and their layouts, which ship with the game.
void saveCities(const std::string& assets, const std::string& content);
