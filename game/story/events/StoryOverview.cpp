#include "game/story/events/StoryOverview.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

namespace {

constexpr double PICTURE = 560, MATERIAL = 90, RIM = 12;

void setText(const GUIElement& card, const std::string& name, const std::string& text) {
    GameHelper::setTextModel(card.getChildByName(name, true), text);
}

void showPicture(ScreenAssetWrapper& assets, const GUIElement& card, const char* name, const std::string& picture,
                 double width, const std::string& folder) {
    GUIElement* element = card.getChildByName(name, true);
    ImageAsset* asset = assets.createAsset(picture, false, folder);
    AssetSkin::show(element, asset, width);
}

/// What there is none of has no line.
void showMines(const GUIElement& card, const std::string& kind, const char* label, int count) {
    card.getChildByName(kind, true)->setVisible(count > 0);
    setText(card, "txt_" + kind, LocalizationManager::trans(label));
    setText(card, "txt_" + kind + "_cnt", std::to_string(count));
}

void showProgress(const GUIElement& card, const char* name, const char* label, int finished, int total) {
    GUIElement* box = card.getChildByName(name, true);
    box->setVisible(total > 0);
    setText(*box, "txt_progress",
            LocalizationManager::trans(label) + " " + std::to_string(finished) + "/" + std::to_string(total));
    double room = box->getPreferredWidth() - RIM;
    GUIElement* fill = box->getChildByName("progress_fill", true);
    fill->setVisible(finished > 0);
    if (total) fill->setPreferredWidth(room * std::min(1.0, double(finished) / total));
    box->setState(finished < total ? "default" : "completed");
}

} // namespace

void StoryOverview::fill(Core& core, ScreenAssetWrapper& assets, const GUIElement& card, int storyId) {
    LoadersManager& tables = *core.getLoadersManager();
    StoriesLoaderCSV& stories = *tables.getStoriesLoader();
    StoryProgress progress = core.getStoriesManager()->getStoryProgress(storyId);
    showPicture(assets, card, "story_graphics", stories.getShelfGraphics(storyId), PICTURE, "graphics/map/");
    setText(card, "story_desc", LocalizationManager::trans(stories.getDesc(storyId)));
    showMines(card, "locations", "MOB140", progress.locations_total);
    showMines(card, "refresh", "MOB143", progress.locations_refresh);
    setText(card, "txt_duration", LocalizationManager::trans("MOB141"));
    setText(card, "txt_duration_cnt", LocalizationManager::formatTime(progress.duration));
    int material = progress.materials.empty() ? 0 : progress.materials.front();
    card.getChildByName("material", true)->setVisible(material);
    if (material) {
        setText(card, "txt_material", LocalizationManager::trans(tables.getMaterialsLoader()->getNameLoc(material)));
        showPicture(assets, card, "material_icon", tables.getMaterialsLoader()->getMobileAsset(material), MATERIAL,
                    "graphics/all/");
    }
    showProgress(card, "quest_progress", "SHME50", progress.quests_finished, progress.quests_total);
    showProgress(card, "achievement_progress", "MOB122", progress.achievements_finished, progress.achievements_total);
    showProgress(card, "collection_progress", "MOB142", progress.collections_finished, progress.collections_total);
    assets.loadAssets();
}
