// How the lower camp shows its rubble: a tap, the question with its price, and what jumps out.
#include "base/Numbers.h"
#include "base/Random.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/utils/Cells.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/camp/CampDebris.h"
#include "game/world/camp/CampLowerScreen.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>

// For the tutorial

GUIElement* CampLowerScreen::getFirstDebris() const {
    for (int line = 1; line <= BUILDLINES; ++line) {
        int first = lines().getFirstDebris(line);
        GUIElement* debris = getPart(line, "debris");
        if (first < SLOTS && debris && lines().checkRopeReq(line)) return debris->getChildAt(first);
    }
    return nullptr;
}

GUIElement* CampLowerScreen::getDebrisUnlock() const {
    GUIElement* buttons = getGUIElement("debrisButtons");
    return buttons ? buttons->getChildByName("unlock", true) : nullptr;
}

bool CampLowerScreen::canDestroyDebrisWithMaterials() const {
    return _debris->canDestroyDebrisWithMaterials(_activeBuildline);
}

// A tap on it: the first covered slot lights up

void CampLowerScreen::setDebrisSkin(GUIElement* debris, int size, bool highlight) {
    GUISkin* now = debris->getSkin();
    bool isTreasure = now && (now->getOrigin() ? now->getOrigin() : now)->getId().find("tresure") != std::string::npos;
    debris->setSkin(GUISkinManager::getSkin(std::string("camp_lower_debris_") + (isTreasure ? "tresure_" : "") +
                                            "size" + std::to_string(size) + (highlight ? "_highlight" : "")));
}

void CampLowerScreen::highlightDebrisUnlock() {
    _debrisUnlockHighlighted = true;
    int first = lines().getFirstDebris(_activeBuildline), size = CampLines::getSize(_activeBuildline);
    GUIElement* debris = getPart(_activeBuildline, "debris");
    if (first >= SLOTS) return unhighlightDebrisUnlock();
    debris->getChildAt(first)->setVisible(false);
    getPart(_activeBuildline, "background")
        ->getChildAt(first)
        ->setSkin(GUISkinManager::getSkin("camp_lower_buildline_size" + std::to_string(size) + "_highlight"));
    for (int slot = first + 1; slot < SLOTS; ++slot) setDebrisSkin(debris->getChildAt(slot), size, true);
    invalidateDebrisButtons();
    showSwitchPackSO(false);
}

void CampLowerScreen::unhighlightDebrisUnlock() {
    _debrisUnlockHighlighted = false;
    GUIElement* debris = getPart(_activeBuildline, "debris");
    if (!debris) return;
    for (int slot = 0; slot < SLOTS; ++slot) {
        bool covered = lines().isDebris(_activeBuildline, slot);
        debris->getChildAt(slot)->setVisible(covered);
        if (covered) setDebrisSkin(debris->getChildAt(slot), CampLines::getSize(_activeBuildline), false);
    }
    highlightBuildlines();
    invalidateDebrisButtons();
    showSwitchPackSO(true);
}

void CampLowerScreen::invalidateDebrisButtons() {
    GUIElement *buttons = getGUIElement("debrisButtons"), *unlock = getGUIElement("debrisUnlock");
    if (!buttons || !unlock || !_scroll) return;
    buttons->setVisible(_debrisUnlockHighlighted);
    unlock->setVisible(_debrisUnlockHighlighted);
    getGUIElement("debris_ui")->setAnchorY(_scroll->getAnchorY());
    if (!_debrisUnlockHighlighted) return;
    unlock->setState(CampDebris::isDiscount(*_core) ? "discount" : "default");
    double middle = lines().getFirstDebris(_activeBuildline) * SLOT_WIDTH + SLOT_WIDTH / 2,
           top = getBuildline(_activeBuildline)->getAnchorY();
    buttons->setAnchorX(std::max(getLeftEdge(), std::min(_scroll->getAnchorX() + middle,
                                                         roundHalfUp(getCamera()->getViewport().screenRight) - 300.0)));
    buttons->setAnchorY(top - 20);
    unlock->setAnchorX(middle);
    unlock->setAnchorY(top + CampLines::getSize(_activeBuildline) * SLOT_WIDTH / 2);
}

// The price popup

void CampLowerScreen::showDebrisPopup() {
    GUIElement* popup = getGUIElement("debrisPopup");
    const CampDebris::Price price = _debris->getPrice(_activeBuildline);
    bool discount = CampDebris::isDiscount(*_core), affordable = price.id;
    popup->setState("default");
    std::vector<GUIElement*> cells = showCells(*getGUIElement("debrisCosts"), price.materials.size(), *_assetWrapper,
                                               "assets/camp_lower/debris_cost_prototype.xml");
    for (size_t i = 0; i < cells.size(); ++i) {
        const ItemDef& item = price.materials[i];
        int owned = inventory().getItemAmount(ItemType::MATERIAL, item.object_id);
        bool isEnough = owned >= item.amount;
        affordable &= isEnough;
        cells[i]->setState(isEnough ? "default" : "inactive");
        cells[i]->getChildByName("costDiscount")->setVisible(discount);
        AssetSkin::show(
            cells[i]->getChildByName("costImage"),
            _assetWrapper->createAsset(_core->getLoadersManager()->getObjectMobileAsset(item.object_id, item.type)),
            180);
        GameHelper::setTextModel(cells[i]->getChildByName("amountCost", true), GameHelper::formatNumber(item.amount));
        GameHelper::setTextModel(cells[i]->getChildByName("amountHave", true),
                                 isEnough ? "" : " (" + GameHelper::formatNumber(owned) + ")");
    }
    _assetWrapper->loadAssets();
    if (!affordable) getGUIElement("debrisPopupConfirmButton")->setState("inactive");
    GameHelper::setTextModel(popup->getChildByName("buttonLabel", true), GameHelper::formatNumber(price.gems));
    popup->getChildByName("debris_discount_gem_button", true)->setVisible(discount);
    popup->setVisible(true);
}

void CampLowerScreen::hideDebrisPopup() {
    getGUIElement("debrisPopup")->setVisible(false);
    unhighlightDebrisUnlock();
}

void CampLowerScreen::debrisPopupUp_handler(const GMouseInput& input) {
    if (input.dispatcher.get() == getGUIElement("debrisPopup")) hideDebrisPopup();
}

/// The week of lower prices may end while he looks at one.
static bool isPriceShown(const GUIElement* popup, bool isLower) {
    return popup->getChildByName("debris_discount_gem_button", true)->isVisible() == isLower;
}

void CampLowerScreen::debrisPopupConfirmUp_handler() {
    if (!isPriceShown(getGUIElement("debrisPopup"), CampDebris::isDiscount(*_core))) return showDebrisPopup();
    if (!canDestroyDebrisWithMaterials()) return;
    removeDebris(false);
}

void CampLowerScreen::debrisPopupGemUp_handler() {
    if (!isPriceShown(getGUIElement("debrisPopup"), CampDebris::isDiscount(*_core))) return showDebrisPopup();
    auto price = [this] {
        if (!_scroll || !_debrisUnlockHighlighted) return NOT_FOR_SALE;
        const CampDebris::Price now = _debris->getPrice(_activeBuildline);
        return now.id ? now.gems : NOT_FOR_SALE;
    };
    payGems(*_core, price, bind(this, [this] { removeDebris(true); }));
}

// Clearing

void CampLowerScreen::removeDebris(bool p_usedGems) {
    createDebrisDrops(_debris->remove(_activeBuildline, p_usedGems));
    refreshInfoText();
    hideDebrisPopup();
    playSound(SoundManager::SND_DEBRIS);
}

/// What lay below jumps out and flies to its counter.
void CampLowerScreen::createDebrisDrops(const std::vector<ItemDef>& loot) {
    for (const ItemDef& reward : loot) {
        bool flies =
            reward.type == ItemType::MATERIAL || reward.type == ItemType::SYSTEM || reward.type == ItemType::USABLE;
        if (!flies) continue;
        ImageAsset* icon = _assetWrapper->createAsset(
            _core->getLoadersManager()->getObjectMobileAsset(reward.object_id, reward.type), true);
        if (!icon) continue;
        if (icon->isLoaded()) debrisDropLoaded_handler(icon, reward);
        else
            icon->onLoaded.addOnce(
                bind(this, [this, reward](Asset* asset) { debrisDropLoaded_handler(asset, reward); }));
    }
    _assetWrapper->loadAssets();
}

void CampLowerScreen::debrisDropLoaded_handler(Asset* asset, const ItemDef& reward) {
    constexpr double DROP_Y = 800;
    auto* picture = dynamic_cast<BitmapAsset*>(asset);
    if (!_scroll || !picture || !picture->getTexture()) return;
    // The camp lies under another camera than the counters to which its finds fly.
    IMurroCameraController &camp = *_core->getUiCamera(), &menus = *_core->getUiCameraNew();
    double unit = camp.getZoom() / menus.getZoom();
    double x = _scroll->getAnchorX() + lines().getFirstDebris(_activeBuildline) * SLOT_WIDTH - SLOT_WIDTH / 2;
    double menuX = menus.getNode()->getWorldX() + (x - camp.getNode()->getWorldX()) * unit,
           menuY = menus.getNode()->getWorldY() + (DROP_Y - camp.getNode()->getWorldY()) * unit;
    auto jump = [](double random) { return random * 80 + 100; };
    double offsetX = jump(Random::next()) * (Random::next() >= 0.5 ? 1 : -1), offsetY = Random::next() * 80 + 30;
    _core->getDecalManagerUIHD()->createDrops(
        picture->getTexture(), menuX, menuY, offsetX * unit, offsetY * unit, 2 * unit, 2 * unit, reward,
        _core->getScreenManager()->getDecalTargetElement(reward.type, reward.object_id));
}
