#include "game/story/events/InfoTab.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/EventMaterialTotalsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/events/EventScreen.h"
#include "gui/components/GUITooltip.h"
#include <algorithm>
#include <map>

static const Register<InfoTab, Object> registered("InfoTab", [](auto& c) {
    c.method("hideInfoTabTooltips", &InfoTab::hideInfoTabTooltips);
});

InfoTab::InfoTab(EventScreen* screen, GUIElement* element) : EventTab(screen, element) {
    int id = screen->getEventId();
    StoriesLoaderCSV& table = *core()->getLoadersManager()->getStoriesLoader();
    StoryProgress progress = core()->getStoriesManager()->getStoryProgress(id);
    GameHelper::setTextModel(part("event_title"), LocalizationManager::trans(table.getNameLoc(id)));
    GameHelper::setTextModel(part("event_description"), LocalizationManager::trans(table.getDesc(id)));
    createLocations("GUI3624", progress.locations_total);
    createLocations("GUI3625", progress.locations_refresh);
    setupStoryMaterials();
    refresh();
    update(0);
}

/// Whoever buys it again begins it anew.
void InfoTab::refresh() {
    StoryProgress progress = core()->getStoriesManager()->getStoryProgress(_screen->getEventId());
    part("badges_wrapper")->disposeChildren();
    createCompletionBadge("ico_trophy", "GUI3621", progress.achievements_finished, progress.achievements_total);
    createCompletionBadge("ico_quests", "GUI3622", progress.quests_finished, progress.quests_total);
    createCompletionBadge("ico_museum", "GUI3623", progress.collections_finished, progress.collections_total);
}

/// Time runs only while the event does.
void InfoTab::update(double) {
    int id = _screen->getEventId();
    int seconds = _screen->isEventActive() ? core()->getStoriesManager()->getMinesFinished(id) - ServerTime::now()
                                           : core()->getLoadersManager()->getStoriesLoader()->getDuration(id);
    part("event_duration")->setVisible(seconds > 0);
    GameHelper::setTextModel(part("event_duration"),
                             LocalizationManager::trans("GUI3580") + " " + LocalizationManager::formatTime(seconds));
}

void InfoTab::createCompletionBadge(const char* icon, const char* name, int finished, int total) {
    Ref<GUIElement> badge = assets()->createGUIElement("assets/event/tabs/event_tab_info_badge_prototype.xml");
    badge->getChildByName("badge_asset", true)->setSkin(GUISkinManager::getSkin(icon));
    GameHelper::setTextModel(badge->getChildByName("badge_name", true), LocalizationManager::trans(name));
    GameHelper::setTextModel(badge->getChildByName("badge_progress", true),
                             std::to_string(finished) + "/" + std::to_string(total));
    badge->setState(finished < total ? "default" : "done");
    part("badges_wrapper")->addChild(badge);
}

void InfoTab::createLocations(const char* name, int amount) {
    if (!amount) return;
    Ref<GUIElement> row = assets()->createGUIElement("assets/event/tabs/event_tab_info_badge_prototype.xml");
    row->getChildByName("badge_asset", true)->setSkin(GUISkinManager::getSkin("ico_mine"));
    GameHelper::setTextModel(row->getChildByName("badge_name", true), LocalizationManager::trans(name));
    GameHelper::setTextModel(row->getChildByName("badge_progress", true), GameHelper::formatNumber(amount));
    part("event_locations_wrapper")->addChild(row);
}

/// Its words keep off the notch.
void InfoTab::fitScreen() {
    constexpr double EDGE = 50;
    const ScreenShape& shape = *core()->getScreenShape();
    part("story_panel")->setLeft(EDGE + shape.getLeftNotch());
    part("progress_panel")->setRight(EDGE + shape.getRightNotch());
}

// What can be found only there

void InfoTab::setupStoryMaterials() {
    EventMaterialTotalsLoaderCSV& table = *core()->getLoadersManager()->getEventMaterialTotals();
    std::map<int, int> amounts;
    for (int row : table.getKeys())
        if (table.getEventId(row) == _screen->getEventId()) amounts[table.getMaterialId(row)] = table.getAmount(row);
    part("unique_materials_holder")->setVisible(!amounts.empty());
    GameHelper::setTextModel(part("event_unique_materials_text"), LocalizationManager::trans("GUI3626"));
    for (const auto& [id, amount] : amounts) createEventMaterial(id, amount);
}

void InfoTab::createEventMaterial(int id, int amount) {
    MaterialsLoaderCSV& materials = *core()->getLoadersManager()->getMaterialsLoader();
    Ref<GUIElement> cell = assets()->createGUIElement("assets/event/tabs/event_tab_info_material_prototype.xml");
    ImageAsset* picture = assets()->createAsset(materials.getMobileAsset(id), false);
    AssetSkin::show(cell->getChildByName("material_asset", true), picture, 96);
    GUIElement* label = cell->getChildByName("material_amount", true);
    label->setVisible(amount > 0);
    GameHelper::setTextModel(label, GameHelper::formatNumber(amount));
    part("unique_materials")->addChild(cell);
    _tooltips.push_back(
        make<GUITooltip>(cell, LocalizationManager::trans(materials.getNameLoc(id)), GUI_TOOLTIP_POSITION::TOP, 0, 30));
    _tooltips.back()->getShowChangeCallback().add(bind(this, [this](GUITooltip* changed) {
        if (changed->isShown()) hideInfoTooltips(changed);
    }));
}

void InfoTab::hideInfoTooltips(GUITooltip* except) {
    for (const Ref<GUITooltip>& tooltip : _tooltips)
        if (tooltip.get() != except) tooltip->hideTooltip();
}

bool InfoTab::closePanel() {
    bool isOpen = std::ranges::any_of(_tooltips, [](const Ref<GUITooltip>& tooltip) { return tooltip->isShown(); });
    hideInfoTooltips();
    return isOpen;
}

/// A tap beside the materials: theirs comes here too.
void InfoTab::hideInfoTabTooltips(const GMouseInput& input) {
    for (auto* at = dynamic_cast<GUIElement*>(input.dispatcher.get()); at; at = at->getParent())
        if (at == part("unique_materials")) return;
    hideInfoTooltips();
}

void InfoTab::hideTab() {
    hideInfoTooltips();
    EventTab::hideTab();
}

void InfoTab::onDispose() {
    for (const Ref<GUITooltip>& tooltip : _tooltips) tooltip->dispose();
    _tooltips.clear();
    EventTab::onDispose();
}
