#pragma once
#include "engine/tween/RunningTween.h"
#include "game/screens/templates/HostScreen.h"

class CharacterSpineAnimation;
class GlobalContract;
class RectTransform;
class Text;
namespace wrapper {
class Button;
}

/// The home of a builder event: the monument that grows with the region's milestones, and the ways from there.
class BuilderEventScreenBehaviour : public HostScreenBehaviour {
public:
    WeakRef<Text> TitleText, TimerText;
    WeakRef<Image> BgImage, MonumentHolder, GlassImage, KeyImage;
    WeakRef<RectTransform> NpcHolder, LoadingPanel, NotifImage, LeftUIPanel, RightUIPanel;
    WeakRef<wrapper::Button> GoButton, LastMineButton, EventPassButton;
    WeakRef<RectTransform> EventpassProgressFill, EventPassNotification;
    WeakRef<Text> EventPassNotificationText, EventPassProgressText;

    /// What the event sells for the material that one gets for gifts.
    static void openShop(int eventId, const Callback<>& onClosed = {});
    static void openProgress(bool withoutScroll = false); // the milestones stand where he left them

    // Buttons of the template
    void OnShopButtonClick() { openShop(_eventId); }
    void OnEventPassButtonClick();
    void OnCampButtonClick();
    void OnQuestsButtonClick();
    void OnMapButtonClick();
    void OnStorageButtonClick();
    void OnInfoButtonClick();
    void OnProgressButtonClick() { openProgress(); }
    void OnGoClicked();
    void OnLastMineClicked();

    void Hide() override;
    bool HandleSystemBackButton() override;
    void Update2PerSecond() override;
    void RefreshNotch() override;

protected:
    void Start() override;

private:
    void SetEventData(); // the server has answered, or took too long
    void showMonument(int level);
    void CreateCharacterSpine();
    void StartWaitingAnimation();
    void RefreshProgressNotification();
    void refreshEventPassBtn();
    int getOpenMine() const; // of the contract; 0: it is closed
    GlobalContract* contract() const; // null: it is over
    int _eventId = 0; // also when it is over
    Ref<CharacterSpineAnimation> _characterSpine;
    RunningTween _glassTween, _timeoutActuator;
};
