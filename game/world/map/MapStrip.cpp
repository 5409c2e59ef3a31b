#include "game/world/map/MapStrip.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GMouseInput.h"
#include "engine/input/GPointer.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/screens/CalendarChanged.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/finder/TileFinderManager.h"
#include "game/world/map/MapManager.h"
#include "game/world/mine/MineEnterPopup.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include "gui/utils/GuiUtils.h"
#include <algorithm>
#include <cmath>

static constexpr double DOT = 70;

/// How wide a picture of the ground is: as high as the screen at least.
static double getTile(const GViewport& view) {
    constexpr double WIDTH = 2640, HEIGHT = 1536;
    return std::max(WIDTH, view.getVisibleHeight() * WIDTH / HEIGHT);
}

/// Phones show fewer mines, and these larger.
static double getPicture() { return ScreenShape::MOBILE_SCREEN ? 338 : 260; }
double MapStrip::getStep() { return ScreenShape::MOBILE_SCREEN ? 600 : 400; }

MapStrip::MapStrip(Core* core, ScreenAssetWrapper* assets, GUIElement* content, IMurroCameraController* camera)
    : _core(core), _assets(assets), _content(content), _camera(camera) {
    for (const char* name : {"backgrounds", "dots", "locations"}) layer(name)->disposeChildren();
    core->getEventAggregator()->Register<CalendarChanged>(bind(this, [this](const CalendarChanged&) { refresh(); }));
}

GUIElement* MapStrip::layer(const char* name) const { return _content->getChildByName(name, true); }

// What lies on it

void MapStrip::add(MapLocation* location, double x, double y, bool hasPath) {
    Mark mark{location,
              nullptr,
              x,
              y,
              location->isRefreshing() && !isLocked(*location),
              location->getReqStartTime() > ServerTime::getTimestamp(),
              isLocked(*location)};
    Ref<GUIElement> element = _assets->createGUIElement("assets/map/map_location_prototype.xml");
    element->setAnchorX(x);
    element->setAnchorY(y);
    mark.element = element;
    layer("locations")->addChild(element);
    if (hasPath && !_marks.empty()) addPath(_marks.back(), mark);
    size_t i = _marks.size();
    auto press = [&](auto& list, bool isPressed) {
        list.add(bind(this, [this, i, isPressed](const GMouseInput&) { showPressed(_marks[i], isPressed); }));
    };
    press(element->onMouseDown(), true);
    press(element->onMouseOut(), false);
    element->onMouseUp().add(bind(this, [this, i](const GMouseInput&) { locationMouseUp(_marks[i]); }));
    _scrollRight = std::max(_scrollRight, x + MARGIN);
    _marks.push_back(mark);
    draw(_marks.back());
}

void MapStrip::addPath(const Mark& from, const Mark& to) {
    double dx = to.x - from.x, dy = to.y - from.y, length = std::hypot(dx, dy);
    for (double at = getPicture() / 2; at < length - getPicture() / 2 + DOT / 2; at += DOT) {
        Ref<GUIElement> dot = make<GUIElement>(GUISkinManager::getSkin("map_path_dot"));
        dot->setPivotAlign(GUIAlignType::MIDDLE_CENTER);
        dot->setAnchorX(from.x + dx * at / length);
        dot->setAnchorY(from.y + dy * at / length);
        layer("dots")->addChild(dot);
    }
}

void MapStrip::show(const std::string& background) {
    const GViewport& view = _camera->getViewport();
    if (_scrollRight - MARGIN + SIGN / 2 <= view.getVisibleWidth()) _scrollRight = 0; // all can be seen
    ImageAsset* picture = _assets->createAsset(background, false, "graphics/map/");
    for (int i = 0; i <= int(view.getVisibleWidth() / getTile(view)) + 1; ++i) {
        Ref<GUIElement> tile = make<GUIElement>(GUISkinManager::getSkin("asset"));
        tile->setMouseEnabled(false);
        layer("backgrounds")->addChild(tile);
        AssetSkin::show(tile, picture, getTile(view), layer("bare_land"));
    }
    _wasOpen = isOpen();
    _assets->loadAssets();
    invalidate();
}

// One mine

bool MapStrip::isLocked(const MapLocation& location, bool ignoreStartTime) const {
    return _core->getMapManager()->isMineLocked2(location, ignoreStartTime) || !isOpen();
}

void MapStrip::draw(Mark& mark) {
    MapLocation& location = *mark.location;
    GUIElement& element = *mark.element;
    bool locked = isLocked(location), onlyTime = locked && !isLocked(location, true);
    bool done = location.getTotalTiles() > 0 && location.getDiggedTiles() >= location.getTotalTiles();
    element.setState("default");
    element.setState(locked ? "locked" : location.isRefreshable() ? "refresh" : done ? "done" : "default");
    if (ScreenShape::MOBILE_SCREEN) element.setState("small");
    if (!locked || Session::isTester()) {
        GUIElement* picture = element.getChildByName("button", true);
        ImageAsset* asset = _assets->createAsset(location.mobile_asset, false, "graphics/map/");
        AssetSkin::show(picture, asset, getPicture());
    }
    element.getChildByName("locationNameBackground", true)->setVisible(!locked || onlyTime || Session::isTester());
    element.getChildByName("locationName", true)->setModel(replaceAll(location.getName(), "\n", " "));
    drawBadges(mark, locked);
    drawInfo(mark);
}

void MapStrip::drawBadges(const Mark& mark, bool locked) {
    static const Ref<GFilter> grey = make<GDesaturateFilter>();
    const MapLocation& location = *mark.location;
    GameManagers& managers = *_core->getGameManagers();
    auto badge = [&](const char* name) { return mark.element->getChildByName(name, true); };
    GUIElement* renews = badge("refresh_indicator");
    renews->setVisible(location.isRefreshable());
    GuiUtils::setGUISkinFilter(locked ? grey.get() : nullptr, renews, false);
    std::vector<ItemDef> loot = _core->getLoadersManager()->getLocationLoader()->getLootDrop(location.def_id);
    bool hasXp = std::ranges::any_of(
        loot, [](const ItemDef& item) { return item.type == ItemType::SYSTEM && item.object_id == ItemId::SYSTEM_XP; });
    badge("special_week_double_drop")
        ->setVisible(location.isRefreshable() && !locked && !hasXp &&
                     managers.getSpecialWeeksManager()->isSpecialWeekDoubleDrop());
    badge("tile_finder_used")
        ->setVisible(!locked && TileFinderManager::isOwned(*_core) &&
                     location.getDiggedTiles() < location.getTotalTiles() &&
                     managers.getTileFinderManager()->wasActivatedInLocation(location.def_id));
}

/// How far he is, or how long it takes until it opens or is new again.
void MapStrip::drawInfo(Mark& mark) {
    MapLocation& location = *mark.location;
    std::string text;
    double opensIn = location.getReqStartTime() - ServerTime::getTimestamp();
    if (location.isRefreshing()) {
        int seconds = truncToInt(location.remainingRefreshTime());
        text = seconds < 61      ? LocalizationManager::trans("MOB164")
               : seconds <= 3600 ? LocalizationManager::trans("MOB163", {(seconds + 59) / 60})
                                 : LocalizationManager::trans("MOB162", {(seconds + 3659) / 3660});
    } else if (opensIn > 0)
        text = LocalizationManager::transToUpperCase("GUI2855") + " " +
               LocalizationManager::formatTime(truncToInt(opensIn));
    else if (location.getTotalTiles() > 0)
        text = GameHelper::formatNumber(location.getDiggedTiles()) + "/" +
               GameHelper::formatNumber(location.getTotalTiles());
    if (GUIElement* info = mark.element->getChildByName("locationInfo", true);
        info && info->getModel().toText("") != text)
        info->setModel(text);
}

/// The picture shrinks a little under the finger.
void MapStrip::showPressed(const Mark& mark, bool isPressed) {
    constexpr double PRESSED = 0.9;
    GUIElement* picture = mark.element ? mark.element->getChildByName("button", true) : nullptr;
    auto* skin = picture ? dynamic_cast<AssetSkin*>(picture->getSkin()) : nullptr;
    if (!skin || !picture->isVisible() || !skin->getAsset() || skin->isLoadingShown()) return;
    skin->attachAsset(skin->getAsset(), isPressed ? getPicture() * PRESSED : getPicture());
    picture->setAnchorY(isPressed ? getPicture() * (1 - PRESSED) / 2 : 0);
}

void MapStrip::locationMouseUp(const Mark& mark) {
    if (!mark.location || !isOpen()) return;
    MapLocation& location = *mark.location;
    if (!isLocked(location)) {
        Dynamic data = Dynamic::object();
        data.set("location", Dynamic(&location));
        data.set("location_id", location.def_id);
        if (!_core->getPopupManager()->showDialog<MineEnterPopup>(data))
            _core->showScreen(ScreenType::MINE, Dynamic::object({{"mineId", location.def_id}}));
        return GPointer::letGoOn(); // "Enter" may come under his finger
    }
    if (isLocked(location, true)) tellWhyLocked(mark); // else its time counts down
}

void MapStrip::tellWhyLocked(const Mark& mark) {
    GUIElement *bubble = mark.element->getChildByName("locationLockedBackground", true),
               *label = mark.element->getChildByName("locationLocked", true);
    std::string text = mark.location->getLockedText();
    label->setModel(text);
    if (_bubble) _bubble->setVisible(false);
    _bubble = bubble;
    bubble->setAlpha(1);
    bubble->setVisible(true);
    _bubbleFades = GTween::create(bubble, double(split(text, " ").size()) * 0.3 + 0.5)->next(1)->to("alpha", 0);
}

// Scrolling

Ref<DragController> MapStrip::drag(const GMouseInput& input) {
    const GViewport& view = _camera->getViewport();
    Ref<DragController> drag = DragController::initializeDrag(layer("scroll"), 0, int(_scrollRight), 0,
                                                              int(view.screenRight), view.zoom, int(input.contextX));
    drag->onDragging.add(bind(this, &MapStrip::invalidate));
    drag->onUpdating.add(bind(this, &MapStrip::invalidate));
    drag->setSoundEnabled(true);
    _drag = drag;
    return drag;
}

void MapStrip::invalidate() {
    const GViewport& view = _camera->getViewport();
    double x = getScroll(), behind = x * 0.5; // the ground moves half as fast
    double tile = getTile(view), first = behind > view.screenLeft ? -1 : std::floor((view.screenLeft - behind) / tile);
    GUIElement* tiles = layer("backgrounds");
    for (int i = 0; i < tiles->getChildCount(); ++i) tiles->getChildAt(i)->setAnchorX((first + i) * tile + behind - x);
    for (const Mark& mark : _marks)
        if (mark.element)
            mark.element->setVisible(mark.x > view.screenLeft - x - MARGIN && mark.x < view.screenRight - x + MARGIN);
}

double MapStrip::getScroll() const { return layer("scroll")->getAnchorX(); }

void MapStrip::setScroll(double x) {
    layer("scroll")->setAnchorX(x);
    invalidate();
}

MapStrip::View MapStrip::getView() const {
    auto isExplained = [](const Mark& mark) {
        const GUIElement* bubble = mark.element->getChildByName("locationLockedBackground", true);
        return bubble->isVisible() && bubble->getAlpha() > 0;
    };
    auto explained = std::ranges::find_if(_marks, isExplained);
    return {getScroll(), explained == _marks.end() ? 0 : explained->location->def_id};
}

void MapStrip::setView(const View& view) {
    setScroll(std::clamp(view.scroll, clampScroll(_scrollRight), 0.0));
    for (const Mark& mark : _marks)
        if (mark.location->def_id == view.explainedMine) tellWhyLocked(mark);
}

double MapStrip::clampScroll(double x) const {
    const GViewport& view = _camera->getViewport();
    return -std::clamp(x - view.getVisibleWidth() / 2, 0.0, std::max(0.0, _scrollRight - view.screenRight));
}

void MapStrip::scrollTo(const std::function<bool(MapLocation&)>& isWanted) {
    double x = 0;
    for (const Mark& mark : _marks) {
        if (!isLocked(*mark.location)) x = mark.x;
        if (!isWanted(*mark.location)) continue;
        x = mark.x;
        break;
    }
    setScroll(clampScroll(x));
}

void MapStrip::scrollTo(GUIElement* element, double seconds) {
    _glide = GTween::create(layer("scroll"), seconds)
                 ->to("anchorX", clampScroll(element->getAnchorX()), GQuad::easeOut)
                 ->onUpdate(bind(this, &MapStrip::invalidate));
}

// Time passes

void MapStrip::refresh() {
    int explained = getView().explainedMine;
    for (Mark& mark : _marks) {
        draw(mark);
        if (mark.location->def_id == explained && isLocked(*mark.location)) tellWhyLocked(mark); // he is reading that
    }
    _assets->loadAssets();
}

void MapStrip::update(double delta) {
    if ((_sinceInfo += delta) < 500) return;
    _sinceInfo = 0;
    if (std::exchange(_wasOpen, isOpen()) != isOpen()) refresh();
    for (Mark& mark : _marks) {
        MapLocation& location = *mark.location;
        double opensIn = location.getReqStartTime() - ServerTime::getTimestamp();
        bool wasRefreshing = std::exchange(mark.isRefreshing, location.isRefreshing() && !isLocked(location));
        bool isNewAgain = wasRefreshing && !location.isRefreshing(),
             hasOpened = std::exchange(mark.isWaiting, opensIn > 0) && opensIn <= 0, locked = isLocked(location),
             hasLockChanged = std::exchange(mark.wasLocked, locked) != locked;
        if (isNewAgain) location.resetProgress();
        if (isNewAgain || hasOpened || hasLockChanged) {
            draw(mark);
            _assets->loadAssets();
        } else if (opensIn > 0 || location.isRefreshing()) drawInfo(mark);
    }
}

GUIElement* MapStrip::getNextToOpen(double& seconds) const {
    GUIElement* next = nullptr;
    for (const Mark& mark : _marks)
        if (double opensIn = mark.location->getReqStartTime() - ServerTime::getTimestamp();
            opensIn > 0 && (!next || opensIn < seconds)) {
            seconds = opensIn;
            next = mark.element;
        }
    return next;
}

void MapStrip::onDispose() {
    if (_drag) _drag->dispose();
    _glide.stop();
    Object::onDispose();
}
