#pragma once
#include "game/screens/AbstractPopup.h"

class ResourceBars;
class SaleStrip;

/// The shop of an event, over whatever is shown. Its data: "eventId"; "eventMaterialId", what one pays with there, for the
/// counter (0: coins); "onClosed", called at the end.
class EventShopPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;
    void scrollMouseDown_handler(const GMouseInput& input);

protected:
    std::string getViewResourceId() const override { return "assets/popups/event_shop_popup_prototype.xml"; }
    void show_protected() override;
    void update_protected(double deltaMs) override;

private:
    void refreshText();
    void showTooltip(const std::string& text); // again: it goes
    int getEventId() const;
    Ref<SaleStrip> _strip;
    Ref<ResourceBars> _resourceBars;
};
