#pragma once
#include "base/Callback.h"
#include "base/Object.h"
#include <map>
#include <string>
#include <vector>

class Asset;

/// Packs the loose pictures of a screen into one texture, so that it draws without changing textures.
class TextureGenerator {
public:
    static constexpr int TEXTURE_SIZE = 2048; // at most

    /// Each part of a picture becomes the texture "ATLAS_ID". The atlas of that name that was there before goes, with
    /// its parts. False: a picture failed to load, and nothing was made; whoever asks for a list of the missing ones
    /// gets an atlas without them.
    static bool createTextures(const std::map<std::string, Ref<Asset>>& assets, const std::string& atlasName,
                               bool grayscale = false, const std::string& message = "",
                               std::vector<std::string>* missing = nullptr);
    /// The prices on a mine's tiles: "mine_energy_tile_energy_5", and "mine_energy_tile_energy_red_5". Calls back when
    /// they are drawn, before the next frame is.
    static void renderEnergyTile(const std::vector<int>& values, const Callback<>& callback);
};
