#include "game/world/map/MapScreen.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/input/GPointer.h"
#include "game/Core.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/storage/ResourceId.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/map/MapManager.h"
#include "game/world/map/MapStrip.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <algorithm>
#include <cmath>
#include <numbers>

static const Register<MapScreen, AbstractScreen> registered("MapScreen", [](auto& c) {
    c.method("scrollMouseDown_handler", &MapScreen::scrollMouseDown_handler);
    c.method("moveToFirstLockedLocation", &MapScreen::moveToFirstLockedLocation);
});

namespace {

constexpr double PICTURE = 260;
constexpr int WAVE = 6;
constexpr double WAVE_PATTERN[WAVE] = {0, 0.4, 0.65, 1, 1.4, 1.6};
constexpr double GRID[][2] = {{300, 300}, {100, 750}, {300, 1200}, {600, 550}, {600, 950}, {900, 300}, {900, 1200}};
constexpr double GRID_WIDTH = 1050, GRID_SCALE = 1.3;

/// The winding way of the gods' pages.
GPoint onWave(size_t index) {
    using std::numbers::pi;
    double angle = pi / 2 + 2 * pi * double(index / WAVE) + WAVE_PATTERN[index % WAVE] * pi;
    double wider = ScreenShape::MOBILE_SCREEN ? 1.35 : 1; // names are longer there
    return {(angle * 460 / pi - 200) * wider, std::sin(pi + angle) * 1070 * 0.5 + 740};
}

} // namespace

// The page

MapManager& MapScreen::map() const { return *_core->getMapManager(); }
std::string MapScreen::getTopTitle() const {
    return LocalizationManager::transToUpperCase(
        _core->getLoadersManager()->getAtlasLoader()->getNameLoc(readInt(_data["mapId"])));
}
int MapScreen::getStoryId() const { return readInt(_data["story_id"]); }
Ref<ScreenAssetWrapper> MapScreen::getAssetWrapperInstance() {
    return make<ScreenAssetWrapper>(_core.get(), "MapAssetWrapper", ResourceId::MAP_SCREEN);
}

void MapScreen::showStart() {
    setContent("assets/map/map_prototype.xml");
    _btnBack = Button::create(getGUIElement("btn_back"), bind(this, &MapScreen::goBack), _core);
    createStrip();
    int wanted = readInt(_data["locationId"]);
    std::string filter = readText(_data["scroll_mobile_filter"]);
    if (_data["filter"].toText() == "refresh") _strip->setScroll(_refreshStartX);
    else
        _strip->scrollTo([&](const MapLocation& mine) {
            return (wanted && mine.def_id == wanted) || (!filter.empty() && mine.filter == filter);
        });
    showEnd();
}

void MapScreen::fitScreen() {
    const GViewport& view = getCamera()->getViewport();
    getGUIElement("btn_back")->setAnchorX(view.screenLeft + GameHelper::getNotchOffset(*_core) + 40);
    if (view.getVisibleBounds() == _drawnFor) return;
    MapStrip::View seen = _strip->getView();
    _strip->dispose();
    createStrip();
    _strip->setView(seen);
}

void MapScreen::createStrip() {
    const GViewport& view = getCamera()->getViewport();
    _drawnFor = view.getVisibleBounds();
    std::vector<int> ids;
    for (const Dynamic& id : _data["location_ids"].items()) ids.push_back(id.toInt());
    std::vector<MapLocation*> locations = map().getLocations(
        _data["region"].toInt(), _data["filter"].toText(), ids.empty() ? nullptr : &ids, ITutorialLocations::instance);
    std::stable_sort(locations.begin(), locations.end(), [](const MapLocation* a, const MapLocation* b) {
        return std::pair(a->group_id, a->order_id) < std::pair(b->group_id, b->order_id);
    });
    _strip = make<MapStrip>(_core.get(), _assetWrapper.get(), _prototypeInstance.get(), getCamera());
    placeLocations(locations);
    _strip->show(_data["background"].toText());
}

/// Rows for stories and side mines, a wave for the gods' ways, a grid for those that are renewed.
void MapScreen::placeLocations(const std::vector<MapLocation*>& locations) {
    std::string filter = _data["filter"].toText();
    bool isWave = filter == "god" || filter == "father", isGrid = filter == "refresh",
         hasRows = filter == "side" || filter == "tutorial";
    double rows[] = {MapStrip::MARGIN, MapStrip::MARGIN + 200, MapStrip::MARGIN},
           middle = getCamera()->getViewport().screenBottom / 2;
    int row = 0, group = locations.empty() ? 0 : locations.front()->group_id;
    std::vector<std::pair<GPoint, bool>> places; // and whether a path leads there
    for (size_t i = 0; i < locations.size(); ++i) {
        MapLocation& location = *locations[i];
        location.loc_type = filter;
        location.position = int(i % WAVE);
        bool startsRow = hasRows && location.group_id != group;
        if (startsRow) {
            row = (row + 1) % 3;
            group = location.group_id;
        }
        GPoint place;
        if (isWave) place = {onWave(i).x + PICTURE / 2, onWave(i).y};
        else if (isGrid)
            place = {(GRID[i % std::size(GRID)][0] + double(i / std::size(GRID)) * GRID_WIDTH) * GRID_SCALE,
                     GRID[i % std::size(GRID)][1]};
        else
            place = {std::exchange(rows[row], rows[row] + MapStrip::getStep()),
                     hasRows ? 420 + row * 400 : middle + (i % 2 ? 90 : -90)};
        places.emplace_back(place, !isGrid && !startsRow);
    }
    if (places.empty()) return;
    // Few mines lie in the middle of the screen, not in a corner of it.
    const GViewport& view = getCamera()->getViewport();
    auto [west, east] =
        std::minmax_element(places.begin(), places.end(), [](auto& a, auto& b) { return a.first.x < b.first.x; });
    auto [north, south] =
        std::minmax_element(places.begin(), places.end(), [](auto& a, auto& b) { return a.first.y < b.first.y; });
    double room = view.getVisibleWidth() - (east->first.x - west->first.x);
    double x = std::max(MapStrip::MARGIN, room / 2) - west->first.x,
           y = middle + 40 - (north->first.y + south->first.y) / 2; // below the menu
    for (size_t i = 0; i < places.size(); ++i)
        _strip->add(locations[i], places[i].first.x + x, places[i].first.y + y, places[i].second);
}

// Scrolling

void MapScreen::scrollMouseDown_handler(const GMouseInput& input) {
    if (_strip) addDragController(_strip->drag(input));
}

void MapScreen::moveToFirstLockedLocation(const GMouseInput&) {
    if (_nextLocationToUnlock) _strip->scrollTo(_nextLocationToUnlock, 1);
}

void MapScreen::update_protected(double delta) {
    _strip->update(delta);
    double seconds = 0;
    _nextLocationToUnlock = _strip->getNextToOpen(seconds);
    getGUIElement("countDownPanel")->setVisible(_nextLocationToUnlock);
    if (_nextLocationToUnlock)
        getGUIElement("countDownTime")->setModel(LocalizationManager::formatTime(truncToInt(seconds), 24));
}

// Leaving

void MapScreen::goBack() {
    ScreenManager* screens = _core->getScreenManager();
    if (screens->getPreviousScreenId() == ScreenType::CAMP_UPPER) return void(_core->back());
    _core->showScreen(ScreenType::MAP_SHELVES, Dynamic::object({{"scrollToMapId", readInt(_data["mapId"])}}),
                      {.addCurrentScreenToScreenStack = false});
    GPointer::letGoOn(); // the shelves' arrow lies there, too
}

bool MapScreen::handleSystemBackButton() {
    goBack();
    return true;
}

void MapScreen::hideStart() {
    if (_data["filter"].toText() == "refresh") _refreshStartX = _strip->getScroll();
    _strip->dispose();
    _strip = nullptr;
    if (_btnBack) _btnBack->dispose();
    _btnBack = nullptr;
    AbstractScreen::hideStart();
}
