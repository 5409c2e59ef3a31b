#pragma once
#include <string>

/// The pictures of the shop for gems, and of the packs.
void saveShop(const std::string& assets, const std::string& content);
