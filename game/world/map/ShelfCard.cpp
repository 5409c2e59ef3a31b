#include "game/world/map/ShelfCard.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/assets/ScrollAssetsCache.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/rewards/EventPassXp.h"

namespace {

constexpr double PICTURE = 480, POSTCARD = 110, HOURGLASS_LOWER = 46;

struct Badge {
    const char *name, *label;
    int StoryProgress::*finished, StoryProgress::*total;
};
constexpr Badge BADGES[] = {
    {"story_progress_achievement", "MOB122", &StoryProgress::achievements_finished, &StoryProgress::achievements_total},
    {"story_progress_quest", "SHME50", &StoryProgress::quests_finished, &StoryProgress::quests_total},
    {"story_progress_treasure", "MOB142", &StoryProgress::collections_finished, &StoryProgress::collections_total}};

} // namespace

ShelfCard::ShelfCard(Core* core, ScreenAssetWrapper* assets, ScrollAssetsCache* pictures, GUIElement* shelf)
    : _core(core), _assets(assets), _pictures(pictures) {
    Ref<GUIElement> element = assets->createGUIElement("assets/map_manager/map_manager_card_foreground_prototype.xml");
    shelf->addChild(element);
    _element = element;
    element->onMouseUp().add(bind(this, &ShelfCard::mouseUp));
}

void ShelfCard::setVisible(const char* name, bool visible) {
    _element->getChildByName(name, true)->setVisible(visible);
}
void ShelfCard::setText(const char* name, const std::string& text) {
    _element->getChildByName(name, true)->setModel(text);
}

void ShelfCard::show(int id, const std::string& name, const std::string& picture) {
    if (std::exchange(_id, id) != id) _element->renew();
    _endsWithTime = false;
    setText("name", name);
    auto* skin = dynamic_cast<AssetSkin*>(_element->getChildByName("gfx", true)->getSkin());
    auto* before = skin ? dynamic_cast<ImageAsset*>(skin->getAsset()) : nullptr;
    ImageAsset* asset = _assets->createAsset(picture, false, "graphics/map/", false);
    if (before != asset) _pictures->addToCache(before);
    if (skin && asset && before != asset) skin->attachAsset(asset, PICTURE, HOURGLASS_LOWER);
    _pictures->addToVisible(asset); // it loads once the shelf rests
    for (const char* part :
         {"badges", "bubble", "postcard", "special_week_double_drop", "not_segmented_event_icon", "event_pass_xp_icon"})
        setVisible(part, false);
}

// A page of the map

/// In weeks with postcards or twice the loot, the mines that renew say so.
void ShelfCard::showMap(int id, bool isLocked) {
    AtlasLoaderCSV& table = *_core->getLoadersManager()->getAtlasLoader();
    show(id, LocalizationManager::trans(table.getNameLoc(id)), table.getMobileAsset(id));
    _element->setState(isLocked ? "locked" : "default");
    _finish = 0;
    if (table.getFilter(id) == "refresh") {
        SpecialWeeksManager& weeks = *_core->getGameManagers()->getSpecialWeeksManager();
        int postcard = _core->getStoriesManager()->requirementsForStoriesDone() ? weeks.getPostcardId() : 0;
        _finish = postcard                          ? weeks.getPostcardsFinishTime()
                  : weeks.isSpecialWeekDoubleDrop() ? weeks.getDoubleDropFinishTime()
                                                    : 0;
        bool isRunning = _finish > ServerTime::getTimestamp();
        setVisible("postcard", isRunning && postcard);
        setVisible("special_week_double_drop", isRunning && !postcard);
        if (auto* skin = dynamic_cast<AssetSkin*>(_element->getChildByName("postcard", true)->getSkin());
            skin && isRunning && postcard)
            skin->attachAsset(
                _assets->createAsset(_core->getLoadersManager()->getMaterialsLoader()->getMobileAsset(postcard), false,
                                     "graphics/all/"),
                POSTCARD);
    }
    refreshTime();
}

// An event

void ShelfCard::showStory(int id) {
    StoriesManager& stories = *_core->getStoriesManager();
    StoriesLoaderCSV& table = *_core->getLoadersManager()->getStoriesLoader();
    show(id, LocalizationManager::trans(table.getNameLoc(id)), table.getShelfGraphics(id));
    _element->setState("default");
    _endsWithTime = table.getTutorialEventId(id) > 0;
    _finish = stories.isStoryActive(id) ? stories.getMinesFinished(id) : 0;
    setVisible("not_segmented_event_icon", isVintageEvent(*_core, id));
    setVisible("event_pass_xp_icon", EventPassXp::isCounted(id));
    setText("classic", LocalizationManager::trans("MAP002"));
    showBadges(stories.getStoryProgress(id));
    refreshTime();
}

bool ShelfCard::isVintageEvent(Core& core, int storyId) {
    StoriesLoaderCSV& table = *core.getLoadersManager()->getStoriesLoader();
    if (table.getTutorialEventId(storyId) > 0) return false;
    const std::vector<int>& quests = table.getQuests(storyId);
    return quests.empty() || !core.getLoadersManager()->getQuestsLoader()->isSegmented(quests.front());
}

void ShelfCard::showBadges(const StoryProgress& progress) {
    setVisible("badges", progress.collections_total > 0);
    for (const Badge& badge : BADGES)
        _element->getChildByName(badge.name, true)
            ->setState(progress.*badge.finished >= progress.*badge.total ? "completed" : "default");
}

void ShelfCard::mouseUp(const GMouseInput& input) {
    auto* touched = dynamic_cast<GUIElement*>(input.dispatcher.get());
    for (const Badge& badge : BADGES) {
        if (!touched || touched->getName() != badge.name) continue;
        StoryProgress progress = _core->getStoriesManager()->getStoryProgress(_id);
        std::string text = LocalizationManager::trans(badge.label) + " " + std::to_string(progress.*badge.finished) +
                           "/" + std::to_string(progress.*badge.total);
        GUIElement* bubble = _element->getChildByName("bubble", true);
        bool isOpen = bubble->isVisible() && bubble->userData.toText() == text;
        bubble->userData = text;
        setText("txt", text);
        if (_openBubble) _openBubble->setVisible(false);
        _openBubble = bubble;
        return bubble->setVisible(!isOpen);
    }
    onClick.dispatch(_id);
}

// The time that it stays

void ShelfCard::refreshTime() {
    int left = _finish ? _finish - ServerTime::now() : 0;
    setVisible("countdown", left > 0);
    if (left > 0) setText("countdownText", LocalizationManager::formatTime(left));
    else if (_finish && _endsWithTime) _element->setVisible(false);
}
