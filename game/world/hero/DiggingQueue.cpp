/*
 * Keeps the tapped tiles in the order of the taps and tells the caller whether to handle a tap now
 * or later. `processTile` adds tiles, `removeFromQueue` takes one out and renumbers the rest, and
 * `clear` drops them all. The tiles are held weakly, so an entry may turn null while it waits.
 */
#include "game/world/hero/DiggingQueue.h"
#include "base/Lists.h"
#include "game/Core.h"
#include "game/backend/storage/PlayerSettings.h"
#include "game/world/mine/MineTile.h"
#include "game/world/mine/TileView.h"
#include <algorithm>

DiggingQueue::DiggingQueue(int maxQueue, Core* core) : _core(core), _maxQueue(maxQueue) {}

bool DiggingQueue::isDisabled() const {
    return _maxQueue < 1 || !_core || !_core->getPlayerSettings()->isDiggingQueueSettings();
}

DiggingQueueResult DiggingQueue::processTile(MineTile& tile) {
    bool isPlace = tile.isEntrance() || tile.isExit() || tile.isTeleport();
    if (isDisabled() || (tile.isWalkable() && !isPlace)) { // free ground: the player wants something else now
        clear(true);
        return DiggingQueueResult::Default;
    }
    bool canWait = tile.isBreakable() || tile.isUsable();
    if (!tile.isWalkable() && !canWait && !tile.isNpc() && !tile.canMove() && !tile.canManipulate() && !tile.isHint())
        return DiggingQueueResult::Default;
    // Only something to break or use can begin a queue; a person or a movable thing can merely
    // join one.
    if (_diggingQueue.empty() && !canWait) return DiggingQueueResult::Default;
    bool isQueued = contains(_diggingQueue, &tile);
    // With room for 2, tile A returns `Default` and stays as the first, and B is postponed. C
    // finds the queue full and is postponed without being added, as is a second tap on B.
    if (int(_diggingQueue.size()) < _maxQueue && tile.isVisible() && !isQueued) {
        _diggingQueue.push_back(&tile);
        tile.getView()->showDiggingQueueUISelected(int(_diggingQueue.size()) - 1, true);
        if (_diggingQueue.size() == 1) return DiggingQueueResult::Default;
    }
    return DiggingQueueResult::PostponeTileHandling;
}

bool DiggingQueue::clear(bool showUI) {
    if (_diggingQueue.empty()) return false;
    // The member is emptied before any view is told.
    for (const WeakRef<MineTile>& tile : std::exchange(_diggingQueue, {}))
        if (TileView* view = tile ? tile->getView() : nullptr) {
            if (showUI) view->showDiggingQueueUIRemoved();
            else view->hideDiggingQueueUI();
        }
    return true;
}

bool DiggingQueue::removeFromQueue(MineTile* tile, bool showRemovedUI) {
    auto found = std::find(_diggingQueue.begin(), _diggingQueue.end(), tile);
    // The test for null keeps an entry whose tile is gone from counting as a match.
    if (!tile || found == _diggingQueue.end()) return false;
    bool wasFirst = found == _diggingQueue.begin();
    _diggingQueue.erase(found);
    if (showRemovedUI) tile->getView()->showDiggingQueueUIRemoved();
    else tile->getView()->hideDiggingQueueUI();
    // Numbers start at 0 and close the gap: without the first of three, the others change from 1
    // and 2 to 0 and 1.
    for (size_t i = 0; i < _diggingQueue.size(); ++i)
        if (_diggingQueue[i]) _diggingQueue[i]->getView()->showDiggingQueueUISelected(int(i));
    return wasFirst;
}

MineTile* DiggingQueue::getFirst() const { return _diggingQueue.empty() ? nullptr : _diggingQueue.front().get(); }
