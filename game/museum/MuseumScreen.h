#pragma once
#include "game/screens/CardsScreen.h"

/// The museum: what the player has achieved, and the treasures that he puts together from what lies in the mines. Rewards
/// wait here.
class MuseumScreen : public CardsScreen {
public:
    static constexpr const char *ACHIEVEMENTS = "achievements", *TREASURES = "treasures";
    std::string getTopTitle() const override;

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void initBeforeFirstShow_custom() override;
    void showStart() override;
    int listItems() override;
    std::string getCardPrototype(int item) const override;
    int getCardRows() const override { return 2; }
    void initCard(Card& card) override;
    void fillCard(Card& card, bool loadAsset) override;
    void tabShown() override;

private:
    void refreshTreasureCard(Card& card, int id, bool loadAsset);
    void refreshAchievementCard(Card& card, int id, bool loadAsset);
    bool isWaiting(int id) const;                          // for its reward to be claimed
    std::vector<int> _ids;
};
