#pragma once
#include "game/screens/AbstractPopup.h"

class MapLocation;

/// What both popups about a location show of it. The data "location" names it.
class LocationPopup : public AbstractPopup {
protected:
    void setup(Core* core, const Dynamic& dialogData) override;
    void showLocation();
    void update_protected(double deltaMs) override;
    bool isRefreshing() const;
    bool isClosed() const; // since it was opened: its event closes the mines before it ends
    void tellClosed(); // and nobody gets in
    void askForRefresh(); // gems make it new at once
    virtual void refreshed() = 0; // it is new, by gems or by waiting
    virtual bool isWatching() const { return false; } // a film: what it pays comes first
    virtual std::string describeWait(const std::string& time) const { return time; }
    WeakRef<MapLocation> _location;

private:
    bool _wasRefreshing = false;
};
