#include "game/story/events/StoryStart1Popup.h"
#include "base/Lists.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/storage/UnreadPages.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/story/events/StoryStart2Popup.h"

static const Register<StoryStart1Popup, AbstractPopup> registered("StoryStart1Popup", [](auto& c) {
    c.method("okMouseUp_handler", &StoryStart1Popup::okMouseUp_handler);
});

static constexpr double PICTURE = 1280;
static const UnreadPages unread("unread_events_");

void StoryStart1Popup::show(Core& core, int storyId) {
    for (AbstractPopup* waiting : core.getPopupManager()->getDialogsByClass(Class::of<StoryStart1Popup>()))
        if (static_cast<StoryStart1Popup*>(waiting)->getStoryId() == storyId) return;
    core.getPopupManager()->showDialog<StoryStart1Popup>(Dynamic::object({{"story_id", storyId}}));
}

void StoryStart1Popup::tellInCamp(Core& core, int storyId) {
    unread.set(storyId, true);
    if (core.getActiveScreen() == ScreenType::CAMP_UPPER) show(core, storyId);
}

bool StoryStart1Popup::isOwed(int storyId) { return contains(unread.get(), storyId); }

int StoryStart1Popup::getStoryId() const { return readInt(_data["story_id"]); }

void StoryStart1Popup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _inputDelay = true;
    setAutoZoom();
    StoryDef* free = core->getStoriesManager()->getFreePremiumStory();
    _is_free_story = free && free->getId() == getStoryId() &&
                     core->getLoadersManager()->getStoriesLoader()->getTutorialEventId(getStoryId()) < 1;
}

void StoryStart1Popup::show_protected() {
    StoriesLoaderCSV& table = *_core->getLoadersManager()->getStoriesLoader();
    int id = getStoryId();
    unread.set(id, false);
    std::string intro = table.getIntroGraphics(id);
    ImageAsset* picture = intro.empty() ? _assetWrapper->createAsset(table.getMobileAsset(id), false, "graphics/map/")
                                        : _assetWrapper->createAsset(intro, false, "graphics/news/");
    AssetSkin::show(getElement("image"), picture, PICTURE);
    setText("title", LocalizationManager::transToUpperCase(table.getNameLoc(id)));
    setText("desc", LocalizationManager::trans(table.getIntroDesc(id)));
    setText("new_event_text", LocalizationManager::trans("MOB144"));
    setText("btnGetFreeOK_text", LocalizationManager::trans("MOB235"));
    setText("btnGetFreeCancel_text", LocalizationManager::trans("MOB098"));
    getElement("popup_body")->setState(_is_free_story ? "free" : "default");
    addButton(Button::create(getElement("btnGetFreeOK"), bind(this, &StoryStart1Popup::getFreeOK_handler), _core));
    addButton(Button::create(getElement("btnGetFreeCancel"), bind(this, &StoryStart1Popup::hideDialog), _core));
    _assetWrapper->loadAssets();
    AbstractPopup::show_protected();
}

/// The offer may end while he thinks about it, and so may the event.
void StoryStart1Popup::update_protected(double) {
    StoriesManager& stories = *_core->getStoriesManager();
    bool isOver = _is_free_story ? !stories.getFreePremiumStory() : StoryStart2Popup::isOver(stories, getStoryId());
    if (isOver) hideDialog();
}

void StoryStart1Popup::okMouseUp_handler(const GMouseInput& input) {
    auto* tapped = dynamic_cast<GUIElement*>(input.dispatcher.get());
    if (!_is_free_story || (tapped && tapped->getName() == "black_screen")) close();
}

void StoryStart1Popup::onClose() {
    hideDialog();
    if (!_is_free_story)
        _core->getPopupManager()->showDialog<StoryStart2Popup>(Dynamic::object({{"story_id", getStoryId()}}));
}

void StoryStart1Popup::getFreeOK_handler() {
    hideDialog();
    if (_core->getStoriesManager()->isBought(getStoryId())) return;
    _core->getDataManager()->purchaseEvent(getStoryId());
    _core->getStoriesManager()->buyPremiumStory(getStoryId());
    _core->getPopupManager()->showDialog<StoryStart2Popup>(Dynamic::object({{"story_id", getStoryId()}}));
}

/// A story that he wants to buy begins in the camp; others that have begun meanwhile tell it once.
static const CampWelcome stories(
    [](Core& core, Dynamic data) {
        StoriesManager& all = *core.getStoriesManager();
        int bought = readInt(data["story_id"]);
        if (bought > 0) {
            data.set("story_id", {});
            if (!all.isBought(bought) && all.buyPremiumEvent(bought)) unread.set(bought, true);
        }
        for (StoryDef* story : all.getSeasonalStoryForStartPopup()) {
            story->show_camp_start_popup = false;
            unread.set(story->getId(), true);
        }
        for (int id : unread.get()) {
            if (all.isBought(id)) StoryStart1Popup::show(core, id);
            else unread.set(id, false);
        }
    },
    true);
