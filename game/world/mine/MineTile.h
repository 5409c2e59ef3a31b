#pragma once
#include "base/Callback.h"
#include "base/Object.h"
#include <functional>
#include <string>
#include <vector>

class AddonGClip;
class AnimatedAsset;
class Asset;
class GTexture;
class GTile;
class GTweenStep;
class LoadersManager;
class Loot;
class MineLoader;
class MiniGameStruct;
class Npc;
class TiledAsset;

/// Where a thing can be pushed or turned to.
struct DraggablePositions {
    struct Cell {
        int x = 0, y = 0;
    };
    // its own cell first, then those of a left and a right turn if it can turn
    std::vector<Cell> positions;
    bool arrow_left = false, arrow_right = false, arrow_top = false, arrow_bottom = false, can_drag = false;
};

/// One cell of a mine's floor: what covers it, what lies under that, and what can be done with it. The floor fills the
/// fields; the hero, the beacons and the renderer ask and change it. After a change `updateRenderers` draws it anew.
///
/// Its sources: MineTile.cpp (state and rules), MineTileBeacons.cpp (switches), MineTileViews.cpp (what is drawn).
class MineTile : public Object {
public:
    static constexpr int SIZE = 60;                        // units; cell (x, y) begins at (60 x, 60 y)
    enum Status { UNDUG = 0, BREAKING = 1, DUG = 2 };
    /// Bits of the walking grid; a cell without any can be walked on.
    static constexpr int WALKABLE_DRAGGABLE = 1, WALKABLE_ADDON = 2, WALKABLE_BEACON = 16, WALKABLE_TILE = 32,
                         WALKABLE_HINT = 64, WALKABLE_NPC = 128, WALKABLE_FOG = 256;

    MineTile(MineLoader* loader, int x, int y);

    // What covers it
    void setTileID(int tileId, int subtypeId, int regionId);   // a region may have its own kind; 0: none
    int getTileId() const { return _tileId; }
    int getOriginalTileId() const { return _originalTileId; }
    int getStaminaCost() const { return _stamina; }        // of digging it
    int getShadow() const { return _shadow; }
    int tileSubtype = 0, tileStatus = UNDUG;
    bool isVisible() const;                                // not under fog
    bool wasSeen() const { return _visible; }              // by the player himself
    static inline bool revealed = false;                   // testers see everything
    void setVisible(bool value) { _visible = value; }
    bool isBreakable() const { return _tileId != 0 && _stamina >= 0 && tileStatus == UNDUG; }
    void onBreakTile();                                    // the hero begins to dig

    // What lies there
    int backgroundId = 0, backgroundAddonId = 0, foregroundAddonId = 0, staticAddonId = 0;
    int teleportId = 0, teleportTarget = 0;
    // "B" a part of a beacon, "H" a hint, "N" the way up, "X" the way down
    std::string miscType;
    int miscId = 0;                                        // 0: none of these
    bool isHint() const { return isMisc("H"); }
    bool isExit() const { return isMisc("X"); }
    bool isEntrance() const { return isMisc("N"); }
    bool isTeleport() const { return teleportId && tileStatus == DUG; }
    std::vector<Ref<Loot>> loot, npcLoot;
    int eventPassXP = 0;
    void removeStaminaExpLoot();
    void removeEventPassExpLoot();
    std::string sound_dig, sound_beacon, sound_background, sound_draggable;

    // A thing that can be moved
    int draggableId = 0, draggableSegmentedId = 0, draggableStatus = 1;   // 1 right, 2 down, 3 left, 4 up
    int lightColor = 1;
    bool canMove() const;
    bool canRotate() const;
    bool canManipulate() const;
    int getDraggableStaminaCost() const;                   // for each cell
    std::string getDraggableOrientation() const;           // "right", "down", "left", "up"; "": none
    /// `playerPos`: the hero stands 0 above, 1 right, 2 below, 3 left of it.
    DraggablePositions getDraggablePositions(int playerPos, bool move, bool rotate, bool unlimited = false) const;
    void doBeforeManipulate(bool left);                    // a quarter turn
    int getDragSizeX() const { return _dragSizeX; }
    int getDragSizeY() const { return _dragSizeY; }

    // Light
    bool isBeamEmitter() const;
    bool isBeamSensor() const { return isBeaconPart() && beaconActivation == "sensor"; }
    bool isBeamPass() const;
    int getMirror() const;                                 // its orientation; 0: none
    int getFilter() const;                                 // its colour; 0: none
    int beamFlag = 0;

    // A part of a beacon: a switch with a price or a condition
    int beaconPart = 0, beaconReqAmount = 0, beaconReqMat = 0, beaconReqDrag = 0, beaconReqLight = 0;
    bool beaconActive = false, beaconChanging = false;
    std::string beaconReqDragRotation, beaconActivation, beaconType;      // see BeaconActivationType, BeaconType
    int beaconPartColumns = 0, beaconPartRows = 0, beaconPartFrames = 0, beaconPartRotation = 0,
        beaconPartFrameRate = 0;
    std::string beaconPartMobileAsset;
    int beaconPartActivatedBy = -1;                        // -1 nobody, 0 the hero, else the thing on it
    bool isBeaconPart() const { return miscId && miscType == "B"; }
    bool isUsable() const;
    bool isBeaconSolid() const;
    bool isPitEnabledByDrag(int dragId) const {
        return !beaconActive && beaconActivation == "pit" && dragId == beaconReqDrag;
    }
    void checkSensorBeacon(bool light);
    void checkDigBeacon();
    bool checkBeaconForRequiredMaterial();                 // takes the price; false: the player lacks it
    // true: its script runs
    bool checkPushBeacon(int draggableId, const std::string& draggingType, int murroX, int murroY);
    bool checkBeaconConditions(int dragId, int avatarX, int avatarY);
    bool isBeaconReqDragOrientationMatched() const;
    bool requireBeaconDragOrientation() const;
    void runContractBeacon(int contractId);
    void finishBeaconChange();

    // Somebody who stands there
    int npcId = 0;
    bool npcStanding = false;
    WeakRef<Npc> npc;
    bool isNpc() const { return npc; }
    void removeNpc(bool checkId);
    void showNpcText();

    // A puzzle that waits there
    void addMinigame(MiniGameStruct* minigame);            // it may bring a tile or a person
    MiniGameStruct* getActiveMiniGame() const;             // null: none, or it is solved
    bool hasActiveTileMiniGame() const;
    bool hasActiveStepMiniGame() const;
    bool hasActiveNpcMiniGame() const;
    void runActiveMiniGame(const Callback<>& successCallback, const Callback<>& cancelCallback);

    // Walking
    bool isWalkable() const;
    void updateWalkability();

    // Views: the renderer puts the cells into its maps
    void updateRenderers(bool updateAssets = false);
    void updateAssets(std::vector<Ref<Asset>>* usedAssets = nullptr);      // adds what the floor has to load
    bool hasCustomBreak() const;
    void updateStaminaUI();                                // red when the player can't afford it
    void setUi(bool visible, double alpha, int autoFadeMilliseconds);
    void showDiggingQueueUISelected(int indexInQueue, bool withAnimation = false);
    void showDiggingQueueUIRemoved();
    void hideDiggingQueueUI();
    std::function<void(MineTile&)> updateRenderersCallback;
    Ref<AnimatedAsset> tileAsset, tileBreakAsset, backgroundAddonAsset, foregroundAddonAsset, staticAddonAsset,
        miscAsset, draggableAsset;
    Ref<TiledAsset> backgroundAsset;
    std::string backgroundAddonSpineAsset, foregroundAddonSpineAsset, staticAddonSpineAsset;
    WeakRef<AddonGClip> backgroundAddonClip, foregroundAddonClip, staticAddonClip;
    Ref<GTile> tileRenderer, backgroundRenderer, backgroundAddonRenderer, backgroundAddonOverrideRenderer,
        foregroundAddonRenderer, staticAddonRenderer, fogRenderer, miscRenderer, draggableRenderer, uiRenderer,
        miniGameRenderer, diggingQueueRenderer;
    bool castShadow = false;
    int receiveShadow = 0;

    const int mineX, mineY, mineIndex;                     // column, row, and place in the floor's list

protected:
    void onDispose() override;

private:
    LoadersManager& tables() const;
    bool isMisc(const char* type) const { return miscId && miscType == type && tileStatus == DUG; }
    void switchBeacon(bool active, bool updateAssets);
    void runScriptIfChanged(bool wasActive);
    void markSolidAddon();
    Ref<AnimatedAsset> generateTileAsset(int columns, int rows, const std::string& mobileAsset, int frames, int message,
                                         bool horizontalFlip = false, bool verticalFlip = false, int rotation = 0);
    /// One of the three places for addons, with what is drawn there.
    struct Addon {
        const char* kind;
        int id;
        Ref<AnimatedAsset>& asset;
        std::string& spine;
        WeakRef<AddonGClip>& clip;
        Ref<GTile>& renderer;
    };
    Addon backgroundAddon();
    Addon foregroundAddon();
    Addon staticAddon();
    void updateBackground();
    void updateTile();
    void updateAddon(const Addon& addon, bool visible);
    void updateFog();
    void updateDraggable();
    void updateMisc();
    void updateUI();
    void updateNpc();
    bool needsCell(Ref<GTile>& cell, bool drawn);

    WeakRef<MineLoader> _mineLoader;
    Ref<MiniGameStruct> _minigame;
    bool _visible = false, _uiAutoFade = false, _solidAddonMarked = false;
    int _tileId = 0, _originalTileId = 0, _stamina = 0, _shadow = 0, _dragSizeX = 0, _dragSizeY = 0;
    WeakRef<GTweenStep> _uiAutoFadeTween, _diggingQueueTween;
    WeakRef<GTexture> _currentEnergyTexture;
};
