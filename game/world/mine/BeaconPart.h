#pragma once
#include "base/Object.h"
#include "game/world/mine/Heading.h"
#include <string>

enum class DragType;
class Dynamic;
class MineLoader;
class MineTile;

/// Whether it can be switched back.
enum class BeaconType { NONE, ONEWAY, TWOWAY };

/// What switches it: a dig, somebody who opens, pushes or pulls it, a weight, a thing that falls in, light; a door with
/// `DOOR_R` only opens to a script.
enum class BeaconActivationType { NONE, DIG, DOOR_R, DOOR, PIT, PUSH, USE, SENSOR };

const char* nameOf(BeaconType type); // as plans write it
const char* nameOf(BeaconActivationType activation);

/// A switch on a tile, with a price or a condition. Several parts may make one beacon: its script runs when all are on,
/// and when they no longer are. The server hears of each change, but for those that it works out from a dig or a push.
class BeaconPart : public Object {
public:
    /// `plan`: what the floor's plan says of it; null where it says nothing.
    BeaconPart(MineTile& tile, int part, bool active, const Dynamic& plan);

    int beaconPart; // its number within the beacon
    BeaconActivationType beaconActivation = BeaconActivationType::NONE;
    BeaconType beaconType = BeaconType::NONE;
    int beaconReqMat = 0, beaconReqAmount = 0; // its price: tokens of this kind; 0: free
    int beaconReqDrag = 0; // the thing that must lie on it; 0: any, or the hero
    Heading beaconReqDragRotation = Heading::NONE;
    int beaconReqLight = 0; // the colour that a sensor needs, see `BEAM_COLOR_FLAGS`
    std::string sound_beacon;

    // How it looks: one picture for each state, and what lies between them
    int beaconPartColumns = 0, beaconPartRows = 0, beaconPartFrames = 0, beaconPartRotation = 0,
        beaconPartFrameRate = 0;
    std::string beaconPartMobileAsset;

    // Its state
    bool beaconActive;
    bool beaconChanging = false; // one sees it move
    int beaconPartActivatedBy = -1; // -1 nobody, 0 the hero, else the thing on it
    int beamFlag = 0; // the colours that reach it

    bool isUsable() const; // by a tap
    bool isSolid() const;
    bool isPitEnabledByDrag(int dragId) const {
        return !beaconActive && beaconActivation == BeaconActivationType::PIT && dragId == beaconReqDrag;
    }
    bool isSensor() const;

    // What may switch it
    void checkSensorBeacon(bool light);
    void checkDigBeacon();
    bool checkBeaconForRequiredMaterial(); // takes the price; false: the player lacks it
    /// A thing or the hero (0) has come or gone. True: its script runs.
    bool checkPushBeacon(int draggableId, DragType draggingType, int murroX, int murroY);
    void feelWeight(int murroX, int murroY); // that the floor has found on it
    bool checkBeaconConditions(int dragId, int avatarX, int avatarY);
    bool isBeaconReqDragOrientationMatched() const;
    bool requireBeaconDragOrientation() const { return beaconReqDragRotation != Heading::NONE; }
    void runContractBeacon(int contractId);
    void finishBeaconChange();

private:
    void switchTo(bool active, bool updateAssets);
    void runScriptIfChanged(bool wasActive);
    MineLoader& floor() const;

    MineTile& _tile; // has it
};
