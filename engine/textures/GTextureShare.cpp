#include "engine/textures/GTextureShare.h"
#include <unordered_map>

// Never destroyed: shares in static objects may go after it otherwise.
static std::unordered_map<const GTexture*, int>& shares() {
    static auto* counts = new std::unordered_map<const GTexture*, int>;
    return *counts;
}

GTextureShare::GTextureShare(GTexture* texture) : _texture(texture) {
    if (texture) ++shares()[texture];
}

GTextureShare::~GTextureShare() {
    if (!_texture) return;
    auto found = shares().find(_texture.get());
    if (--found->second > 0) return;
    shares().erase(found);
    _texture->dispose();
}

bool GTextureShare::isShared(const GTexture* texture) { return shares().contains(texture); }
