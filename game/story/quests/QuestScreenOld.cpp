#include "game/story/quests/QuestScreenOld.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/quests/QuestObjectiveElement.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <algorithm>

static const Register<QuestScreenOld, AbstractScreen> registered("QuestScreenOld");

constexpr int CARD = 300, GAP = 24, OBJECTIVES_CNT = 4;     // as in the prototype

std::string QuestScreenOld::getTopTitle() const { return LocalizationManager::trans("SHME50"); }
Ref<ScreenAssetWrapper> QuestScreenOld::getAssetWrapperInstance() {
    return make<ScreenAssetWrapper>(_core.get(), "QuestAssetWrapper");
}
IMurroCameraController* QuestScreenOld::getCamera() const { return _core->getUiCameraNew(); }
bool QuestScreenOld::handleSystemBackButton() { return _core->back(); }

GUIElement* QuestScreenOld::getObjectiveCard(int index) const {
    return getGUIElement("objectiveCard" + std::to_string(index));
}

void QuestScreenOld::initBeforeFirstShow_custom() {
    setContent("assets/quests/quests_screen_old_prototype.xml");
    auto add = [this](const char* name, const Callback<>& click) {
        _buttons.push_back(Button::create(getGUIElement(name), click, _core));
    };
    add("btn_back", bind(this, [this] {
            if (!DragController::isDragging()) _core->back();
        }));
    add("objectiveButton", bind(this, &QuestScreenOld::travel));
    for (int i = 0; i < OBJECTIVES_CNT; ++i)
        getObjectiveCard(i)->onMouseUp().add(bind(this, [this, i](const GMouseInput&) { selectObjective(i); }));
    getGUIElement("listBackground")->onMouseDown().add(bind(this, &QuestScreenOld::drag));
}

void QuestScreenOld::showStart() {
    QuestManager& quests = *_core->getQuestManager();
    quests.onQuestFinished.add(bind(this, &QuestScreenOld::refreshQuests));
    quests.onObjectiveProgress.add(bind(this, &QuestScreenOld::refreshQuests));
    getGUIElement("quest_list")->setAnchorY(0);
    refreshQuests();
    showEnd();
}

void QuestScreenOld::refreshQuests() {
    getGUIElement("quest_list")->disposeChildren();
    std::vector<Ref<QuestDef>> shown = _core->getQuestManager()->getActiveQuests();
    std::erase_if(
        shown, [this](const Ref<QuestDef>& quest) { return _core->getQuestManager()->isTechQuest(quest->getDefId()); });
    for (const Ref<QuestDef>& quest : shown) addCard(*quest);
    bool isThere = std::any_of(shown.begin(), shown.end(),
                               [this](const Ref<QuestDef>& quest) { return quest->getDefId() == _selectedQuestId; });
    getGUIElement("questDetail")->setState(shown.empty() ? "noquest" : "default");
    getGUIElement("no_quests_text")->setModel(shown.empty() ? LocalizationManager::trans("GUI3572") : "");
    if (!shown.empty()) select(isThere ? _selectedQuestId : shown.front()->getDefId());
}

GUIElement* QuestScreenOld::scrollToQuest(const QuestDef& quest) {
    if (_selectedQuestId == quest.getDefId()) return getGUIElement("objectiveButton");
    GUIElement* list = getGUIElement("quest_list");
    for (int i = 0; i < list->getChildCount(); ++i) {
        if (list->getChildAt(i)->userData.toInt() != quest.getDefId()) continue;
        double room = getGUIElement("listBackground")->getFinalHeight() - CARD, place = i * (CARD + GAP);
        if (place + list->getAnchorY() < 0 || place + list->getAnchorY() > room)
            list->setAnchorY(std::min(0.0, room - place));
        return list->getChildAt(i);
    }
    return nullptr;
}

void QuestScreenOld::addCard(QuestDef& quest) {
    Ref<GUIElement> card = _assetWrapper->createGUIElement("assets/quests/quest_card_old_prototype.xml");
    QuestsLoaderCSV& table = _core->getQuestManager()->getTable();
    int id = quest.getDefId(), event = table.getEventId(id);
    card->userData = id;
    showPicture(card->getChildByName("image", true), table.steps().getNpcSpeaker(quest.getStepDefId()),
                "graphics/quests/", 170);
    GameHelper::setTextModel(card->getChildByName("title", true), _core->getQuestManager()->getHeading(id));
    GameHelper::setTextModel(
        card->getChildByName("countdownText", true),
        event ? LocalizationManager::formatTime(_core->getStoriesManager()->getStoryRemainingTime(event)) : "");
    card->onMouseUp().add(bind(this, [this, id](const GMouseInput&) {
        if (DragController::isDragging()) return;
        _core->getSoundManager()->playSound("SND_BTN_2");
        select(id);
    }));
    getGUIElement("quest_list")->addChild(card);
}

void QuestScreenOld::showPicture(GUIElement* element, const std::string& name, const char* folder, double width) {
    auto* skin = dynamic_cast<AssetSkin*>(element->getSkin());
    element->setVisible(!name.empty());
    if (skin && !name.empty()) skin->attachAsset(_assetWrapper->createAsset(name, false, folder), width);
}

void QuestScreenOld::select(int questId) {
    QuestManager& quests = *_core->getQuestManager();
    Ref<QuestDef> quest = quests.getActiveQuest(questId);
    if (!quest) return;
    _selectedQuestId = questId;
    GUIElement* list = getGUIElement("quest_list");
    for (int i = 0; i < list->getChildCount(); ++i)
        list->getChildAt(i)->setState(list->getChildAt(i)->userData.toInt() == questId ? "selected" : "default");
    QuestsStepsLoaderCSV& steps = quests.getTable().steps();
    int step = quest->getStepDefId();
    GameHelper::setTextModel(getGUIElement("questTitle"), quests.getHeading(questId));
    GameHelper::setTextModel(getGUIElement("questDesc"), LocalizationManager::trans(steps.getDescriptionText(step)));
    // not every step has one
    std::string hint =
        steps.getHintText(step).empty() ? "" : LocalizationManager::trans(steps.getHintText(step), {}, true, "", "");
    GameHelper::setTextModel(getGUIElement("questHintText"), hint);
    showPicture(getGUIElement("talkerPortrait"), steps.getNpcSpeaker(step), "graphics/quests/", 230);
    const std::vector<ObjectiveInstance>& objectives = quest->getObjectives();
    auto open = std::find_if(objectives.begin(), objectives.end(),
                             [](const ObjectiveInstance& objective) { return !objective.done; });
    _selectedObjective = open == objectives.end() ? 0 : int(open - objectives.begin());
    showObjectives(*quest);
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
    Ref<QuestDef> quest = _core->getQuestManager()->getActiveQuest(_selectedQuestId);
    if (quest && _selectedObjective < int(quest->getObjectives().size()))
        _core->getQuestManager()->goToObjectiveLocation(quest, quest->getObjectives()[size_t(_selectedObjective)]);
}

void QuestScreenOld::drag(const GMouseInput& input) {
    GUIElement* list = getGUIElement("quest_list");
    int length = list->getChildCount() * (CARD + GAP), window = int(getGUIElement("listBackground")->getFinalHeight());
    if (length > window)
        DragController::initializeDrag(list, 0, length, 0, window, getCamera()->getViewport().zoom, int(input.contextY),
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
    getGUIElement("quest_list")->disposeChildren();
    AbstractScreen::hideStart();
}
