/*
 * Loads the mine's floors through the data manager, has the controller search them, and sends a
 * particle node along the way that comes back. Entering a mine drops everything known and, with
 * the finder active, asks for all floors; taking the stairs normally refreshes just the floor left
 * behind. Once no answer is outstanding, the controller is set up and a waiting tap is served. The
 * controller keeps plain pointers to the views in _otherFloorsMap, so a change to that map has to
 * be followed by init or preceded by clear.
 */
#include "game/world/finder/TileFinder.h"
#include "client/log/MurroError.h"
#include "engine/node/GNode.h"
#include "engine/tilemap/GTile.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/world/finder/ParticleTileFinder.h"
#include "game/world/finder/TileFinderController.h"
#include "game/world/hero/Character.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"

constexpr double STEP_TIME = 0.2, GLOW_TIME = 0.75, TEXT_TIME = 10; // seconds; a cell takes a step

static double middle(int cell) { return (cell + 0.5) * MineTile::SIZE; }

TileFinder::TileFinder(MineLoader* floor) : _floor(floor), _view(*floor), _controller(make<TileFinderController>()) {}
TileFinder::~TileFinder() = default;

// The floors

void TileFinder::mineEntered(bool isActive) {
    hideWay();
    forgetFloors();
    _number = _view.getOrderID();
    if (isActive) getAllFloors();
}

/// Of the others only the floor that he has left isn't as it was.
void TileFinder::floorChanged(bool isActive) {
    // With answers outstanding or no floors set up, a single refresh isn't enough and everything
    // is loaded anew. Otherwise going from floor 1 to 2 asks for floor 1 only, and the search
    // number stays, so the other floors are kept.
    if (!isActive || !_controller->isInitialized() || !_asked.empty()) return mineEntered(isActive);
    hideWay();
    int left = std::exchange(_number, _view.getOrderID());
    _asked.push_back(_search);
    _floor->getCore()->getDataManager()->getFloorData(_floor->getMineId(), left,
                                                      bind(this, &TileFinder::addAnotherFloorData), true);
}

void TileFinder::getAllFloors() {
    Core& core = *_floor->getCore();
    int mine = _floor->getMineId(), floors = core.getLoadersManager()->getLocationLoader()->getFloors(mine);
    for (int floor = 1; floor <= floors; ++floor) {
        _asked.push_back(_search);
        core.getDataManager()->getFloorData(mine, floor, bind(this, &TileFinder::addAnotherFloorData), floor == floors);
    }
}

/// Answers come in the order of the questions. Those of an earlier search may tell of another mine.
void TileFinder::addAnotherFloorData(const Dynamic& reply) {
    if (_asked.empty() || !_floor) return;
    int search = _asked.front();
    // The entry is removed even if the answer is outdated or an error; otherwise later answers
    // would be matched with the wrong search.
    _asked.pop_front();
    if (search != _search) return;
    if (reply["error"].toBool()) MurroError::info("non instanced floor");
    else {
        Ref<MineLoader> floor = make<MineLoader>(_floor->getCore());
        if (floor->build(_floor->getMineId(), reply)) {
            std::unique_ptr<OtherFloor>& known = _otherFloorsMap[floor->getPlan().getFloorId()];
            // The old copy's view goes with it while the controller may still point there; init
            // below replaces those pointers before the next search.
            if (known) known->mine->dispose();
            known = std::make_unique<OtherFloor>(floor);
        }
    }
    if (!_asked.empty()) return;
    // Floors that failed to load are simply absent, and the search runs with the rest.
    init(false);
    if (std::exchange(_isWanted, false)) findTile();
}

void TileFinder::init(bool walkableNpcs) {
    _walkableNpcs = walkableNpcs;
    std::map<int, ISearchableFloor*> floors;
    for (auto& [id, floor] : _otherFloorsMap) floors[id] = &floor->view;
    int mine = _floor->getMineId();
    LocationsLoaderCSV& locations = *_floor->getCore()->getLoadersManager()->getLocationLoader();
    _controller->init(mine, floors, locations.getFloors(mine), walkableNpcs);
}

void TileFinder::forgetFloors() {
    ++_search; // what is still to be answered belongs to another floor
    _isWanted = false;
    // The controller lets go of its pointers before the floors that they lead to are disposed of.
    _controller->clear();
    for (auto& [id, floor] : std::exchange(_otherFloorsMap, {})) floor->mine->dispose();
}

// The way

void TileFinder::findTile() {
    MineRenderer* renderer = _floor->getRenderer();
    Character* hero = renderer ? renderer->getCharacter() : nullptr;
    if (!hero) return;
    // An entry of the current search at the back means that its answers are on their way, so the
    // tap only waits. If there are just outdated entries or none, the floors are asked for now,
    // which also covers a mine entered with the finder inactive.
    if (!_controller->isInitialized() || (!_asked.empty() && _asked.back() == _search)) {
        _isWanted = true;
        if (_asked.empty() || _asked.back() != _search) getAllFloors();
        return;
    }
    hideWay();
    _path = find();
    if (_path.empty())
        return renderer->showText(hero->mineX, hero->mineY, LocalizationManager::trans("GUI2986"), TEXT_TIME);
    // The hero's own cell as the whole way means that he is already at the goal or on the door to
    // take. The stream still starts, so that the cell lights up.
    if (_path == PathArray{hero->mineX, hero->mineY})
        renderer->showText(hero->mineX, hero->mineY - 2, LocalizationManager::trans("FND001"), TEXT_TIME);
    if (renderer->isFocusNeeded(hero->mineX, hero->mineY)) renderer->focus(hero->mineX, hero->mineY);
    _effect = GNode::createWithComponent<ParticleTileFinder>("finder");
    _effect->getNode()->setPosition(middle(hero->mineX), middle(hero->mineY));
    renderer->getNode()->addChild(_effect->getNode());
    animatePathfinderWay();
}

/// People stand in the way, unless there is none but through them.
PathArray TileFinder::find() {
    const Character& hero = *_floor->getRenderer()->getCharacter();
    // The last search may have left people walkable, and that setting is built into the grids of
    // all floors, so they are rebuilt before the strict attempt.
    if (_walkableNpcs) init(false);
    PathArray path = _controller->find(hero.mineX, hero.mineY, &_view);
    if (!path.empty()) return path;
    init(true);
    return _controller->find(hero.mineX, hero.mineY, &_view);
}

void TileFinder::hideWay() {
    if (_effect) _effect->getNode()->dispose();
    _path.clear();
}

void TileFinder::animatePathfinderWay() {
    if (!_effect) return;
    // Each call uses up one cell and its tween calls back here. For 3, 4, 3, 5 the first call
    // heads for (3, 4), the second for (3, 5) and lights it up, and the third ends the stream.
    if (_path.size() < 2) return _effect->stopAndDispose();
    int x = _path[0], y = _path[1];
    _path.erase(_path.begin(), _path.begin() + 2);
    if (_path.empty()) highlight(x, y);
    GTween::create(_effect->getNode(), STEP_TIME)
        ->to("x", middle(x))
        ->to("y", middle(y))
        ->onComplete(bind(this, &TileFinder::animatePathfinderWay));
}

void TileFinder::highlight(int x, int y) {
    MineTile* last = _floor ? _floor->getTileAt(x, y) : nullptr;
    TileView* view = last && last->isVisible() ? last->getView() : nullptr;
    if (!view) return;
    for (const Ref<GTile>& cell : {view->miscRenderer, view->staticAddonRenderer, view->tileRenderer,
                                   view->backgroundAddonRenderer, view->backgroundRenderer}) {
        // Just the first layer present, counted from the front of this list, glows: up for 0.75
        // seconds and back to its normal colour in as many.
        if (!cell) continue;
        GTween::create(cell, GLOW_TIME)
            ->to("red", 3)
            ->to("green", 2.4)
            ->to("blue", 1.3)
            ->next(GLOW_TIME)
            ->to("red", 1)
            ->to("green", 1)
            ->to("blue", 1);
        return;
    }
}

void TileFinder::onDispose() {
    // This also raises the search number, so an answer that arrives later is dropped and builds no
    // floor.
    forgetFloors();
    Object::onDispose();
}
