#pragma once
#include "base/Object.h"
#include <vector>

class Core;
class MineTile;

/// What to do with a tap.
enum class DiggingQueueResult { Default, PostponeTileHandling }; // now, or when its turn comes

/// The tiles that the player tapped while the hero was busy, in that order. Each wears its number.
class DiggingQueue : public Object {
public:
    DiggingQueue(int maxQueue, Core* core);
    bool isDisabled() const; // by the player, or altogether
    DiggingQueueResult processTile(MineTile& tile);
    // `showUI`: one sees that they are dropped. False: it was empty
    bool clear(bool showUI = false);
    bool removeFromQueue(MineTile* tile, bool showRemovedUI = false); // true: it was the first
    MineTile* getFirst() const; // null: empty

private:
    WeakRef<Core> _core;
    int _maxQueue;
    std::vector<WeakRef<MineTile>> _diggingQueue;
};
