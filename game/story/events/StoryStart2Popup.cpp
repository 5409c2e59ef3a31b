#include "game/story/events/StoryStart2Popup.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/story/events/StoryOverview.h"

static const Register<StoryStart2Popup, AbstractPopup> registered("StoryStart2Popup");

void StoryStart2Popup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _inputDelay = true;
    setAutoZoom();
}

bool StoryStart2Popup::isOver(const StoriesManager& stories, int storyId) {
    return stories.getStoryDef(storyId) && stories.getStoryRemainingTime(storyId) < 1;
}

void StoryStart2Popup::update_protected(double) {
    if (isOver(*_core->getStoriesManager(), readInt(_data["story_id"]))) hideDialog();
}

void StoryStart2Popup::show_protected() {
    int id = readInt(_data["story_id"]);
    StoryOverview::fill(*_core, *_assetWrapper, *_prototypeInstance, id);
    setText("title",
            LocalizationManager::transToUpperCase(_core->getLoadersManager()->getStoriesLoader()->getNameLoc(id)));
    setText("btn_start_text", LocalizationManager::trans("MOB104"));
    addButton(Button::create(getElement("btn_start"), bind(this, &StoryStart2Popup::close), _core));
    AbstractPopup::show_protected();
}
