#include "game/world/museum/MuseumPopups.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ArtifactsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TreasuresLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/inventory/TreasureManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/rewards/EventPassXp.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/rewards/RewardStage.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/screens/utils/SandGlass.h"
#include "game/world/map/MapManager.h"
#include "game/world/museum/AchievementFilm.h"
#include "game/world/museum/AchievementManager.h"
#include <algorithm>

static const Register<MuseumPopup, AbstractPopup> base("MuseumPopup");
static const Register<MuseumAchievementPopup, MuseumPopup> achievement("MuseumAchievementPopup");
static const Register<MuseumTreasurePopup, MuseumPopup> treasure("MuseumTreasurePopup");

void MuseumPopup::showSoon(bool isWon) {
    if (isWon)
        _core->getOwedRewards()->onEventEnds.add(bind(this, [this](int event) {
            if (event == getEventId()) getRewardMouseUp_handler();
        }));
    addTween(GTween::delay(0.2, bind(this, [this, isWon] {
                               RewardStage::show(*this, "rewards", getRewards(), {.isWon = isWon});
                               _assetWrapper->loadAssets();
                               AbstractPopup::show_protected();
                           })));
}

void MuseumPopup::claim(const char* reason, const std::vector<ItemDef>& rewards) {
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    createRewardDrops(rewards);
    _core->getInventoryManager()->collectReward(reason, rewards, getEventId());
}

// Achievements

void MuseumAchievementPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

int MuseumAchievementPopup::getEventId() const {
    return _core->getLoadersManager()->getAchievementsLoader()->getEventId(getId());
}

/// A film that was seen counts until the claim, though the popup was closed in between.
std::vector<ItemDef> MuseumAchievementPopup::getRewards() const {
    int event = getEventId();
    std::vector<ItemDef> rewards = EventPassXp::filterDisabledEventRewardsByEventId(
        _core->getAchievementManager()->getAchievement(getId())->getRewardsForSegmentedRegion(
            _core->getStoriesManager()->getSegmentedRegionId(event)),
        event);
    if (auto film = _core->getAchievementManager()->getFilm(getId()))
        for (ItemDef& reward : rewards)
            reward = _core->getLoadersManager()->getVideoRewardsLoader()->getVideoAdDef(film->def_id).multiply(reward);
    return rewards;
}

void MuseumAchievementPopup::show_protected() {
    AchievementsLoaderCSV* table = _core->getLoadersManager()->getAchievementsLoader();
    const AchievementDef& achievement = *_core->getAchievementManager()->getAchievement(getId());
    _prototypeInstance->setState(!achievement.isConfirmed()  ? "completed"
                                 : achievement.isCompleted() ? "closed"
                                                             : "default");
    addButton(Button::create(getElement("claimButton"), bind(this, &MuseumAchievementPopup::getRewardMouseUp_handler),
                             _core));
    addButton(Button::create(getElement("closeButton"), bind(this, [this] { close(); }), _core));
    int progress = std::min(achievement.getProgress(), achievement.getMaxProgress());
    setText("title",
            LocalizationManager::trans(table->getNameLoc(getId())) + (table->getHide(getId()) ? " (HIDDEN)" : ""));
    setText("progress",
            GameHelper::formatNumber(progress) + "/" + GameHelper::formatNumber(achievement.getMaxProgress()));
    getElement("progressFill")
        ->setPreferredWidth(achievement.getMaxProgress() ? progress * 858.0 / achievement.getMaxProgress() : 0);
    setText("level", std::to_string(achievement.getLevel()) + "/" + std::to_string(achievement.getMaxLevel()));
    std::string whole = table->getDescDynamic(getId()), plain = table->getDesc(getId());
    setText("desc", !whole.empty()  ? LocalizationManager::trans(whole, {achievement.getTotalProgress()})
                    : plain.empty() ? ""
                                    : LocalizationManager::trans(plain));
    for (const auto& [text, key] : {std::pair("staticText1", "MOB133"),
                                    {"staticText2", "MOB128"},
                                    {"staticText3", "MOB153"},
                                    {"staticText4", "MOB103"}})
        setText(text, LocalizationManager::trans(key));
    setText("claimText", LocalizationManager::trans("GUI2287"));
    if (!achievement.isConfirmed()) offerFilm();
    showSoon(!achievement.isConfirmed());
}

bool MuseumAchievementPopup::closesBeside() const {
    return _core->getAchievementManager()->getAchievement(getId())->isConfirmed();
}

void MuseumAchievementPopup::offerFilm() {
    constexpr double ASIDE = 280; // two buttons side by side
    AchievementManager& achievements = *_core->getAchievementManager();
    if (!achievements.isInABVideoTesting()) return;
    const VideoAdsDef* offer = AchievementFilm::find(*_core, getId(), achievements.getAchievement(getId())->getLevel());
    if (!offer || !offer->hasAnyAllowedRewards(getRewards())) return;
    GUIElement* holder = getElement("videoButtonHolder");
    holder->addChild(_assetWrapper->createGUIElement("assets/popups/show_video_button.xml"));
    setText("show_video_btn_txt", LocalizationManager::trans(offer->coefficientLoc));
    holder->setVisible(true);
    getElement("claimButton")->setAnchorX(ASIDE);
    _sandGlass = make<SandGlass>(getElement("hour_glass"));
    addButton(Button::create(holder,
                             bind(this,
                                  [this] {
                                      getElement("videoButtonHolder")->setVisible(false);
                                      getElement("hour_glass")->setVisible(true);
                                      _sandGlass->setTurning(true);
                                      AchievementFilm::watch(*_core, getId(), getRewards(),
                                                             bind(this, &MuseumAchievementPopup::filmSeen),
                                                             bind(this, &MuseumAchievementPopup::filmEnded));
                                  }),
                             _core));
}

void MuseumAchievementPopup::filmSeen() {
    RewardStage::show(*this, "rewards", getRewards());
    _assetWrapper->loadAssets();
}

void MuseumAchievementPopup::filmEnded() {
    _sandGlass->setTurning(false);
    getElement("hour_glass")->setVisible(false);
    getElement("claimButton")->setAnchorX(0);
}

void MuseumAchievementPopup::getRewardMouseUp_handler() {
    AchievementDef* achievement = _core->getAchievementManager()->getAchievement(getId());
    if (achievement->isConfirmed()) return;
    std::vector<ItemDef> rewards = getRewards();
    // First: the reward may count for this very achievement.
    _core->getAchievementManager()->confirm(getId(), _core->getInventoryManager()->getAfterClaimUsables(rewards));
    claim("MuseumAchievementPopup.getRewardMouseUp_handler", rewards);
    hideDialog();
}

// Treasures

void MuseumTreasurePopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

int MuseumTreasurePopup::getEventId() const {
    return _core->getLoadersManager()->getCollectionsLoader()->getEventId(getId());
}

std::vector<ItemDef> MuseumTreasurePopup::getRewards() const {
    TreasuresLoaderCSV& table = *_core->getLoadersManager()->getCollectionsLoader();
    int event = getEventId();
    return EventPassXp::filterDisabledEventRewardsByEventId(
        table.getRewardsForSegmentedRegion(getId(), _core->getStoriesManager()->getSegmentedRegionId(event)), event);
}

void MuseumTreasurePopup::show_protected() {
    TreasuresLoaderCSV* table = _core->getLoadersManager()->getCollectionsLoader();
    const TreasureDef& treasure = *_core->getTreasureManager()->getTreasure(getId());
    bool isClaimed = treasure.isCompleted() && treasure.isConfirmed();
    _prototypeInstance->setState(treasure.isConfirmed() ? "closed" : "completed");
    addButton(
        Button::create(getElement("claimButton"), bind(this, &MuseumTreasurePopup::getRewardMouseUp_handler), _core));
    addButton(Button::create(getElement("button_close"), bind(this, [this] { close(); }), _core));
    addButton(Button::create(getElement("artifacts_detail_button_mine"),
                             bind(this, &MuseumTreasurePopup::onArtifactPopupButtonMine), _core));
    setText("title", GameHelper::reduceText(LocalizationManager::trans(table->getNameLoc(getId())), 27));
    setText("desc", LocalizationManager::trans(table->getDesc(getId())));
    setText("level", std::to_string(treasure.getPieces()) + "/" + std::to_string(treasure.getMaxPieces()));
    setText("staticText2", isClaimed ? "" : LocalizationManager::trans(treasure.isConfirmed() ? "MOB223" : "MOB127"));
    setText("staticText3", LocalizationManager::trans("MOB153"));
    setText("claimText", LocalizationManager::trans("GUI2287"));
    setText("button_close_text", LocalizationManager::trans("MOB226"));
    setText("artifacts_detail_button_text", LocalizationManager::trans("MOB106"));
    getElement("artifacts_detail_button_mine")->setVisible(false);
    if (isClaimed) showPicture(table->getMobileAsset(getId()));
    else showArtifacts(!treasure.isConfirmed());
    showSoon(!treasure.isConfirmed());
}

/// What all pieces together are.
void MuseumTreasurePopup::showPicture(const std::string& asset) {
    Ref<GUIElement> tile = _assetWrapper->createGUIElement("assets/museum/museum_treasure_artifact_prototype.xml");
    tile->setState("completed");
    tile->setPreferredWidth(280);
    tile->setPreferredHeight(280);
    auto* skin = dynamic_cast<AssetSkin*>(tile->getChildByName("rewardImage", true)->getSkin());
    if (ImageAsset* picture = _assetWrapper->createAsset(asset, true); skin && picture) {
        skin->setPreferred(230, 230);
        skin->attachAsset(picture);
    }
    getElement("artifacts_container")->addChild(tile);
}

/// Those that he has are bright; the others tell where they lie. A whole treasure shows them larger.
void MuseumTreasurePopup::showArtifacts(bool isWhole) {
    ArtifactsLoaderCSV* table = _core->getLoadersManager()->getArtifactLoader();
    for (int id : table->getKeys()) {
        if (table->getColId(id) != getId()) continue;
        Ref<GUIElement> tile = _assetWrapper->createGUIElement("assets/museum/museum_treasure_artifact_prototype.xml");
        bool isOwned = _core->getInventoryManager()->hasItem(ItemType::ARTIFACT, id, 1);
        tile->setState(isOwned ? "completed" : "default");
        if (isWhole) tile->setPreferredWidth(190), tile->setPreferredHeight(190);
        auto* skin = dynamic_cast<AssetSkin*>(tile->getChildByName("rewardImage", true)->getSkin());
        if (ImageAsset* picture = _assetWrapper->createAsset(table->getMobileAsset(id), true); skin && picture) {
            skin->setPreferred(isWhole ? 160 : 120, isWhole ? 160 : 120);
            skin->attachAsset(picture);
            if (!isOwned) skin->setRed(0), skin->setGreen(0), skin->setBlue(0), skin->setAlpha(0.35);
        }
        getElement("artifacts_container")->addChild(tile);
        tile->setName("artifact_" + formatNumber(id));
        _artifacts[id] = tile;
        if (!isOwned) addButton(Button::create(tile, bind(this, [this, id] { onArtifactItemClicked(id); }), _core));
    }
}

/// The one that he asks for is large, the others step back.
void MuseumTreasurePopup::pointAt(int artifact) {
    constexpr double LARGE = 172, SMALL = 130, PICTURE = 0.8;
    for (const auto& [id, tile] : _artifacts) {
        double size = id == artifact ? LARGE : SMALL;
        tile->setPreferredWidth(size);
        tile->setPreferredHeight(size);
        tile->setAnchorY((LARGE - size) / 2);
        tile->setAlpha(id == artifact ? 1 : 0.45);
        auto* skin = dynamic_cast<AssetSkin*>(tile->getChildByName("rewardImage", true)->getSkin());
        if (!skin || !skin->getAsset()) continue;
        skin->setPreferred(size * PICTURE, size * PICTURE);
        skin->attachAsset(skin->getAsset());
    }
}

/// Where it lies: in a mine, or somewhere in a whole group of them.
void MuseumTreasurePopup::onArtifactItemClicked(int artifact) {
    LoadersManager& tables = *_core->getLoadersManager();
    MapManager& map = *_core->getMapManager();
    std::string place = tables.getArtifactLoader()->getFoundIn(artifact), name, look = "MOB224";
    bool isOpen = false;
    _mine_id = _core->getReplacesManager()->getReplaceID(parseInt(place).value_or(0));
    _map_filter.clear();
    if (MapLocation* location = _mine_id ? map.getLocation(_mine_id) : nullptr) {
        name = location->getName();
        look = _core->getStoriesManager()->isStoryActive(location->getEventId()) ? "MOB227" : "MOB259";
        isOpen = MapManager::isReachable(_core, _mine_id);
    }
    MapFiltersLoaderCSV& groups = *tables.getMapFiltersLoader();
    for (int id : groups.getKeys()) {
        if ("_" + groups.getFilter(id) != place) continue;
        _map_filter = groups.getFilter(id);
        _region_id = groups.getRegionId(id);
        name = LocalizationManager::trans(groups.getNameLoc(id));
        isOpen = map.isMineUnlockedWithFilter(_map_filter);
    }
    pointAt(artifact);
    setText("staticText2", name.empty() ? LocalizationManager::trans("GUI3063")
                                        : LocalizationManager::trans(look) + " " + replaceAll(name, "\n", " "));
    getElement("artifacts_detail_button_mine")->setVisible(isOpen);
    getElement("button_close")->setState(isOpen ? "default" : "closed"); // beside it, or alone
}

void MuseumTreasurePopup::onArtifactPopupButtonMine() {
    Core* core = _core;
    int mine = _mine_id, region = _region_id;
    std::string group = _map_filter;
    hideDialog();
    if (mine) return MapManager::checkAndEnterMine(core, mine, false);
    LocationsLoaderCSV& table = *core->getLoadersManager()->getLocationLoader();
    for (int id : table.getKeys())
        if (!group.empty() && table.getFilter(id) == group && table.getRegionId(id) == region)
            return core->showMapScreen(region, table.getMobileFilter(id), 0, group);
}

void MuseumTreasurePopup::getRewardMouseUp_handler() {
    if (_core->getTreasureManager()->getTreasure(getId())->isConfirmed()) return;
    _core->getTreasureManager()->confirm(getId());
    claim("MuseumTreasurePopup.getRewardMouseUp_handler", getRewards());
    _core->getTreasureManager()->onTreasureConfirmed.dispatch(getId());
    hideDialog();
}
