/*
 * Draws a texture at its node, and for sprites first picks the texture from a frame animation. A
 * texture is held weakly next to its id, and getTexture looks the id up again whenever the weak
 * reference is empty. GSprite::render puts the current frame into that same reference and then
 * lets the quad draw it, so a sprite's bounds follow the frame it rendered last.
 */
#include "engine/components/GTexturedQuad.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/components/GSprite.h"
#include "engine/context/IGContext.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"

// Each mode is listed in lower and in upper case, so both spellings are accepted.
static const RegisterEnum<GBlendMode> blends{{"normal", GBlendMode::NORMAL},     {"add", GBlendMode::ADD},
                                             {"multiply", GBlendMode::MULTIPLY}, {"screen", GBlendMode::SCREEN},
                                             {"none", GBlendMode::NONE},         {"NORMAL", GBlendMode::NORMAL},
                                             {"ADD", GBlendMode::ADD},           {"MULTIPLY", GBlendMode::MULTIPLY},
                                             {"SCREEN", GBlendMode::SCREEN},     {"NONE", GBlendMode::NONE}};
static const Register<GTexturedQuad, GComponent> quad("GTexturedQuad", [](auto& c) {
    c.property("texture", &GTexturedQuad::getTextureId, &GTexturedQuad::setTextureId);
    c.property("blendMode", &GTexturedQuad::getBlendMode, &GTexturedQuad::setBlendMode);
    c.property("ignoreMatrix", &GTexturedQuad::isIgnoreMatrix, &GTexturedQuad::setIgnoreMatrix);
});
static const Register<GSprite, GTexturedQuad> sprite("GSprite");

GTexture* GTexturedQuad::getTexture() const {
    // The lookup runs on use, so an id may be set before its texture exists. The const_cast lets
    // this const getter keep what it found.
    if (!_texture && !_textureId.empty())
        const_cast<GTexturedQuad*>(this)->_texture = GTextureManager::getTexture(_textureId);
    return _texture;
}

void GTexturedQuad::setTexture(GTexture* value) {
    _texture = value;
    // Keeping the id lets getTexture look for a successor once this texture is gone. Null clears
    // the id too, or the old picture would come back.
    _textureId = value ? value->getId() : "";
}

std::string GTexturedQuad::getTextureId() const { return _textureId; }

void GTexturedQuad::setTextureId(const std::string& id) {
    // One leading "@" is dropped: "@hero" and "hero" name the same texture.
    _textureId = id.starts_with("@") ? id.substr(1) : id;
    _texture = nullptr;
}

void GTexturedQuad::render(GCamera&, bool useMatrix) {
    GTexture* texture = getTexture();
    IGContext* context = Engine::instance().getContext();
    if (!texture || !context) return;
    GNode& n = *getNode();
    GColor color{n.getWorldRed(), n.getWorldGreen(), n.getWorldBlue(), n.getWorldAlpha()};
    if (useMatrix && !_ignoreMatrix) context->drawMatrix(*texture, n.getWorldMatrix(), color, _blendMode, _filter);
    else
        context->draw(*texture, n.getWorldX(), n.getWorldY(), n.getWorldScaleX(), n.getWorldScaleY(),
                      n.getWorldRotation(), color, _blendMode, _filter);
}

bool GTexturedQuad::getBounds(GRectangle& bounds) const {
    GTexture* t = getTexture();
    if (!t) return false;
    double f = t->getScaleFactor(), width = t->getNativeWidth() * f, height = t->getNativeHeight() * f;
    // The pivot shifts the box away from the centre. A native size of 100 by 50 with factor 2 and
    // pivot (10, 0) gives x = -100 - 20 = -120, y = -50, width 200 and height 100.
    bounds = {-width / 2 - t->getPivotX() * f, -height / 2 - t->getPivotY() * f, width, height};
    return true;
}

void GTexturedQuad::onDispose() {
    _filter = nullptr;
    GRenderable::onDispose();
}

void GSprite::setFrameAnimation(GFrameAnimation* value) { _frameAnimation = value; }

void GSprite::render(GCamera& camera, bool useMatrix) {
    if (_frameAnimation) {
        // Several cameras may show it; it advances once a frame.
        int frame = Engine::instance().getCurrentFrameId();
        if (frame != _advancedFrame) _frameAnimation->update(Engine::instance().getCurrentFrameDeltaTime());
        _advancedFrame = frame;
        _texture = _frameAnimation->getCurrentTexture();
        // A hole in the row leaves the texture null. With an id still set, getTexture would then
        // find and draw that older picture instead of nothing.
        _textureId.clear();
    }
    GTexturedQuad::render(camera, useMatrix);
}

void GSprite::onDispose() {
    _frameAnimation = nullptr;
    GTexturedQuad::onDispose();
}
