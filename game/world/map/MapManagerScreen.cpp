#include "game/world/map/MapManagerScreen.h"
#include "base/Register.h"
#include "base/Text.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/storage/ResourceId.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/assets/ScrollAssetsCache.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/unlocks/MineGuest.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/CalendarChanged.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/map/MapManager.h"
#include "game/world/map/ShelfCard.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <algorithm>

static const Register<MapManagerScreen, AbstractScreen> registered("MapManagerScreen", [](auto& c) {
    c.method("scrollMouseDown_handler", &MapManagerScreen::scrollMouseDown_handler);
});

static constexpr int CARD = 560, EDGE = 50, SIDE_PAGES = 100; // from this order on

AtlasLoaderCSV& MapManagerScreen::table() const { return *_core->getLoadersManager()->getAtlasLoader(); }
std::string MapManagerScreen::getTopTitle() const { return LocalizationManager::trans("MOB011"); }
Ref<ScreenAssetWrapper> MapManagerScreen::getAssetWrapperInstance() {
    return make<ScreenAssetWrapper>(_core.get(), "MapManagerAssetWrapper", ResourceId::MAP_MANAGER);
}

void MapManagerScreen::setup(Core* core) {
    AbstractScreen::setup(core);
    core->getEventAggregator()->Register<CalendarChanged>(
        bind(this, [this](const CalendarChanged&) { refreshShelves(); }));
}

void MapManagerScreen::showStart() {
    setContent("assets/map_manager/map_manager_prototype.xml");
    _btnBack = Button::create(getGUIElement("btn_back"), bind(this, [this] { handleSystemBackButton(); }), _core);
    _maps = getMaps();
    auto wanted = std::find(_maps.begin(), _maps.end(), readInt(_data["scrollToMapId"]));
    bool isWanted = wanted != _maps.end();
    int first = isWanted ? int(wanted - _maps.begin()) : std::max(0, 2 * _core->getDataManager()->getLastRegion() - 2);
    createShelf(_mapShelf, "topScroll", int(_maps.size()), first, isWanted || _data.has("scrollToEventId"),
                bind(this, &MapManagerScreen::mapMouseUp));

    _stories = getStories();
    auto story = std::find(_stories.begin(), _stories.end(), readInt(_data["scrollToEventId"]));
    createShelf(_storyShelf, "bottomScroll", int(_stories.size()),
                story == _stories.end() ? 0 : int(story - _stories.begin()), true,
                bind(this, &MapManagerScreen::storyMouseUp));
    getGUIElement("hint_text")->setModel(LocalizationManager::trans("MAP001"));
    _assetWrapper->loadAssets();
    showEnd();
}

void MapManagerScreen::fitScreen() {
    const GViewport& view = getCamera()->getViewport();
    double edge = view.screenLeft + GameHelper::getNotchOffset(*_core);
    getGUIElement("btn_back")->setAnchorX(edge + 40);
    for (const char* name : {"topScroll", "bottomScroll"}) getGUIElement(name)->getParent()->setAnchorX(edge + EDGE);
    showMoreEvents();
    constexpr double LAND = 2640, HIGH = 1536; // covers all but the widest and the highest windows
    double width = std::max({LAND, view.getVisibleWidth(), view.getVisibleHeight() * LAND / HIGH});
    AssetSkin::show(getGUIElement("land"), _assetWrapper->createAsset("map_bg_home", false, "graphics/map/"), width,
                    getGUIElement("bare_land"));
    _assetWrapper->loadAssets();
    auto renew = [this](Shelf& shelf, const char* parent, size_t count, void (MapManagerScreen::*click)(int)) {
        double place = getGUIElement(parent)->getAnchorX();
        if (int(shelf.cards.size()) != getRoom()) createShelf(shelf, parent, int(count), 0, true, bind(this, click));
        shelf.slide->setPlace(place, getWindow());
    };
    renew(_mapShelf, "topScroll", _maps.size(), &MapManagerScreen::mapMouseUp);
    renew(_storyShelf, "bottomScroll", _stories.size(), &MapManagerScreen::storyMouseUp);
}

/// An empty shelf says so, and beside a single event stands that others will come.
void MapManagerScreen::showMoreEvents() {
    GUIElement* line = getGUIElement("more_events");
    line->setVisible(_stories.size() < 2);
    line->setModel(LocalizationManager::trans(_stories.empty() ? "MOB137" : "MAP003"));
    line->setLeft(_stories.empty() ? 0 : getGUIElement("events")->getAnchorX() + CARD);
}

/// The pages of the regions that the player has reached, then the side pages, then the regions ahead.
std::vector<int> MapManagerScreen::getMaps() const {
    std::vector<int> maps;
    int region = _core->getDataManager()->getLastRegion();
    for (int id : table().getKeys())
        if (id > 0 && table().getFilter(id) != "tutorial") maps.push_back(id);
    auto rank = [&](int id) {
        int order = table().getOrderId(id);
        return std::pair(order >= SIDE_PAGES ? 1 : table().getRegionId(id) > region ? 2 : 0, order);
    };
    std::stable_sort(maps.begin(), maps.end(), [&](int a, int b) { return rank(a) < rank(b); });
    ITutorialLocations* tutorial = ITutorialLocations::instance;
    if (tutorial && tutorial->getTutorialAtlasId() > 0) maps.insert(maps.begin(), tutorial->getTutorialAtlasId());
    return maps;
}

/// A page full of padlocks isn't worth a look.
bool MapManagerScreen::hasOpenMine(int mapId) const {
    MapManager& map = *_core->getMapManager();
    return std::ranges::any_of(
        map.getLocations(table().getRegionId(mapId), table().getFilter(mapId), nullptr, ITutorialLocations::instance),
        [&map](const MapLocation* mine) { return mine && !map.isMineLocked3(mine->def_id); });
}

bool MapManagerScreen::isLocked(int mapId) const {
    std::string filter = table().getFilter(mapId), quests = table().getQuests(mapId);
    if ((filter == "god" || filter == "side") && _core->getDataManager()->getLastRegion() < table().getRegionId(mapId))
        return true;
    if (!hasOpenMine(mapId)) return true;
    if (quests.empty()) return false;
    std::vector<std::string> ids = split(quests, ",");
    return std::ranges::none_of(
        ids, [this](const std::string& id) { return _core->getMapManager()->isQuestReached(Dynamic(id).toInt()); });
}

/// Those that run, then those of the player that rest, then those that he can buy.
std::vector<int> MapManagerScreen::getStories() {
    StoriesLoaderCSV& stories = *_core->getLoadersManager()->getStoriesLoader();
    StoriesListData lists = _core->getStoriesManager()->getStoriesIds();
    std::vector<int> shown;
    _storiesToBuy.clear();
    for (std::vector<int>* list :
         {&lists._active, &lists._premium_inactive_bought, &lists._premium_inactive_not_bought}) {
        std::stable_sort(list->begin(), list->end(),
                         [&](int a, int b) { return stories.getOrderId(a) < stories.getOrderId(b); });
        shown.insert(shown.end(), list->begin(), list->end());
        if (list != &lists._active) _storiesToBuy.insert(_storiesToBuy.end(), list->begin(), list->end());
    }
    int taught = ITutorialLocations::instance ? ITutorialLocations::instance->getTutorialEventStory() : 0;
    if (taught && !std::ranges::count(shown, taught)) shown.push_back(taught);
    return shown;
}

int MapManagerScreen::getRoom() const {
    const GViewport& view = getCamera()->getViewport();
    return int(view.getVisibleWidth() / CARD) + 2;
}

int MapManagerScreen::getWindow() const {
    return int(getCamera()->getViewport().screenRight) - EDGE - 2 * GameHelper::getNotchOffset(*_core);
}

void MapManagerScreen::disposeShelf(Shelf& shelf) {
    if (shelf.slide) shelf.slide->dispose();
    for (ShelfCard* card : shelf.cards) card->dispose();
    shelf = {};
}

void MapManagerScreen::createShelf(Shelf& shelf, const char* parent, int count, int first, bool immediate,
                                   const Callback<int>& click) {
    disposeShelf(shelf);
    GUIElement* holder = getGUIElement(parent);
    holder->disposeChildren();
    holder->setAnchorX(0);
    std::vector<GUIElement*> elements;
    shelf.pictures = make<ScrollAssetsCache>(_assetWrapper.get());
    for (int i = getRoom(); i > 0; --i) {
        shelf.cards.push_back(make<ShelfCard>(_core.get(), _assetWrapper.get(), shelf.pictures.get(), holder));
        shelf.cards.back()->onClick.add(click);
        elements.push_back(shelf.cards.back()->getElement());
    }
    shelf.slide = make<SlideController>(
        holder, elements, bind(this, &MapManagerScreen::fillCard), CARD, count, SlideController::MODE_HORIZONTAL, 0, 0,
        bind(shelf.pictures.get(), &ScrollAssetsCache::scrollChanged),
        bind(this, [this, &shelf](int first, int last) { fetchAhead(shelf, first, last); }));
    shelf.slide->invalidate(false);
    shelf.slide->setStartIndex(first, {}, getWindow(), immediate);
}

void MapManagerScreen::fillCard(int index, GUIElement* element) {
    for (const Shelf* shelf : {&_mapShelf, &_storyShelf})
        for (ShelfCard* card : shelf->cards) {
            if (card->getElement() != element) continue;
            if (shelf == &_mapShelf) card->showMap(_maps[size_t(index)], isLocked(_maps[size_t(index)]));
            else card->showStory(_stories[size_t(index)]);
        }
    _assetWrapper->loadAssets();
}

/// The pictures of those that come next, at both ends. The shelf's own ends are fetched when he gets there.
void MapManagerScreen::fetchAhead(const Shelf& shelf, int first, int last) {
    constexpr int AHEAD = 4;
    if (first < 0 || last < 0 || !_assetWrapper) return;
    bool isMaps = &shelf == &_mapShelf;
    const std::vector<int>& ids = isMaps ? _maps : _stories;
    auto fetch = [&](int index) {
        if (index <= 0 || index >= int(ids.size()) - 1) return;
        int id = ids[size_t(index)];
        std::string picture =
            isMaps ? table().getMobileAsset(id) : _core->getLoadersManager()->getStoriesLoader()->getShelfGraphics(id);
        shelf.pictures->addToVisible(_assetWrapper->createAsset(picture, false, "graphics/map/", false));
    };
    for (int i = 1; i <= AHEAD; ++i) fetch(first - i), fetch(last + i);
}

/// While he looks at them: both shelves say what they will say at the next visit.
void MapManagerScreen::refreshShelves() {
    if (!_storyShelf.slide) return;
    _stories = getStories();
    _storyShelf.slide->setDataLength(int(_stories.size()));
    fitScreen(); // there may be fewer now
}

void MapManagerScreen::update_protected(double delta) {
    for (const Shelf* shelf : {&_mapShelf, &_storyShelf})
        if (shelf->pictures && shelf->pictures->update()) _assetWrapper->loadAssets();
    if ((_sinceRefresh += delta) < 500) return;
    _sinceRefresh = 0;
    for (const Shelf* shelf : {&_mapShelf, &_storyShelf})
        for (ShelfCard* card : shelf->cards) card->refreshTime();
}

void MapManagerScreen::mapMouseUp(int id) {
    if (isLocked(id)) return;
    _core->getSoundManager()->playSound("ui_map");
    _core->showMapScreen(table().getRegionId(id), table().getFilter(id), 0, "");
}

void MapManagerScreen::storyMouseUp(int id) {
    if (MineGuest::ask(&MineGuest::openOwnScreen, id)) return;
    if (_core->getLoadersManager()->getConfigMobileLoader()->isEventScreenEnabled() ||
        _core->getStoriesManager()->isStoryActive(id))
        return _core->showScreen(ScreenType::EVENT_SCREEN, Dynamic::object({{"eventId", id}}));
    _core->getSoundManager()->playSound("ui_map");
    Dynamic stories = Dynamic::array();
    for (int story : _storiesToBuy) stories.push(story);
    _core->showScreen(ScreenType::STORY_DETAIL, Dynamic::object({{"stories", stories}, {"story_id", id}}));
}

void MapManagerScreen::scrollMouseDown_handler(const GMouseInput& input) {
    const GViewport& view = getCamera()->getViewport();
    bool isUpper = input.contextY / view.zoom < getGUIElement("bottomScroll")->getParent()->getWorldTop();
    Shelf& shelf = isUpper ? _mapShelf : _storyShelf;
    if (!shelf.slide) return;
    Ref<DragController> drag = shelf.slide->onMouseDown_handler(0, getWindow(), view.zoom, int(input.contextX));
    if (drag) drag->setSoundEnabled(true);
}

/// Not back into a mine that has closed meanwhile.
bool MapManagerScreen::handleSystemBackButton() {
    int mine = _core->getDataManager()->getLastMine();
    if (_core->getScreenManager()->getPreviousScreenId() == ScreenType::MINE && mine) {
        MapLocation* location = _core->getMapManager()->getLocation(mine);
        if (location && (_core->getMapManager()->isMineLocked2(*location) || location->isRefreshing())) {
            _core->showScreen(ScreenType::CAMP_UPPER, Dynamic::object());
            return true;
        }
    }
    return _core->back();
}

void MapManagerScreen::hideStart() {
    for (Shelf* shelf : {&_mapShelf, &_storyShelf}) disposeShelf(*shelf);
    if (_btnBack) _btnBack->dispose();
    _btnBack = nullptr;
    AbstractScreen::hideStart();
}
