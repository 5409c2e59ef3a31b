#pragma once
#include "base/Object.h"
#include <map>
#include <string>
#include <vector>

class BeaconActionsManager;
class MineLoader;
class MineTile;
struct BeaconActionInstance;
struct GlobalContractLevelDef;

/// The beacons of a floor and what their scripts do to it: they open doors, lift fog, bring ground, things and people,
/// and look at it with the camera.
class BeaconScripts : public Object {
public:
    explicit BeaconScripts(MineLoader& floor);

    void forgetBeacons();
    void addPart(int beaconId, MineTile* tile);
    bool isBeaconActive(int id) const; // all of its parts are

    bool processActions(int beaconId); // runs its script; true: it takes a while
    void executeAllBeaconActions(); // at once, when one leaves
    void stop(); // what still runs belongs to an earlier floor
    /// Switches those that a contract's level has unlocked: its levels with "level_id", "floor_ids" and "beacon_ids".
    void checkContractBeacon(int contractId, const std::vector<GlobalContractLevelDef>& levels, int reachedLevel);

private:
    void executeNextAction(BeaconActionsManager& script, const BeaconActionInstance& action);
    void actOn(MineTile& tile, BeaconActionsManager& script, const BeaconActionInstance& action);
    void changeMisc(MineTile& tile, const std::vector<std::string>& values);
    void changeDraggable(MineTile& tile, const std::vector<std::string>& values, bool hidesUI);
    void changeNpc(MineTile& tile, const std::vector<std::string>& values);
    void flushChangingTiles(BeaconActionsManager& script);
    void onActionsFinished(BeaconActionsManager& script);

    MineLoader& _floor; // has it
    std::map<int, std::vector<MineTile*>> _beacons; // where their parts are
    std::vector<Ref<BeaconActionsManager>> _beaconActions; // that run now
};
