#pragma once
#include "engine/geom/GPoint.h"
#include "engine/geom/GRectangle.h"
#include "game/world/mine/AStarLib.h"
#include "game/world/mine/FloorPlan.h"
#include "game/world/mine/MineData.h"
#include "game/world/mine/MineTile.h"
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class AnimatedAsset;
class Asset;
class BeaconScripts;
class Core;
class ILocationProgressData;
class ImageAsset;
class MineRenderer;
class TileFinder;
class TiledAsset;

/// The floor of a mine: it loads the plan, the server's answer and the pictures, and then holds the tiles, the grid that one
/// walks on, and the progress. The mine screen has one for its whole life.
///
/// Its sources: MineLoader.cpp (loading, questions), MineLoaderParse.cpp (from plan and answer to tiles),
/// MineLoaderLoot.cpp (what is found), MineLoaderAssets.cpp.
class MineLoader : public Object {
public:
    /// `renderer`: what draws it; null for another floor, which is only looked at.
    explicit MineLoader(Core* core, MineRenderer* renderer = nullptr);

    /// Calls back when all is there to be drawn. `segmentedRegionId`: the region that the player got for the event; 0 outside events.
    void load(int mineId, int segmentedRegionId, const Callback<>& callback);
    void changeLevel(int exitId, const std::string& direction); // to another floor; calls back as `load` did
    void cancel(); // the player has left: what still comes is of no use

    // The floor
    Core* getCore() const { return _core; }
    MineRenderer* getRenderer() const { return _renderer; }
    const MineData& getMineData() const { return _mineData; }
    int getMineId() const { return _mineData.mineId; }
    int getFloorId() const { return _mineData.floorId; }
    int getMineWidth() const { return _mineData.mineWidth; }
    int getMineHeight() const { return _mineData.mineHeight; }
    int getFloorWidth() const { return _floorWidth; } // of what is uncovered, at least the screen's
    int getFloorHeight() const { return _floorHeight; }
    GRectangle calcBoundries(); // for the camera
    GPoint getVisibleTiles() const; // whole ones that fit on the screen; 0 before there is one
    int getSegmentedRegionId() const { return _segmented_region_id; }
    bool isUnderwater() const { return _params_mask & 1; }
    bool isNoir() const { return _params_mask & 2; } // without colours
    bool isInSpace() const { return _params_mask & 4; }
    int getForcedMurroSkin() const; // 0: the player's own
    bool isRotable(int mineId) const; // its floors take turns
    bool isTowerFloor() const;
    int getTowerFloor() const;
    int getEventId() const;
    bool isStoryPass() const { return getEventId() == 0 && !isTowerFloor(); }

    // Tiles
    const std::vector<Ref<MineTile>>& getTiles() const { return _tileDefs; } // row by row
    MineTile* getTileAt(int x, int y) const;
    MineTile* getDraggableTile(int draggableId) const;
    MineTile* getTeleportTile(int teleportId) const;
    std::vector<Npc*> getNpc(int npcId) const;
    /// He gets what lay there. A script that uncovers it gives no experience: nobody dug.
    void giveLoot(const MineTile& tile, bool byScript = false);
    void giveNpcLoot(const MineTile& tile); // what somebody has for him who found him
    void renewDigLoot(MineTile& tile); // after a change of its ground: experience for the energy that it takes now
    /// What the tables or the floor don't know is left out, and reported: the rest of the mine can be played.
    void leaveOut(const std::string& what) const;

    // What belongs to it
    const FloorPlan& getPlan() const { return _plan; }
    const Dynamic& getMineJson() const { return _mineJson; } // the server's answer
    BeaconScripts& getScripts() const { return *_scripts; }
    void checkMurrosStartingPositionBeacon(); // a hero who begins on a plate holds it down

    // Stairs that are there now
    const std::vector<int>& getEntrances() const { return _entrances; }
    const std::vector<int>& getExits() const { return _exits; }
    void removeStairs(const MineTile& tile);

    // Walking
    bool isAstarNull() const { return !_astar; }
    int getAStar(int x, int y) const; // bits of MineTile; 0: free
    void setAStar(int x, int y, int value);
    bool isWalkable(int x, int y) const;
    void updateWalkability();
    /// The way to a tile, or with `near` to the best place beside it. Nothing when there is none; empty when he is there.
    std::optional<PathArray> findPath(int x, int y, const MineTile& tile, bool near) const;

    // People
    void spawnNpc(int npcId, int column, int row);
    // "type", "mineId", "floorId", "column", "row": only from this floor
    void removeNpc(const Dynamic& data);
    void setNPCStandingFlag(MineTile& tile);
    void createNpcLoot(int npcId, int x, int y);

    // Progress of the location
    ILocationProgressData* getMapLocationProgress() const;
    int getProgress() const;
    int getProgressMax() const;
    void incProgress(int value = 1);
    bool isMissingLastTileAtLastFloor() const;

    // Sounds and pictures
    std::vector<std::string> getFloorMusic() const;
    void adhocMusicLoad(); // once the floor stands
    AnimatedAsset* createAnimatedAsset(int tileId, const std::string& mobileAsset, int frames, double pivotX,
                                       double pivotY, int frameWidth, int frameHeight, bool horizontalFlip = false,
                                       bool verticalFlip = false, int rotation = 0);
    struct PictureOptions {
        bool small = false, minePrefix = false; // the prefix tells it from the same picture elsewhere
        std::string path = "";
        double scaleFactor = 0;
    };
    ImageAsset* createImageAsset(const std::string& mobileAsset, const PictureOptions& options);
    TiledAsset* createTiledAsset(int id, const std::string& name, const std::string& mobileAsset, int frameWidth,
                                 int frameHeight);
    const std::map<std::string, Ref<Asset>>& getUsedAssets() const { return _usedAssets; }
    void disposeUsedAssets();
    const std::vector<int>& getStaminaValues() const { return _staminaValues; } // prices that tiles show

    // The tile finder
    void findTile(); // shows the way to the nearest tile that is still to be dug
    /// Builds the tiles from an answer that is at hand, without pictures: for other floors. False: it is broken.
    bool build(int mineId, const Dynamic& reply);

protected:
    void onDispose() override;

private:
    // Loading, step by step
    void floorLoaded_handler();
    void mapLoaded_handler(const Dynamic& reply);
    void generateAssets();
    void onAssetLoadedFirstLoading(Asset* asset);
    void assetsLoaded_handler();
    void soundsLoaded_handler();
    void murroSkinLoaded_handler();
    void finishLoading();
    Callback<> next(void (MineLoader::*step)());
    void tellLocation() const;

    // From plan and answer to tiles
    bool readPlan(); // false: there is none
    void parse(); // throws where it is broken
    void parseTiles();
    void parsePlaces();
    void parseBeacons();
    void parseDraggables();
    void addMinigamesToTiles();
    std::vector<std::pair<Dynamic, MineTile*>>
    getPlaced(const char* list) const; // the reply's records with their tiles
    std::vector<MineTile*> cells(const std::string& list) const; // "row,column;.."
    void addSound(const std::string& id);
    std::string addFirstSound(const std::string& list);

    // What is found
    void addLootToTile();
    std::vector<int> lootIndex(int areaId, int length, int count) const;
    int pickTreasure(int column, int row, int areaId, const std::vector<std::string>& pieces) const;
    void addEventPassXPToRewards(MineTile& tile, int artifactId);
    void generatePickChildLoot(MineTile& tile, int childId);

    WeakRef<Core> _core;
    WeakRef<MineRenderer> _renderer;
    MineData _mineData;
    FloorPlan _plan;
    Dynamic _mineJson;
    const Ref<BeaconScripts> _scripts;
    Callback<> _callback;
    int _load = 0; // each one has a number: what an earlier one waited for is dropped
    int _asked = 0, _answered = 0, _wanted = 0; // questions about floors, and the one whose answer counts
    int _segmented_region_id = 0, _params_mask = 0, _forced_murro_skin = 0, _floorWidth = 0, _floorHeight = 0;
    std::vector<Ref<MineTile>> _tileDefs;
    std::map<int, MineTile*> _teleports;
    std::vector<int> _entrances, _exits, _staminaValues;
    std::unique_ptr<AStarLib> _astar;
    std::vector<std::string> _soundsToLoad, _floorMusic;
    std::map<std::string, Ref<Asset>> _usedAssets;
    int _assets_to_load_cnt = 0, _assets_loaded_cnt = 0;
    Ref<Object> _costume; // that the floor wants, on its way
    bool _isChanging = false;
    Ref<TileFinder> _tileFinder; // none for other floors
};
