#include "game/world/camp/CampLowerScreenUIManager.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/world/camp/CampLines.h"

std::vector<CampBuilding*> CampLowerScreenUIManager::getOthers(int buildline, const CampBuilding* selected) const {
    std::vector<CampBuilding*> others;
    int state = _core->getDataManager()->getCampState();
    for (const Ref<CampBuilding>& building : _core->getInventoryManager()->getCampBuildings())
        if (building.get() != selected && building->hasCampState(state) && building->getLineId(state) == buildline)
            others.push_back(building);
    return others;
}

int CampLowerScreenUIManager::getSlot(const CampBuilding& building) const {
    return building.getSlot(_core->getDataManager()->getCampState());
}

void CampLowerScreenUIManager::refreshParameters(int activeBuildline, int selectedSlot, CampBuilding* selected) {
    if (!_core || !_scroll) return;
    for (int line = 1; line <= InventoryManager::DEBRIS_BUILDLINE_COUNT; ++line) {
        hideAllParamatersAtBuildline(line);
        if (line == activeBuildline)
            for (CampBuilding* building : getOthers(line, selected))
                filloutParameters(line, getSlot(*building), *building, false);
        refreshParametersDifference(line, activeBuildline, selectedSlot, selected);
    }
    if (selected) filloutParameters(activeBuildline, selectedSlot, *selected, true);
}

void CampLowerScreenUIManager::filloutParameters(int buildline, int slot, const CampBuilding& building, bool plusSign) {
    if (CampLowerScreenParameterUI* row = getParameterAtBuildline(buildline))
        row->filloutParameters(slot, building, plusSign);
}

void CampLowerScreenUIManager::refreshParametersDifference(int buildline, int activeBuildline, int selectedSlot,
                                                           CampBuilding* selected) {
    hideAllParamatersDifferenceAtBuildline(buildline);
    if (buildline != activeBuildline || !selected) return;
    CampLowerScreenParameterDifferenceUI* row = getParameterDifferenceAtBuildline(buildline);
    if (!row)
        return MurroError::warning("CampLowerScreenUIManager.refreshParametersDifference",
                                   "parameterDifference is null at buildline " + std::to_string(buildline));
    for (CampBuilding* building : getOthers(buildline, selected)) {
        int slot = getSlot(*building);
        if (!CampLines::isIntersect(slot, building->columns, selectedSlot, selected->columns)) continue;
        for (int i = slot; i < slot + building->columns; ++i) {
            hideParamatersAtBuildlineAtIndex(buildline, i);
            row->refreshParametersDifferenceAtIndex(i, *building);
        }
    }
}

template<class Row> static Row* getRow(std::map<int, Ref<Row>>& rows, GUIElement* scroll, int buildline) {
    Ref<Row>& row = rows[buildline];
    GUIElement* line = row || !scroll ? nullptr : scroll->getChildByName("buildline" + std::to_string(buildline), true);
    if (line) row = make<Row>(line);
    return row;
}

CampLowerScreenParameterUI* CampLowerScreenUIManager::getParameterAtBuildline(int buildline) {
    return getRow(_parametersElements, _scroll.get(), buildline);
}
CampLowerScreenParameterDifferenceUI* CampLowerScreenUIManager::getParameterDifferenceAtBuildline(int buildline) {
    return getRow(_parametersDifferenceElements, _scroll.get(), buildline);
}

void CampLowerScreenUIManager::hideParamatersAtBuildlineAtIndex(int buildline, int slot) {
    if (_parametersElements[buildline]) _parametersElements[buildline]->hideGUIElementAtIndex(slot);
}
void CampLowerScreenUIManager::hideAllParamatersAtBuildline(int buildline) {
    if (_parametersElements[buildline]) _parametersElements[buildline]->hideAllBuildingParameterElements();
}
void CampLowerScreenUIManager::hideParamatersDifferenceAtBuildlineAtIndex(int buildline, int slot) {
    if (_parametersDifferenceElements[buildline]) _parametersDifferenceElements[buildline]->hideGUIElementAtIndex(slot);
}
void CampLowerScreenUIManager::hideAllParamatersDifferenceAtBuildline(int buildline) {
    if (_parametersDifferenceElements[buildline])
        _parametersDifferenceElements[buildline]->hideAllBuildingParameterElements();
}

void CampLowerScreenUIManager::onDispose() {
    for (const auto& [line, row] : std::exchange(_parametersElements, {}))
        if (row) row->dispose();
    for (const auto& [line, row] : std::exchange(_parametersDifferenceElements, {}))
        if (row) row->dispose();
    Object::onDispose();
}
