#include "engine/components/clip/atlas/GAtlasTextureLoader.h"
#include "engine/components/clip/atlas/AtlasRegion.h"
#include "engine/textures/GTextureManager.h"

GAtlasTextureLoader::GAtlasTextureLoader(const std::string& id, GBitmap* image, GTexture* texture) {
    if (!texture) texture = GTextureManager::getTexture(id);
    if (!texture && image) texture = GTextureManager::createTexture(id, *image);
    _texture = GTextureShare(texture);
}

void GAtlasTextureLoader::loadPage(AtlasPage& page, const std::string&) {
    GTexture* texture = getTexture();
    page.rendererObject = texture;
    if (!texture) return;
    page.width = texture->getWidth();
    page.height = texture->getHeight();
}

void GAtlasTextureLoader::loadRegion(AtlasRegion& region) {
    GTexture* texture = getTexture();
    if (!texture) return;
    GTexture* part = GTextureManager::getTexture(texture->getId() + "_" + region.name);
    if (!part) {
        double width = region.width, height = region.height;
        double frameWidth = region.originalWidth, frameHeight = region.originalHeight;
        if (region.rotate) {
            std::swap(width, height);
            std::swap(frameWidth, frameHeight);
        }
        GRectangle frame{region.offsetX, region.offsetY, frameWidth, frameHeight};
        GRectangle place{texture->getRegion().x + region.x, texture->getRegion().y + region.y, width, height};
        part = GTextureManager::createSubTexture(*texture, region.name, place, &frame, region.rotate);
    }
    region.rendererObject = part;
}

void GAtlasTextureLoader::unloadPage(AtlasPage& page) {
    page.rendererObject = nullptr;
    _texture = {};
}
