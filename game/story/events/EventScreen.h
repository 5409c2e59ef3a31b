#pragma once
#include "game/screens/AbstractScreen.h"
#include <map>

class Button;
class DragController;
class EventTab;

/// One event: what it is about, its mines, its shop, and above them how long it lasts, or what it costs.
///
/// Data: "eventId"; "free_event" for one that is offered for nothing; "force_open_tab" (INFO_TAB ..) to begin with, and
/// "hide_other_tabs" to show no other; "hide_hud", "no_title".
class EventScreen : public AbstractScreen {
public:
    static constexpr const char *INFO_TAB = "Info Tab", *MAP_TAB = "Map Tab", *SHOP_TAB = "Shop Tab";

    std::string getTopTitle() const override;
    int getEventId() const;
    bool isMapOnly() const; // opened for its map, without the other pages
    bool isEventFree() const;
    bool isEventActive() const;
    bool isForSale() const; // it begins when he buys it
    bool isAfterEventShopAvailable() const; // also while it runs

    // For its tabs
    Core* getCore() const { return _core; }
    IMurroCameraController* getMapCamera() const { return getCamera(); }
    void keepDrag(const Ref<DragController>& drag); // it ends with the screen

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void initBeforeFirstShow_custom() override;
    void showStart() override;
    void fitScreen() override;
    void hideStart() override;
    void update_protected(double delta) override;
    bool handleSystemBackButton() override;

private:
    void createTabs();
    std::string getFirstTab() const;
    void openTab(const std::string& name);
    void checkEventStatus();
    void buyEvent();
    void offerFreeEvent();
    void storyStarted(int eventId);

    std::map<std::string, Ref<EventTab>> _tabs;
    std::string _activeTab;
    std::vector<Ref<Button>> _buttons;
};
