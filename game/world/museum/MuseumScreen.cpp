#include "game/world/museum/MuseumScreen.h"
#include "base/Lists.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/RizavidLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TreasuresLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/media/spines/SpineManager.h"
#include "game/media/spines/SpineSkin.h"
#include "game/player/inventory/TreasureManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/museum/AchievementManager.h"
#include "game/world/museum/MuseumPopups.h"
#include "game/world/museum/RizavidManager.h"
#include "game/world/museum/RizavidSpine.h"
#include <algorithm>
#include <functional>

static const Register<MuseumScreen, CardsScreen> registered("MuseumScreen");

static GUIElement* part(const GUIElement* card, const char* name) { return card->getChildByName(name, true); }

Ref<ScreenAssetWrapper> MuseumScreen::getAssetWrapperInstance() {
    return make<ScreenAssetWrapper>(_core, "MuseumAssetWrapper");
}
std::string MuseumScreen::getTopTitle() const { return LocalizationManager::trans("MOB121"); }

void MuseumScreen::initBeforeFirstShow_custom() {
    CardsScreen::initBeforeFirstShow_custom();
    _core->getAchievementManager()->onAchievementConfirmed.add(bind(this, [this](int) { filterItems(); }));
    _core->getTreasureManager()->onTreasureConfirmed.add(bind(this, [this](int) { filterItems(); }));
}

void MuseumScreen::showStart() {
    _selectedTablet = 0;
    const std::vector<std::string> tabs = {ACHIEVEMENTS, TREASURES, TABLETS};
    std::string wanted = _data["activeTab"].toText();
    if (!contains(tabs, wanted))
        wanted = _core->getTreasureManager()->isWaitingConfirmation() ? TREASURES : ACHIEVEMENTS;
    showCards("assets/museum/museum_prototype.xml", tabs, wanted);
    _core->getSoundManager()->playSound(SoundManager::SND_MUSEUM_ENTER);
}

/// First what is always there, then what belongs to events: the one that began last before all others.
static void sortByEventActivation(std::vector<int>& ids, const StoriesManager& stories,
                                  const std::function<int(int)>& getEvent) {
    auto when = [&](int id) {
        const StoryDef* story = stories.getStoryDef(getEvent(id));
        return std::pair(story ? story->getStarted() : 0, getEvent(id));
    };
    auto events = std::stable_partition(ids.begin(), ids.end(), [&](int id) { return !getEvent(id); });
    std::stable_sort(events, ids.end(), [&](int a, int b) { return when(a) > when(b); });
}

int MuseumScreen::listItems() {
    _ids.clear();
    const StoriesManager& stories = *_core->getStoriesManager();
    LoadersManager& tables = *_core->getLoadersManager();
    if (getActiveTab() == TREASURES) {
        for (const auto& [id, treasure] : _core->getTreasureManager()->getItems())
            if (id > 0 && !tables.getCollectionsLoader()->getHide(id)) _ids.push_back(id);
        sortByEventActivation(_ids, stories, [&](int id) { return tables.getCollectionsLoader()->getEventId(id); });
    } else if (getActiveTab() == TABLETS) {
        for (const RizavidStruct& god : _core->getGameManagers()->getRizavidManager()->getRizavid()) {
            _ids.push_back(god.id);
            if (god.isCurrent && !_selectedTablet) _selectedTablet = god.id;
            _core->getGameManagers()->getRizavidManager()->loadStatue(god.id);
        }
        _core->getSpineManager()->batchLoad();
    } else {
        for (const auto& [id, achievement] : _core->getAchievementManager()->getItems())
            if (id > 0 && (!tables.getAchievementsLoader()->getHide(id) || Session::isTester())) _ids.push_back(id);
        sortByEventActivation(_ids, stories, [&](int id) { return tables.getAchievementsLoader()->getEventId(id); });
    }
    return int(_ids.size());
}

bool MuseumScreen::isWaiting(int id) const {
    if (getActiveTab() == TABLETS) return false;
    if (getActiveTab() == TREASURES) return !_core->getTreasureManager()->getTreasure(id)->isConfirmed();
    return !_core->getAchievementManager()->getAchievement(id)->isConfirmed();
}

/// The first reward that waits is in sight.
void MuseumScreen::tabShown() {
    auto first = std::find_if(_ids.begin(), _ids.end(), [this](int id) { return isWaiting(id); });
    if (first != _ids.end() && !getCard([&](int item) { return _ids[size_t(item)] == *first; }))
        scrollToItem(int(first - _ids.begin()));
}

std::string MuseumScreen::getCardPrototype(int) const {
    return std::string("assets/museum/museum_") +
           (getActiveTab() == TABLETS     ? "tablet"
            : getActiveTab() == TREASURES ? "treasure"
                                          : "achievement") +
           "_card_prototype.xml";
}

void MuseumScreen::initCard(Card& card) {
    if (GUIElement* note = part(card.element, "rewardNote")) // it moves up and down, to be seen
        GTween::create(note, 0.8)->name("start")->by("anchorY", -30)->next(0.8)->by("anchorY", 30)->repeat("start");
    addButton(card, "button", [this](Card& tapped) {
        int id = _ids[size_t(tapped.item)];
        if (getActiveTab() == TABLETS) {
            _selectedTablet = id;
            return invalidate(false);
        }
        if (isWaiting(id)) _core->getSoundManager()->playSound(SoundManager::SND_MUSEUM_ACHIEVEMENT);
        if (getActiveTab() == TREASURES)
            _core->getPopupManager()->showDialog<MuseumTreasurePopup>(Dynamic::object({{"id", id}}));
        else _core->getPopupManager()->showDialog<MuseumAchievementPopup>(Dynamic::object({{"id", id}}));
    });
}

void MuseumScreen::fillCard(Card& card, bool loadAsset) {
    int id = _ids[size_t(card.item)];
    if (getActiveTab() == TABLETS) return refreshTabletCard(card, id);
    if (getActiveTab() == TREASURES) refreshTreasureCard(card, id, loadAsset);
    else refreshAchievementCard(card, id, loadAsset);
    part(card.element, "rewardNote")->setVisible(isWaiting(id));
}

void MuseumScreen::refreshTreasureCard(Card& card, int id, bool loadAsset) {
    TreasuresLoaderCSV* table = _core->getLoadersManager()->getCollectionsLoader();
    const TreasureDef& treasure = *_core->getTreasureManager()->getTreasure(id);
    bool isWhole = treasure.isCompleted();
    bool isUnknown = !isWhole && treasure.getPieces() < 1;
    card.element->setState("default"); // a card is used again, and states add up
    if (isWhole || isUnknown) card.element->setState(isWhole ? "completed" : "zero");
    showImage(card, table->getMobileAsset(id), 220, loadAsset);
    GUISkin* image = part(card.element, "image")->getSkin(); // a shadow of what it will be
    image->setRed(isWhole);
    image->setGreen(isWhole);
    image->setBlue(isWhole);
    image->setAlpha(isWhole ? 1 : 0.3);
    GameHelper::setTextModel(
        part(card.element, "title"),
        GameHelper::reduceText(LocalizationManager::trans(table->getNameLoc(id)), isWhole ? 36 : 18));
    std::string amount = std::to_string(treasure.getPieces()) + "/" + std::to_string(treasure.getMaxPieces());
    GameHelper::setTextModel(part(card.element, "amount"), isWhole || isUnknown ? "" : amount);
}

void MuseumScreen::refreshAchievementCard(Card& card, int id, bool loadAsset) {
    AchievementsLoaderCSV* table = _core->getLoadersManager()->getAchievementsLoader();
    const AchievementDef& achievement = *_core->getAchievementManager()->getAchievement(id);
    std::string type = table->getType(id);
    bool isThing = type == ItemType::MATERIAL || type == ItemType::TOKEN || type == ItemType::USABLE,
         isDone = achievement.isCompleted() && achievement.isConfirmed();
    showImage(card,
              isThing && table->getObjectId(id)
                  ? _core->getLoadersManager()->getObjectMobileAsset(table->getObjectId(id), type)
                  : table->getMobileAsset(id),
              170, loadAsset);
    card.element->setState(isDone ? "completed" : "default");
    GameHelper::setTextModel(part(card.element, "title"), LocalizationManager::trans(table->getNameLoc(id)));
    GameHelper::setTextModel(part(card.element, "level"), std::to_string(achievement.getLevel()));
    GameHelper::setTextModel(
        part(card.element, "progress"),
        GameHelper::formatNumber(std::min(achievement.getProgress(), achievement.getMaxProgress())) + "/" +
            GameHelper::formatNumber(achievement.getMaxProgress()));
    double room = part(card.element, "progressBg")->getPreferredWidth() - 12,
           share = achievement.getMaxProgress() ? double(achievement.getProgress()) / achievement.getMaxProgress() : 1;
    part(card.element, "progressBar")->setPreferredWidth(std::min(share, 1.0) * room);
}

/// The chosen one stands out: at first the god whose quests are under way.
void MuseumScreen::refreshTabletCard(Card& card, int id) {
    RizavidLoaderCSV& table = *_core->getLoadersManager()->getRizavidLoader();
    constexpr double SMALLER = 1.15 / 1.3;
    double size = id == _selectedTablet ? 1 : SMALLER;
    card.element->setState(id == _selectedTablet ? "completed" : "default");
    GameHelper::setTextModel(part(card.element, "title"), LocalizationManager::trans(table.getNameLoc(id)));
    GameHelper::setTextModel(part(card.element, "desc"), LocalizationManager::trans(table.getMobileDesc(id)));
    GUIElement* holder = part(card.element, "spine");
    Ref<RizavidSpine> statue = _core->getSpineManager()->getSpineInstance<RizavidSpine>(
        "tablet" + std::to_string(id), Dynamic::object({{"rizavid_def_id", id}}));
    if (!statue) return;
    statue->setCurrentState(table, *_core->getInventoryManager());
    Ref<SpineSkin> skin = make<SpineSkin>();
    skin->setPreferred(holder->getPreferredWidth() * size, holder->getPreferredHeight() * size);
    skin->setAlign(GUIAlignType::BOTTOM_CENTER);
    skin->attachSpine(statue);
    holder->setSkin(skin);
}
