#pragma once
#include "game/backend/records/RandomRewardItemDef.h"
#include "game/screens/rewards/RewardIcon.h"
#include "host/wrapper/Prefab.h"

/// A row of reward tiles made from one template. Tiles that are not needed wait, hidden, for the next rewards.
class RewardsListBehaviour : public MurroBehaviour {
public:
    Ref<Prefab> RewardPrefab; // a tile; its root has a `RewardIcon`

    /// `parent` loads the pictures. Rewards that the player can't see now are left out.
    void ShowRewards(const std::vector<ItemDef>& rewards, MurroBehaviour& parent, LoadersManager& loaders);
    /// With the chance of each, out of the sum of all.
    void ShowRewards(const std::vector<RandomRewardItemDef>& rewards, MurroBehaviour& parent, LoadersManager& loaders,
                     int totalChance);
    // a tile that stands elsewhere
    static void Fill(RewardIcon& tile, const ItemDef& reward, MurroBehaviour& parent, LoadersManager& loaders);
    void ShowChances(bool visible);
    void ShowNames(const std::vector<ItemDef>& rewards, LoadersManager& loaders); // in place of their amounts
    std::vector<GUIElement*> GetElements() const; // of the tiles shown, in the order of the rewards
    void ReturnElementsToPool(); // before new ones are shown

private:
    RewardIcon* ShowReward(const ItemDef& reward, MurroBehaviour& parent, LoadersManager& loaders);
    RewardIcon* GetRewardElement();
    static void ShowBuilding(RewardIcon& icon, const ItemDef& reward, LoadersManager& loaders);
    static void ShowRegion(RewardIcon& icon, int region);
    std::vector<WeakRef<RewardIcon>> _tiles; // those shown come first
    size_t _shown = 0;
    WeakRef<MurroBehaviour> _parent;
};
