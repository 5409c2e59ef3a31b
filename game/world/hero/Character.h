#pragma once
#include "engine/GCallback.h"
#include "engine/components/GComponent.h"
#include "engine/tween/RunningTween.h"
#include "game/world/hero/CharacterState.h"
#include "game/world/hero/DiggingQueue.h"
#include "game/world/mine/MineTile.h"
#include <map>
#include <string>
#include <vector>

class CharacterSpineAnimation;
class Core;
class MineLoader;
class MineRenderer;

/// The hero on a mine's floor. A tap on a tile sends him there: he walks cell by cell and then digs it, uses it, moves
/// it or talks to whoever stands on it.
///
/// Its sources: Character.cpp (position, walking), CharacterDigging.cpp, CharacterActions.cpp (switches, things that are
/// turned and moved, ways out, people), CharacterMiniGames.cpp.
class Character : public GComponent {
public:
    static constexpr double DIG_TIME = 0.5, DIG_TIME_SPEEDUP = 0.15, DIG_TIME_TESTER = 0.01; // seconds
    static constexpr double WALK_PER_FRAME_TESTER = 10, DRAG_PER_FRAME_TESTER = 5;
    // units, at 35 frames a second
    static constexpr double WALK_PER_FRAME = 6, WALK_PER_FRAME_SPEEDUP = 8.5, DRAG_PER_FRAME = 3,
                            DRAG_PER_FRAME_SPEEDUP = 5;

    /// For each floor, and again when the hero looks different now.
    void setup(Core* core, MineRenderer* mineRenderer);
    void setPosition(int x, int y); // at once
    int mineX = 0, mineY = 0; // where he stands or steps to
    Ref<DiggingQueue> diggingQueue;

    /// A tap. While he is busy it waits in the queue, if there is room.
    void go(MineTile* tile);
    void clearPath(); // he stops after this step
    void finishUse();
    void stopWalk(); // at once, and whatever else he does
    bool isBusy() const { return _inAction || _moving; }
    static double getSpeed(Core* core, bool dragging); // seconds a cell
    bool breakTile(MineTile* tile, double digTime); // false: not enough energy
    double getDigTime() const;

    // How he looks
    GCallback0 onStateChange;
    bool isState(CharacterState state) const;
    void setState(CharacterState state, Heading direction = Heading::NONE, DragType type = DragType::NONE,
                  int digAnimation = 1);
    void refreshState();
    void setForcedSkinId(int id); // 0: the player's own
    int getActiveSkinId() const;
    void setUnderWater(bool value);
    void setInSpace(bool value);
    void setupInTowerFloor(bool value); // he is tired by the tower's energy
    CharacterSpineAnimation* getCharacterSpineAnimation() const { return _characterSpine; }

    MineTile* getHandlingTile() const { return _handlingTile; } // that he goes to
    Heading getPositionVsTile(const MineTile& tile) const; // the side where he stands; none: not beside it
    static Heading getDirection(int x, int y, int fromX, int fromY);

protected:
    void onDispose() override;

private:
    // Walking
    void goInternal(MineTile* tile);
    bool findPath(MineTile* tile);
    bool planPath(MineTile* tile);
    bool planPathToPerson(MineTile* tile);
    bool cantGetThere(MineTile* tile);
    void goPath(const std::vector<int>& cells, MineTile* target, bool onlyForNpc = false);
    void step();
    void stepFinished(int dx, int dy, int draggableId);
    void press(int x, int y, int draggableId, DragType type, int heroX, int heroY); // a plate may lie there
    void walkFinished();
    void handleExit(MineTile* tile);
    bool leaveThrough(MineTile* tile); // a way up, down or elsewhere
    void handleTarget();
    void startNext(MineTile* finished); // the queue goes on
    MineTile* tileAt(int x, int y) const;
    MineLoader& floor() const;

    // Digging
    void afterBreak(MineTile* tile);
    void takePassiveBonuses(MineTile& tile);
    std::map<int, int> getAfterClaimUsables(const MineTile& tile) const;
    int energyKind() const;
    void showLackOfEnergy(MineTile* tile);
    void showCost(int cost, double height) const;

    // Switches, things, people
    void useTile(MineTile* tile);
    void afterUse(MineTile* tile, bool wasActive);
    bool selectDraggable(MineTile* tile, bool clearWithBadges);
    bool tapWhileSelected(MineTile* tile);
    void manipulateTile(bool left);
    void afterManipulate();
    void dragTile(MineTile* to);
    void dragFailed(MineTile* tile, bool lacksEnergy);
    void teleport(int teleportId);
    void talkToNpc(MineTile* tile);
    void hear(MineTile* tile); // what somebody there says

    // Puzzles that stand before a step, a dig or a talk
    bool startMiniGame(MineTile* tile, void (Character::*success)());
    void goAfterMiniGame();
    void breakTileAfterMiniGame();
    void afterMiniGameBreak(MineTile* tile);
    void talkToMiniGameFinished();
    void miniGameCanceled();
    void digAnimation(MineTile* tile, CharacterState state);
    void tell(int kind, MineTile* tile) const; // a HeroActed

    struct Cell {
        int x, y, draggableId;
    };
    WeakRef<Core> _core;
    WeakRef<MineRenderer> _mineRenderer;
    Ref<CharacterSpineAnimation> _characterSpine;
    std::vector<Cell> _path; // the next cell last
    bool _pathIsOnlyForNpc = false, _wasFullBeforeBreak = false, _inAction = false, _moving = false;
    WeakRef<MineTile> _miniGameTile, _targetTile, _handlingTile, _draggingTo, _draggingFinal, _turnedTile;
    DraggablePositions _draggingPositions;
    DragType _draggingType = DragType::NONE;
    Heading _draggingDirection = Heading::NONE;
    RunningTween _moveTween, _useTween, _exitTween;
};
