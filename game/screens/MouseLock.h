#pragma once
#include "base/Lists.h"
#include "base/Object.h"
#include <algorithm>
#include <vector>

/// Who holds back the player's input right now. Each kind counts once, however often it is asked for.
class MouseLock : public Object {
public:
    static constexpr int REMOVE_ALL_LOCKS = -1, GENERAL_LOCK = 0, SCREEN_MANAGER_LOCK = 1, POPUP_LOCK = 2,
                         VIDEO_MANAGER_LOCK = 3, SPEAKER_HINT_LOCK = 4, REST_LOCK = 5;

    bool isLocked() const { return !locks.empty(); }
    bool isOnlyResting() const { return locks == std::vector{REST_LOCK}; }
    bool addLock(int lock) { // false: it was there already
        if (contains(locks, lock)) return false;
        locks.push_back(lock);
        return true;
    }
    bool removeLock(int lock) {
        return std::erase_if(locks, [lock](int held) { return held == lock || lock == REMOVE_ALL_LOCKS; }) > 0;
    }

private:
    std::vector<int> locks;
};
