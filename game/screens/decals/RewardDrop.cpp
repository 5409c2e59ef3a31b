/*
 * Sends the picture of one reward from a point to its target on one of four decal layers. The two
 * showAt methods store the point and call showDrop, which fetches the picture and, if it isn't
 * loaded yet, runs again from its beginning when it is. Then the layer animates the whole way, or
 * only the end of it from drops that stand still. The setters have to come before showAt, which
 * may create the drops at once.
 */
#include "game/screens/decals/RewardDrop.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/BaseAssetsWrapper.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"

RewardDrop::RewardDrop(Core* core, BaseAssetsWrapper* assetWrapper, const ItemDef& item, const Way& way)
    : _item(item), _assetWrapper(assetWrapper), _core(core), _useHDCamera(way.useHDCamera),
      _usePopupCamera(way.usePopupCamera), _hasTarget(way.target), _target(way.target) {}

void RewardDrop::showAtWorldPosition(double x, double y) {
    _x = truncToInt(x);
    _y = truncToInt(y);
    showDrop();
}

void RewardDrop::showAtElementPosition(GUIElement* element) {
    _x = roundHalfUp(element->getWorldLeft() + element->getFinalWidth() * 0.5);
    _y = roundHalfUp(element->getWorldTop());
    showDrop();
}

void RewardDrop::showDrop() {
    DecalContainer* layer = _core ? getLayer() : nullptr;
    // Core and wrapper are held weakly and can go while the picture loads, so every run checks
    // them again and gives up quietly.
    if (!_assetWrapper || !layer || !_core->getLoadersManager()) return;
    bool isSkin = _item.type == ItemType::MURRO_SKIN;
    std::string name =
        _core->getLoadersManager()->getObjectMobileAsset(_item.object_id, _item.type, "RewardDrop.showDrop");
    ImageAsset* asset = _assetWrapper->createAsset(name, GameHelper::showSmallAssetForDrop(_item),
                                                   isSkin ? "graphics/gui/murro_skin/" : "graphics/all/");
    if (!asset) return;
    if (!asset->isLoaded()) {
        // Nobody else keeps the drop until its picture is here.
        asset->onLoaded.addOnce(
            bind(_assetWrapper.get(), [drop = Ref<RewardDrop>(this)](Asset*) { drop->showDrop(); }));
        // Loading starts only after the listener is in place, so even a picture that arrives at
        // once brings showDrop back.
        return _assetWrapper->loadAssets();
    }
    GUIElement* target = _target;
    // A target that was given is never replaced by a counter: if it has gone since, the null goes
    // on to the layer.
    if (!_hasTarget && _core->getScreenManager())
        target = _core->getScreenManager()->getDecalTargetElement(_item.type, _item.object_id, _allowBottomMenuTargets);
    double scale = isSkin ? 0.5 : 2;
    GTexture* texture = asset->getTexture();
    if (!_animateDropEndOnly) layer->createDrops(texture, _x, _y, 0, 0, scale, scale, _item, target);
    else
        layer->createDropsEnd(layer->createStaticDrops(texture, _x, _y, scale, scale), _item, scale, scale, texture,
                              target);
}

void RewardDrop::showAll(Core& core, const std::vector<ItemDef>& rewards) {
    constexpr double BESIDE = 200;
    IMurroCameraController* camera = core.getUiCameraNew();
    if (!camera || !core.getPopupManager()) return; // the game ends
    // The row is centred on the camera: three rewards begin 200 * 2 / 2 = 200 to its left and
    // stand at -200, 0 and 200, a single one stands in the middle.
    double x = camera->getNode()->getWorldX() - BESIDE * double(rewards.size() - 1) / 2;
    for (const ItemDef& reward : rewards) {
        make<RewardDrop>(&core, core.getPopupManager()->getAssetWrapper(), reward)
            ->showAtWorldPosition(x, camera->getNode()->getWorldY());
        x += BESIDE;
    }
}

DecalContainer* RewardDrop::getLayer() const {
    if (_usePopupCamera) return _useHDCamera ? _core->getDecalManagerPopupHD() : _core->getDecalManagerPopup();
    return _useHDCamera ? _core->getDecalManagerUIHD() : _core->getDecalManagerUI();
}
