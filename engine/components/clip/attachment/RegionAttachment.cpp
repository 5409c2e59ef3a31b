/*
 * Keeps a texture by weak reference and by id, so that a lost one can be looked up again.
 */
#include "engine/components/clip/attachment/RegionAttachment.h"
#include "engine/textures/GTextureManager.h"

GTexture* RegionAttachment::getTexture() const {
    if (GTexture* texture = rendererObject.get()) return texture;
    // The result is stored, so later calls skip the lookup while that texture lives.
    if (!_textureId.empty()) rendererObject = GTextureManager::getTexture(_textureId);
    return rendererObject.get();
}

void RegionAttachment::setTexture(GTexture* texture) {
    rendererObject = texture;
    _textureId = texture ? texture->getId() : "";
}

void RegionAttachment::onDispose() {
    path.clear();
    rendererObject = nullptr;
    _textureId.clear();
    Attachment::onDispose();
}
