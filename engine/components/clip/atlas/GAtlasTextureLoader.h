#pragma once
#include "engine/components/clip/atlas/TextureLoader.h"
#include "engine/textures/GTexture.h"
#include "engine/textures/GTextureShare.h"
#include <string>

class GBitmap;

/// Cuts the pictures of a text atlas out of one texture. It keeps a share of that texture, for others may draw it too.
class GAtlasTextureLoader : public TextureLoader {
public:
    /// Without a texture, the one registered under the id is taken, or made from the image.
    GAtlasTextureLoader(const std::string& id, GBitmap* image, GTexture* texture);
    void loadPage(AtlasPage& page, const std::string& name) override;
    void loadRegion(AtlasRegion& region) override;
    void unloadPage(AtlasPage& page) override;
    GTexture* getTexture() const { return _texture.get(); }

private:
    GTextureShare _texture;
};
