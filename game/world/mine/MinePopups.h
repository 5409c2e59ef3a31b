#pragma once
#include "game/backend/records/ItemDef.h"
#include "game/screens/popups/YesNoPopup.h"

class MapLocation;
class VideoBonus;

/// What both popups about a location show of it. The data "location" names it.
class LocationPopup : public AbstractPopup {
protected:
    void setup(Core* core, const Dynamic& dialogData) override;
    void showLocation();
    void update_protected(double deltaMs) override;
    bool isRefreshing() const;
    void askForRefresh(); // gems make it new at once
    virtual void refreshed() = 0; // it is new, by gems or by waiting
    virtual bool isWatching() const { return false; } // a film: what it pays comes first
    virtual std::string describeWait(const std::string& time) const { return time; }
    WeakRef<MapLocation> _location;

private:
    bool _wasRefreshing = false;
};

/// Before one enters a mine: how far it is dug, what lies there, and when it will be new again.
class MineEnterPopup : public LocationPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/mine_enter_prototype.xml"; }
    void show_protected() override;
    void refreshed() override { refresh(); }

private:
    void refresh();
    void enterMine();
};

/// The last tile of a location is dug: it pays its reward. The data "callback" loads the mine anew.
class MineFinishedPopup : public LocationPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/mine_finished_prototype.xml"; }
    void show_protected() override;
    void refreshed() override;
    bool isWatching() const override;
    std::string describeWait(const std::string& time) const override;
    void handleSystemBackButton() override { close(); }
    void backMouseUp_handler(const GMouseInput& input) override;
    void hide() override;

private:
    std::vector<ItemDef> getRewards() const;
    void close();
    WeakRef<Debt> _debt;
    Ref<VideoBonus> _bonus; // null: it has paid
};

/// Asks before the hero leaves the mine. The data "mineRenderer" takes taps again if he stays.
class LeaveMinePopup : public YesNoPopup {
public:
    void hide() override;

protected:
    void onConfirmButton_handler() override;

private:
    bool _confirmed = false;
};
