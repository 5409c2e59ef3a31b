#include "engine/gui/GUITextureSkin.h"
#include "base/Register.h"
#include "engine/context/IGContext.h"
#include "engine/gui/GUIElement.h"
#include "engine/textures/GTextureManager.h"
#include <algorithm>
#include <cmath>

static const Register<GUITextureSkin, GUISkin> registered("GUITextureSkin", [](auto& c) {
    c.alias("textureSkin");
    c.property("texture", &GUITextureSkin::getTextureId, &GUITextureSkin::setTextureId);
    c.property("autoSize", &GUITextureSkin::isAutoSize, &GUITextureSkin::setAutoSize);
    c.property("scaleX", &GUITextureSkin::getScaleX, &GUITextureSkin::setScaleX);
    c.property("scaleY", &GUITextureSkin::getScaleY, &GUITextureSkin::setScaleY);
    c.property("sliceLeft", &GUITextureSkin::sliceLeft);
    c.property("sliceTop", &GUITextureSkin::sliceTop);
    c.property("sliceRight", &GUITextureSkin::sliceRight);
    c.property("sliceBottom", &GUITextureSkin::sliceBottom);
    c.property("tiled", &GUITextureSkin::tiled);
    c.property("tiledWidth", &GUITextureSkin::tiledWidth);
    c.property("tiledHeight", &GUITextureSkin::tiledHeight);
    c.property("bindTextureToModel", &GUITextureSkin::bindTextureToModel);
    c.property("usePivot", &GUITextureSkin::usePivot);
});

GUITextureSkin::GUITextureSkin(const std::string& id, GTexture* texture, bool autoSize, GUITextureSkin* origin)
    : GUISkin(id, origin), _autoSize(autoSize) {
    if (texture) setTexture(texture);
}

Ref<GUISkin> GUITextureSkin::clone() {
    Ref<GUITextureSkin> made = make<GUITextureSkin>("", nullptr, _autoSize, this);
    copyLook(*made);
    if (getOrigin() && _ownTexture) {
        made->_texture = _texture;
        made->_textureId = _textureId;
        made->_ownTexture = true;
    }
    return made;
}

void GUITextureSkin::copyLook(GUITextureSkin& clone) const {
    copyTo(clone);
    clone._scaleX = _scaleX, clone._scaleY = _scaleY;
    clone.sliceLeft = sliceLeft, clone.sliceTop = sliceTop, clone.sliceRight = sliceRight,
    clone.sliceBottom = sliceBottom;
    clone.tiled = tiled, clone.tiledWidth = tiledWidth, clone.tiledHeight = tiledHeight;
    clone.bindTextureToModel = bindTextureToModel;
    clone.usePivot = usePivot;
    clone._filter = _filter;
}

const GUITextureSkin* GUITextureSkin::source() const {
    auto* origin = _ownTexture ? nullptr : dynamic_cast<GUITextureSkin*>(getOrigin());
    return origin ? origin : this;
}

GTexture* GUITextureSkin::getTexture() const {
    const GUITextureSkin* from = source();
    // Whoever showed a texture that is gone shows the next one registered under its id.
    if (!from->_texture && !from->_textureId.empty()) from->_texture = GTextureManager::getTexture(from->_textureId);
    return from->_texture;
}

void GUITextureSkin::setTexture(GTexture* value) {
    _texture = value;
    _textureId = value ? value->getId() : "";
    _ownTexture = true;
    changed();
}

std::string GUITextureSkin::getTextureId() const { return source()->_textureId; }

void GUITextureSkin::setTextureId(const std::string& id) {
    _textureId = id.starts_with("@") ? id.substr(1) : id;
    _texture = nullptr;
    _ownTexture = true;
    changed();
}

void GUITextureSkin::elementModelChanged(GUIElement* element) {
    if (bindTextureToModel) setTextureId(element->getModel().toText());
}

// Scaled about its pivot a picture keeps its element's size.
double GUITextureSkin::getMinWidth() const {
    GTexture* texture = _autoSize ? getTexture() : nullptr;
    return texture ? texture->getNativeWidth() * texture->getScaleFactor() * (usePivot ? 1 : _scaleX) : 0;
}

double GUITextureSkin::getMinHeight() const {
    GTexture* texture = _autoSize ? getTexture() : nullptr;
    return texture ? texture->getNativeHeight() * texture->getScaleFactor() * (usePivot ? 1 : _scaleY) : 0;
}

bool GUITextureSkin::render(IGContext& context, double left, double top, double right, double bottom, double red,
                            double green, double blue, double alpha) {
    GTexture* texture = getTexture();
    double width = right - left, height = bottom - top;
    double nativeWidth = texture ? texture->getNativeWidth() : 0,
           nativeHeight = texture ? texture->getNativeHeight() : 0;
    if (nativeWidth <= 0 || nativeHeight <= 0 || width == 0 || height == 0) return false;
    GColor color{red, green, blue, alpha};
    GBlendMode blend = GBlendMode::NORMAL;
    double factor = texture->getScaleFactor(), unit = getElement() ? getElement()->getUnit() : 1;
    double rimX = std::abs(_scaleX) * factor * unit, rimY = std::abs(_scaleY) * factor * unit;

    if (tiled) {
        double tileWidth = tiledWidth > 0 ? tiledWidth * unit : nativeWidth * rimX,
               tileHeight = tiledHeight > 0 ? tiledHeight * unit : nativeHeight * rimY;
        if (tileWidth < 1 || tileHeight < 1) return false;
        for (double y = top; y < bottom; y += tileHeight)
            for (double x = left; x < right; x += tileWidth) {
                double w = std::min(tileWidth, right - x), h = std::min(tileHeight, bottom - y);
                context.drawRect(*texture, {0, 0, nativeWidth * w / tileWidth, nativeHeight * h / tileHeight},
                                 {x, y, w, h}, color, blend, _filter);
            }
        return true;
    }

    bool sliced = sliceLeft > 0 || sliceTop > 0 || sliceRight > 0 || sliceBottom > 0;
    if (sliced && getRotation() == 0) {
        double columns[] = {0, sliceLeft, sliceRight > sliceLeft ? sliceRight : nativeWidth, nativeWidth};
        double rows[] = {0, sliceTop, sliceBottom > sliceTop ? sliceBottom : nativeHeight, nativeHeight};
        double rimLeft = columns[1] * rimX, rimRight = (nativeWidth - columns[2]) * rimX;
        double rimTop = rows[1] * rimY, rimBottom = (nativeHeight - rows[2]) * rimY;
        // An element smaller than both rims together shows them smaller.
        double fitX = std::min(1.0, width / std::max(1e-9, rimLeft + rimRight)),
               fitY = std::min(1.0, height / std::max(1e-9, rimTop + rimBottom));
        double xs[] = {left, left + rimLeft * fitX, right - rimRight * fitX, right};
        double ys[] = {top, top + rimTop * fitY, bottom - rimBottom * fitY, bottom};
        for (int row = 0; row < 3; ++row)
            for (int column = 0; column < 3; ++column) {
                GRectangle from{columns[column], rows[row], columns[column + 1] - columns[column],
                                rows[row + 1] - rows[row]};
                GRectangle to{xs[column], ys[row], xs[column + 1] - xs[column], ys[row + 1] - ys[row]};
                if (from.width > 0 && from.height > 0 && to.width > 0 && to.height > 0)
                    context.drawRect(*texture, from, to, color, blend, _filter);
            }
        return true;
    }

    double scaleX = width / nativeWidth * (_scaleX < 0 ? -1 : 1),
           scaleY = height / nativeHeight * (_scaleY < 0 ? -1 : 1);
    double pivotX = 0, pivotY = 0;
    if (usePivot) {
        if (texture->getPivotX() != 0 || texture->getPivotY() != 0) {
            pivotX = texture->getPivotX() - nativeWidth / 2;
            pivotY = texture->getPivotY() - nativeHeight / 2;
        }
        scaleX *= std::abs(_scaleX);
        scaleY *= std::abs(_scaleY);
    }
    double x = left + width / 2 + pivotX * width / nativeWidth, y = top + height / 2 + pivotY * height / nativeHeight;
    // The factor belongs to the texture's drawn size; the element's size already holds it.
    context.drawSource(*texture, {0, 0, nativeWidth, nativeHeight}, pivotX, pivotY, x, y, scaleX / factor,
                       scaleY / factor, getRotation(), color, blend, _filter);
    return true;
}
