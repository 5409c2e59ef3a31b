#include "game/story/quests/QuestItemElement.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/NpcLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/records/StoryDef.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/unlocks/RegionsManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/quests/QuestObjectiveElement.h"
#include "game/world/camp/CampUpperScreen.h"
#include "game/world/city/CityScreen.h"
#include "game/world/map/MapManager.h"
#include "gui/text/GUITextLabel.h"

using L = LocalizationManager;

static constexpr int SPEAKER = 130, REWARD = 76;

QuestItemElement::QuestItemElement(Core* core, ScreenAssetWrapper* assets)
    : _core(core), _assets(assets), _element(assets->createGUIElement("assets/quests/quest_item_prototype.xml")) {
    setText("action_button_text", L::transToUpperCase("GUI3562"));
}

QuestItemElement::QuestItemElement(Core* core, ScreenAssetWrapper* assets, QuestDef* quest)
    : QuestItemElement(core, assets) {
    _quest = quest;
    QuestManager& quests = *core->getQuestManager();
    QuestsStepsLoaderCSV& steps = quests.getTable().steps();
    auto part = [this](const char* name) { return _element->getChildByName(name, true); };
    _element->setName("quest_" + formatNumber(quest->getDefId()));
    setTitle(quests.getHeading(quest->getDefId()) +
             (Session::isTester() ? " | " + formatNumber(quest->getDefId()) : ""));
    setStory(L::trans(steps.getDescriptionText(quest->getStepDefId())));
    refreshSpeaker();
    showSteps(*quest, *part("quest_steps"), 32);
    refreshRewards();
    for (const ObjectiveInstance& objective : quest->getObjectives()) {
        Ref<GUIElement> row = QuestObjectiveElement::create(quests, *assets, objective);
        if (quest->getObjectives().size() > 2) QuestObjectiveElement::flatten(*row);
        part("quest_objectives")->addChild(row);
    }
    setGoTo(bind(this, [this] {
        if (checkLocationAvailability()) _core->getQuestManager()->goToQuestLocation(_quest);
    }));
    part("quest_hint_icon")->setVisible(!getHint().empty());
    _hintButton = Button::create(part("quest_hint_icon"), bind(this, &QuestItemElement::toggleHint), core);
    part("quest_jump_button")->setVisible(Session::isTester());
    _jumpButton = Button::create(part("quest_jump_button"), bind(this, &QuestItemElement::questJump), core);
    if (checkIfInQuestLocation()) {
        _element->setState("inLocation");
        setText("in_the_location_text", L::transToUpperCase("GUI3567"));
    }
    checkLocationAvailability();
}

void QuestItemElement::setTitle(const std::string& text) const {
    make<GUITextLabel>(_element->getChildByName("quest_name", true), text, LabelOptions{.width = 460, .height = 64});
}
void QuestItemElement::setText(const char* element, const std::string& text) const {
    GameHelper::setTextModel(_element->getChildByName(element, true), text);
}
GUIElement* QuestItemElement::getGoToElement() const {
    return _element->getChildByName("do_quest_action_button", true);
}
void QuestItemElement::setGoTo(const Callback<>& action) {
    _goToButton = Button::create(getGoToElement(), action, _core);
}

void QuestItemElement::refreshSpeaker() {
    std::string speaker = _core->getQuestManager()->getTable().steps().getNpcSpeaker(_quest->getStepDefId());
    auto* skin = dynamic_cast<AssetSkin*>(_element->getChildByName("quest_giver_asset", true)->getSkin());
    if (!speaker.empty() && skin) skin->attachAsset(_assets->createAsset(speaker, false, "graphics/quests/"), SPEAKER);
    else _element->getChildByName("quest_giver_asset", true)->setSkin(GUISkinManager::getSkin("letter_icon"));
}

void QuestItemElement::showSteps(const QuestDef& quest, GUIElement& row, double size) {
    if (quest.getSteps().size() < 2) return;
    for (const auto& [order, id] : quest.getSteps()) {
        Ref<GUIElement> dot = make<GUIElement>(GUISkinManager::getSkin(order < quest.getStepOrder() ? "icon_check_green"
                                                                       : order == quest.getStepOrder() ? "dot_on"
                                                                                                       : "dot_off"));
        dot->setPreferredWidth(size);
        dot->setPreferredHeight(size);
        dot->setExpand(false);
        row.addChild(dot);
    }
}

/// Decorations come as a surprise.
void QuestItemElement::refreshRewards() {
    QuestsLoaderCSV& table = _core->getQuestManager()->getTable();
    int event = table.getEventId(_quest->getDefId());
    const StoryDef* story = _core->getStoriesManager()->getStoryDef(event);
    for (const ItemDef& reward :
         table.getRewards(_quest->getDefId(), _core->getStoriesManager()->getSegmentedRegionId(event))) {
        bool hasPass = story && story->getEventPassId();
        if (reward.type == ItemType::DECORATION || reward.type == ItemType::CAMP_SKIN ||
            (reward.type == ItemType::EVENTPASS_XP && !hasPass))
            continue;
        Ref<GUIElement> tile = _assets->createGUIElement("assets/quests/quest_item_reward_prototype.xml");
        if (auto* skin = dynamic_cast<AssetSkin*>(tile->getChildByName("reward_asset", true)->getSkin())) {
            skin->setPreferred(REWARD, REWARD);
            skin->attachAsset(
                _assets->createAsset(_core->getLoadersManager()->getObjectMobileAsset(reward.object_id, reward.type),
                                     false, RewardIcon::getIconFolder(reward.type)),
                REWARD);
        }
        GameHelper::setTextModel(tile->getChildByName("reward_amount", true), GameHelper::formatNumber(reward.amount));
        _element->getChildByName("quest_rewards", true)->addChild(tile);
    }
}

/// In the box beside the speaker; a long text gets smaller.
void QuestItemElement::setStory(const std::string& text) {
    constexpr double WIDTH = 396, HEIGHT = 165;
    if (_story) return _story->setText(text);
    _story = make<GUITextLabel>(_element->getChildByName("quest_text", true), text,
                                LabelOptions{.width = WIDTH, .height = HEIGHT});
}

/// Not every step has one.
std::string QuestItemElement::getHint() const {
    std::string key = _core->getQuestManager()->getTable().steps().getHintText(_quest->getStepDefId());
    return key.empty() ? "" : L::trans(key, {}, true, "", "");
}

/// The hint takes the place of the story, until the next tap.
void QuestItemElement::toggleHint() {
    _hintShown = !_hintShown;
    std::string story =
        L::trans(_core->getQuestManager()->getTable().steps().getDescriptionText(_quest->getStepDefId()));
    setStory(_hintShown ? L::transToUpperCase("GUI3594") + "\n" + getHint() : story);
}

void QuestItemElement::questJump() {
    if (_core->getActiveScreen() == ScreenType::QUEST) _quest->finishStep(*_core->getQuestManager(), true);
}

// Where it goes on

bool QuestItemElement::checkLocationAvailability() {
    return !_quest || !_goToButton ||
           showWay(*_core, *_quest, *_goToButton, *_element->getChildByName("action_button_text", true));
}

bool QuestItemElement::showWay(Core& core, const QuestDef& quest, ButtonBase& button, GUIElement& label) {
    const ObjectiveInstance* objective = quest.getFirstIncompletedObjective();
    if (!objective) return true;
    QuestsStepsObjectivesLoaderCSV& table = core.getQuestManager()->getTable().objectives();
    std::string type = table.getLocationType(objective->def_id);
    int id = table.getLocationId(objective->def_id);
    bool isMine =
        id && (type == "floor" || (type == "map" && id >= QuestManager::MAP_LOCATION_ID_EVALUATED_AS_LOCATION_ID));
    MapLocation* location =
        isMine ? core.getMapManager()->getLocation(core.getReplacesManager()->getReplaceID(id)) : nullptr;
    bool isOpen = !location || !core.getMapManager()->isMineLocked2(*location);
    if (button.getEnabled() != isOpen) {
        button.setEnabledWithGrayscale(isOpen);
        if (isOpen) GameHelper::setTextModel(&label, L::transToUpperCase("GUI3562"));
    }
    int wait = isOpen ? 0 : truncToInt(location->getReqStartTime() - ServerTime::getTimestamp());
    std::string why = isOpen     ? ""
                      : wait > 0 ? L::transToUpperCase("GUI2855") + " " + L::formatTime(wait)
                                 : location->getLockedText(); // as the map says it
    if (!isOpen && label.getModel().toText() != why) make<GUITextLabel>(&label, why);
    return isOpen;
}

bool QuestItemElement::checkIfInQuestLocation() const {
    const ObjectiveInstance* objective = _quest ? _quest->getFirstIncompletedObjective() : nullptr;
    AbstractScreen* place = _core->getScreenManager()->getPreviousMainScreen();
    if (!objective || !place) return false;
    QuestsStepsObjectivesLoaderCSV& table = _core->getQuestManager()->getTable().objectives();
    std::string type = table.getLocationType(objective->def_id);
    int id = table.getLocationId(objective->def_id);
    if (type == "floor")
        return place->screenId == ScreenType::MINE &&
               _core->getReplacesManager()->getReplaceID(id) == _core->getDataManager()->getLastMine();
    if (type == "camp") return place->screenId == ScreenType::CAMP_UPPER;
    auto* city = dynamic_cast<CityScreen*>(place);
    return type == "city" && city && city->getCityId() == id;
}

void QuestItemElement::onDispose() {
    for (const Ref<Button>& button : {_goToButton, _hintButton, _jumpButton})
        if (button) button->dispose();
    if (_element) _element->dispose();
    Object::onDispose();
}

// A quest that has not begun

FakeQuestItemElement::FakeQuestItemElement(Core* core, ScreenAssetWrapper* assets, int questId)
    : QuestItemElement(core, assets) {
    std::string name = getGiverName(*core, questId);
    _element->setName("quest_next");
    setTitle(L::trans("GUI3273") + (Session::isTester() ? " | FAKE " + formatNumber(questId) : ""));
    setStory(L::trans("GUI3274", {name}));
    for (const char* part : {"quest_hint_icon", "quest_jump_button"})
        _element->getChildByName(part, true)->setVisible(false);
    _element->getChildByName("quest_giver_asset", true)->setSkin(GUISkinManager::getSkin("letter_icon"));
    _element->getChildByName("quest_objectives", true)
        ->addChild(QuestObjectiveElement::createUnknown(*assets, L::trans("GUI3275", {name})));
    setGoTo(bind(this, [this, questId] { goToGiver(*_core, questId); }));
}

/// Who has it stands in a mine, in the camp or in the city.
void FakeQuestItemElement::goToGiver(Core& core, int questId) {
    QuestManager& quests = *core.getQuestManager();
    int place = quests.getTable().getTakeInId(questId);
    if (place > 0 && quests.getTable().getTakeInType(questId) == "floor")
        return quests.goToLocation("floor", place, questId);
    if (findNearGiver(core, questId) == "city") return core.showCityScreen(Dynamic::object({{"city_id", place}}));
    goToNpc(core, quests.getTable().getNpcId(questId));
}

/// "camp" or "city". "": he stands in a mine, or where the player can't go yet.
std::string FakeQuestItemElement::findNearGiver(Core& core, int questId) {
    const QuestsLoaderCSV& table = core.getQuestManager()->getTable();
    if (isNpcInCamp(core, table.getNpcId(questId))) return "camp";
    bool isInOpenCity = table.getTakeInType(questId) == "city" &&
                        core.getGameManagers()->getRegionsManager()->canEnterCity(table.getTakeInId(questId));
    return isInOpenCity ? "city" : "";
}

int FakeQuestItemElement::findSideQuest(Core& core, bool now) {
    QuestManager& quests = *core.getQuestManager();
    const QuestsLoaderCSV& table = quests.getTable();
    for (int id : table.getKeys()) {
        if (table.getQuestType(id) != QuestType::SIDE || table.getEventId(id) || quests.isQuestFinished(id)) continue;
        bool canBegin =
            now && !quests.isQuestActive(id) && quests.meetStartRequirements(id) && !findNearGiver(core, id).empty();
        if (now ? canBegin : !table.getHide(id) && !table.getDesktopOnly(id)) return id;
    }
    return 0;
}

std::string FakeQuestItemElement::getGiverName(Core& core, int questId) {
    int npc = core.getQuestManager()->getTable().getNpcId(questId);
    return npc > 0 ? L::trans(core.getLoadersManager()->getNpcLoader()->getNameLoc(npc)) : "???";
}

bool FakeQuestItemElement::isNpcInCamp(Core& core, int npcId) {
    auto* camp = dynamic_cast<CampUpperScreen*>(core.getScreenManager()->getScreen(ScreenType::CAMP_UPPER));
    return npcId > 0 && camp && camp->hasSpawnedNpc(npcId);
}

void FakeQuestItemElement::goToNpc(Core& core, int npcId) {
    if (isNpcInCamp(core, npcId)) return core.showScreen(ScreenType::CAMP_UPPER, Dynamic::object());
    // that of a new region opens later
    const RegionsManager& regions = *core.getGameManagers()->getRegionsManager();
    int city = regions.getCityId(core.getDataManager()->getLastRegion());
    if (!regions.canEnterCity(city)) city = regions.getLastUnlockedCity();
    if (city > 0) core.showCityScreen(Dynamic::object({{"city_id", city}}));
}
