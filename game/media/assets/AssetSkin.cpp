#include "game/media/assets/AssetSkin.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/gui/GUIElement.h"
#include "engine/textures/GTextureManager.h"
#include "game/media/assets/BitmapAsset.h"
#include <algorithm>

static const Register<AssetSkin, GUITextureSkin> registered("AssetSkin");

namespace {
constexpr double SPIN = 0.005; // radians a millisecond
}

AssetSkin::AssetSkin(const std::string& id, AssetSkin* origin) : GUITextureSkin(id, nullptr, true, origin) {}

Ref<GUISkin> AssetSkin::clone() {
    Ref<AssetSkin> made = make<AssetSkin>("", this);
    copyLook(*made);
    return made;
}

BitmapAsset* AssetSkin::getAsset() const { return _asset; }

void AssetSkin::show(GUIElement* element, BitmapAsset* asset, double scaledWidth, GUIElement* customLoadingIcon) {
    auto* skin = element && asset ? dynamic_cast<AssetSkin*>(element->getSkin()) : nullptr;
    if (skin) skin->attachAsset(asset, scaledWidth, 0, false, customLoadingIcon);
}

void AssetSkin::attachAsset(BitmapAsset* asset, double scaledWidth, double offset, bool smallLoadingIcon,
                            GUIElement* customLoadingIcon) {
    if (isDisposed()) return;
    if (_loading) removeAsset();
    _asset = asset;
    _loadingOffset = offset;
    if (!asset) return;
    _scaledWidth = scaledWidth;
    _customLoadingIconGUIElement = customLoadingIcon;
    if (!asset->isWanting()) return showTexture(asset->getTexture());
    _loading = true;
    if (customLoadingIcon) customLoadingIcon->setVisible(true);
    else showHourglass(smallLoadingIcon ? "loading-0" : "loading_big");
    if (GUIElement* element = getElement()) element->setAnchorY(element->getAnchorY() + _loadingOffset);
    asset->onLoaded.addOnce(bind(this, &AssetSkin::assetEnded));
    asset->onFailed.addOnce(bind(this, &AssetSkin::assetEnded));
    Engine::instance().onUpdate.add(bind(this, &AssetSkin::update_handler));
}

/// It takes no more room than the picture will.
void AssetSkin::showHourglass(const std::string& textureId) {
    setTextureId(textureId);
    double room = _preferred_width && _preferred_height ? std::min(_preferred_width, _preferred_height) : _scaledWidth;
    GTexture* glass = getTexture();
    if (glass && room) setScale(std::min(1.0, room / (glass->getNativeHeight() * glass->getScaleFactor())));
}

void AssetSkin::update_handler(double deltaTime) {
    GUIElement* icon = _customLoadingIconGUIElement;
    GUISkin* turning = icon ? icon->getSkin() : this;
    if (turning) turning->setRotation(turning->getRotation() + deltaTime * SPIN);
}

void AssetSkin::stopWaiting() {
    if (!_loading) return;
    _loading = false;
    if (GUIElement* element = getElement()) element->setAnchorY(element->getAnchorY() - _loadingOffset);
    Engine::instance().onUpdate.remove(bind(this, &AssetSkin::update_handler));
    if (!_asset) return;
    _asset->onLoaded.remove(bind(this, &AssetSkin::assetEnded));
    _asset->onFailed.remove(bind(this, &AssetSkin::assetEnded));
}

void AssetSkin::assetEnded(Asset*) {
    stopWaiting();
    showTexture(_asset ? _asset->getTexture() : nullptr);
    if (!_asset || !_asset->isWanting()) return;
    _asset->onLoaded.addOnce(bind(this, [this, missing = _asset](Asset*) { // it may still come
        if (missing == _asset) showTexture(missing->getTexture());
    }));
}

void AssetSkin::showTexture(GTexture* texture) {
    if (isDisposed()) return;
    if (GUIElement* element = getElement()) element->setVisible(true);
    setTexture(texture);
    setRotation(0);
    if (!texture) return;
    if (GUIElement* icon = _customLoadingIconGUIElement) icon->setVisible(false);
    _customLoadingIconGUIElement = nullptr;
    double width = texture->getNativeWidth() * texture->getScaleFactor(),
           height = texture->getNativeHeight() * texture->getScaleFactor();
    if (width <= 0 || height <= 0) return;
    if (_preferred_width && _preferred_height) setScale(std::min(_preferred_width / width, _preferred_height / height));
    else if (_scaledWidth) setScale(_scaledWidth / width);
}

void AssetSkin::removeAsset() {
    if (isDisposed()) return;
    stopWaiting();
    setTexture(nullptr);
    setRotation(0);
}

void AssetSkin::setPreferred(double width, double height) {
    _preferred_width = width;
    _preferred_height = height;
    if (_asset && _asset->isLoaded()) showTexture(_asset->getTexture());
}

void AssetSkin::onDispose() {
    Engine::instance().onUpdate.remove(bind(this, &AssetSkin::update_handler));
    _asset = nullptr;
    GUITextureSkin::onDispose();
}
