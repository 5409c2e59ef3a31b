#pragma once
#include "game/world/camp/CampLowerScreenUI.h"
#include <vector>

class Core;

/// Tells under the lower camp's active line what each building gives, what the one in the player's hand would add, and
/// what would go with those that it pushes away.
class CampLowerScreenUIManager : public Object {
public:
    CampLowerScreenUIManager(GUIElement* scroll, Core* core) : _scroll(scroll), _core(core) {}
    /// `selected` is null while nothing is placed.
    void refreshParameters(int activeBuildline, int selectedSlot, CampBuilding* selected);

    // Pieces of that, for one line
    void filloutParameters(int buildline, int slot, const CampBuilding& building, bool plusSign);
    void refreshParametersDifference(int buildline, int activeBuildline, int selectedSlot, CampBuilding* selected);
    CampLowerScreenParameterUI* getParameterAtBuildline(int buildline);
    CampLowerScreenParameterDifferenceUI* getParameterDifferenceAtBuildline(int buildline);
    void hideParamatersAtBuildlineAtIndex(int buildline, int slot);
    void hideAllParamatersAtBuildline(int buildline);
    void hideParamatersDifferenceAtBuildlineAtIndex(int buildline, int slot);
    void hideAllParamatersDifferenceAtBuildline(int buildline);

protected:
    void onDispose() override;

private:
    /// Those of the line in the camp that is shown, without the selected one.
    std::vector<CampBuilding*> getOthers(int buildline, const CampBuilding* selected) const;
    int getSlot(const CampBuilding& building) const;

    WeakRef<GUIElement> _scroll;
    WeakRef<Core> _core;
    std::map<int, Ref<CampLowerScreenParameterUI>> _parametersElements;
    std::map<int, Ref<CampLowerScreenParameterDifferenceUI>> _parametersDifferenceElements;
};
