#include "game/quests/QuestScreen.h"
#include "base/Register.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/assets/AssetSkin.h"
#include "game/assets/BitmapAsset.h"
#include "game/assets/ScreenAssetWrapper.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/events/StoriesManager.h"
#include "game/localization/LocalizationManager.h"
#include "game/quests/EventQuestGroupElement.h"
#include "game/quests/QuestManager.h"
#include "game/quests/QuestObjectiveElement.h"
#include "game/rewards/PopupRewardItemElement.h"
#include "game/utils/ButtonBase.h"
#include "game/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <algorithm>
#include <utility>

static const Register<QuestScreen, AbstractScreen> registered("QuestScreen");

static constexpr int CARD = 660, GAP = 40;

std::string QuestScreen::getTopTitle() const { return LocalizationManager::trans("SHME50"); }
Ref<ScreenAssetWrapper> QuestScreen::getAssetWrapperInstance() { return make<ScreenAssetWrapper>(_core.get(), "QuestAssetWrapper"); }
IMurroCameraController* QuestScreen::getCamera() const { return _core->getUiCameraNew(); }
bool QuestScreen::handleSystemBackButton() { return _core->back(); }

void QuestScreen::initBeforeFirstShow_custom() {
    setContent("assets/quests/quests_screen_prototype.xml");
    auto add = [this](const char* name, const Callback<>& click) { _buttons.push_back(Button::create(getGUIElement(name), click, _core)); };
    add("btn_back", bind(this, [this] { _core->back(); }));
    add("main_quests_tab_button", bind(this, [this] { openTab(MAIN_QUEST_TAB); }));
    add("side_quests_tab_button", bind(this, [this] { openTab(SIDE_QUEST_TAB); }));
    add("event_quests_tab_button", bind(this, [this] { openTab(EVENT_QUEST_TAB); }));
    getGUIElement("quests_window")->onMouseDown().add(bind(this, &QuestScreen::drag));
    QuestManager* quests = _core->getQuestManager();
    quests->onQuestFinished.add(bind(this, &QuestScreen::refresh));
    quests->onStepStart.add(bind(this, &QuestScreen::refresh));
    quests->onObjectiveProgress.add(bind(this, &QuestScreen::refresh));
}

void QuestScreen::showStart() {
    GameHelper::setTextModel(getGUIElement("main_quests_tab_text"), LocalizationManager::transToUpperCase("GUI3569"));
    GameHelper::setTextModel(getGUIElement("side_quests_tab_text"), LocalizationManager::transToUpperCase("GUI3570"));
    GameHelper::setTextModel(getGUIElement("event_quests_tab_text"), LocalizationManager::transToUpperCase("GUI3571"));
    std::string tab = _data["force_open_tab"].toText();
    openTab(tab == SIDE_QUEST_TAB || tab == MAIN_QUEST_TAB || tab == EVENT_QUEST_TAB ? tab : QuestManager::LAST_QUEST_SCREEN_TAB);
    showEnd();
}

void QuestScreen::openTab(const std::string& tab) {
    QuestManager::LAST_QUEST_SCREEN_TAB = tab;
    for (const auto& [name, button] : {std::pair(MAIN_QUEST_TAB, "main_quests_tab_button"), {SIDE_QUEST_TAB, "side_quests_tab_button"}, {EVENT_QUEST_TAB, "event_quests_tab_button"}})
        getGUIElement(button)->setState(tab == name ? "open" : "default");
    // Later on there are events that can be begun at any time.
    const char* none = tab != EVENT_QUEST_TAB ? "QST001" : _core->getStoriesManager()->canShowPremiumStory() ? "GUI3697" : "MOB137";
    GameHelper::setTextModel(getGUIElement("no_quests"), LocalizationManager::trans(none));
    getGUIElement("quests_list")->setAnchorX(0);
    rebuild();
}

void QuestScreen::refresh() {
    if (!isShown() || std::exchange(_refreshing, true)) return;
    GTween::delay(0, bind(this, &QuestScreen::rebuild));
}

bool QuestScreen::isOnTab(const QuestDef& quest) const {
    std::string type = _core->getQuestManager()->getTable().getQuestType(quest.getDefId());
    if (_core->getQuestManager()->getTable().getEventId(quest.getDefId())) return QuestManager::LAST_QUEST_SCREEN_TAB == EVENT_QUEST_TAB && type != QuestType::TECHNICAL;
    return QuestManager::LAST_QUEST_SCREEN_TAB == MAIN_QUEST_TAB ? type == QuestType::MAIN || type == QuestType::FATHER : QuestManager::LAST_QUEST_SCREEN_TAB == SIDE_QUEST_TAB && type == QuestType::SIDE;
}

QuestDef* QuestScreen::getSelectedQuest() const {
    for (const Ref<QuestDef>& quest : _core->getQuestManager()->getActiveQuests())
        if (isOnTab(*quest)) return quest;
    return nullptr;
}

void QuestScreen::rebuild() {
    _refreshing = false;
    GUIElement* list = getGUIElement("quests_list");
    for (const Ref<Button>& button : std::exchange(_cardButtons, {})) button->dispose();
    list->disposeChildren();
    _groups.clear();
    std::vector<Ref<QuestDef>> shown = _core->getQuestManager()->getActiveQuests();
    std::erase_if(shown, [this](const Ref<QuestDef>& quest) { return !isOnTab(*quest); });
    auto eventOf = [this](const Ref<QuestDef>& quest) { return _core->getQuestManager()->getTable().getEventId(quest->getDefId()); };
    std::stable_sort(shown.begin(), shown.end(), [&](const auto& a, const auto& b) { return eventOf(a) < eventOf(b); });
    int event = 0;
    for (const Ref<QuestDef>& quest : shown) {
        if (std::exchange(event, eventOf(quest)) != event) {
            _groups.push_back(make<EventQuestGroupElement>(_core.get(), _assetWrapper.get(), event));
            list->addChild(_groups.back()->getElement());
        }
        list->addChild(createCard(*quest));
    }
    getGUIElement("no_quests")->setVisible(list->getChildCount() == 0);
    _assetWrapper->loadAssets();
}

Ref<GUIElement> QuestScreen::createCard(QuestDef& quest) {
    QuestManager& quests = *_core->getQuestManager();
    QuestsStepsLoaderCSV& steps = quests.getTable().steps();
    Ref<GUIElement> card = _assetWrapper->createGUIElement("assets/quests/quest_item_prototype.xml");
    auto text = [&](const char* name, const std::string& value) { GameHelper::setTextModel(card->getChildByName(name, true), value); };
    card->setName("quest_" + std::to_string(quest.getDefId()));
    text("quest_name", quests.getHeading(quest.getDefId()));
    text("quest_text", LocalizationManager::trans(steps.getDescriptionText(quest.getStepDefId())));
    text("action_button_text", LocalizationManager::transToUpperCase("GUI3562"));
    std::string speaker = steps.getNpcSpeaker(quest.getStepDefId());
    GUIElement* picture = card->getChildByName("quest_giver_asset", true);
    if (auto* skin = speaker.empty() ? nullptr : dynamic_cast<AssetSkin*>(picture->getSkin())) skin->attachAsset(_assetWrapper->createAsset(speaker, false, "graphics/quests/"), 130);
    else picture->setSkin(GUISkinManager::getSkin("letter_icon"));
    for (const ObjectiveInstance& objective : quest.getObjectives())
        card->getChildByName("quest_objectives", true)->addChild(QuestObjectiveElement::create(quests, *_assetWrapper, objective));
    for (const ItemDef& reward : quests.getTable().getRewards(quest.getDefId(), _core->getStoriesManager()->getSegmentedRegionId(quests.getTable().getEventId(quest.getDefId())))) {
        Ref<PopupRewardItemElement> tile = make<PopupRewardItemElement>(reward, false);
        tile->setupReward(*_core->getLoadersManager(), *_assetWrapper);
        card->getChildByName("quest_rewards", true)->addChild(tile->getElement());
    }
    Ref<QuestDef> held = &quest;
    _cardButtons.push_back(Button::create(card->getChildByName("do_quest_action_button", true), bind(this, [this, held] { _core->getQuestManager()->goToQuestLocation(held); }), _core));
    return card;
}

void QuestScreen::update_protected(double) {
    for (const Ref<EventQuestGroupElement>& group : _groups) group->refreshDuration();
}

void QuestScreen::drag(const GMouseInput& input) {
    GUIElement* list = getGUIElement("quests_list");
    int length = list->getChildCount() * (CARD + GAP), window = int(getGUIElement("quests_window")->getFinalWidth());
    if (length > window) DragController::initializeDrag(list, 0, length, 0, window, getCamera()->getViewport().zoom, int(input.contextX));
}

void QuestScreen::hideStart() {
    for (const Ref<Button>& button : std::exchange(_cardButtons, {})) button->dispose();
    getGUIElement("quests_list")->disposeChildren();
    AbstractScreen::hideStart();
}
