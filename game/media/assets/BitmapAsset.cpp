/*
 * Turns downloaded bytes into a texture and describes how it is divided into parts for an atlas.
 * Bytes are decoded in the background, then the picture is flipped or rotated and registered under
 * the asset's id; where that fails, the asset fetches once more or ends without a picture. Strips
 * and sheets keep their pixels and cut them into bordered cells, and the names of parts and frames
 * must agree.
 */
#include "game/media/assets/BitmapAsset.h"
#include "base/Numbers.h"
#include "client/IGameFacts.h"
#include "client/log/MurroError.h"
#include "engine/files/BackgroundWork.h"
#include "engine/textures/GTextureManager.h"
#include "game/backend/storage/LocalStorageService.h"
#include <algorithm>
#include <memory>

namespace {
constexpr const char* PLACEHOLDER = "dev";
constexpr int BORDER = 2; // each cell of a sheet is larger than its frame by this
} // namespace

BitmapAsset::BitmapAsset(const std::string& id, const std::string& src, double pivotX, double pivotY,
                         double scaleFactor)
    : Asset(id, src), _pivotX(pivotX), _pivotY(pivotY), _scaleFactor(scaleFactor) {
    assetPath = PATH_GRAPHICS_ALL;
    fileExtension = ".png";
}

void BitmapAsset::onResource(const Resource& resource) {
    GTexture* existing = GTextureManager::getTexture(id);
    // A texture registered under this id spares the decoding, but it has no pixels to keep and
    // isn't turned, so it serves only a plain asset.
    if (existing && !_keepBitmap && !_flipX && !_flipY && !_rotation) {
        _texture = GTextureShare::found(existing);
        _width = int(existing->getNativeWidth());
        _height = int(existing->getNativeHeight());
        return finish(true);
    }
    if (resource.bitmap) return bitmapReady(resource.bitmap);
    auto pixels = std::make_shared<GBitmap::Pixels>();
    // Stands until decoding overwrites it, so a decoding that never delivers is treated as an
    // error.
    pixels->error = "no memory";
    // The background part touches only the shared pixels and its own copy of the bytes; the asset
    // and its texture are left to the callback.
    BackgroundWork::run(
        [pixels, bytes = resource.bytes] { *pixels = GBitmap::decodePixels(bytes); }, bind(this, [this, pixels] {
            if (pixels->error.empty()) return bitmapReady(make<GBitmap>(std::move(*pixels)));
            MurroError::warning("BitmapAsset.onResource", "error: " + pixels->error + " id: " + id, false);
            if (!refetch()) finishWithout(true);
        }));
}

void BitmapAsset::bitmapReady(Ref<GBitmap> bitmap) {
    _original = bitmap;
    makeTexture();
    // Without the pixels remake does nothing, so an asset to be turned after loading needs
    // setKeepBitmap(true) beforehand.
    if (!_keepBitmap) _original = _bitmap = nullptr;
    finish(true);
}

void BitmapAsset::makeTexture() {
    bool isTurned = _flipX || _flipY || _rotation;
    // Starts from the original each time, so turns don't add up. Unturned, both members share one
    // bitmap.
    _bitmap = isTurned ? _original->transformed(_flipX, _flipY, _rotation) : _original;
    _width = _bitmap->getWidth();
    _height = _bitmap->getHeight();
    _texture = GTextureShare(GTextureManager::createTexture(id, *_bitmap, _scaleFactor > 0 ? _scaleFactor : 1));
}

void BitmapAsset::remake() {
    if (_loaded && _original) makeTexture();
}

// A file that came but was broken ends as loaded, one that didn't come as failed.
void BitmapAsset::onLoaderFailed(const LoadError& error) { finishWithout(error.isBroken); }

void BitmapAsset::finishWithout(bool isLoaded) {
    // Testers see the placeholder, and for them even a failed asset then counts as loaded.
    GTexture* placeholder = IGameFacts::get().isTester() ? GTextureManager::getTexture(PLACEHOLDER) : nullptr;
    if (placeholder) _texture = GTextureShare::found(placeholder);
    finish(isLoaded || placeholder);
}

int BitmapAsset::getWidth() const { return _width; }
int BitmapAsset::getHeight() const { return _height; }

std::vector<BitmapAsset::Part> BitmapAsset::getParts() const {
    return {{id, {0, 0, double(_width), double(_height)}, _pivotX, _pivotY}};
}

// Areas include the border, and frame 0 bears the plain id. With frames of 64 and a width of 265
// there are 265 / 66 = 4 columns, so frame 5 starts at 66, 66.
std::vector<BitmapAsset::Part> BitmapAsset::cutCells(int count, int width, int height) const {
    std::vector<Part> parts;
    int cellWidth = width + BORDER, cellHeight = height + BORDER,
        columns = std::max(1, _width / std::max(1, cellWidth));
    for (int i = 0; i < count; ++i)
        parts.push_back(
            {i ? id + FRAME_SEP + formatNumber(i) : id,
             {double(i % columns * cellWidth), double(i / columns * cellHeight), double(cellWidth), double(cellHeight)},
             _pivotX,
             _pivotY});
    return parts;
}

// Must number frames as cutCells does: each name is the atlas id, "_" and the part's id.
std::vector<std::string> BitmapAsset::frameIds(const std::string& atlasId, int count) const {
    std::vector<std::string> ids;
    for (int i = 0; i < count; ++i) ids.push_back(atlasId + "_" + id + (i ? FRAME_SEP + formatNumber(i) : ""));
    return ids;
}

void BitmapAsset::onDispose() {
    _texture = {};
    _original = _bitmap = nullptr;
    Asset::onDispose();
}

void ImageAsset::onDispose() {
    userData = {};
    BitmapAsset::onDispose();
}

AnimatedAsset::AnimatedAsset(const std::string& id, const std::string& src, double pivotX, double pivotY, int frames,
                             int frameWidth, int frameHeight)
    : BitmapAsset(id, src, pivotX, pivotY), _frames(frames), _frameWidth(frameWidth), _frameHeight(frameHeight) {
    // The frames are cut from the pixels after loading, so these must outlast the texture's
    // making.
    setKeepBitmap(true);
}

std::vector<std::string> AnimatedAsset::getTextureIds(const std::string& atlasId) const {
    return isLoaded() ? frameIds(atlasId, std::max(1, _frames)) : std::vector<std::string>{PLACEHOLDER};
}

std::vector<BitmapAsset::Part> AnimatedAsset::getParts() const {
    return cutCells(std::max(1, _frames), _frameWidth, _frameHeight);
}

TiledAsset::TiledAsset(const std::string& id, const std::string& src, double pivotX, double pivotY, int frameWidth,
                       int frameHeight)
    : BitmapAsset(id, src, pivotX, pivotY), _frameWidth(frameWidth), _frameHeight(frameHeight) {
    setKeepBitmap(true);
    if (frameWidth <= 0 || frameHeight <= 0) MurroError::error("TiledAsset - Invalid frame width/height", id);
}

int TiledAsset::count() const {
    // Whole cells only: a remainder at the right or bottom edge yields no frame. The lower limit
    // of 1 prevents a division by zero for invalid sizes, which the constructor reports but
    // doesn't reject.
    return (getWidth() / std::max(1, _frameWidth + BORDER)) * (getHeight() / std::max(1, _frameHeight + BORDER));
}
std::vector<std::string> TiledAsset::getTextureIds(const std::string& atlasId) const {
    return isLoaded() ? frameIds(atlasId, count()) : std::vector<std::string>();
}
std::vector<BitmapAsset::Part> TiledAsset::getParts() const { return cutCells(count(), _frameWidth, _frameHeight); }
