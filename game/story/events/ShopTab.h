#pragma once
#include "game/story/events/EventTab.h"

class SaleStrip;

/// What the event sells, also for some days after its end.
class ShopTab : public EventTab {
public:
    ShopTab(EventScreen* screen, GUIElement* element);
    void showTab() override;
    void fitScreen() override;
    void refresh() override;
    void scrollMouseDown_handler(const GMouseInput& input);

protected:
    void onDispose() override;

private:
    Ref<SaleStrip> _strip;
};
