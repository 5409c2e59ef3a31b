#include "game/world/camp/CampLowerScreenUI.h"
#include "client/log/MurroError.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "game/player/inventory/CampBuilding.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

static constexpr int SLOT_WIDTH = 120;

// All rows

GUIElement* CampLowerScreenUI::getGUIElementAtIndex(int slot) {
    Ref<GUIElement>& element = _elementMap[slot];
    if (element || !_buildlineHolder) return element;
    element = GPrototypeFactory::create<GUIElement>(*getElementXML());
    element->setAnchorX(slot * SLOT_WIDTH);
    GUIElement* parent = _buildlineHolder->getChildByName(getHolderName(), true);
    if (!parent) {
        MurroError::warning("CampLowerScreenParameters.getBuildingParameterElementAtIndex",
                            std::string("parent ") + getHolderName() + " not found");
        parent = _buildlineHolder;
    }
    parent->addChild(element);
    return element;
}

void CampLowerScreenUI::hideGUIElementAtIndex(int slot) {
    auto known = _elementMap.find(slot);
    if (known != _elementMap.end()) known->second->setVisible(false);
}

void CampLowerScreenUI::hideAllBuildingParameterElements() {
    for (const auto& [slot, element] : _elementMap) element->setVisible(false);
}

int CampLowerScreenUI::getShare(const CampBuilding& building) {
    return (building.regen ? building.regen : building.storage) / std::max(1, building.columns);
}

void CampLowerScreenUI::setSkin(GUIElement* element, const std::string& id) {
    GUISkin* skin = GUISkinManager::getSkin(id);
    if (!element->getSkin() || element->getSkin()->getOrigin() != skin) element->setSkin(skin);
}

void CampLowerScreenUI::onDispose() {
    for (const auto& [slot, element] : std::exchange(_elementMap, {}))
        if (element) element->dispose();
    Object::onDispose();
}

// What they give

const Ref<GPrototype>& CampLowerScreenParameterUI::getElementXML() const {
    static const Ref<GPrototype> label = GXmlPrototypeParser::fromXml(
        R"(<element skin="@camp_lower_parameter_bg" mouseEnabled="false" mouseChildren="false">
             <element anchorAlign="TOP_CENTER" pivotAlign="TOP_CENTER" anchorY="12" skin="@camp_building_storage_font"/>
             <element anchorAlign="MIDDLE_CENTER" pivotAlign="MIDDLE_CENTER" anchorY="28" skin="@camp_lower_parameter_storage"/>
           </element>)");
    return label;
}

void CampLowerScreenParameterUI::filloutParameters(int slot, const CampBuilding& building, bool plusSign) {
    std::string kind = building.regen ? "regen" : "storage",
                text = (plusSign ? "+" : "") + GameHelper::formatNumber(getShare(building));
    for (int i = slot; i < slot + building.columns; ++i) {
        GUIElement* label = getGUIElementAtIndex(i);
        if (!label) return;
        label->setVisible(true);
        setSkin(label->getChildAt(0), "camp_building_" + kind + "_font");
        label->getChildAt(0)->setModel(text);
        setSkin(label->getChildAt(1), "camp_lower_parameter_" + kind);
    }
}

// What would be lost

const Ref<GPrototype>& CampLowerScreenParameterDifferenceUI::getElementXML() const {
    static const Ref<GPrototype> label = GXmlPrototypeParser::fromXml(
        R"(<element skin="@camp_lower_parameter_minus_bg" mouseEnabled="false" mouseChildren="false">
             <element anchorAlign="MIDDLE_CENTER" pivotAlign="MIDDLE_CENTER" anchorX="-20"/>
             <element anchorAlign="MIDDLE_CENTER" pivotAlign="MIDDLE_CENTER" anchorX="32"/>
           </element>)");
    return label;
}

void CampLowerScreenParameterDifferenceUI::refreshParametersDifferenceAtIndex(int slot, const CampBuilding& building) {
    std::string kind = building.regen ? "regen" : "storage";
    GUIElement* label = getGUIElementAtIndex(slot);
    if (!label) return;
    label->setVisible(true);
    setSkin(label->getChildAt(0), "camp_building_minus_" + kind + "_font");
    label->getChildAt(0)->setModel("-" + std::to_string(getShare(building)));
    setSkin(label->getChildAt(1), "camp_lower_parameter_minus_" + kind);
}
