/*
 * Draws one page of the map as a strip of mines that scrolls sideways over a slower background,
 * and leads into the mine that is tapped. showStart sorts the locations, and placeLocations turns
 * them into _marks, each a location with its element and place. Scrolling moves the "scroll"
 * layer, whose x is 0 or less once the strip has moved left; invalidate must follow each such move
 * to shift the background and hide far marks. update_protected goes through the same marks to
 * count down times and redraw mines that open or are renewed.
 */
#include "game/map/MapScreen.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/assets/AssetSkin.h"
#include "game/assets/BitmapAsset.h"
#include "game/assets/ResourceId.h"
#include "game/assets/ScreenAssetWrapper.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/localization/LocalizationManager.h"
#include "game/map/MapManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenType.h"
#include "game/utils/ButtonBase.h"
#include "game/utils/GameHelper.h"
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

// STEP is the distance between mines in a row and MARGIN the room kept beside the outer ones. TILE
// and PICTURE are widths, and DOT is the spacing along a path.
constexpr double STEP = 400, MARGIN = 330, TILE = 2640, DOT = 70, PICTURE = 260;
constexpr int WAVE = 6;
constexpr double WAVE_PATTERN[WAVE] = {0, 0.4, 0.65, 1, 1.4, 1.6};
constexpr double GRID[][2] = {{300, 300}, {100, 750}, {300, 1200}, {600, 550}, {600, 950}, {900, 300}, {900, 1200}};
constexpr double GRID_WIDTH = 1050, GRID_SCALE = 1.3;

/// The winding way of the gods' pages.
GPoint onWave(size_t index) {
    using std::numbers::pi;
    // The pattern gives the angle within one turn in parts of pi, and each six marks add a full
    // turn.
    double angle = pi / 2 + 2 * pi * double(index / WAVE) + WAVE_PATTERN[index % WAVE] * pi;
    // Index 0 has the angle pi / 2, so x is 230 - 200 = 30 and y is -535 + 740 = 205, the top.
    // Index 3 is half a turn on, at 490 and 1275, the bottom. Index 6 is at the top again with x
    // 950, so a turn is 920 wide.
    return {angle * 460 / pi - 200, std::sin(pi + angle) * 1070 * 0.5 + 740};
}

} // namespace

// The page

MapManager& MapScreen::map() const { return *_core->getMapManager(); }
std::string MapScreen::getTopTitle() const { return _data["title"].toText(); }
int MapScreen::getStoryId() const { return GameHelper::getIntFromJSON(_data, "story_id"); }
Ref<ScreenAssetWrapper> MapScreen::getAssetWrapperInstance() { return make<ScreenAssetWrapper>(_core.get(), "MapAssetWrapper", ResourceId::MAP_SCREEN); }

void MapScreen::initBeforeFirstShow_custom() {
    setupUI();
    setContent("assets/map/map_prototype.xml");
}

void MapScreen::showStart() {
    for (const char* name : {"backgrounds", "dots", "locations"}) layer(name)->disposeChildren();
    // The marks point to the elements just disposed, and the tap handlers count on indices that
    // start at 0.
    _marks.clear();
    _scrollRight = 0;
    _nextLocationToUnlock = nullptr;
    GUIElement* back = getGUIElement("btn_back");
    back->setAnchorX(getCamera()->getViewport().screenLeft + GameHelper::getNotchOffset(*_core) + 40);
    _btnBack = Button::create(back, bind(this, &MapScreen::goBack), _core);

    std::vector<int> ids;
    for (const Dynamic& id : _data["location_ids"].items()) ids.push_back(id.toInt());
    // An empty list of ids is passed as null rather than as a list with nothing in it.
    std::vector<MapLocation*> locations = map().getLocations(_data["region"].toInt(), _data["filter"].toText(), ids.empty() ? nullptr : &ids);
    // placeLocations starts a new row when the group changes, so mines of one group must stand
    // together.
    std::stable_sort(locations.begin(), locations.end(), [](const MapLocation* a, const MapLocation* b) { return std::pair(a->group_id, a->order_id) < std::pair(b->group_id, b->order_id); });
    placeLocations(locations);
    addBackground();
    _assetWrapper->loadAssets();
    // This needs the marks and _scrollRight from placeLocations. The offset is negated because the
    // layer moves left to show what lies further right; invalidate then works from the new x.
    layer("scroll")->setAnchorX(-startOfScroll());
    invalidate();
    showEnd();
}

void MapScreen::addBackground() {
    const GViewport& view = getCamera()->getViewport();
    ImageAsset* picture = _assetWrapper->createAsset(_data["background"].toText(), false, "graphics/map/");
    // One tile more than the view can hold covers the seam while scrolling: a view 2640 wide gets
    // three. Their places are set in invalidate.
    for (int i = 0; i <= int((view.screenRight - view.screenLeft) / TILE) + 1; ++i) {
        Ref<GUIElement> tile = make<GUIElement>(GUISkinManager::getSkin("asset"));
        tile->setMouseEnabled(false);
        layer("backgrounds")->addChild(tile);
        if (auto* skin = dynamic_cast<AssetSkin*>(tile->getSkin()); skin && picture) skin->attachAsset(picture, TILE);
    }
}

/// Rows for stories and side mines, a wave for the gods' ways, a grid for those that are renewed.
void MapScreen::placeLocations(const std::vector<MapLocation*>& locations) {
    std::string filter = _data["filter"].toText();
    bool isWave = filter == "god" || filter == "father", isGrid = filter == "refresh", hasRows = filter == "side" || filter == "tutorial";
    // Each entry is the next free x of its row; the middle row begins 200 further in.
    double rows[] = {MARGIN, MARGIN + 200, MARGIN}, middle = getCamera()->getViewport().screenBottom / 2;
    int row = 0, group = locations.empty() ? 0 : locations.front()->group_id;
    for (size_t i = 0; i < locations.size(); ++i) {
        MapLocation& location = *locations[i];
        location.loc_type = filter;
        location.position = int(i % WAVE);
        bool startsRow = hasRows && location.group_id != group;
        if (startsRow) {
            // A fourth group returns to the first row and goes on where that row ended: after
            // three mines at 330, 730 and 1130 it starts at 1530.
            row = (row + 1) % 3;
            group = location.group_id;
        }
        Mark mark{&location, nullptr, 0, 0};
        if (isWave) {
            GPoint place = onWave(i);
            mark.x = place.x + PICTURE / 2;
            mark.y = place.y;
        } else if (isGrid) {
            // Seven places make a block, and further blocks follow to the right. Index 8 is the
            // second place of the second block: (100 + 1050) * 1.3 = 1495, with y 750. Only x is
            // scaled.
            mark.x = (GRID[i % std::size(GRID)][0] + double(i / std::size(GRID)) * GRID_WIDTH) * GRID_SCALE;
            mark.y = GRID[i % std::size(GRID)][1];
        } else {
            mark.x = std::exchange(rows[row], rows[row] + STEP);
            mark.y = hasRows ? 420 + row * 400 : middle + (i % 2 ? 90 : -90);
        }
        Ref<GUIElement> element = _assetWrapper->createGUIElement("assets/map/map_location_prototype.xml");
        element->setAnchorX(mark.x);
        element->setAnchorY(mark.y);
        mark.element = element;
        layer("locations")->addChild(element);
        // The new mark is not in _marks yet, so back() is still the one before it. A grid has no
        // paths, and a row's first mine is not joined to the row before.
        if (i && !isGrid && !startsRow) addPath(_marks.back(), mark);
        // The index is captured, not a reference, because _marks moves its contents when it grows.
        // It fits since each pass adds exactly one mark to a list that showStart has cleared.
        element->onMouseUp().add(bind(this, [this, i](const GMouseInput&) { locationMouseUp(_marks[i]); }));
        _scrollRight = std::max(_scrollRight, mark.x + MARGIN);
        _marks.push_back(mark);
        draw(_marks.back());
    }
}

void MapScreen::addPath(const Mark& from, const Mark& to) {
    double dx = to.x - from.x, dy = to.y - from.y, length = std::hypot(dx, dy);
    // Dots begin at the edge of one picture and stop near the edge of the next. Marks 400 apart in
    // x and 180 in y are about 439 apart, which gives dots at 130, 200, 270 and 340. At 225 or
    // less there are none, so a length of 0 is never divided by.
    for (double at = PICTURE / 2; at < length - PICTURE / 2 + DOT / 2; at += DOT) {
        Ref<GUIElement> dot = make<GUIElement>(GUISkinManager::getSkin("map_path_dot"));
        dot->setPivotAlign(GUIAlignType::MIDDLE_CENTER);
        dot->setAnchorX(from.x + dx * at / length);
        dot->setAnchorY(from.y + dy * at / length);
        layer("dots")->addChild(dot);
    }
}

// One mine

void MapScreen::draw(Mark& mark) {
    MapLocation& location = *mark.location;
    GUIElement& element = *mark.element;
    // With true the check leaves the opening time out, so onlyTime means that nothing but the time
    // still holds the mine back.
    bool locked = map().isMineLocked2(location), onlyTime = locked && !map().isMineLocked2(location, true);
    // Without the first test a mine with no tiles would count as done, since 0 >= 0.
    bool done = location.getTotalTiles() > 0 && location.getDiggedTiles() >= location.getTotalTiles();
    element.setState("default");
    // The first match wins: a locked mine looks locked even if it is dug out, and a renewable one
    // shows "refresh" rather than "done".
    element.setState(locked ? "locked" : location.isRefreshable() ? "refresh" : done ? "done" : "default");
    if (!locked || Session::isTester()) {
        GUIElement* picture = element.getChildByName("button", true);
        ImageAsset* asset = _assetWrapper->createAsset(location.mobile_asset, false, "graphics/map/");
        if (auto* skin = picture ? dynamic_cast<AssetSkin*>(picture->getSkin()) : nullptr; skin && asset) skin->attachAsset(asset, PICTURE);
    }
    element.getChildByName("locationNameBackground", true)->setVisible(!locked || onlyTime || Session::isTester());
    element.getChildByName("locationName", true)->setModel(GameHelper::wrapText(location.getName(), 20));
    drawInfo(mark);
}

/// How far he is, or how long it takes until it opens or is new again.
void MapScreen::drawInfo(Mark& mark) {
    MapLocation& location = *mark.location;
    std::string text;
    double opensIn = location.getReqStartTime() - ServerTime::getTimestamp();
    if (location.isRefreshing()) {
        int seconds = truncToInt(location.remainingRefreshTime());
        // Minutes and hours are rounded up: 61 seconds give 2 minutes, 3600 give 60 minutes and
        // 3601 give 2 hours. Up to 60 seconds a text without a number is used.
        text = seconds < 61 ? LocalizationManager::trans("MOB164") : seconds <= 3600 ? LocalizationManager::trans("MOB163", {(seconds + 59) / 60}) : LocalizationManager::trans("MOB162", {(seconds + 3599) / 3600});
    } else if (opensIn > 0) text = LocalizationManager::formatTime(truncToInt(opensIn));
    else if (location.getTotalTiles() > 0) text = std::to_string(location.getDiggedTiles()) + "/" + std::to_string(location.getTotalTiles());
    // update_protected comes here again and again, so the label is touched only when its text has
    // changed.
    if (GUIElement* info = mark.element->getChildByName("locationInfo", true); info && info->getModel().toText("") != text) info->setModel(text);
}

void MapScreen::locationMouseUp(const Mark& mark) {
    // The mouse also comes up at the end of a drag, which must not open a mine.
    if (DragController::isDragging() || !mark.location) return;
    MapLocation& location = *mark.location;
    if (!map().isMineLocked2(location)) {
        Dynamic data = Dynamic::object();
        data.set("location", Dynamic(&location));
        data.set("location_id", location.def_id);
        // If the popup does not come up, the mine is opened directly.
        if (!_core->getPopupManager()->showDialog("MineEnterPopup", data)) _core->showScreen(ScreenType::MINE, Dynamic::object({{"mineId", location.def_id}}));
        return;
    }
    if (!map().isMineLocked2(location, true)) return;      // its time counts down
    GUIElement *bubble = mark.element->getChildByName("locationLockedBackground", true), *label = mark.element->getChildByName("locationLocked", true);
    std::string text = location.getLockedText();
    label->setModel(text);
    // An earlier bubble has faded to 0, so the alpha is set back before it shows again.
    bubble->setAlpha(1);
    bubble->setVisible(true);
    // The bubble stays longer for longer texts, 5 * 0.3 + 0.5 = 2 seconds for five words, and then
    // fades within one.
    GTween::create(bubble, double(split(text, " ").size()) * 0.3 + 0.5)->next(1)->to("alpha", 0);
}

// Scrolling

void MapScreen::scrollMouseDown_handler(const GMouseInput& input) {
    const GViewport& view = getCamera()->getViewport();
    Ref<DragController> drag = DragController::initializeDrag(layer("scroll"), 0, int(_scrollRight), 0, int(view.screenRight), view.zoom, int(input.contextX));
    drag->onDragging.add(bind(this, &MapScreen::invalidate));
    drag->onUpdating.add(bind(this, &MapScreen::invalidate));
    drag->setSoundEnabled(true);
    addDragController(drag);
}

void MapScreen::invalidate() {
    const GViewport& view = getCamera()->getViewport();
    double x = layer("scroll")->getAnchorX(), behind = x * 0.5;    // the ground moves half as fast
    // The first tile is the one under the left edge. With x at -6000 the ground is at -3000, and
    // for a left edge of 0 that is tile 1.
    double first = behind > view.screenLeft ? -1 : std::floor((view.screenLeft - behind) / TILE);
    GUIElement* tiles = layer("backgrounds");
    // Taking x off again undoes the layer's own movement: in that example tile 1 gets 2640 - 3000
    // + 6000 = 5640 and appears at -360.
    for (int i = 0; i < tiles->getChildCount(); ++i) tiles->getChildAt(i)->setAnchorX((first + i) * TILE + behind - x);
    // The view's edges are turned into places on the strip. With x at -1000 and a view from 0 to
    // 2000, marks between 670 and 3330 are shown.
    for (const Mark& mark : _marks)
        if (mark.element) mark.element->setVisible(mark.x > view.screenLeft - x - MARGIN && mark.x < view.screenRight - x + MARGIN);
    if (_data["filter"].toText() == "refresh") _refreshStartX = x;
}

/// Where the player goes on: a mine that was asked for, or the last open one, in the middle.
double MapScreen::startOfScroll() const {
    const GViewport& view = getCamera()->getViewport();
    double width = view.screenRight - view.screenLeft;
    // invalidate stored the layer's x, while this method returns an offset to the right, hence the
    // minus; showStart turns it round again.
    if (_data["filter"].toText() == "refresh") return -_refreshStartX;
    int wanted = GameHelper::getIntFromJSON(_data, "locationId");
    std::string filter = GameHelper::getStringFromJSON(_data, "scroll_mobile_filter");
    double x = 0;
    for (const Mark& mark : _marks) {
        // With no mine asked for, each open one replaces the one before, so the last in the sorted
        // order remains. A match by id or filter ends the search at once.
        if (!wanted && !map().isMineLocked2(*mark.location)) x = mark.x;
        if ((wanted && mark.location->def_id == wanted) || (!filter.empty() && mark.location->filter == filter)) {
            x = mark.x;
            break;
        }
    }
    // The inner max keeps the upper bound from falling below 0 on a page narrower than the view,
    // as std::clamp needs its bounds in order.
    return std::clamp(x - width / 2, 0.0, std::max(0.0, _scrollRight - view.screenRight));
}

void MapScreen::scrollTo(double x, double seconds) {
    // The background and the hidden marks do not follow the layer by themselves, so each step of
    // the tween calls invalidate.
    GTween::create(layer("scroll"), seconds)->to("anchorX", x, GQuad::easeOut)->onUpdate(bind(this, &MapScreen::invalidate));
}

void MapScreen::moveToFirstLockedLocation(const GMouseInput&) {
    const GViewport& view = getCamera()->getViewport();
    // The target is set in update_protected and is null while no mine waits for its time. The
    // bounds are those of startOfScroll.
    if (_nextLocationToUnlock) scrollTo(-std::clamp(_nextLocationToUnlock->getAnchorX() - (view.screenRight - view.screenLeft) / 2, 0.0, std::max(0.0, _scrollRight - view.screenRight)), 1);
}

// Time passes

void MapScreen::update_protected(double delta) {
    if ((_sinceInfo += delta) < 500) return;
    _sinceInfo = 0;
    double best = 0;
    _nextLocationToUnlock = nullptr;
    for (Mark& mark : _marks) {
        MapLocation& location = *mark.location;
        double opensIn = location.getReqStartTime() - ServerTime::getTimestamp(), renewed = location.refreshTime;
        // Setting refreshTime to 0 makes this happen once; otherwise progress would be wiped on
        // the next round as well.
        if (renewed > 0 && location.remainingRefreshTime() <= 0) {
            location.resetProgress();
            location.refreshTime = 0;
            draw(mark);
        } else if (opensIn <= 0 && opensIn > -2) draw(mark);
        else if (opensIn > 0 || location.isRefreshing()) drawInfo(mark);
        // The mine with the shortest wait is kept; the first one found is taken without comparing,
        // as best means nothing before that.
        if (opensIn > 0 && (!_nextLocationToUnlock || opensIn < best)) {
            best = opensIn;
            _nextLocationToUnlock = mark.element;
        }
    }
    GUIElement* panel = getGUIElement("countDownPanel");
    panel->setVisible(_nextLocationToUnlock);
    if (_nextLocationToUnlock) getGUIElement("countDownTime")->setModel(LocalizationManager::formatTime(truncToInt(best), 24));
}

// Leaving

void MapScreen::goBack() {
    ScreenManager* screens = _core->getScreenManager();
    // A player who came from the upper camp goes back there. Otherwise the shelves open with this
    // page's mapId, which MapManagerScreen reads as "scrollToMapId" to bring the page into view.
    if (screens->getPreviousScreenId() == ScreenType::CAMP_UPPER) _core->back();
    else _core->showScreen(ScreenType::MAP_SHELVES, Dynamic::object({{"scrollToMapId", GameHelper::getIntFromJSON(_data, "mapId")}}), true, false, false, false);
}

bool MapScreen::handleSystemBackButton() {
    goBack();
    return true;
}

void MapScreen::hideStart() {
    // showStart makes a new button at each showing, so the old one must go here.
    if (_btnBack) _btnBack->dispose();
    _btnBack = nullptr;
    AbstractScreen::hideStart();
}
