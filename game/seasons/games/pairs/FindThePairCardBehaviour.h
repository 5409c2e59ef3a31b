#pragma once
#include "engine/GCallback.h"
#include "engine/tween/RunningTween.h"
#include "game/backend/loaders/csv_loaders/PlayboardLoaderCSV.h"
#include "host/wrapper/Component.h"

class BaseAssetsWrapper;
class Core;
class FindThePairManager;
class Image;
class MurroBehaviour;
class RectTransform;
class SpineExtended;
class Text;

/// One card of a board: face down until it is turned, then it shows what it hides. The same component serves the board,
/// the list of what can be won, and the panel in which a found pair is claimed.
class FindThePairCardBehaviour : public Component {
public:
    static constexpr double DEFAULT_SPINE_SCALE = 2.7;

    // Parts of the template; those below the line may be missing
    WeakRef<Image> RewardImage, HudImage, EnergyImage, LoadingImage;
    WeakRef<Text> ValueText, CountText;
    // ---
    WeakRef<RectTransform> HudImageHolder, EnergyImageHolder, ValuePanel, SpineBg;
    WeakRef<Image> CountHolder;

    /// `parent` loads the pictures.
    void setup(MurroBehaviour* parent, int row, int column, Core* core, BaseAssetsWrapper* assetWrapper,
               double spineScale = 1);
    void flipCard(bool animate, const Callback<FindThePairCardBehaviour*>& callback);
    void showFrontWithReward(int defId, FindThePairManager* manager);
    void hideBackground(); // only the reward stays
    void displayLoading(); // the server hasn't answered yet
    void hideLoading();
    void animateShine(); // now and then, while it lies face down
    void animateClaimed(); // a pair was found
    void displayClaimed(bool orangeBackground = false); // else it is pale
    void moveToTop();
    void stop(); // it rests, and nobody hears of it any more

    void OnCardClick(); // templates name it
    GCallback1<FindThePairCardBehaviour*> clickSignal; // of a card that lies face down
    int getDefId() const { return _defId; } // 0: not known yet
    int getRow() const { return _row; }
    int getColumn() const { return _column; }
    int getPairCardWithId() const { return _pairCardWithId; }
    bool isRevealed() const { return _isRevealed; }

protected:
    void OnDestroy() override;

private:
    void addSpine(double scale);
    void play(const char* animation, bool toSetupPose);
    void callFlipCallback(int track);
    void displayClaimedAfterHighlight(int track);
    void displayReward();
    void showRewardImage();
    void showTexts();
    void rotateLoading();

    WeakRef<MurroBehaviour> _parentBehaviour;
    WeakRef<Core> _core;
    WeakRef<BaseAssetsWrapper> _assetWrapper;
    Ref<SpineExtended> _spine;
    std::optional<FindThePairCardReward> _reward;
    int _row = 0, _column = 0, _defId = 0, _pairCardWithId = 0;
    bool _isRevealed = false, _isTurned = false;
    Callback<FindThePairCardBehaviour*> _flipCallback;
    RunningTween _shineDelayStep, _loadingRotationTween;
};
