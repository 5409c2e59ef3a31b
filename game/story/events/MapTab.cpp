#include "game/story/events/MapTab.h"
#include "base/Lists.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/unlocks/MineGuest.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/events/EventScreen.h"
#include "game/world/map/MapManager.h"
#include "game/world/map/MapStrip.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>
#include <utility>

static const Register<MapTab, Object> registered("MapTab", [](auto& c) {
    c.method("scrollMouseDown_handler", &MapTab::scrollMouseDown_handler);
});

namespace {

struct Row {
    double x, y;
};
constexpr Row ONLY_ROW{0, 0}, UPPER_ROW{0, -200}, LOWER_ROW{0, 230};

} // namespace

MapTab::MapTab(EventScreen* screen, GUIElement* element) : EventTab(screen, element) {
    int id = screen->getEventId();
    StoriesLoaderCSV& table = *core()->getLoadersManager()->getStoriesLoader();
    GameHelper::setTextModel(part("event_name"), LocalizationManager::transToUpperCase(table.getNameLoc(id)));
    GameHelper::setTextModel(part("mines_closed_text"), LocalizationManager::trans("EVE003"));
    createStrip();
    _strip->scrollTo([](const MapLocation&) { return false; });
}

const GViewport& MapTab::getView() const { return _screen->getMapCamera()->getViewport(); }

void MapTab::fitScreen() {
    if (getView().getVisibleBounds() == _drawnFor) return;
    MapStrip::View view = _strip->getView();
    _strip->dispose();
    createStrip();
    _strip->setView(view);
}

void MapTab::createStrip() {
    _drawnFor = getView().getVisibleBounds();
    _strip = make<MapStrip>(core(), assets(), _prototypeInstance, _screen->getMapCamera());
    _strip->isOpen = [this] { return _screen && _screen->isEventActive() && !areMinesClosed(); };
    createStoryLocations();
    _strip->show(core()->getLoadersManager()->getStoriesLoader()->getBgGraphics(_screen->getEventId()));
}

/// Some events close them before the end.
bool MapTab::areMinesClosed() const { return MineGuest::ask(&MineGuest::closesMinesOf, _screen->getEventId()); }

void MapTab::createStoryLocations() {
    int story = _screen->getEventId();
    StoriesLoaderCSV& table = *core()->getLoadersManager()->getStoriesLoader();
    std::vector<MapLocation*> locations =
        core()->getMapManager()->getLocations(0, "story", &table.getLocations(story), ITutorialLocations::instance);
    std::stable_sort(locations.begin(), locations.end(), [](const MapLocation* a, const MapLocation* b) {
        return std::pair(a->group_id, a->order_id) < std::pair(b->group_id, b->order_id);
    });
    // The first mine of a builder event is entered from its own screen.
    if (core()->getStoriesManager()->getGlobalContractId(story) && !locations.empty())
        locations.erase(locations.begin());

    const std::vector<int>& extended = table.getExtendedLocations(story);
    auto isExtended = [&](const MapLocation* mine) { return contains(extended, mine->def_id); };
    double middle = part("locations")->getPreferredHeight() / 2, width = getView().getVisibleWidth(),
           step = MapStrip::getStep();
    for (bool lower : {false, true}) {
        Row row = extended.empty() ? ONLY_ROW : lower ? LOWER_ROW : UPPER_ROW;
        // a row that fits stands in the middle
        double steps = step * double(std::ranges::count(locations, lower, isExtended));
        double x = row.x + (steps - step + MapStrip::SIGN <= width ? (width - steps - step) / 2 : 0);
        bool isFirst = true;
        for (MapLocation* mine : locations) {
            if (isExtended(mine) != lower) continue;
            mine->loc_type = "story";
            _strip->add(mine, x += step, middle + row.y, !std::exchange(isFirst, false));
        }
    }
}

void MapTab::showTab() {
    EventTab::showTab();
    core()->getSoundManager()->showScreen("mapScreen");
}

void MapTab::update(double delta) {
    _strip->update(delta);
    part("mines_closed")->setVisible(_screen->isEventActive() && areMinesClosed());
}

void MapTab::refresh() { _strip->refresh(); }
void MapTab::scrollMouseDown_handler(const GMouseInput& input) { _screen->keepDrag(_strip->drag(input)); }

void MapTab::onDispose() {
    _strip->dispose();
    EventTab::onDispose();
}
