#include "game/story/quests/QuestScreenOld.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/LocationReplacesManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/quests/QuestItemElement.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/quests/QuestObjectiveElement.h"
#include "game/world/map/MapManager.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <algorithm>
#include <map>

static const Register<QuestScreenOld, AbstractScreen> registered("QuestScreenOld");

constexpr int CARD = 300, GAP = 24, OBJECTIVES_CNT = 4; // as in the prototype
constexpr double CARD_PICTURE = 170, DETAIL_PICTURE = 170;

std::string QuestScreenOld::getTopTitle() const { return LocalizationManager::trans("SHME50"); }
Ref<ScreenAssetWrapper> QuestScreenOld::getAssetWrapperInstance() {
    return make<ScreenAssetWrapper>(_core.get(), "QuestAssetWrapper");
}
IMurroCameraController* QuestScreenOld::getCamera() const { return _core->getUiCameraNew(); }
bool QuestScreenOld::handleSystemBackButton() { return _core->back(); }

GUIElement* QuestScreenOld::getObjectiveCard(int index) const {
    return getGUIElement("objectiveCard" + std::to_string(index));
}

void QuestScreenOld::showStart() {
    setContent("assets/quests/quests_screen_old_prototype.xml");
    auto add = [this](const char* name, const Callback<>& click) {
        _buttons.push_back(Button::create(getGUIElement(name), click, _core));
    };
    add("btn_back", bind(this, [this] { _core->back(); }));
    add("objectiveButton", bind(this, &QuestScreenOld::travel));
    for (int i = 0; i < OBJECTIVES_CNT; ++i)
        getObjectiveCard(i)->onMouseUp().add(bind(this, [this, i](const GMouseInput&) { selectObjective(i); }));
    getGUIElement("listBackground")->onMouseDown().add(bind(this, &QuestScreenOld::drag));
    QuestManager& quests = *_core->getQuestManager();
    quests.onQuestFinished.add(bind(this, &QuestScreenOld::refreshQuests));
    quests.onObjectiveProgress.add(bind(this, &QuestScreenOld::refreshQuests));
    getGUIElement("quest_list")->setAnchorY(0);
    refreshQuests();
    showEnd();
}

void QuestScreenOld::fitScreen() {
    GUIElement* list = getGUIElement("quest_list");
    list->setAnchorY(DragController::keepInside(list->getAnchorY(), 0, getLength(), getWindow()));
}

void QuestScreenOld::refreshQuests() {
    getGUIElement("quest_list")->disposeChildren();
    std::vector<Ref<QuestDef>> shown = _core->getQuestManager()->getActiveQuests();
    std::erase_if(
        shown, [this](const Ref<QuestDef>& quest) { return _core->getQuestManager()->isTechQuest(quest->getDefId()); });
    bool isFinderOn = _core->getLoadersManager()->getConfigMobileLoader()->isQuestFinderEnabled();
    _nextQuestId = isFinderOn ? _core->getQuestManager()->getNextMainQuest() : 0;
    if (isFinderOn && !_nextQuestId && shown.empty()) _nextQuestId = FakeQuestItemElement::findSideQuest(*_core, true);
    if (_nextQuestId) {
        Ref<GUIElement> card = createCard(_nextQuestId, LocalizationManager::trans("GUI3273"));
        if (GUIElement* picture = card->getChildByName("image", true); !picture->isVisible()) {
            picture->setSkin(GUISkinManager::getSkin("letter_icon"));
            picture->setVisible(true);
        }
    }
    for (const Ref<QuestDef>& quest : shown) addCard(*quest);
    fitScreen(); // there may be fewer now
    bool isThere = std::any_of(shown.begin(), shown.end(),
                               [this](const Ref<QuestDef>& quest) { return quest->getDefId() == _selectedQuestId; });
    bool isEmpty = shown.empty() && !_nextQuestId;
    getGUIElement("questDetail")->setState(isEmpty ? "noquest" : "default");
    getGUIElement("no_quests_text")->setModel(isEmpty ? LocalizationManager::trans("GUI3572") : "");
    if (!isEmpty) select(isThere ? _selectedQuestId : _nextQuestId ? _nextQuestId : shown.front()->getDefId());
}

GUIElement* QuestScreenOld::getCard(int questId) const {
    GUIElement* list = getGUIElement("quest_list");
    for (int i = 0; i < list->getChildCount(); ++i)
        if (list->getChildAt(i)->userData.toInt() == questId) return list->getChildAt(i);
    return nullptr;
}

void QuestScreenOld::scrollToQuest(const QuestDef& quest) {
    GUIElement *list = getGUIElement("quest_list"), *card = getCard(quest.getDefId());
    if (!card) return;
    double room = getWindow() - CARD, place = list->getChildIndex(card) * (CARD + GAP);
    if (place + list->getAnchorY() < 0 || place + list->getAnchorY() > room)
        list->setAnchorY(std::min(0.0, room - place));
}

GUIElement* QuestScreenOld::getQuestSlideElement(const QuestDef& quest) const {
    return _selectedQuestId == quest.getDefId() ? getGUIElement("objectiveButton") : getCard(quest.getDefId());
}

void QuestScreenOld::addCard(QuestDef& quest) {
    QuestsLoaderCSV& table = _core->getQuestManager()->getTable();
    int id = quest.getDefId(), event = table.getEventId(id);
    Ref<GUIElement> card = createCard(id, _core->getQuestManager()->getHeading(id));
    if (event)
        showPicture(card->getChildByName("eventIcon", true),
                    _core->getLoadersManager()->getStoriesLoader()->getShopIconGraphics(event), "graphics/all/", 80);
    if (table.getMobileAsset(id).empty())
        showPicture(card->getChildByName("image", true), table.steps().getNpcSpeaker(quest.getStepDefId()),
                    "graphics/quests/", CARD_PICTURE);
    card->getChildByName("notifSign", true)->setVisible(_core->getQuestManager()->hasNews(id));
    GameHelper::setTextModel(
        card->getChildByName("countdownText", true),
        event ? LocalizationManager::formatTime(_core->getStoriesManager()->getStoryRemainingTime(event)) : "");
}

/// Its colour tells whether it belongs to the story, to somebody's wishes or to an event.
Ref<GUIElement> QuestScreenOld::createCard(int id, const std::string& title) {
    Ref<GUIElement> card = _assetWrapper->createGUIElement("assets/quests/quest_card_old_prototype.xml");
    QuestsLoaderCSV& table = _core->getQuestManager()->getTable();
    card->userData = id;
    constexpr int STORY = 0xf5a623, WISH = 0x4aa3e8, EVENT = 0xe0483c;
    card->getChildByName("border", true)
        ->setColor(table.getQuestType(id) != QuestType::SIDE ? STORY
                   : table.getEventId(id)                    ? EVENT
                                                             : WISH);
    GameHelper::setTextModel(card->getChildByName("title", true), title);
    showPicture(card->getChildByName("image", true), table.getMobileAsset(id), "graphics/all/", CARD_PICTURE);
    card->onMouseUp().add(bind(this, [this, id](const GMouseInput&) {
        _core->getSoundManager()->playSound("SND_BTN_2");
        select(id);
    }));
    getGUIElement("quest_list")->addChild(card);
    return card;
}

void QuestScreenOld::showPicture(GUIElement* element, const std::string& name, const char* folder, double width) {
    auto* skin = dynamic_cast<AssetSkin*>(element->getSkin());
    element->setVisible(!name.empty());
    if (skin && !name.empty()) skin->attachAsset(_assetWrapper->createAsset(name, false, folder), width);
}

void QuestScreenOld::select(int questId) {
    QuestManager& quests = *_core->getQuestManager();
    Ref<QuestDef> quest = quests.getActiveQuest(questId);
    if (!quest && questId != _nextQuestId) return;
    _selectedQuestId = questId;
    GUIElement* list = getGUIElement("quest_list");
    for (int i = 0; i < list->getChildCount(); ++i)
        list->getChildAt(i)->setState(list->getChildAt(i)->userData.toInt() == questId ? "selected" : "default");
    showPicture(getGUIElement("questImage"), quests.getTable().getMobileAsset(questId), "graphics/all/",
                DETAIL_PICTURE);
    if (!quest) return selectNext();
    quests.newsSeen(questId);
    quests.pageRead(questId);
    getCard(questId)->getChildByName("notifSign", true)->setVisible(false);
    QuestsStepsLoaderCSV& steps = quests.getTable().steps();
    int step = quest->getStepDefId();
    GameHelper::setTextModel(getGUIElement("questTitle"), quests.getHeading(questId));
    GameHelper::setTextModel(getGUIElement("questDesc"), LocalizationManager::trans(steps.getDescriptionText(step)));
    // not every step has one
    std::string hint =
        steps.getHintText(step).empty() ? "" : LocalizationManager::trans(steps.getHintText(step), {}, true, "", "");
    if (!hint.empty()) hint = LocalizationManager::trans("MOB033") + ": " + hint;
    GameHelper::setTextModel(getGUIElement("questHintText"), hint);
    showPicture(getGUIElement("talkerPortrait"), steps.getNpcSpeaker(step), "graphics/quests/", 230);
    const std::vector<ObjectiveInstance>& objectives = quest->getObjectives();
    auto open = std::find_if(objectives.begin(), objectives.end(),
                             [](const ObjectiveInstance& objective) { return !objective.done; });
    _selectedObjective = open == objectives.end() ? 0 : int(open - objectives.begin());
    showObjectives(*quest);
}

void QuestScreenOld::selectNext() {
    std::string name = FakeQuestItemElement::getGiverName(*_core, _nextQuestId);
    GameHelper::setTextModel(getGUIElement("questTitle"), LocalizationManager::trans("GUI3273"));
    GameHelper::setTextModel(getGUIElement("questDesc"), LocalizationManager::trans("GUI3274", {name}));
    GameHelper::setTextModel(getGUIElement("questHintText"), "");
    getGUIElement("talkerPortrait")->setVisible(false);
    for (int i = 0; i < OBJECTIVES_CNT; ++i) getObjectiveCard(i)->setVisible(i == 0);
    GUIElement* row = getObjectiveCard(0)->getChildByName("objective");
    row->disposeChildren();
    row->addChild(QuestObjectiveElement::createUnknown(*_assetWrapper, LocalizationManager::trans("GUI3275", {name})));
    QuestsLoaderCSV& table = _core->getQuestManager()->getTable();
    bool isInCamp = FakeQuestItemElement::isNpcInCamp(*_core, table.getNpcId(_nextQuestId));
    showWay(table.getTakeInType(_nextQuestId) == "floor" ? "floor"
            : isInCamp                                   ? "camp"
                                                         : "city",
            table.getTakeInId(_nextQuestId));
    _assetWrapper->loadAssets();
}

/// It shows where it leads, and isn't there while the mine is locked.
void QuestScreenOld::showWay(const std::string& place, int id, const char* pageIcon) {
    static const std::map<std::string, const char*> ICONS = {{"floor", "ico_mine"},
                                                             {"camp", "ico_camp"},
                                                             {"city", "ico_museum"},
                                                             {"map", "ico_map"},
                                                             {"global_contract_popup", "ico_builder"},
                                                             {"cooking_popup", "ico_kitchen"},
                                                             {"crafting_popup", "ico_crafting"}};
    auto found = ICONS.find(place);
    const char* icon = found == ICONS.end() ? pageIcon : found->second;
    GUIElement* picture = getGUIElement("objectiveButtonIcon");
    picture->setVisible(icon);
    if (icon) picture->setSkin(GUISkinManager::getSkin(icon));
    bool isLocked = place == "floor" && id > 0 &&
                    _core->getMapManager()->isMineLocked3(_core->getReplacesManager()->getReplaceID(id));
    getGUIElement("objectiveButton")
        ->setVisible(!isLocked &&
                     (place != "city" || id > 0 || !_core->getQuestManager()->isQuestActive(_selectedQuestId)));
}

void QuestScreenOld::showObjectives(QuestDef& quest) {
    const std::vector<ObjectiveInstance>& objectives = quest.getObjectives();
    for (int i = 0; i < OBJECTIVES_CNT; ++i) {
        GUIElement* card = getObjectiveCard(i);
        card->setVisible(i < int(objectives.size()));
        card->setState(i == _selectedObjective ? "selected" : "default");
        card->getChildByName("objective")->disposeChildren();
        if (!card->isVisible()) continue;
        Ref<GUIElement> row =
            QuestObjectiveElement::create(*_core->getQuestManager(), *_assetWrapper, objectives[size_t(i)]);
        card->getChildByName("objective")->addChild(row);
    }
    if (_selectedObjective < int(objectives.size())) {
        const ObjectiveInstance& chosen = objectives[size_t(_selectedObjective)];
        QuestsStepsObjectivesLoaderCSV& table = _core->getQuestManager()->getTable().objectives();
        if (auto page = chosen.getPageToSee()) showWay("", 0, page->icon);
        else showWay(table.getLocationType(chosen.def_id), table.getLocationId(chosen.def_id));
    }
    _assetWrapper->loadAssets();
}

/// Those that are done lead nowhere.
void QuestScreenOld::selectObjective(int index) {
    Ref<QuestDef> quest = _core->getQuestManager()->getActiveQuest(_selectedQuestId);
    if (!quest || index >= int(quest->getObjectives().size()) || quest->getObjectives()[size_t(index)].done) return;
    _core->getSoundManager()->playSound("SND_BTN_2");
    _selectedObjective = index;
    showObjectives(*quest);
}

void QuestScreenOld::travel() {
    if (_nextQuestId && _selectedQuestId == _nextQuestId) return FakeQuestItemElement::goToGiver(*_core, _nextQuestId);
    Ref<QuestDef> quest = _core->getQuestManager()->getActiveQuest(_selectedQuestId);
    if (quest && _selectedObjective < int(quest->getObjectives().size()))
        _core->getQuestManager()->goToObjectiveLocation(quest, quest->getObjectives()[size_t(_selectedObjective)]);
}

int QuestScreenOld::getLength() const { return getGUIElement("quest_list")->getChildCount() * (CARD + GAP); }
int QuestScreenOld::getWindow() const { return int(getGUIElement("listBackground")->getFinalHeight()); }

void QuestScreenOld::drag(const GMouseInput& input) {
    if (getLength() > getWindow())
        DragController::initializeDrag(getGUIElement("quest_list"), 0, getLength(), 0, getWindow(),
                                       getCamera()->getViewport().zoom, int(input.contextY),
                                       DragController::DRAG_VERTICAL);
}

void QuestScreenOld::update_protected(double delta) {
    if ((_sinceRefresh += delta) < 1000) return;
    _sinceRefresh = 0;
    GUIElement* list = getGUIElement("quest_list");
    for (int i = 0; i < list->getChildCount(); ++i)
        if (int event = _core->getQuestManager()->getTable().getEventId(list->getChildAt(i)->userData.toInt()))
            GameHelper::setTextModel(
                list->getChildAt(i)->getChildByName("countdownText", true),
                LocalizationManager::formatTime(_core->getStoriesManager()->getStoryRemainingTime(event)));
}

void QuestScreenOld::hideStart() {
    QuestManager& quests = *_core->getQuestManager();
    quests.onQuestFinished.remove(bind(this, &QuestScreenOld::refreshQuests));
    quests.onObjectiveProgress.remove(bind(this, &QuestScreenOld::refreshQuests));
    for (const Ref<Button>& button : std::exchange(_buttons, {})) button->dispose();
    AbstractScreen::hideStart();
}
