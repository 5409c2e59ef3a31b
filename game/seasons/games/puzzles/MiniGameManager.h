#pragma once
#include "game/managers/GameManagerInstance.h"
#include "game/player/unlocks/MineGuest.h"
#include <optional>
#include <vector>

class Core;
class MiniGameStruct;

/// Tells which puzzles wait on a mine's floor, and sees to it that solving one is remembered and paid.
class MiniGameManager : public GameManagerInstance, public MineGuest {
public:
    static inline bool MINIGAMES_ENABLED = false; // the player's group has them

    void init(Core* core);
    /// Those of a floor that are in use and not among the completed ones; nothing when there are none at all.
    std::vector<Ref<MiniGameStruct>> getMinigamesOfFloor(int location, int floor,
                                                         const std::vector<int>& solved) override {
        return getMinigamesForLocation(location, floor, solved).value_or(std::vector<Ref<MiniGameStruct>>());
    }
    std::optional<std::vector<Ref<MiniGameStruct>>> getMinigamesForLocation(int locationId, int floorId,
                                                                            const std::vector<int>& alreadyCompleted);
    void finishMiniGame(int miniGameId, bool autoSolved);
    /// Plays any of them at once. The testers' console calls it by name.
    void testFunctionStartMinigameByDefId(int defId);

protected:
    void dispose_protected() override;

private:
    WeakRef<Core> _core;
    Ref<MiniGameStruct> _tested;
};
