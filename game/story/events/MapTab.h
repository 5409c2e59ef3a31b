#pragma once
#include "engine/geom/GRectangle.h"
#include "game/story/events/EventTab.h"

class MapStrip;
struct GViewport;

/// The event's own mines, in the order in which they are played. Some events have a second row of them.
class MapTab : public EventTab {
public:
    MapTab(EventScreen* screen, GUIElement* element);
    void showTab() override;
    void update(double delta) override;
    void refresh() override;
    void fitScreen() override;
    void scrollMouseDown_handler(const GMouseInput& input);

protected:
    void onDispose() override;

private:
    void createStrip();
    void createStoryLocations();
    bool areMinesClosed() const;
    const GViewport& getView() const;
    Ref<MapStrip> _strip;
    GRectangle _drawnFor; // the screen that its mines are placed for
};
