// The rubble at the ends of the lower camp's lines: what it costs to clear it, and what lies below.
#include "base/Numbers.h"
#include "base/Random.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/CampsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/LinesLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/tasks/TaskManager.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/camp/CampEvents.h"
#include "game/world/camp/CampLowerScreen.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>

namespace {

constexpr int COSTS = 3; // materials of one price at most

std::vector<int> readNumbers(const Dynamic& list) { // zeros count
    std::vector<int> numbers;
    for (const std::string& part : split(readText(list), ",")) numbers.push_back(parseInt(part).value_or(0));
    return numbers;
}

} // namespace

// Where it lies

bool CampLowerScreen::isDebris(int p_buildline, int p_index) const {
    return p_index >= inventory().getDebrisInstance()[size_t(p_buildline - 1)];
}

GUIElement* CampLowerScreen::getFirstDebris() const {
    for (int line = 1; line <= BUILDLINES; ++line) {
        int first = inventory().getDebrisInstance()[size_t(line - 1)];
        GUIElement* debris = getPart(line, "debris");
        if (first < SLOTS && debris && checkRopeReq(line)) return debris->getChildAt(first);
    }
    return nullptr;
}

GUIElement* CampLowerScreen::getDebrisUnlock() const {
    GUIElement* buttons = getGUIElement("debrisButtons");
    return buttons ? buttons->getChildByName("unlock", true) : nullptr;
}

// Its price

void CampLowerScreen::initBuildingBlocksFromGenerator() {
    const Dynamic& camp = _core->getDataManager()->getMainXml()["camp"];
    std::vector<int> heights = readNumbers(camp["bought_tile_h"]), counts = readNumbers(camp["bought_tile_c"]);
    for (size_t i = 0; i < std::min(heights.size(), counts.size()); ++i) _bought_tile[heights[i]] = counts[i];
    checkDebrisData();
}

/// All slots of one height are either cleared, covered, or were open from the start.
void CampLowerScreen::checkDebrisData() const {
    std::vector<int> blocked = readNumbers(_core->getDataManager()->getMainXml()["camp"]["lines_blocked"]);
    for (int height = 2; height <= 4; ++height) {
        size_t line = size_t(height - 2) * 2;
        auto known = _bought_tile.find(height);
        int bought = known != _bought_tile.end() ? known->second : 0,
            blocking = line + 1 < blocked.size() ? blocked[line] + blocked[line + 1] : 0, all = height == 2 ? 46 : 48;
        if (bought < 1 || bought + blocking == all) continue;
        std::string number = std::to_string(height);
        MurroError::warning("CampLowerScreen.checkBoughtTiles",
                            "invalid data: bought" + number + " " + std::to_string(bought) + " blocking" + number +
                                " " + std::to_string(blocking) + " sum " + std::to_string(bought + blocking) +
                                " (should be " + std::to_string(all) + ")");
    }
}

double CampLowerScreen::getDebrisDiscount() const {
    const SpecialWeeksInstance* week = _core->getGameManagers()->getSpecialWeeksManager()->getSpecialWeekInstance(
        SpecialWeeksManager::SPECIAL_WEEK_DEBRIS_DISCOUNT);
    return week ? week->coefficient : 0;
}

bool CampLowerScreen::isDebrisDiscount(Core& core) {
    return core.getGameManagers()->getSpecialWeeksManager()->isSpecialWeekDebrisDiscount(
               core.getInventoryManager()->hasDebris()) &&
           core.getStoriesManager()->requirementsForStoriesDone();
}

bool CampLowerScreen::canApplyDebrisDiscount() const { return isDebrisDiscount(*_core) && getDebrisDiscount() > 0; }

CampLowerScreen::DebrisPrice CampLowerScreen::getDebrisPrice() const {
    LinesLoaderCSV* table = _core->getLoadersManager()->getLinesLoader();
    int height = getSize(_activeBuildline);
    auto known = _bought_tile.find(height);
    int order = (known != _bought_tile.end() ? known->second : 0) + 1;
    for (int id : table->getKeys()) {
        if (table->getHeight(id) != height || table->getOrder(id) != order) continue;
        DebrisPrice price{id, table->getRequirements(id), table->getGems(id), table->getExp(id)};
        if (canApplyDebrisDiscount()) {
            for (ItemDef& cost : price.materials) cost.amount = roundHalfUp(getDebrisDiscount() * cost.amount);
            price.gems = roundHalfUp(getDebrisDiscount() * price.gems);
        }
        return price;
    }
    table->handleUndefinedRecord();
    MurroError::warning("CampLowerScreen.getLineId()",
                        "line not found! _activeBuildline: " + std::to_string(_activeBuildline) +
                            " my_height: " + std::to_string(height));
    return {};
}

bool CampLowerScreen::canDestroyDebrisWithMaterials() const {
    DebrisPrice price = getDebrisPrice();
    return price.id && std::all_of(price.materials.begin(), price.materials.end(), [this](const ItemDef& cost) {
               return inventory().hasItem(ItemType::MATERIAL, cost.object_id, cost.amount);
           });
}

bool CampLowerScreen::canDestroyDebrisWithGems() const {
    DebrisPrice price = getDebrisPrice();
    return price.id && inventory().hasItem(ItemType::MATERIAL, ItemId::ITEM_GEM, price.gems);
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
    int first = inventory().getDebrisInstance()[size_t(_activeBuildline - 1)], size = getSize(_activeBuildline);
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
        bool covered = isDebris(_activeBuildline, slot);
        debris->getChildAt(slot)->setVisible(covered);
        if (covered) setDebrisSkin(debris->getChildAt(slot), getSize(_activeBuildline), false);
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
    unlock->setState(canApplyDebrisDiscount() ? "discount" : "default");
    double middle = inventory().getDebrisInstance()[size_t(_activeBuildline - 1)] * SLOT_WIDTH + SLOT_WIDTH / 2,
           top = getBuildline(_activeBuildline)->getAnchorY();
    buttons->setAnchorX(std::max(
        430.0, std::min(_scroll->getAnchorX() + middle, roundHalfUp(getCamera()->getViewport().screenRight) - 300.0)));
    buttons->setAnchorY(top - 20);
    unlock->setAnchorX(middle);
    unlock->setAnchorY(top + getSize(_activeBuildline) * SLOT_WIDTH / 2);
}

// The price popup

void CampLowerScreen::showDebrisPopup() {
    GUIElement* popup = getGUIElement("debrisPopup");
    DebrisPrice price = getDebrisPrice();
    bool discount = canApplyDebrisDiscount(), affordable = price.id;
    popup->setState("default");
    if (price.materials.size() == 2) popup->setState("two");
    for (int i = 0; i < COSTS; ++i) {
        std::string number = std::to_string(i);
        GUIElement* cost = popup->getChildByName("amount" + number, true);
        cost->setVisible(i < int(price.materials.size()));
        if (!cost->isVisible()) continue;
        const ItemDef& item = price.materials[size_t(i)];
        popup->getChildByName("debris_discount" + number, true)->setVisible(discount);
        ImageAsset* icon = _assetWrapper->createAsset(
            _core->getLoadersManager()->getObjectMobileAsset(item.object_id, ItemType::MATERIAL));
        AssetSkin::show(popup->getChildByName("material" + number, true), icon, 180);
        bool enough = inventory().hasItem(ItemType::MATERIAL, item.object_id, item.amount);
        affordable &= enough;
        if (!enough) cost->setState("inactive");
        GameHelper::setTextModel(popup->getChildByName("amountCost" + number, true),
                                 GameHelper::formatNumber(item.amount));
        GameHelper::setTextModel(
            popup->getChildByName("amountHave" + number, true),
            enough
                ? ""
                : " (" + GameHelper::formatNumber(inventory().getItemAmount(ItemType::MATERIAL, item.object_id)) + ")");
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
    if (!isPriceShown(getGUIElement("debrisPopup"), canApplyDebrisDiscount())) return showDebrisPopup();
    if (!canDestroyDebrisWithMaterials()) return;
    removeDebris(false);
    playSound(SoundManager::SND_DEBRIS);
}

void CampLowerScreen::debrisPopupGemUp_handler() {
    if (!isPriceShown(getGUIElement("debrisPopup"), canApplyDebrisDiscount())) return showDebrisPopup();
    auto price = [this] { return _scroll && _debrisUnlockHighlighted ? getDebrisPrice().gems : 0; };
    if (getDebrisPrice().id)
        _core->checkGemsConfirmation(price, bind(this, &CampLowerScreen::debrisPopupGemUp_confirmed));
}

void CampLowerScreen::debrisPopupGemUp_confirmed() {
    if (!_scroll || !_debrisUnlockHighlighted) return;
    if (!canDestroyDebrisWithGems()) return _core->showGemScreen();
    removeDebris(true);
    playSound(SoundManager::SND_DEBRIS);
}

// Clearing

void CampLowerScreen::removeDebris(bool p_usedGems) {
    InventoryManager& owned = inventory();
    DebrisPrice price = getDebrisPrice(); // before the slot counts as cleared
    int lineId = owned.getActiveBuildlineId(_activeBuildline),
        slot = owned.getDebrisInstance()[size_t(_activeBuildline - 1)];
    CampsLoaderCSV* table = _core->getLoadersManager()->getCampLoader();
    std::vector<ItemDef> loot =
        table->getUndrgLinesLoot(lineId, table->getUndrgLinesOrientation(lineId) == "left" ? SLOTS - 1 - slot : slot);

    std::map<int, int> afterClaim; // what he will have of the food that the server watches
    for (const ItemDef& item : loot) {
        auto& tracked = InventoryManager::TRACKED_USABLES;
        if (item.type != ItemType::USABLE ||
            std::find(std::begin(tracked), std::end(tracked), item.object_id) == std::end(tracked))
            continue;
        afterClaim.try_emplace(item.object_id, owned.getItemAmount(ItemType::USABLE, item.object_id)).first->second +=
            item.amount;
    }
    owned.removeDebris(_activeBuildline, p_usedGems ? "gems" : "standard", afterClaim);
    createDebrisDrops(price, loot);
    if (p_usedGems) owned.removeItem(ItemType::MATERIAL, ItemId::ITEM_GEM, price.gems);
    else
        for (const ItemDef& cost : price.materials) owned.removeItem(ItemType::MATERIAL, cost.object_id, cost.amount);
    ++_bought_tile[getSize(_activeBuildline)];
    _core->getEventAggregator()->Trigger(CampActed{CampActed::debrisRemoved});
    _core->getGlobalTaskManager()->doTaskAction("remove_debris", 1);
    refreshInfoText();
    hideDebrisPopup();
}

void CampLowerScreen::createDebrisDrops(const DebrisPrice& price, std::vector<ItemDef> loot) {
    if (price.exp > 0) loot.push_back({ItemId::SYSTEM_XP, ItemType::SYSTEM, price.exp});
    for (const ItemDef& reward : loot) {
        inventory().addReward("createDebrisDrops", reward.type, reward.object_id, reward.amount);
        if (reward.type != ItemType::MATERIAL && reward.type != ItemType::SYSTEM) continue;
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
    auto* picture = dynamic_cast<BitmapAsset*>(asset);
    if (!_scroll || !picture || !picture->getTexture()) return;
    auto jump = [](double random) { return random * 80 + 100; };
    double x = _scroll->getAnchorX() + inventory().getDebrisInstance()[size_t(_activeBuildline - 1)] * SLOT_WIDTH -
               SLOT_WIDTH / 2;
    double offsetX = jump(Random::next()) * (Random::next() >= 0.5 ? 1 : -1), offsetY = Random::next() * 80 + 30;
    _core->getDecalManagerUI()->createDrops(
        picture->getTexture(), x, 800, offsetX, offsetY, 2, 2, reward,
        _core->getScreenManager()->getDecalTargetElement(reward.type, reward.object_id));
}
