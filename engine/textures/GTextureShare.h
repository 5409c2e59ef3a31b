#pragma once
#include "engine/textures/GTexture.h"
#include <utility>

/// A share of a texture that several owners use: when the last share goes, the texture is disposed. Whoever makes a
/// texture that others may also show holds one of these in place of disposing it himself. Whoever only found it, or was
/// given it, takes part with `found`.
class GTextureShare {
public:
    GTextureShare() = default;
    explicit GTextureShare(GTexture* texture);
    /// Keeps a shared texture alive too. One that nobody shares stays its owner's: it is shown, and never disposed
    /// here.
    static GTextureShare found(GTexture* texture);
    GTextureShare(const GTextureShare& other);
    GTextureShare(GTextureShare&& other) noexcept
        : _texture(std::move(other._texture)), _counts(std::exchange(other._counts, false)) {}
    GTextureShare& operator=(GTextureShare other) noexcept {
        std::swap(_texture, other._texture);
        std::swap(_counts, other._counts);
        return *this;
    }
    ~GTextureShare();

    GTexture* get() const { return _texture && !_texture->isDisposed() ? _texture.get() : nullptr; }
    explicit operator bool() const { return get(); }
    static bool isShared(const GTexture* texture); // somebody holds a share already

private:
    Ref<GTexture> _texture;
    bool _counts = false;
};
