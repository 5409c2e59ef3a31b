#pragma once
#include "game/screens/OpenPanel.h"
#include "game/screens/templates/HostScreen.h"
#include "host/wrapper/Prefab.h"

class EventpassScreenController;
class RectTransform;
class Text;

/// The screen of a pass: that of the main story, or that of the present event, as it is shown under the one or the other
/// id. The track does the work.
class StoryPassScreenBehaviour : public HostScreenBehaviour, public OpenPanel {
public:
    WeakRef<RectTransform> TrackHolder;
    WeakRef<RectTransform> ToolTipButton, ToolTip; // a purchase ends the films between the screens
    WeakRef<Image> ScrollBGTop, ScrollBGBottom; // the camp in which the pass began, and its ground
    WeakRef<Text> TitleText, EndsInText, EndsInValueText;
    Ref<Prefab> Track;

    void OnBackButtonClick();
    void OnInfoButtonClick();
    void ToggleInterstitialsTooltip();
    bool closePanel() override;
    void Hide() override;
    Ref<ScreenAssetWrapper> GetAssetWrapperInstance() override;
    void RefreshNotch() override;
    void Update2PerSecond() override;

protected:
    void Start() override;

private:
    void checkEventPassActive();
    WeakRef<EventpassScreenController> _controller;
    bool _eventEnded = false;
};
