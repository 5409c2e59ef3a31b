#include "game/story/quests/QuestScreen.h"
#include "base/Register.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/quests/EventQuestGroupElement.h"
#include "game/story/quests/QuestItemElement.h"
#include "game/story/quests/QuestManager.h"
#include "game/world/museum/RizavidManager.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <algorithm>
#include <cmath>
#include <utility>

static const Register<QuestScreen, AbstractScreen> registered("QuestScreen");

static constexpr int CARD = 660, GAP = 40;

std::string QuestScreen::getTopTitle() const { return LocalizationManager::trans("SHME50"); }
Ref<ScreenAssetWrapper> QuestScreen::getAssetWrapperInstance() {
    return make<ScreenAssetWrapper>(_core.get(), "QuestAssetWrapper");
}
IMurroCameraController* QuestScreen::getCamera() const { return _core->getUiCameraNew(); }
bool QuestScreen::handleSystemBackButton() { return _core->back(); }

void QuestScreen::initBeforeFirstShow_custom() {
    QuestManager* quests = _core->getQuestManager();
    quests->onQuestFinished.add(bind(this, &QuestScreen::refresh));
    quests->onStepStart.add(bind(this, &QuestScreen::refresh));
    quests->onObjectiveProgress.add(bind(this, &QuestScreen::refresh));
}

void QuestScreen::showStart() {
    setContent("assets/quests/quests_screen_prototype.xml");
    auto add = [this](const char* name, const Callback<>& click) {
        _buttons.push_back(Button::create(getGUIElement(name), click, _core));
    };
    add("btn_back", bind(this, [this] { _core->back(); }));
    add("main_quests_tab_button", bind(this, [this] { openTab(MAIN_QUEST_TAB); }));
    add("side_quests_tab_button", bind(this, [this] { openTab(SIDE_QUEST_TAB); }));
    add("event_quests_tab_button", bind(this, [this] { openTab(EVENT_QUEST_TAB); }));
    add("no_quests_action_button", bind(this, [this] {
            if (QuestManager::LAST_QUEST_SCREEN_TAB == EVENT_QUEST_TAB)
                return _core->showScreen(ScreenType::MAP_SHELVES, Dynamic::object());
            FakeQuestItemElement::goToGiver(*_core, FakeQuestItemElement::findSideQuest(*_core, true));
        }));
    getGUIElement("quests_window")->onMouseDown().add(bind(this, &QuestScreen::drag));
    GameHelper::setTextModel(getGUIElement("main_quests_tab_text"), LocalizationManager::transToUpperCase("GUI3569"));
    GameHelper::setTextModel(getGUIElement("side_quests_tab_text"), LocalizationManager::transToUpperCase("GUI3570"));
    GameHelper::setTextModel(getGUIElement("event_quests_tab_text"), LocalizationManager::transToUpperCase("GUI3571"));
    std::string tab = _data["force_open_tab"].toText();
    openTab(tab == SIDE_QUEST_TAB || tab == MAIN_QUEST_TAB || tab == EVENT_QUEST_TAB ? tab : MAIN_QUEST_TAB);
    showEnd();
}

void QuestScreen::fitScreen() {
    GUIElement* list = getGUIElement("quests_list");
    list->setAnchorX(DragController::keepInside(list->getAnchorX(), 0, getLength(), getWindow()));
}

void QuestScreen::openTab(const std::string& tab) {
    QuestManager::LAST_QUEST_SCREEN_TAB = tab;
    _data.set("force_open_tab", tab); // for who comes back from where it led him
    getGUIElement("quests_list")->setAnchorX(0);
    rebuild();
}

/// A quest that has ended is no news any more, nor is one whose card he sees.
void QuestScreen::showTabs() {
    std::set<std::string> withNews;
    for (const Ref<QuestDef>& quest : _core->getQuestManager()->getActiveQuests()) {
        if (isOnTab(*quest)) {
            _news.erase(quest->getDefId());
            _core->getQuestManager()->pageRead(quest->getDefId());
        } else if (_news.contains(quest->getDefId())) {
            withNews.insert(getTab(*quest));
        }
    }
    for (const auto& [name, button] : {std::pair(MAIN_QUEST_TAB, "main_quests_tab_button"),
                                       {SIDE_QUEST_TAB, "side_quests_tab_button"},
                                       {EVENT_QUEST_TAB, "event_quests_tab_button"}}) {
        GUIElement* tab = getGUIElement(button);
        tab->setState(QuestManager::LAST_QUEST_SCREEN_TAB == name ? "open" : "default");
        tab->getChildByName("news")->setVisible(withNews.contains(name));
    }
}

void QuestScreen::markNews(const QuestDef& quest) {
    _news.insert(quest.getDefId());
    if (isShown()) showTabs();
}

void QuestScreen::refresh() {
    if (!isShown() || std::exchange(_refreshing, true)) return;
    GTween::delay(0, bind(this, [this] {
                      _refreshing = false;
                      if (isShown()) rebuild(); // he may have left
                  }));
}

std::string QuestScreen::getTab(const QuestDef& quest) const {
    const QuestsLoaderCSV& table = _core->getQuestManager()->getTable();
    std::string type = table.getQuestType(quest.getDefId());
    if (type == QuestType::TECHNICAL) return "";
    if (table.getEventId(quest.getDefId())) return EVENT_QUEST_TAB;
    return type == QuestType::SIDE                                ? SIDE_QUEST_TAB
           : type == QuestType::MAIN || type == QuestType::FATHER ? MAIN_QUEST_TAB
                                                                  : "";
}

bool QuestScreen::isOnTab(const QuestDef& quest) const { return getTab(quest) == QuestManager::LAST_QUEST_SCREEN_TAB; }

QuestDef* QuestScreen::getSelectedQuest() const {
    for (const Ref<QuestDef>& quest : _core->getQuestManager()->getActiveQuests())
        if (isOnTab(*quest)) return quest;
    return nullptr;
}

QuestItemElement* QuestScreen::getCard(const QuestDef& quest) const {
    auto card = std::ranges::find_if(_cards, [&](const auto& each) { return each->getQuest() == &quest; });
    return card == _cards.end() ? nullptr : card->get();
}

/// How far the list has to move until that card is in view.
double QuestScreen::getWayTo(const QuestItemElement& card) const {
    const GUIElement* list = getGUIElement("quests_list");
    double place = list->getChildIndex(card.getElement()) * (CARD + GAP) + list->getAnchorX(),
           room = getGUIElement("quests_window")->getFinalWidth() - CARD;
    return std::clamp(place, 0.0, std::max(0.0, room)) - place;
}

void QuestScreen::scrollToQuest(const QuestDef& quest) {
    if (getTab(quest).empty()) return;
    if (!isOnTab(quest)) openTab(getTab(quest));
    GUIElement* list = getGUIElement("quests_list");
    if (QuestItemElement* card = getCard(quest)) list->setAnchorX(list->getAnchorX() + getWayTo(*card));
}

GUIElement* QuestScreen::getQuestSlideElement(const QuestDef& quest) const {
    QuestItemElement* card = getCard(quest);
    if (!card || std::abs(getWayTo(*card)) > CARD / 2.0) return nullptr;
    return card->checkIfInQuestLocation() ? getGUIElement("btn_back") : card->getGoToElement();
}

/// What can be done right where he is comes first.
void QuestScreen::rebuild() {
    _refreshing = false;
    showTabs();
    GUIElement* list = getGUIElement("quests_list");
    clearList();
    std::vector<Ref<QuestDef>> shown = _core->getQuestManager()->getActiveQuests();
    std::erase_if(shown, [this](const Ref<QuestDef>& quest) { return !isOnTab(*quest); });
    for (const Ref<QuestDef>& quest : shown)
        _cards.push_back(make<QuestItemElement>(_core.get(), _assetWrapper.get(), quest.get()));
    auto eventOf = [&](const Ref<QuestItemElement>& card) {
        return _core->getQuestManager()->getTable().getEventId(card->getQuest()->getDefId());
    };
    std::stable_sort(_cards.begin(), _cards.end(), [&](const auto& a, const auto& b) {
        return std::pair(eventOf(a), !a->checkIfInQuestLocation()) <
               std::pair(eventOf(b), !b->checkIfInQuestLocation());
    });
    // what comes next stands before what can't be done right here
    if (int next =
            QuestManager::LAST_QUEST_SCREEN_TAB == MAIN_QUEST_TAB ? _core->getQuestManager()->getNextMainQuest() : 0)
        _nextQuest = make<FakeQuestItemElement>(_core.get(), _assetWrapper.get(), next);
    auto addNext = [&] {
        if (_nextQuest && !_nextQuest->getElement()->getParent()) list->addChild(_nextQuest->getElement());
    };
    int event = 0;
    for (const Ref<QuestItemElement>& card : _cards) {
        if (!card->checkIfInQuestLocation()) addNext();
        if (std::exchange(event, eventOf(card)) != event) {
            _groups.push_back(make<EventQuestGroupElement>(_core.get(), _assetWrapper.get(), event));
            list->addChild(_groups.back()->getElement());
        }
        list->addChild(card->getElement());
    }
    addNext();
    showPantheon();
    showNoQuests(list->getChildCount() == 0);
    fitScreen(); // there may be fewer now
    _assetWrapper->loadAssets();
}

void QuestScreen::clearList() {
    for (const Ref<QuestItemElement>& card : std::exchange(_cards, {})) card->dispose();
    if (Ref<QuestItemElement> next = std::exchange(_nextQuest, nullptr)) next->dispose();
    _groups.clear();
    getGUIElement("quests_list")->disposeChildren();
}

/// Beside the main quests stands the god that they are for, and how far the player has come with him.
void QuestScreen::showPantheon() {
    std::vector<RizavidStruct> gods = _core->getGameManagers()->getRizavidManager()->getRizavid();
    auto god = std::find_if(gods.begin(), gods.end(), [](const RizavidStruct& each) { return each.isCurrent; });
    bool isShown = QuestManager::LAST_QUEST_SCREEN_TAB == MAIN_QUEST_TAB && god != gods.end();
    getGUIElement("pantheon")->setVisible(isShown);
    getGUIElement("quests_window")->setLeft(isShown ? 290 : 60);
    if (!isShown) return;
    std::vector<int> quests = _core->getQuestManager()->getGodQuests(*god);
    auto finished = std::count_if(quests.begin(), quests.end(),
                                  [this](int id) { return _core->getQuestManager()->isQuestFinished(id); });
    double share = quests.empty() ? 0 : double(finished) / double(quests.size());
    constexpr int MARGINS = 20;
    GUIElement* fill = getGUIElement("progress_bar_fill");
    fill->setVisible(finished > 0);
    fill->setPreferredHeight(
        std::floor((getGUIElement("progress_bar_holder")->getPreferredHeight() - MARGINS) * share));
    GameHelper::setTextModel(getGUIElement("progress_bar_percentage"), LanguageFormat::percent(int(share * 100)));
    GameHelper::setTextModel(getGUIElement("progress_bar_objective_name"), god->localizedName);
    std::string region =
        _core->getLoadersManager()->getRegionsLoader()->getName(_core->getDataManager()->getLastRegion());
    AssetSkin::show(
        getGUIElement("objective_icon"),
        _assetWrapper->createAsset(god->getBadgeAssetState(), false, AssetManager::PATH_GRAPHICS_GODS + region + "/"),
        120);
}

// An empty page says what the player can do instead

void QuestScreen::showNoQuests(bool value) {
    for (const char* part : {"no_quests_title", "no_quests_description"}) getGUIElement(part)->setVisible(value);
    getGUIElement("no_quests_action_button")->setVisible(false);
    if (!value) return;
    const char *title = "GUI3357", *description = "GUI3572";
    // later on there are events that can be begun at any time
    if (QuestManager::LAST_QUEST_SCREEN_TAB == EVENT_QUEST_TAB) {
        StoriesManager& stories = *_core->getStoriesManager();
        bool isOneOn = std::ranges::any_of(stories.getStoryInstances(),
                                           [&](const StoryDef* story) { return stories.isStoryActiveByDef(story); });
        const StoriesListData onMap = stories.getStoriesIds(); // one can be begun beside another that is on
        bool isOneLeft = !onMap._premium_inactive_bought.empty() || !onMap._premium_inactive_not_bought.empty();
        bool canBegin = isOneLeft && stories.canShowPremiumStory();
        title = "GUI3573";
        description = canBegin ? "GUI3697" : isOneOn ? "JRN002" : "MOB137";
        getGUIElement("no_quests_action_button")->setVisible(canBegin);
    } else if (QuestManager::LAST_QUEST_SCREEN_TAB == SIDE_QUEST_TAB) {
        if (int waiting = FakeQuestItemElement::findSideQuest(*_core, true)) {
            title = "GUI3577";
            description = FakeQuestItemElement::findNearGiver(*_core, waiting) == "city" ? "GUI3578" : "GUI3641";
            getGUIElement("no_quests_action_button")->setVisible(true);
        } else {
            bool isOneAhead = FakeQuestItemElement::findSideQuest(*_core, false);
            title = isOneAhead ? "MOB320" : "GUI3357";
            description = isOneAhead ? "JRN001" : "GUI3576";
        }
    }
    GameHelper::setTextModel(getGUIElement("no_quests_title"), LocalizationManager::transToUpperCase(title));
    GameHelper::setTextModel(getGUIElement("no_quests_description"), LocalizationManager::trans(description));
    GameHelper::setTextModel(getGUIElement("no_quests_action_button_text"),
                             LocalizationManager::transToUpperCase("GUI3562"));
}

void QuestScreen::update_protected(double) {
    for (const Ref<EventQuestGroupElement>& group : _groups) group->refreshDuration();
    for (const Ref<QuestItemElement>& card : _cards) card->checkLocationAvailability();
}

int QuestScreen::getLength() const { return int(getGUIElement("quests_list")->getFinalWidth()) + GAP; }
int QuestScreen::getWindow() const { return int(getGUIElement("quests_window")->getFinalWidth()); }

void QuestScreen::drag(const GMouseInput& input) {
    DragController::initializeDrag(getGUIElement("quests_list"), 0, getLength(), 0, getWindow(),
                                   getCamera()->getViewport().zoom, int(input.contextX));
}

void QuestScreen::hideStart() {
    clearList();
    for (const Ref<Button>& button : std::exchange(_buttons, {})) button->dispose();
    AbstractScreen::hideStart();
}
