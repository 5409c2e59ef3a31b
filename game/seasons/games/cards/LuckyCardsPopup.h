#pragma once
#include "game/backend/IVideoRewardsManager.h"
#include "game/screens/AbstractPopup.h"
#include "game/seasons/games/cards/LuckyCardsCardSection.h"

class Button;
class FloatingTextElement;
class LuckyCardsChestSection;
class PulsingLight;
class SandGlass;
class VideoRewardsManager;

/// Nine cards and a short film: who watches it may shuffle them and keep what he picks. Every picked card also fills a
/// chest. The wheel in the camp opens it, and the hero who has run out of energy.
class LuckyCardsPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;
    void besidePanel_handler(const GMouseInput& input); // named in the prototype

protected:
    std::string getViewResourceId() const override { return "assets/popups/lucky_cards_popup_prototype.xml"; }
    void show_protected() override;
    void update_protected(double deltaMs) override;
    bool canClose() const override;
    void onClose() override; // the panel in front first

private:
    VideoRewardsManager& videos() const;
    void refresh(); // all that depends on the state
    void refreshVideoButton();
    void refreshVideoButtonText();
    void refreshOfferWall();
    void drawProgressBar();
    bool isBusy() const; // something has to end first
    Dynamic getTrackingData() const;

    // A film, and what it wins
    void showVideoUp_handler();
    void letPick(const RandomRewardItemDef& reward, const Callback<const std::vector<ItemDef>&>& credit);
    bool findReward(); // before it: the server draws the same one
    void setVideoInProgress(bool value);
    void onAddItem(LuckyCardsCardItem* card);

    // The chest
    void chestUp_handler();
    void openChest();
    void closeAdditionalPopup_upHandler();
    void handleChestItems();

    Ref<LuckyCardsController> _controller;
    Ref<LuckyCardsCardSection> _cardSection;
    Ref<LuckyCardsChestSection> _chestSection;
    Ref<FloatingTextElement> _floatingText;
    Ref<SandGlass> _sandGlass;
    Ref<PulsingLight> _noteLight; // the sponsors have news
    WeakRef<Button> _videoButton, _claimButton;
    std::optional<VideoRewardGeneratedId> _generatedRewardId;
    std::optional<LuckyCardsSeed> _videoRewardSeed;
    RandomRewardItemDef _videoReward;
    WeakRef<Debt> _debt; // the picked card, or what was in the chest
    int _videoRewardIndex = 0, _videoRewardTimestamp = 0;
    double _refreshTime = 0; // milliseconds
    bool _videoInProgress = false, _additionalPopup = false, _openingChest = false;
};
