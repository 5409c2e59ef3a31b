/*
 * Shows text by handing everything to a text renderer that init creates. Text, font, bounds and
 * drawing all go through that renderer, so init has to run before any of them. Position, scale,
 * rotation and colour are read from the node at each render.
 */
#include "engine/components/GText.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/context/IGContext.h"
#include "engine/node/GNode.h"
#include "engine/text/GFontManager.h"

static const Register<GText, GComponent> registered("GText", [](auto& c) {
    c.property("text", &GText::getText, &GText::setText);
    c.property("font", &GText::getFontId, &GText::setFont);
});

void GText::init() { _renderer = make<GTextureTextRenderer>(); }

void GText::setFont(const std::string& fontId) {
    _fontId = fontId;
    _renderer->setTextureFont(GFontManager::getTextureFont(fontId));
}

void GText::render(GCamera&, bool) {
    IGContext* context = Engine::instance().getContext();
    if (!context) return;
    GNode& n = *getNode();
    _renderer->render(*context, n.getWorldX(), n.getWorldY(), n.getWorldScaleX(), n.getWorldScaleY(),
                      n.getWorldRotation(), {n.getWorldRed(), n.getWorldGreen(), n.getWorldBlue(), n.getWorldAlpha()});
}

bool GText::getBounds(GRectangle& bounds) const {
    bounds = {0, 0, _renderer->getWidth(), _renderer->getHeight()};
    return true;
}

void GText::onDispose() {
    // The renderer is still null when the component is disposed before init ran.
    if (_renderer) _renderer->dispose();
    GRenderable::onDispose();
}
