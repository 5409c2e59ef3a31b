#pragma once
#include "base/Callback.h"
#include "base/Object.h"
#include "game/world/mine/Heading.h"
#include <string>
#include <vector>

class BeaconPart;
class LoadersManager;
class Loot;
class MineLoader;
class MiniGameStruct;
class Npc;
class TileView;

/// What there is on a tile besides ground, things and people. Plans write it as this letter.
enum class MiscType : char { NONE = 0, BEACON = 'B', HINT = 'H', ENTRANCE = 'N', EXIT = 'X' };

/// Where a thing can be pushed or turned to.
struct DraggablePositions {
    struct Cell {
        int x = 0, y = 0;
    };
    // its own cell first, then those of a left and a right turn if it can turn
    std::vector<Cell> positions;
    bool arrow_left = false, arrow_right = false, arrow_top = false, arrow_bottom = false, can_drag = false;
};

/// One cell of a mine's floor as the rules know it: what covers it, what lies under that, and what can be done with it.
/// The floor fills it when it is loaded; later the hero, beacons and scripts change it and call `updateRenderers`. How it
/// looks is its `TileView`'s business, what a switch on it does its `BeaconPart`'s.
class MineTile : public Object {
public:
    static constexpr int SIZE = 60; // units; cell (x, y) begins at (60 x, 60 y)
    enum Status { UNDUG = 0, BREAKING = 1, DUG = 2 };
    /// Bits of the walking grid; a cell without any can be walked on.
    static constexpr int WALKABLE_DRAGGABLE = 1, WALKABLE_ADDON = 2, WALKABLE_BEACON = 16, WALKABLE_TILE = 32,
                         WALKABLE_HINT = 64, WALKABLE_NPC = 128, WALKABLE_FOG = 256;

    MineTile(MineLoader* loader, int x, int y);
    ~MineTile() override;
    const int mineX, mineY, mineIndex; // column, row, and place in the floor's list
    MineLoader* getFloor() const { return _mineLoader; }

    // What covers it
    void setTileID(int tileId, int subtypeId, int regionId); // a region may have its own kind; 0: none
    int getTileId() const { return _tileId; }
    int getOriginalTileId() const { return _originalTileId; }
    int getStaminaCost() const { return _stamina; } // of digging it
    int tileSubtype = 0, tileStatus = UNDUG;
    bool isVisible() const; // not under fog
    bool wasSeen() const { return _visible; } // by the player himself
    static inline bool revealed = false; // testers see everything
    void setVisible(bool value) { _visible = value; }
    bool isBreakable() const { return _tileId != 0 && _stamina >= 0 && tileStatus == UNDUG; }
    bool castShadow() const { return _tileId && _shadow && tileStatus == UNDUG; }
    void onBreakTile(); // the hero begins to dig

    // What lies there
    int backgroundId = 0, backgroundAddonId = 0, foregroundAddonId = 0, staticAddonId = 0;
    int teleportId = 0, teleportTarget = 0;
    MiscType miscType = MiscType::NONE;
    int miscId = 0; // 0: none of these; of a part the beacon's
    bool isHint() const { return isMisc(MiscType::HINT); }
    bool isExit() const { return isMisc(MiscType::EXIT); }
    bool isEntrance() const { return isMisc(MiscType::ENTRANCE); }
    bool isTeleport() const { return teleportId && tileStatus == DUG; }
    std::vector<Ref<Loot>> loot, npcLoot;
    int eventPassXP = 0;
    void removeStaminaExpLoot();
    void removeEventPassExpLoot();
    std::string sound_dig, sound_background, sound_draggable;

    // A switch, or a part of one. It stays here when a script has taken it away: then it isn't one any more.
    Ref<BeaconPart> beacon; // null: there never was any
    bool isBeaconPart() const { return miscId && miscType == MiscType::BEACON; }
    bool isUsable() const;
    bool isPitEnabledByDrag(int dragId) const;

    // A thing that can be moved
    int draggableId = 0, draggableSegmentedId = 0;
    Heading draggableStatus = Heading::RIGHT;
    int lightColor = 1;
    bool canMove() const;
    bool canRotate() const;
    bool canManipulate() const;
    int getDraggableStaminaCost() const; // for each cell
    /// `playerPos`: the side where the hero stands.
    DraggablePositions getDraggablePositions(Heading playerPos, bool move, bool rotate, bool unlimited = false) const;
    void doBeforeManipulate(bool left); // a quarter turn

    // Light
    bool isBeamEmitter() const;
    bool isBeamSensor() const;
    bool isBeamPass() const;
    Heading getMirror() const; // how it stands; none: there is no mirror
    int getFilter() const; // its colour; 0: none

    // Somebody who stands there
    int npcId = 0;
    bool npcStanding = false;
    WeakRef<Npc> npc;
    bool isNpc() const { return npc; }
    void removeNpc(bool checkId);
    void showNpcText();

    // A puzzle that waits there
    void addMinigame(MiniGameStruct* minigame); // it may bring a tile or a person
    MiniGameStruct* getMiniGame() const { return _minigame.get(); } // solved or not
    MiniGameStruct* getActiveMiniGame() const; // null: none, or it is solved
    bool hasActiveTileMiniGame() const;
    bool hasActiveStepMiniGame() const;
    bool hasActiveNpcMiniGame() const;
    void runActiveMiniGame(const Callback<>& successCallback, const Callback<>& cancelCallback);

    // Walking
    bool isWalkable() const;
    void updateWalkability();

    // How it looks
    void updateRenderers(bool updateAssets = false); // after each change, if its floor is on the screen
    TileView* getView() const; // null: nobody draws its floor

protected:
    void onDispose() override;

private:
    LoadersManager& tables() const;
    bool isMisc(MiscType type) const { return miscId && miscType == type && tileStatus == DUG; }
    void markSolidAddon();

    WeakRef<MineLoader> _mineLoader;
    Ref<MiniGameStruct> _minigame;
    bool _visible = false, _solidAddonMarked = false;
    int _tileId = 0, _originalTileId = 0, _stamina = 0, _shadow = 0;
};
