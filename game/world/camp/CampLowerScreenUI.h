#pragma once
#include "base/Object.h"
#include <map>
#include <string>

class CampBuilding;
class GPrototype;
class GUIElement;

/// A row of small labels under a line of the lower camp, one for each slot. They are made when they are first needed.
class CampLowerScreenUI : public Object {
public:
    explicit CampLowerScreenUI(GUIElement* buildline) : _buildlineHolder(buildline) {}
    GUIElement* getGUIElementAtIndex(int slot);
    void hideGUIElementAtIndex(int slot);
    void hideAllBuildingParameterElements();

protected:
    virtual const char* getHolderName() const = 0; // the line's child that they hang in
    virtual const Ref<GPrototype>& getElementXML() const = 0;
    static int getShare(const CampBuilding& building); // of its energy, for each slot that it covers
    static void setSkin(GUIElement* element, const std::string& id);
    void onDispose() override;

private:
    std::map<int, Ref<GUIElement>> _elementMap;
    WeakRef<GUIElement> _buildlineHolder;
};

/// What the buildings give.
class CampLowerScreenParameterUI : public CampLowerScreenUI {
public:
    using CampLowerScreenUI::CampLowerScreenUI;
    void filloutParameters(int slot, const CampBuilding& building, bool plusSign);

protected:
    const char* getHolderName() const override { return "parameters"; }
    const Ref<GPrototype>& getElementXML() const override;
};

/// What would be lost with a building that has to give way.
class CampLowerScreenParameterDifferenceUI : public CampLowerScreenUI {
public:
    using CampLowerScreenUI::CampLowerScreenUI;
    void refreshParametersDifferenceAtIndex(int slot, const CampBuilding& building);

protected:
    const char* getHolderName() const override { return "parametersDifference"; }
    const Ref<GPrototype>& getElementXML() const override;
};
