#pragma once
#include "engine/textures/GTexture.h"

/// A share of a texture that several owners use. When the last share goes, the texture is disposed. Whoever loads a
/// texture that skeletons or particles may also show holds one of these in place of disposing it himself.
class GTextureShare {
public:
    GTextureShare() = default;
    explicit GTextureShare(GTexture* texture);
    GTextureShare(const GTextureShare& other) : GTextureShare(other._texture.get()) {}
    GTextureShare(GTextureShare&& other) noexcept : _texture(other._texture) { other._texture = nullptr; }
    GTextureShare& operator=(GTextureShare other) noexcept {
        Ref<GTexture> mine = _texture;
        _texture = other._texture;
        other._texture = mine;
        return *this;
    }
    ~GTextureShare();

    GTexture* get() const { return _texture && !_texture->isDisposed() ? _texture.get() : nullptr; }
    explicit operator bool() const { return get(); }
    static bool isShared(const GTexture* texture);    // somebody holds a share already

private:
    Ref<GTexture> _texture;
};
