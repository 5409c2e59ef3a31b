/*
 * Counts the shares of each texture in one map, where an entry stands only while shares count; the
 * last to go disposes the texture.
 */
#include "engine/textures/GTextureShare.h"
#include <unordered_map>

// Never destroyed: shares in static objects may go after it otherwise.
static std::unordered_map<const GTexture*, int>& shares() {
    static auto* counts = new std::unordered_map<const GTexture*, int>;
    return *counts;
}

GTextureShare::GTextureShare(GTexture* texture) : _texture(texture), _counts(texture) {
    if (_counts) ++shares()[texture];
}

GTextureShare::GTextureShare(const GTextureShare& other) : _texture(other._texture), _counts(other._counts) {
    if (_counts) ++shares()[_texture.get()];
}

GTextureShare GTextureShare::found(GTexture* texture) {
    if (isShared(texture)) return GTextureShare(texture);
    GTextureShare share;
    share._texture = texture;
    return share;
}

GTextureShare::~GTextureShare() {
    if (!_counts) return;
    auto own = shares().find(_texture.get());
    if (--own->second > 0) return;
    // The entry goes before the disposal, so that `isShared` already says no to whatever runs
    // during it.
    shares().erase(own);
    _texture->dispose();
}

bool GTextureShare::isShared(const GTexture* texture) { return shares().contains(texture); }
