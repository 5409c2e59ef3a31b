#pragma once
#include "game/player/inventory/CardsScreen.h"

/// The museum: what the player has achieved, and the treasures and statues that he puts together from what lies in the mines. Rewards
/// wait here.
class MuseumScreen : public CardsScreen {
public:
    static constexpr const char *ACHIEVEMENTS = "achievements", *TREASURES = "treasures", *TABLETS = "tablets";
    std::string getTopTitle() const override;

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void initBeforeFirstShow_custom() override;
    void showStart() override;
    int listItems() override;
    std::string getCardPrototype(int item) const override;
    int getCardRows() const override { return getActiveTab() == TABLETS ? 1 : 2; }
    void initCard(Card& card) override;
    void fillCard(Card& card, bool loadAsset) override;
    void tabShown() override;

private:
    void refreshTreasureCard(Card& card, int id, bool loadAsset);
    void refreshAchievementCard(Card& card, int id, bool loadAsset);
    void refreshTabletCard(Card& card, int id);
    bool isWaiting(int id) const; // for its reward to be claimed
    int _selectedTablet = 0; // a god
    std::vector<int> _ids;
};
