#include "game/screens/popups/ClaimChestPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GMouseInput.h"
#include "engine/spine/GUISpineSkinScalable.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/IObjectLoader.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/QVTextureHelper.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/rewards/RewardIcon.h"
#include "gui/effects/RotationElements.h"

static const Register<ClaimChestPopup, AbstractPopup> registered("ClaimChestPopup", [](auto& c) {
    c.method("chestBackMouseUp_handler", &ClaimChestPopup::chestBackMouseUp_handler);
});

static constexpr double OPENING = 2; // seconds
static constexpr double CHEST_SCALE = 3;
static constexpr int TOWER_ENERGY = 1;

void ClaimChestPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _rotationElements = make<RotationElements>();
    if (auto* rewards = dialogData["rewards"].record<std::vector<ItemDef>>()) _rewards = *rewards;
}

void ClaimChestPopup::show_protected() {
    setText("collect_text", LocalizationManager::trans("GUI0084"));
    for (const char* later : {"collect_text", "reward_holder"}) getElement(later)->setVisible(false);
    _rotationElements->createRotation("chest", getElement("chest_reward_item_lightshine"));
    addSpine();
    if (!_rewards.empty()) addPrize(_rewards.front());
    _assetWrapper->loadAssets();
    addTween(GTween::delay(OPENING, bind(this, &ClaimChestPopup::reveal)));
    AbstractPopup::show_protected();
}

/// The tower's energy comes in a chest of its own, and so does what a pass pays.
void ClaimChestPopup::addSpine() {
    bool isTower =
        !_rewards.empty() && _rewards.front().type == ItemType::ENERGY && _rewards.front().object_id == TOWER_ENERGY;
    bool isPass = _data["chest"].toText() == PASS_CHEST;
    std::string path = std::string("assets/spines/") + (isPass    ? PASS_CHEST
                                                        : isTower ? "battery_chest_tower"
                                                                  : "battery_chest");
    EmbeddedData* files = EmbeddedData::instance();
    Ref<GSpine> chest = make<GSpine>(files->getAsString(path + ".atlas"), QVTextureHelper::getTexture(path + ".png"));
    chest->addSkeleton("default", files->getAsString(path + ".json"));
    chest->setActiveSkeleton("default");
    chest->setAnimation(0, isPass ? "opening" : "open", false);
    Ref<GUISpineSkinScalable> skin = make<GUISpineSkinScalable>("", chest);
    skin->scaleX = skin->scaleY = CHEST_SCALE;
    getElement("spine_holder")->setSkin(skin);
}

/// Its name, what it looks like, and how much it is: of a building how much energy, and how much room it takes.
void ClaimChestPopup::addPrize(const ItemDef& prize) {
    constexpr double PICTURE = 240, CELL = 70;
    LoadersManager& tables = *_core->getLoadersManager();
    Ref<GUIElement> tile = _assetWrapper->createGUIElement("assets/popups/chest_prize_prototype.xml");
    getElement("reward_holder")->addChild(tile);
    addRewardElement(tile);
    setText("prize_name", LocalizationManager::trans(tables.getObjectNameLoc2(prize.object_id, prize.type)));
    setText("prize_amount", prize.type == ItemType::MURRO_SKIN
                                ? ""
                                : tables.getObjectStringAmount(prize.object_id, prize.type, prize.amount));
    AssetSkin::show(getElement("prize_image"),
                    _assetWrapper->createAsset(tables.getObjectMobileAsset(prize.object_id, prize.type), false,
                                               RewardIcon::getIconFolder(prize.type)),
                    PICTURE);
    GUIElement* region = getElement("region_badge_holder");
    region->setVisible(prize.region_id > 0);
    region->setState("region" + std::to_string(prize.region_id));
    IObjectLoader* table = tables.getObjectLoader(prize.type);
    bool isBuilding = table && prize.type == ItemType::BUILDING;
    bool isFood = table && prize.type == ItemType::USABLE && table->getAction(prize.object_id) == "add_stamina";
    getElement("prize_badge")->setVisible(isBuilding || isFood);
    if (!isBuilding) return;
    getElement("prize_badge")->setState(table->getStaminaReg(prize.object_id) < 1 ? "storage" : "energy");
    int columns = table->getColumns(prize.object_id), rows = table->getRows(prize.object_id);
    for (int i = 0; i < columns * rows; ++i) {
        Ref<GUIElement> cell = make<GUIElement>(GUISkinManager::getSkin("solid_white"));
        cell->setPreferredWidth(CELL - 4), cell->setPreferredHeight(CELL - 4);
        cell->setAnchorX((i % columns - columns / 2.0) * CELL), cell->setAnchorY((i / columns - rows / 2.0) * CELL);
        cell->setAlpha(0.2);
        getElement("prize_ground")->addChild(cell);
    }
}

void ClaimChestPopup::reveal() {
    getElement("spine_holder")->setVisible(false);
    _closeClickLocked = false;
    for (const char* now : {"collect_text", "reward_holder"}) getElement(now)->setVisible(true);
}

void ClaimChestPopup::chestBackMouseUp_handler(const GMouseInput&) {
    if (_closeClickLocked || std::exchange(_claimed, true)) return;
    _useHDDecalManager = true;
    createRewardDrops(_rewards, _data["targetElementForRewards"].to<GUIElement>());
    _data["callback"]();
    hideDialog();
}

void ClaimChestPopup::onClose() { chestBackMouseUp_handler({}); }

void ClaimChestPopup::hide() {
    _rotationElements->dispose();
    AbstractPopup::hide();
}
