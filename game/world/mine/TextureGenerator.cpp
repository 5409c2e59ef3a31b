/*
 * Builds textures at run time: one page packed from the parts of many bitmaps, and one page of
 * drawn price numbers. createTextures() collects the parts, packs their rectangles, copies the
 * pixels and then registers a sub-texture for each part that found a place. The old atlas is
 * dropped only after the failure check, so a false result leaves it in use. renderEnergyTile()
 * merely prepares its page and leaves the drawing to the engine's next pre-render step.
 */
#include "game/world/mine/TextureGenerator.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "engine/Engine.h"
#include "engine/context/IGContext.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include "game/media/assets/BitmapAsset.h"
#include <algorithm>
#include <cstring>
#include <functional>

namespace {

// around each picture, so that none shines into its neighbour
constexpr int PADDING = 1;

/// Copies a part of a picture; what lies beyond its edges stays clear.
void copy(const GBitmap& from, const GRectangle& area, GBitmap& to, int x, int y, bool grayscale) {
    // Cuts the area at the right and bottom edges of the source. Left and top must not be
    // negative, and the target must have room for the area at x, y.
    int left = int(area.x), top = int(area.y), width = std::min(int(area.width), from.getWidth() - left),
        height = std::min(int(area.height), from.getHeight() - top);
    // A negative width would turn into a huge size_t in memcpy. A negative height needs no test,
    // as the loop then doesn't run.
    if (width <= 0) return;
    for (int row = 0; row < height; ++row) {
        const uint8_t* source = from.data() + (size_t(top + row) * size_t(from.getWidth()) + size_t(left)) * 4;
        uint8_t* target = to.data() + (size_t(y + row) * size_t(to.getWidth()) + size_t(x)) * 4;
        std::memcpy(target, source, size_t(width) * 4);
        // The weights add up to 256, so white stays 255. The fourth byte of the pixel is left as
        // it was.
        for (uint8_t* pixel = target; grayscale && pixel < target + width * 4; pixel += 4)
            pixel[0] = pixel[1] = pixel[2] = uint8_t((pixel[0] * 77 + pixel[1] * 151 + pixel[2] * 28) / 256);
    }
}

} // namespace

bool TextureGenerator::createTextures(const std::map<std::string, Ref<Asset>>& assets, const std::string& atlasName,
                                      bool grayscale, const std::string& message, std::vector<std::string>* missing) {
    std::vector<std::pair<BitmapAsset*, BitmapAsset::Part>> parts;
    std::vector<GPackerRectangle> places;
    for (const auto& [key, asset] : assets) {
        BitmapAsset* picture = dynamic_cast<BitmapAsset*>(asset.get());
        if (!picture) continue;
        // Without a list the first failure ends the call before any texture is touched. With one,
        // the id is noted and the remaining pictures are still packed.
        if (picture->isFailed()) {
            if (!missing) {
                MurroError::warning("TextureGenerator.createTextures", "Failed asset " + picture->getId());
                return false;
            }
            missing->push_back(picture->getId());
        }
        if (!picture->getBitmap()) continue; // single pictures are textures of their own already
        for (const BitmapAsset::Part& part : picture->getParts()) {
            GPackerRectangle place;
            place.width = int(part.area.width), place.height = int(part.area.height);
            // Ties the rectangle to its entry in parts, because sorting changes the order of
            // places but not that of parts.
            place.userIndex = int(parts.size());
            places.push_back(place);
            parts.emplace_back(picture, part);
        }
    }
    GMaxRectPacker packer(TEXTURE_SIZE, TEXTURE_SIZE);
    if (!packer.packRectangles(places, PADDING)) { // in rows of one height there may be room
        // Counted before the list is packed again, so the message tells how far the first attempt
        // got, for example "(120/117)" for 117 of 120 placed.
        auto placed = std::ranges::count(places, true, &GPackerRectangle::packed);
        std::string found = message + " (" + std::to_string(places.size()) + "/" + std::to_string(placed) + ")";
        // Tallest first, and the widest first among equal heights.
        std::ranges::stable_sort(places, std::greater(),
                                 [](auto& place) { return std::pair(place.height, place.width); });
        if (packer.packRectangles(places, PADDING, false))
            MurroError::warning("TextureGenerator.resort: OK", found, false);
        else MurroError::error("TextureGenerator.not_enough_memory", found);
    }

    // Reached even if the second packing fails too: what found a place is still drawn, the rest
    // gets no texture, and the result is true.
    GTextureManager::disposeTexture(atlasName);
    Ref<GBitmap> page = make<GBitmap>(packer.getWidth(), packer.getHeight());
    for (const GPackerRectangle& place : places)
        if (place.packed)
            copy(*parts[size_t(place.userIndex)].first->getBitmap(), parts[size_t(place.userIndex)].second.area, *page,
                 place.x, place.y, grayscale);
    GTexture* atlas = GTextureManager::createTexture(atlasName, *page);
    for (const GPackerRectangle& place : places) {
        if (!place.packed) continue;
        const BitmapAsset::Part& part = parts[size_t(place.userIndex)].second;
        GTexture* texture = GTextureManager::createSubTexture(
            *atlas, part.id, {double(place.x), double(place.y), double(place.width), double(place.height)});
        texture->setPivotX(part.pivotX);
        texture->setPivotY(part.pivotY);
    }
    return true;
}

void TextureGenerator::renderEnergyTile(const std::vector<int>& values, const Callback<>& callback) {
    constexpr int WIDTH = 160, HEIGHT = 48; // pixels of one price
    constexpr double SCALE = 0.6;
    constexpr const char* NAME = "mine_energy_tile";
    GTextureManager::disposeTexture(NAME);
    // The old page is gone by now, and with no prices the callback runs at once instead of before
    // the next frame.
    if (values.empty()) return callback();
    // One row per price, with the plain number on the left and the red one on the right: three
    // prices need 320 x 144.
    GTexture* page = GTextureManager::createRenderTexture(NAME, WIDTH * 2, HEIGHT * int(values.size()), SCALE);
    // The lambda holds its own copies of the prices and the callback, since it runs after this
    // method has returned.
    Engine::instance().onPreRender.addOnce(bind(page, [page, values, callback] {
        IGContext* context = Engine::instance().getContext();
        context->setRenderTarget(page);
        for (size_t row = 0; row < values.size(); ++row)
            for (bool red : {false, true}) {
                std::vector<GTexture*> digits;
                double width = 0;
                // A character without a texture is skipped and takes no width.
                for (char digit : formatNumber(values[row]))
                    if (GTexture* texture = GTextureManager::getTexture(std::string("tiles_mine_energy") + digit)) {
                        digits.push_back(texture);
                        width += texture->getNativeWidth();
                    }
                // Numbers are shrunk to 84 pixels but not enlarged: a width of 120 gets the scale
                // 0.7 and starts at (160 - 84) / 2 = 38, or at 198 in the red column. The inner
                // max avoids dividing by zero when no digit was found.
                double scale = std::min(1.0, 84 / std::max(1.0, width)),
                       x = (red ? WIDTH : 0) + (WIDTH - width * scale) / 2, top = double(row) * HEIGHT;
                for (GTexture* digit : digits) {
                    double height = digit->getNativeHeight() * scale;
                    context->drawRect(*digit, {0, 0, digit->getNativeWidth(), digit->getNativeHeight()},
                                      {x, top + (HEIGHT - height) / 2, digit->getNativeWidth() * scale, height},
                                      red ? GColor{1, 0.25, 0.2, 1} : GColor{});
                    x += digit->getNativeWidth() * scale;
                }
                // TileView looks prices up by the same formatNumber() text, so both sides have to
                // change together.
                GTextureManager::createSubTexture(*page, (red ? "energy_red_" : "energy_") + formatNumber(values[row]),
                                                  {red ? double(WIDTH) : 0, top, double(WIDTH), double(HEIGHT)});
            }
        // The target is put back before the callback, so that nothing drawn from there lands on
        // this page.
        context->resetRenderTarget();
        callback();
    }));
}
