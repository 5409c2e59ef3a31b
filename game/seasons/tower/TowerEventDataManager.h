#pragma once
#include "base/Dynamic.h"
#include "game/backend/FeatureData.h"
#include <array>
#include <map>
#include <optional>

class DataManager;

/// The player's tower, as the server keeps it.
struct TowerInstance {
    int TowerId = 0, ActivatedAt = 0, EndsAt = 0; // server's seconds
    int MaxUnlockedFloor = 1;
    int CharacterId = 0; // the skin in which he climbs it; 0: he has chosen none
    std::map<int, std::array<bool, 3>> Crowns; // by floor
};

/// The tower's share of login and actions.
class TowerEventDataManager : public FeatureData {
public:
    /// The three crowns of a floor: for its exit, for what is hidden in it, and for its last tile.
    static constexpr int CROWN_EXIT = 1, CROWN_VISIBLE = 2, CROWN_CLEAR = 3;

    explicit TowerEventDataManager(DataManager* dataManager);
    void readProfile(const Dynamic& profile) override;
    const std::optional<TowerInstance>& getTowerInstance() const { return _instance; }
    void initInstance(int definitionId, int endsAt, int activatedAt); // from the bottom; the character stays
    void forgetInstance() { _instance.reset(); }
    void setEndtime(int value);

    // Nothing, where there is no tower
    void selectCharacter(int towerId, int characterId);
    void acquireExitCrown(int locationId);
    void unlockNextFloor();
    bool hasCrownOnFloor(int floor, int crown) const;
    void setCrownToFloor(int floor, int crown);
    int getNumberOfCrowns(int floor) const;

private:
    WeakRef<DataManager> _dataManager;
    std::optional<TowerInstance> _instance;
};
