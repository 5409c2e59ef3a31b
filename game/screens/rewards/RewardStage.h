#pragma once
#include "game/screens/rewards/PopupRewardItemElement.h"
#include <functional>
#include <vector>

class AbstractPopup;
class GUIElement;
class LoadersManager;

struct StageOptions {
    bool isWon = true; // each jumps up in its turning glow, one after the other, and stars burst around them
    std::function<bool(const ItemDef&)> isBonus; // a film multiplies these; they come first, and stand apart
};

/// What the player has won lies on a dark stage in his popup: there white amounts, glows and golden stars can be seen. Its
/// prototype has the part "popups/reward_stage" with the row's name; any number of gifts finds room in it.
///
///     RewardStage::show(*this, "rewards", _debt->getRewards());
///     _assetWrapper->loadAssets();
class RewardStage {
public:
    /// In place of those that lay there. Their tiles, in their order; what the player doesn't see has one as well, which
    /// hangs nowhere.
    static std::vector<Ref<PopupRewardItemElement>> show(AbstractPopup& popup, const std::string& row,
                                                         const std::vector<ItemDef>& rewards,
                                                         const StageOptions& options = {});
    /// Not what comes without a word, as hidden tokens do: that has no tile, and doesn't fly.
    static bool isSeen(const ItemDef& reward, const LoadersManager& tables);
};
