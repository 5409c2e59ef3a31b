// Taps, and where the camera looks.
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/storage/PlayerSettings.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/hero/Character.h"
#include "game/world/hero/Npc.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/OffScreenIndicator.h"
#include "gui/cameras/CameraDragManager.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>
#include <cmath>

constexpr double SIZE = MineTile::SIZE, PAN_SECONDS = 1.2;

/// Where the middle of the view may be: little is ever seen beyond the floor's edges, yet nothing hides under the menus.
GRectangle MineRenderer::getCameraArea() const {
    constexpr double BEYOND = 3 * SIZE;
    GRectangle area = _mineLoader->calcBoundries();
    auto shrink = [](double& start, double& size, double shown) {
        // Take a floor 20 tiles wide. A view of 10 gives an inset of 5 - 3 = 2, so its middle may
        // go from 2 to 18 and 3 tiles beyond the edge can be seen. A view of 4 gives no inset. A
        // view of 30 would give 12, which is cut to 10: the area shrinks to a point in the middle.
        double inset = std::clamp(shown / 2 - BEYOND, 0.0, size / 2);
        start += inset;
        size -= 2 * inset;
    };
    GPoint visible = _mineLoader->getVisibleTiles();
    shrink(area.x, area.width, visible.x * SIZE);
    shrink(area.y, area.height, visible.y * SIZE);
    return area;
}

void MineRenderer::updateCamera() {
    if (!_mineLoader) return;
    // The manager is made anew with this floor's area and starts on the hero, so a call also
    // throws away where the player had dragged the view.
    CameraDragManager::disposeInstance();
    IMurroCameraController* camera = _core->getMineCamera();
    GPoint hero = middleOf(_character->mineX, _character->mineY);
    CameraDragManager* drag = CameraDragManager::apply(camera, getCameraArea(), hero.x, hero.y, camera);
    drag->setPopupVisibleStopsDrag(true);
    drag->setAutoPan(true);
    drag->setListenForPositionChangeDiff(10);
    drag->getListerForPositionChangeCallback().add(bind(this, &MineRenderer::refreshMurroIndicator));
    camera->getZoomChangeCallback().add(bind(this, &MineRenderer::viewChanged));
}

void MineRenderer::updateCameraBounds() {
    if (_mineLoader) CameraDragManager::updateBounds(getCameraArea());
}

/// The nearer he looks, the further he may go; from far away the floor stays in the middle.
void MineRenderer::viewChanged() {
    if (!_rendering || !_mineLoader) return;
    updateCameraBounds();
    // During a focus the pan owns the camera, and its target has already been kept within the
    // area.
    if (!_isFocus) CameraDragManager::moveInside();
    refreshMurroIndicator();
}

/// A window that has become narrower may have lost him.
void MineRenderer::findHero() {
    constexpr double EDGE = 1, BARS = 2; // tiles
    if (!_rendering || !_mineLoader || !_character || _isFocus) return;
    // He counts as lost when he is less than a tile from the left or right edge, or less than two
    // from the top or bottom.
    if (!isFocusNeeded(_character->mineX, _character->mineY, EDGE, EDGE, BARS, BARS)) return;
    updateCamera();
    refreshMurroIndicator();
}

GPoint MineRenderer::getCameraPosition() const {
    GNode* camera = _core->getMineCamera()->getNode();
    // In tiles, with fractions: over the middle of tile 4 it is 4.5. Compare it with whole tile
    // numbers only after rounding down, as isAt() does.
    return {camera->getX() / SIZE, camera->getY() / SIZE};
}

// Taps

bool MineRenderer::canGo() const {
    // Four locks, each with its own owner: setInteractable(), a script, a running focus, and the
    // drag manager's switch. All of them must be open.
    return !_interactivityDisabled && !_isBeaconActionFocus && !_isFocus && CameraDragManager::enabled;
}

/// He means what he has touched, though the thumb rolls or the land moves on with the hero.
void MineRenderer::mouseUp_handler(const GMouseInput& input) {
    if (!canGo() || !_mineLoader) return;
    GPoint meant = _pressed.value_or(GPoint{input.worldX, input.worldY});
    int x = truncToInt(meant.x / SIZE), y = truncToInt(meant.y / SIZE);
    // Held by a Ref, so the tile outlives whatever go() sets off and can still be handed to the
    // listeners.
    Ref<MineTile> tile = _mineLoader->getTileAt(x, y);
    if (!tile)
        return MurroError::info("MineRenderer: a tap beyond the floor, at " + formatNumber(x) + "," + formatNumber(y));
    _character->go(tile);
    onTileClicked.dispatch(tile);
}

/// Ground before him is dug; else the hero goes to where he stands.
void MineRenderer::onNpcMouseClick(Npc* npc, const GMouseInput& input) {
    if (!canGo() || !_mineLoader) return;
    // The tile comes from the place that was touched, since a person's picture may reach over
    // neighbouring cells. Where there is no tile, the person's own one is used.
    MineTile* tile = _mineLoader->getTileAt(int(std::floor(input.worldX / SIZE)), int(std::floor(input.worldY / SIZE)));
    _character->go(tile && tile->isBreakable() ? tile : npc->mineTile.get());
}

void MineRenderer::setInteractable(bool value) {
    _interactivityDisabled = !value;
    refreshIndicatorMouseEnabled();
}

void MineRenderer::setBeaconActionFocus(bool value) {
    _isBeaconActionFocus = value;
    refreshIndicatorMouseEnabled();
}

// The hero's doings that the screen hears of

void MineRenderer::breakTile_handler(bool lastTile) {
    // Counted first, so the listeners of both events already find the new progress. The end of the
    // location is told before the end of the tile.
    _mineLoader->incProgress();
    if (lastTile) onMineFinished.dispatch();
    onBreakTileFinished.dispatch();
}

void MineRenderer::doExit(int miscId, const std::string& direction) {
    // Taps are locked before anybody hears of the exit, so that another tap can't send the hero
    // elsewhere while it is handled.
    setInteractable(false);
    onExit.dispatch(miscId, direction);
}

void MineRenderer::stopWalk() {
    if (_character) _character->stopWalk();
}

// Looking at something

bool MineRenderer::isFocusNeeded(double x, double y, double left, double right, double top, double bottom) const {
    // All in tiles; the margins make the view smaller. With the camera at 10 and 8 tiles visible,
    // it reaches from 6 to 14; with a left margin of 2, a tile at 7 already needs a focus.
    GPoint camera = getCameraPosition(), visible = _mineLoader->getVisibleTiles();
    return x < camera.x - visible.x / 2 + left || x > camera.x + visible.x / 2 - right ||
           y < camera.y - visible.y / 2 + top || y > camera.y + visible.y / 2 - bottom;
}

void MineRenderer::turnToWords(const MineTile& tile, const Callback<>& then) {
    // In tiles: room for the bars, the bubble over his head, and the hero beside him.
    constexpr double LEFT = 2, RIGHT = 2, TOP = 4, BOTTOM = 2;
    keepWordsFree(); // on the camera's way, too
    // The time for reading starts again on arrival, so the pan doesn't use up part of it.
    Callback<> speak = bind(this, [this, then] {
        keepWordsFree();
        then();
    });
    // While another focus runs, the words come at once: a second focus() would dispose the tweens
    // of the first, on which its own callback depends.
    if (_isFocus || !isFocusNeeded(tile.mineX, tile.mineY, LEFT, RIGHT, TOP, BOTTOM)) return speak();
    // Forced, because the tile may be in view and only lack the room asked for above; focus()
    // checks without margins and would stay where it is.
    focus(tile.mineX, tile.mineY, {.force = true}, speak);
}

void MineRenderer::focus(int x, int y, const FocusOptions& options, const Callback<>& callback) {
    GPoint start = options.returnPosition ? *options.returnPosition : getCameraPosition();
    // The way back is kept as a whole tile, so a return ends on that tile's middle, not on the
    // exact spot where the camera was.
    int startX = int(std::floor(start.x)), startY = int(std::floor(start.y));
    _isFocus = true;
    CameraDragManager::enabled = false;
    if (!_character->isState(CharacterState::START_DRAG)) _character->clearPath(); // or he lets go of what he holds
    refreshIndicatorMouseEnabled();
    GameHelper::disposeTween(_focusReturnTimer);
    GameHelper::disposeTween(_focusTween);
    _focusReturnTimer = _focusTween = nullptr;
    // If the tile is in view and there is no way back to go, the callback runs at once, before
    // focus() returns. Callers must be ready for both cases.
    bool isInView = !options.force && !isFocusNeeded(x, y), isBack = !options.returns || isAt(startX, startY);
    if (isInView && isBack) return focusFinish(callback);
    // Options and callback are captured by value, since the references may be gone when the tween
    // ends.
    Callback<> then = bind(this, [=, this] {
        if (!options.returns) return focusFinish(callback);
        _focusReturnTimer = GTween::delay(options.delay, bind(this, [=, this] {
                                              pan(x, y, startX, startY, GLinear::none, options.immediate,
                                                  bind(this, [this, callback] { focusFinish(callback); }));
                                          }));
    });
    if (isInView) then(); // an earlier focus of the same script has moved the camera: it still goes back
    else pan(startX, startY, x, y, GQuart::easeOut, options.immediate, then);
}

bool MineRenderer::isAt(int x, int y) const {
    GPoint camera = getCameraPosition();
    return int(std::floor(camera.x)) == x && int(std::floor(camera.y)) == y;
}

void MineRenderer::pan(int fromX, int fromY, int x, int y, GEase ease, bool immediate, const Callback<>& then) {
    GNode* camera = _core->getMineCamera()->getNode();
    GRectangle area = getCameraArea();
    GPoint target = middleOf(x, y);
    // Kept within the same area as dragging, so the camera needn't jump when the player takes over
    // again. A tile near the edge therefore doesn't come to the middle.
    target = {std::clamp(target.x, area.left(), area.right()), std::clamp(target.y, area.top(), area.bottom())};
    if (immediate) {
        camera->setPosition(target.x, target.y);
        return then();
    }
    // The starting tile only decides the time; the tween itself begins wherever the camera is.
    double seconds = fromX == x && fromY == y ? 0.1 : PAN_SECONDS;
    _focusTween = GTween::create(camera, seconds)->to("x", target.x)->to("y", target.y)->ease(ease)->onComplete(then);
}

void MineRenderer::focusFinish(const Callback<>& callback) {
    // The focus ends before the callback, which may begin another one; the other way round,
    // endFocus() would cancel that. The badge is refreshed last, to suit whatever the callback has
    // left.
    endFocus();
    callback();
    refreshMurroIndicator();
    refreshIndicatorMouseEnabled();
}

void MineRenderer::endFocus() {
    // Dragging is switched on again only if a focus had switched it off. clear() also comes
    // through here without one, and must not open a lock that isn't its own.
    if (_isFocus) CameraDragManager::enabled = true;
    _isFocus = false;
    GameHelper::disposeTween(_focusReturnTimer);
    GameHelper::disposeTween(_focusTween);
    _focusReturnTimer = _focusTween = nullptr;
}

// The badge that points at the hero

void MineRenderer::refreshMurroIndicator() {
    if (!_core || _core->isDisposed() || !_rendering || !_mineLoader) return;
    double zoom = _core->getMineCamera()->getZoom();
    // The bars keep their size on the screen, so they cover more tiles from far away: at a zoom of
    // 0.5 the right margin is 2 tiles and the lower one 4. The badge also stays away while words
    // are read.
    if (!_core->getPlayerSettings()->isEnabledOffScreenIndicator() || _wordsTimer ||
        !isFocusNeeded(_character->mineX, _character->mineY, 0, 1 / zoom, 1 / zoom, 2 / zoom)) {
        if (_offscreenIndicator) _offscreenIndicator->hide();
        return;
    }
    if (!_offscreenIndicator) {
        _offscreenIndicator = make<OffScreenIndicator>(_core, bind(this, &MineRenderer::focusOnMurro));
    }
    GPoint camera = getCameraPosition();
    // Turns tiles of the mine into units of the UI camera. With a mine zoom of 1 and a UI zoom of
    // 2, a hero 6 tiles from the middle gets 3 * SIZE.
    double scale = SIZE * zoom / _core->getUiCameraNew()->getZoom();
    _offscreenIndicator->show((_character->mineX + 0.5 - camera.x) * scale,
                              (_character->mineY + 0.5 - camera.y) * scale);
}

void MineRenderer::keepWordsFree() {
    constexpr double READING = 5; // seconds
    // Each call starts the full five seconds again, so words that follow one another keep the
    // badge away without a gap.
    GameHelper::disposeTween(_wordsTimer);
    _wordsTimer = GTween::delay(READING, bind(this, [this] {
                                    // Reset first, because refreshMurroIndicator() hides the badge
                                    // for as long as the timer is set.
                                    _wordsTimer = nullptr;
                                    refreshMurroIndicator();
                                }));
    refreshMurroIndicator();
}

void MineRenderer::focusOnMurro() {
    if (!canGo()) return;
    _offscreenIndicator->hide();
    // Forced, because the badge also shows when the hero stands behind the bars, where focus()
    // would still count him as in view.
    focus(_character->mineX, _character->mineY, {.force = true});
}

void MineRenderer::refreshIndicatorMouseEnabled() {
    if (_offscreenIndicator) _offscreenIndicator->setMouseEnabled(canGo());
}

void MineRenderer::handleScreenHide() {
    // Only hidden: the next refreshMurroIndicator() may show it again.
    if (_offscreenIndicator) _offscreenIndicator->hide();
}
