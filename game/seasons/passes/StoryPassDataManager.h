#pragma once
#include "base/Dynamic.h"
#include "game/backend/FeatureData.h"
#include <map>
#include <optional>
#include <vector>

class DataManager;

/// What the server knows of the player's story pass.
struct PassBackendData {
    int passId = 0, regionId = 0, progress = 0;
    // by track: the levels whose reward was taken, once for each time
    std::map<int, std::vector<int>> claimedRewards;
};

/// The story pass's share of login and actions.
class StoryPassDataManager : public FeatureData {
public:
    explicit StoryPassDataManager(DataManager* dataManager);
    void readProfile(const Dynamic& profile) override;
    const std::optional<PassBackendData>& getPass() const { return _pass; }
    void activate(int gamePassId);
    /// `placement`: of the film that doubled it, or "".
    void claimReward(int passId, int rowId, int milestoneId, int clientSeed, const std::string& placement = "");

private:
    WeakRef<DataManager> _dataManager;
    std::optional<PassBackendData> _pass;
};
