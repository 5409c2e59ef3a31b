#pragma once
#include "engine/geom/GRectangle.h"
#include "game/screens/AbstractScreen.h"

class Button;
class GMouseInput;
class MapLocation;
class MapManager;
class MapStrip;

/// One page of the map: the mines of a region and a kind, on a strip that scrolls sideways. A tap on a mine opens the
/// popup to enter it, or tells why it is locked.
///
/// Data: "region", "filter" (the kind: story, side, god, father, refresh, tutorial), "title", "background"; and perhaps
/// "locationId" or "scroll_mobile_filter" to begin at, "location_ids" for some of them only, "mapId" for the way back.
class MapScreen : public AbstractScreen {
public:
    std::string getTopTitle() const override;
    int getStoryId() const; // whose mines it shows; 0: no story's
    void scrollMouseDown_handler(const GMouseInput& input);
    void moveToFirstLockedLocation(const GMouseInput& input); // that opens next

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void showStart() override;
    void fitScreen() override;
    void hideStart() override;
    void update_protected(double delta) override;
    bool handleSystemBackButton() override;

private:
    void createStrip();
    void placeLocations(const std::vector<MapLocation*>& locations);
    void goBack();
    MapManager& map() const;

    Ref<MapStrip> _strip;
    GRectangle _drawnFor; // the screen that its mines are placed for
    double _refreshStartX = 0; // the page of renewed mines opens where it was left
    Ref<Button> _btnBack;
    WeakRef<GUIElement> _nextLocationToUnlock;
};
