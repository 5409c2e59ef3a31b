#pragma once
#include "engine/tween/RunningTween.h"
#include "game/screens/templates/HostPopup.h"

class FindThePairCardBehaviour;
class FindThePairClaimPopupBehaviour;
class FindThePairManager;
class FindThePairRevealCardAction;
class Prefab;
class RectTransform;
class Text;

/// The board on which pairs are found. A tap turns a card; the server says what lies there and whether that makes a pair,
/// which is claimed at once. The first turns of a board are free.
class FindThePairPopupBehaviour : public HostPopupBehaviour {
public:
    std::vector<WeakRef<FindThePairCardBehaviour>> CardItems; // row by row
    WeakRef<RectTransform> CostHolder, RewardsTooltip, RewardsTooltipCardHolder, TooltipClickArea, InfoPopup,
        GemWarningPopup;
    WeakRef<Text> CostText, FreeCostText, RemainingTimeText;
    Ref<Prefab> PossibleFindThePairRewardPrefab;
    WeakRef<FindThePairClaimPopupBehaviour> ClaimPopup;
    WeakRef<RectTransform> Board;

    void Update(double deltaMilliseconds) override;
    void Hide() override;
    bool CanClose() const override { return !_cardInRevealProgress; }
    void OnClose() override; // the panel in front first
    // Templates name them
    void OnRewardsClicked();
    void OnTooltipClickAreaClick() { OnRewardsClicked(); }
    void OnInfoButtonClick();

protected:
    void Awake() override;
    void Start() override;

private:
    void createCardElements();
    void refreshRevealPrice();
    void checkForUnclaimedReward();
    void checkAndDisplayGemWarningPopup();
    void createPossibleRewards();
    void preloadAssets();
    bool isBusy() const { return _cardInRevealProgress || _claimIdInProgress; }
    FindThePairCardBehaviour* getCardByDefId(int defId) const;
    int getNextRevealPrice(int revealed) const;

    // A turn, from the tap to what it shows
    void cardClickHandler(FindThePairCardBehaviour* card);
    void getCardToReveal(FindThePairCardBehaviour* card);
    void evaluateAfterFlip(FindThePairCardBehaviour* card);
    void onServerCardRevealSuccess_handler(const Dynamic& reply);
    void onServerCardRevealFailed_handler(const std::string& text, int code);
    void finishReaveling();
    void showClaimPopup(int cardDefId);
    void claimCallback();

    WeakRef<FindThePairManager> _findThePairManager;
    std::vector<WeakRef<FindThePairCardBehaviour>> _findThePairCards;
    int _revealedCards = 0, _serverResponseCardDefID = 0, _claimIdInProgress = 0;
    WeakRef<FindThePairCardBehaviour> _cardInRevealProgress;
    Ref<FindThePairRevealCardAction> _request;
    bool _cardFlipReady = false, _serverResponseReady = false, _serverResponseFoundPair = false,
         _possibleRewardsCreated = false, _displayGemWarningAfterClaim = false, _hidden = false;
    RunningTween _delayTween;
};
