#include "game/player/inventory/BuildingsFilterController.h"
#include "base/Register.h"
#include "engine/context/GFilter.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/records/BuildingFilter.h"
#include "game/screens/utils/ButtonBase.h"
#include "gui/utils/GuiUtils.h"

static const Register<BuildingsFilterController> registered("BuildingsFilterController", [](auto& c) {
    c.template members<
        &BuildingsFilterController::regenFilterMouse_handler, &BuildingsFilterController::storageFilterMouse_handler,
        &BuildingsFilterController::size2FilterMouse_handler, &BuildingsFilterController::size3FilterMouse_handler,
        &BuildingsFilterController::size4FilterMouse_handler, &BuildingsFilterController::backMouseUp_handler>();
});

namespace {
constexpr const char *ON = "filter_on", *OFF = "filter_off";
// in the order of their bits
constexpr const char* TOGGLES[] = {"storageFilter", "regenFilter", "size2Filter", "size3Filter", "size4Filter"};
} // namespace

BuildingsFilterController::BuildingsFilterController(Core* core, GUIElement* panel, const std::string& state)
    : _core(core), _prototypeInstance(panel), _state(state) {
    panel->setController(this);
    panel->setState(state);
    if (state == REGIONS_ON) createRegionButtons();
}

GUIElement* BuildingsFilterController::get(const std::string& name) const {
    return _prototypeInstance ? _prototypeInstance->getChildByName(name, true) : nullptr;
}

void BuildingsFilterController::createRegionButtons() {
    static const Ref<GFilter> grey = make<GDesaturateFilter>();
    auto create = [this](GUIElement* element, int region) {
        Ref<Button2> button =
            Button2::create(region, element, bind(this, &BuildingsFilterController::changeRegionFilter), _core);
        element->setState(ON);
        updateActiveFilter(region, true);
        return button;
    };
    for (int region = 1; region <= 8; ++region) {
        GUIElement* element = get("btn_region_" + std::to_string(region));
        if (region <= _core->getDataManager()->getLastRegion()) {
            _regionButtons.push_back(create(element, region));
            continue;
        }
        element->setState(OFF);
        for (const char* part : {"region_background", "region_badge"})
            if (GUIElement* picture = element->getChildByName(part, true))
                GuiUtils::setGUISkinFilter(grey, picture, false);
    }
    _eventButton = create(get("btn_event"), EVENT_REGION);
    _prototypeInstance->setState("more_buttons");
}

void BuildingsFilterController::refresh(int filter) {
    _activeBuildingFilter = filter;
    if (_state == REGIONS_ON) {
        if (filter == BuildingFilter::NOT_CHOSEN) _activeBuildingFilter = BuildingFilter::ALL_REGIONS;
        for (size_t i = 0; i < _regionButtons.size(); ++i)
            _regionButtons[i]->getElement()->setState(_activeBuildingFilter & BuildingFilter::REGIONS[i] ? ON : OFF);
        if (_eventButton)
            _eventButton->getElement()->setState(_activeBuildingFilter & BuildingFilter::REGION_EVENT ? ON : OFF);
    }
    if (_activeBuildingFilter == BuildingFilter::NOT_CHOSEN) _activeBuildingFilter = 0;
    showToggles();
}

void BuildingsFilterController::showToggles() {
    for (int bit = 0; bit < 5; ++bit)
        if (GUIElement* element = get(TOGGLES[bit]))
            element->setSkin(
                GUISkinManager::getSkin(_activeBuildingFilter & 1 << bit ? "shop_filter_on" : "shop_filter_off"));
}

void BuildingsFilterController::toggle(int bit) {
    _activeBuildingFilter ^= 1 << bit;
    showToggles();
    onFilterChange.dispatch(_activeBuildingFilter);
}

void BuildingsFilterController::changeRegionFilter(Button2* button) {
    GUIElement* background = button->getElement()->getChildByName("region_background", true);
    std::string state = background ? background->getState() : "";
    if (state != ON && state != OFF) return;
    button->getElement()->setState(state == ON ? OFF : ON);
    updateActiveFilter(button->data.toInt(), state != ON);
}

void BuildingsFilterController::updateActiveFilter(int region, bool isOn) {
    int bit = region == EVENT_REGION       ? BuildingFilter::REGION_EVENT
              : region >= 1 && region <= 8 ? BuildingFilter::REGIONS[region - 1]
                                           : 0;
    _activeBuildingFilter = isOn ? _activeBuildingFilter | bit : _activeBuildingFilter & ~bit;
    onFilterChange.dispatch(_activeBuildingFilter);
}

void BuildingsFilterController::backMouseUp_handler(const GMouseInput&) {
    if (_prototypeInstance) _prototypeInstance->setVisible(false);
}

void BuildingsFilterController::dispose_protected() {
    for (const Ref<Button2>& button : std::exchange(_regionButtons, {})) button->dispose();
    if (_eventButton) _eventButton->dispose();
    _eventButton = nullptr;
    AbstractGameObject::dispose_protected();
}
