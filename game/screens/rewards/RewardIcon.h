#pragma once
#include "game/backend/records/ItemDef.h"
#include "game/screens/rewards/RewardAmount.h"
#include "game/screens/templates/MurroBehaviour.h"

class LoadersManager;
class RectTransform;
class Text;

/// The tile of one reward in a template. Its fields are parts of the template; those below the line may be missing.
class RewardIcon : public MurroBehaviour {
public:
    WeakRef<Image> IconImage, EnergyImage; // the reward, and a badge of energy
    WeakRef<Text> AmountText, CountText, NameText; // "120" of "3x"
    // ---
    WeakRef<Image> RegionImage;
    WeakRef<RectTransform> Grid2, Grid3, Grid4; // ground plans of buildings that are as many tiles deep
    WeakRef<RectTransform> ChanceTooltip;
    WeakRef<Text> ChanceText;

    // that one loads the picture
    void SetReward(const ItemDef& reward, LoadersManager& loaders, MurroBehaviour& assetWrapper);
    void SetAmountPostfix(const std::string& postfix) { _amount->postfix = postfix; }
    void SetDoubleRewardCoefficient(double coefficient) { _amount->coefficient = coefficient; }
    void SetupAmount();
    void ShowPicture(double width = 0, double height = 0); // 0: as large as the template has it
    void DoubleReward(); // counts up; the reward itself stays
    const ItemDef& getReward() const { return _reward; }

    /// Where the pictures of a kind are.
    static std::string getIconFolder(const std::string& type);

protected:
    void OnDestroy() override;

private:
    ItemDef _reward;
    Ref<RewardAmount> _amount = make<RewardAmount>();
    double _pictureWidth = 0, _pictureHeight = 0; // in the template
};
