/*
 * Draws a clip in the box an element gives it, with a loading picture in its place while the asset
 * is on its way. The clip comes from setClip directly or from an attached asset, at once or on its
 * signal. Each new clip or size goes through resizeClip, which sets the node's scale and the size
 * reported to the layout. While the loading skin exists, the texture, the minimum size and the
 * drawing all come from it.
 */
#include "game/media/spines/ClipAssetSkin.h"
#include "base/Register.h"
#include "engine/node/GNode.h"
#include "game/media/assets/ImageAssetSkin.h"
#include "game/media/spines/SpineAsset.h"
#include <algorithm>

static const Register<ClipAssetSkin, GUISkin> registered("ClipAssetSkin", [](auto& c) {
    c.property("scaleX", &ClipAssetSkin::getScaleX, &ClipAssetSkin::setScaleX);
    c.property("scaleY", &ClipAssetSkin::getScaleY, &ClipAssetSkin::setScaleY);
});

ClipAssetSkin::~ClipAssetSkin() = default;

Ref<GUISkin> ClipAssetSkin::clone() {
    // A clone of a clone gets the first skin's origin, not the clone, so origins don't form a
    // chain.
    Ref<ClipAssetSkin> made = make<ClipAssetSkin>("", getOrigin() ? dynamic_cast<ClipAssetSkin*>(getOrigin()) : this);
    copyTo(*made);
    // A loaded asset makes a new clip for the clone. Without one, both skins show the same clip.
    if (_spineAsset && _spineAsset->isLoaded()) made->setClip(_spineAsset->getComponent());
    else made->setClip(_clip.get());
    return made;
}

// Asset

void ClipAssetSkin::attachAsset(GAsset* asset) {
    _spineAsset = dynamic_cast<SpineAsset*>(asset);
    if (!_spineAsset) return;
    // An asset that has loaded already is shown at once. Otherwise the clip is missing until the
    // signal comes.
    if (_spineAsset->isLoaded()) onSpineAssetLoaded(_spineAsset);
    else _spineAsset->onLoaded.add(bind(this, &ClipAssetSkin::onSpineAssetLoaded));
}

void ClipAssetSkin::onSpineAssetLoaded(GAsset* asset) {
    hideLoading();
    if (auto* spine = dynamic_cast<SpineAsset*>(asset)) setClip(spine->getComponent());
}

void ClipAssetSkin::removeAsset() {
    hideLoading();
    setClip(nullptr);
    if (_spineAsset) _spineAsset->onLoaded.remove(bind(this, &ClipAssetSkin::onSpineAssetLoaded));
}

void ClipAssetSkin::showLoading() {
    // A second call keeps the icon that is there, and a loaded asset needs none. With no asset
    // attached the icon does show.
    if (_loadingSkin || (_spineAsset && _spineAsset->isLoaded() && !_spineAsset->isLoading())) return;
    _loadingSkin = make<ImageAssetSkin>();
    _loadingSkin->showLoading();
    changed();
}

void ClipAssetSkin::hideLoading() {
    if (!_loadingSkin) return;
    _loadingSkin->hideLoading();
    _loadingSkin->dispose();
    _loadingSkin = nullptr;
    changed();
}

// Clip

void ClipAssetSkin::setClip(GClip* clip) {
    _clip = clip;
    _clipNode = clip ? clip->getNode() : nullptr;
    if (clip) {
        GRectangle bounds = clip->getBounds();
        // Only a side that is still 0 is measured. If the first clip is 100 by 200, a later one of
        // 300 by 300 is still fitted as 100 by 200.
        if (_original_width == 0) _original_width = bounds.width;
        if (_original_height == 0) _original_height = bounds.height;
    }
    resizeClip();
}

void ClipAssetSkin::setPreferred(double width, double height) {
    _preferred_width = width;
    _preferred_height = height;
    resizeClip();
}

void ClipAssetSkin::setClipSize(double width, double height, GUIAlignType) {
    // Sizes set here take the place of the measured ones, because setClip leaves any side that
    // isn't 0 alone.
    _original_width = width;
    _original_height = height;
    _align = GUIAlignType::BOTTOM_LEFT;
    resizeClip();
}

void ClipAssetSkin::resizeClip() {
    _final_width = _original_width;
    _final_height = _original_height;
    // A ratio of 0 stands for a side not known yet or not asked for. The node then keeps its scale
    // and the original size is reported.
    double across = _original_width != 0 ? _preferred_width / _original_width : 0;
    double down = _original_height != 0 ? _preferred_height / _original_height : 0;
    if (_clip && node() && across != 0 && down != 0) {
        // The smaller ratio keeps the proportions and fits both sides. An original of 200 by 100
        // in a preferred 100 by 100 gives 0.5 and 1, so the factor is 0.5 and the final size 100
        // by 50.
        double factor = std::min(across, down);
        node()->setScale(factor, factor);
        _final_width *= factor;
        _final_height *= factor;
    }
    changed();
}

GTexture* ClipAssetSkin::getTexture() const {
    return _loadingSkin ? _loadingSkin->getTexture() : _clip ? _clip->getTexture() : nullptr;
}

double ClipAssetSkin::getMinWidth() const {
    return _loadingSkin ? _loadingSkin->getMinWidth() : _clip ? _final_width : 0;
}
double ClipAssetSkin::getMinHeight() const {
    return _loadingSkin ? _loadingSkin->getMinHeight() : _clip ? _final_height : 0;
}

double ClipAssetSkin::getScaleX() const { return node() ? node()->getWorldScaleX() : 1; }
double ClipAssetSkin::getScaleY() const { return node() ? node()->getWorldScaleY() : 1; }
void ClipAssetSkin::setScaleX(double value) {
    if (node()) node()->setWorldScaleX(value);
}
void ClipAssetSkin::setScaleY(double value) {
    if (node()) node()->setWorldScaleY(value);
}
void ClipAssetSkin::setAlpha(double value) {
    if (!node()) return;
    node()->setAlpha(value);
    node()->setWorldAlpha(value);
}

bool ClipAssetSkin::render(IGContext& context, double left, double top, double right, double bottom, double red,
                           double green, double blue, double alpha) {
    if (_loadingSkin) return _loadingSkin->render(context, left, top, right, bottom, red, green, blue, alpha);
    GNode* place = node();
    if (!_clip || _clip->isDisposed() || !place || !getTexture()) return false;
    // In a box from 0 to 100 across and 0 to 50 down, BOTTOM_LEFT stands at (0, 50), BOTTOM_CENTER
    // at (50, 50) and every other alignment in the middle, at (50, 25).
    double x = (right - left) * 0.5 + left, y = bottom;
    if (_align == GUIAlignType::BOTTOM_LEFT) x = left;
    else if (_align != GUIAlignType::BOTTOM_CENTER) y = (bottom - top) * 0.5 + top;
    // Another skin may have drawn the same clip with its own place and colour, so these are
    // written anew before each drawing.
    place->setWorldX(x);
    place->setWorldY(y);
    place->setWorldRed(red);
    place->setWorldGreen(green);
    place->setWorldBlue(blue);
    setAlpha(alpha);
    _clip->render();
    return true;
}

void ClipAssetSkin::captureMouseInput(GMouseInput& input) {
    if (_clip) _clip->captureMouseInput(input);
}

void ClipAssetSkin::onDispose() {
    // Taken off first, so that an asset that loads later doesn't hand a clip to a disposed skin.
    if (_spineAsset) _spineAsset->onLoaded.remove(bind(this, &ClipAssetSkin::onSpineAssetLoaded));
    _spineAsset = nullptr;
    // Other skins may show the same clip: what it needs goes with the last one.
    if (_clip) GClip::disposeStaticResources(_clip->getId());
    _clip = nullptr;
    _clipNode = nullptr;
    if (_loadingSkin) _loadingSkin->dispose();
    _loadingSkin = nullptr;
    GUISkin::onDispose();
}
