/*
 * Serves an atlas from a single texture, whichever page is asked for. The constructor settles that
 * texture, loadPage gives its size to the page, and loadRegion registers each picture as a part of
 * it. Without a texture, pages and regions are left without one too.
 */
#include "engine/components/clip/atlas/GAtlasTextureLoader.h"
#include "engine/components/clip/atlas/AtlasRegion.h"
#include "engine/textures/GTextureManager.h"

GAtlasTextureLoader::GAtlasTextureLoader(const std::string& id, GBitmap* image, GTexture* texture) {
    if (!texture) texture = GTextureManager::getTexture(id);
    if (!texture && image) _texture = GTextureShare(GTextureManager::createTexture(id, *image));
    else _texture = GTextureShare::found(texture);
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
    // Looks for a part made earlier, so that reading an atlas again for the same texture reuses
    // it.
    GTexture* part = GTextureManager::getTexture(texture->getId() + "_" + region.name);
    if (!part) {
        GRectangle place{double(region.x), double(region.y), double(region.width), double(region.height)};
        // The rectangle is the one in the page: a rotated 30 by 10 picture is stored as 10 by 30.
        if (region.rotate) std::swap(place.width, place.height);
        // The whole picture around what is left of it: trimmed or not, it lies in the same place. The atlas counts
        // what was cut off from the bottom left.
        GRectangle frame{-region.offsetX, region.offsetY + region.height - region.originalHeight,
                         double(region.originalWidth), double(region.originalHeight)};
        part = GTextureManager::createSubTexture(*texture, region.name, place, &frame, region.rotate);
    }
    region.rendererObject = part;
}

void GAtlasTextureLoader::unloadPage(AtlasPage& page) {
    page.rendererObject = nullptr;
    // Gives up the share, so getTexture finds nothing to hand out from here on.
    _texture = {};
}
