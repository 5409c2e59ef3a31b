#pragma once
#include "game/screens/templates/HostPopup.h"

class EventShopPage;
class MaterialBars;
class RectTransform;
class Text;

/// The shop of an event, over whatever is shown. Its data: "eventId"; "eventMaterialId", what one pays with there, for the
/// counter (0: coins); "onClosed", called at the end.
class EventShopPopupBehaviour : public HostPopupBehaviour {
public:
    WeakRef<RectTransform> SafeArea; // keeps off the notch
    WeakRef<Image> EventImage;
    WeakRef<Text> InfoText; // how long it runs
    WeakRef<::MaterialBars> MaterialBars;
    WeakRef<EventShopPage> Shop;

    void Show() override;
    void Hide() override;
    void Update2PerSecond() override;
    void RefreshNotch() override;
    void OnSettingsButtonClick();
    int getEventId() const;

protected:
    void Start() override;
};
