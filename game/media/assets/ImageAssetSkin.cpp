/*
 * Shows the texture registered under an asset's id, with a turning icon in its place until the
 * asset has loaded. attachAsset either shows the texture at once or starts the icon and listens to
 * onLoaded; assetLoaded_handler then stops the icon and hands the texture to setTexture, which
 * turns and fits it. Calls written as GUITextureSkin:: go past this class's own setTexture and
 * setRotation, so the icon is neither fitted nor able to change the stored rotation.
 */
#include "game/media/assets/ImageAssetSkin.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/assets/GAsset.h"
#include "engine/components/GSprite.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include <algorithm>

static const Register<ImageAssetSkin, GUITextureSkin> registered("ImageAssetSkin");

Ref<GUISkin> ImageAssetSkin::clone() {
    ImageAssetSkin* origin = getOrigin() ? dynamic_cast<ImageAssetSkin*>(getOrigin()) : this;
    Ref<ImageAssetSkin> made = make<ImageAssetSkin>("", origin);
    copyTo(*made);
    made->sliceLeft = sliceLeft;
    made->sliceTop = sliceTop;
    made->sliceRight = sliceRight;
    made->sliceBottom = sliceBottom;
    made->bindTextureToModel = bindTextureToModel;
    made->setScaleX(getScaleX());
    made->setScaleY(getScaleY());
    return made;
}

void ImageAssetSkin::attachAsset(GAsset* asset) {
    if (isDisposed()) return;
    // Drops the listener on the former asset before _asset is overwritten; after that it could no
    // longer be reached.
    removeAsset();
    if (!asset) return;
    _asset = asset;
    if (asset->isLoaded()) {
        setTexture(GTextureManager::getTexture(asset->getId()));
        return;
    }
    showLoading();
    asset->onLoaded.add(bind(this, &ImageAssetSkin::assetLoaded_handler));
}

void ImageAssetSkin::assetLoaded_handler(GAsset* asset) {
    if (isDisposed()) return;
    hideLoading();
    setTexture(GTextureManager::getTexture(asset->getId()));
}

void ImageAssetSkin::setTexture(GTexture* texture) {
    if (isDisposed()) return;
    GUITextureSkin::setTexture(texture);
    GUITextureSkin::setRotation(_asset_rotation);
    // The smaller ratio keeps the whole picture inside the box without distortion: at scale factor
    // 1, 200 by 100 in a box of 100 by 100 gives 0.5 and 1, so both scales become 0.5. A box with
    // a 0 side leaves the scales as they are.
    if (texture && _preferred_width != 0 && _preferred_height != 0) {
        double factor = std::min(_preferred_width / (texture->getNativeWidth() * texture->getScaleFactor()),
                                 _preferred_height / (texture->getNativeHeight() * texture->getScaleFactor()));
        setScaleX(factor);
        setScaleY(factor);
    }
    Engine::instance().onUpdate.remove(bind(this, &ImageAssetSkin::update_handler));
}

void ImageAssetSkin::setPreferred(double width, double height) {
    _preferred_width = width;
    _preferred_height = height;
    if (_asset && _asset->isLoaded()) setTexture(GTextureManager::getTexture(_asset->getId()));
}

void ImageAssetSkin::setRotation(double rotation) {
    _asset_rotation = rotation;
    // While the icon turns the value is only stored; setTexture applies it later.
    if (!_loading && getTexture()) GUITextureSkin::setRotation(rotation);
}

void ImageAssetSkin::removeAsset() {
    if (isDisposed()) return;
    hideLoading();
    GUITextureSkin::setTexture(nullptr);
    GUITextureSkin::setRotation(0);
    if (_asset) _asset->onLoaded.remove(bind(this, &ImageAssetSkin::assetLoaded_handler));
}

void ImageAssetSkin::showLoading() {
    if (_loading || (_asset && _asset->isLoaded() && !_asset->isLoading())) return;
    _loading = true;
    GUITextureSkin::setTexture(GTextureManager::getTexture("loading_asset"));
    Engine::instance().onUpdate.add(bind(this, &ImageAssetSkin::update_handler));
}

void ImageAssetSkin::hideLoading() {
    if (!_loading) return;
    _loading = false;
    GUITextureSkin::setTexture(nullptr);
    Engine::instance().onUpdate.remove(bind(this, &ImageAssetSkin::update_handler));
}

void ImageAssetSkin::update_handler(double deltaMilliseconds) {
    // Adds 5 per second, whatever the frame rate: 20 milliseconds add 0.1.
    GUITextureSkin::setRotation(getRotation() + 0.005 * deltaMilliseconds);
}

GComponent* ImageAssetSkin::getComponent() {
    GSprite* sprite = GNode::createWithComponent<GSprite>();
    // The sprite gets the texture of this moment, the icon included; nothing here passes a later
    // one on to it.
    sprite->setTexture(getTexture());
    return sprite;
}

void ImageAssetSkin::onDispose() {
    hideLoading();
    GUITextureSkin::setTexture(nullptr);
    if (_asset) _asset->onLoaded.remove(bind(this, &ImageAssetSkin::assetLoaded_handler));
    _asset = nullptr;
    GUITextureSkin::onDispose();
}
