#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include <string>
#include <vector>

class Button2;
class Core;
class GMouseInput;
class GUIElement;
class ScreenAssetWrapper;

/// The panel that narrows a list of energy buildings. The list's screen builds it from
/// "assets/shop/buildings_filter_prototype.xml", keeps the bits (see `BuildingFilter`) and hears of each change:
///
///     _filter = make<BuildingsFilterController>(_core, panel, BuildingsFilterController::REGIONS_OFF);
///     _filter->onFilterChange.add(bind(this, &StorageScreen::filterChanged));
///     _filter->refresh(_activeFilter);                   // each time it opens
class BuildingsFilterController : public AbstractGameObject {
public:
    static constexpr int EVENT_REGION = 999;
    static constexpr const char *REGIONS_ON = "default", *REGIONS_OFF = "regions_off";

    BuildingsFilterController(Core* core, GUIElement* panel, const std::string& state = REGIONS_ON);
    GCallback1<int> onFilterChange;
    /// Shows these bits; nobody is told.
    void refresh(int filter);
    int getFilter() const { return _activeBuildingFilter; }

    // Handlers that the prototype names
    void regenFilterMouse_handler(const GMouseInput&) { toggle(1); }
    void storageFilterMouse_handler(const GMouseInput&) { toggle(0); }
    void size2FilterMouse_handler(const GMouseInput&) { toggle(2); }
    void size3FilterMouse_handler(const GMouseInput&) { toggle(3); }
    void size4FilterMouse_handler(const GMouseInput&) { toggle(4); }
    void backMouseUp_handler(const GMouseInput& input);

protected:
    void dispose_protected() override;

private:
    void createRegionButtons();
    void toggle(int bit);
    void showToggles();
    void changeRegionFilter(Button2* button);
    void updateActiveFilter(int region, bool isOn);
    GUIElement* get(const std::string& name) const;

    WeakRef<Core> _core;
    WeakRef<GUIElement> _prototypeInstance;
    int _activeBuildingFilter = 0;
    std::vector<Ref<Button2>> _regionButtons; // of the regions that the player has reached
    Ref<Button2> _eventButton;
    std::string _state;
};
