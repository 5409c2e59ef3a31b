#include "game/story/quests/QuestObjectiveElement.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/quests/QuestManager.h"
#include <algorithm>

Ref<GUIElement> QuestObjectiveElement::create(QuestManager& quests, ScreenAssetWrapper& wrapper,
                                              const ObjectiveInstance& objective) {
    Ref<GUIElement> element = wrapper.createGUIElement("assets/quests/quest_item_objective_prototype.xml");
    showPicture(quests, wrapper, objective, element->getChildByName("objective_asset", true), 90);
    std::string title = quests.getObjectiveTitle(objective);
    element->setVisible(!title.empty());
    GameHelper::setTextModel(element->getChildByName("objective_text", true), title);
    int reached = std::clamp(objective.progress, 0, objective.amount);
    GameHelper::setTextModel(element->getChildByName("objective_progress", true),
                             GameHelper::formatNumber(reached) + "/" + GameHelper::formatNumber(objective.amount));
    element->getChildByName("objective_fill", true)
        ->setAnchorRight(objective.amount > 0 ? double(reached) / objective.amount : 1);
    element->getChildByName("objective_fill", true)->setVisible(reached > 0);
    element->setState(objective.done ? "objectiveDone" : "objectiveInProgress");
    return element;
}

void QuestObjectiveElement::flatten(GUIElement& row) {
    row.setPreferredHeight(72);
    row.getChildByName("objective_text", true)->setPreferredHeight(38);
    GUIElement* bar = row.getChildByName("objective_bar", true);
    bar->setAnchorY(-34);
    bar->setPreferredHeight(32);
}

Ref<GUIElement> QuestObjectiveElement::createUnknown(ScreenAssetWrapper& wrapper, const std::string& text) {
    constexpr double SIZE = 80;
    Ref<GUIElement> element = wrapper.createGUIElement("assets/quests/quest_item_objective_prototype.xml");
    GUIElement* picture = element->getChildByName("objective_asset", true);
    picture->setSkin(GUISkinManager::getSkin("ico_help"));
    picture->setPreferredWidth(SIZE);
    picture->setPreferredHeight(SIZE);
    picture->setExpand(false);
    GameHelper::setTextModel(element->getChildByName("objective_text", true), text);
    GameHelper::setTextModel(element->getChildByName("objective_progress", true), "0/1");
    element->getChildByName("objective_fill", true)->setVisible(false);
    element->setState("objectiveInProgress");
    return element;
}

void QuestObjectiveElement::showPicture(QuestManager& quests, ScreenAssetWrapper& wrapper,
                                        const ObjectiveInstance& objective, GUIElement* element, double size) {
    if (objective.object_type == ObjectiveType::BUILDING_REG ||
        objective.object_type == ObjectiveType::BUILDING_STORAGE)
        return element->setSkin(GUISkinManager::getSkin(
            objective.object_type == ObjectiveType::BUILDING_REG ? "hud_regen" : "hud_storage"));
    if (auto page = objective.getPageToSee()) return element->setSkin(GUISkinManager::getSkin(page->icon));
    std::string name = quests.getObjectiveMobileAsset(objective);
    if (name.empty()) return;
    // the last one was a building
    if (!dynamic_cast<AssetSkin*>(element->getSkin())) element->setSkin(make<AssetSkin>());
    auto* skin = static_cast<AssetSkin*>(element->getSkin());
    bool isMine =
        objective.object_type == ObjectiveType::MINE_CREATE || objective.object_type == ObjectiveType::MINE_CLEAR;
    skin->attachAsset(wrapper.createAsset(name, false,
                                          isMine                                  ? "graphics/map/"
                                          : objective.type == ObjectiveType::TALK ? "graphics/quests/"
                                                                                  : "graphics/all/"),
                      size);
    skin->setPreferred(size, size);
}
