#include "game/story/quests/EventQuestGroupElement.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/quests/QuestManager.h"

static constexpr double PICTURE = 360;

EventQuestGroupElement::EventQuestGroupElement(Core* core, ScreenAssetWrapper* assets, int eventId)
    : _core(core), _eventId(eventId),
      _groupElement(assets->createGUIElement("assets/quests/event_quests_group_prototype.xml")) {
    StoriesLoaderCSV& table = *core->getLoadersManager()->getStoriesLoader();
    GameHelper::setTextModel(_groupElement->getChildByName("event_title_text", true),
                             LocalizationManager::trans(table.getNameLoc(eventId)));
    ImageAsset* picture = assets->createAsset(table.getShelfGraphics(eventId), false, "graphics/map/");
    AssetSkin::show(_groupElement->getChildByName("event_icon", true), picture, PICTURE);
    refreshProgress();
    refreshDuration();
}

void EventQuestGroupElement::refreshProgress() {
    StoryProgress progress = _core->getStoriesManager()->getStoryProgress(_eventId);
    GUIElement *holder = _groupElement->getChildByName("progress_bar_holder", true),
               *fill = _groupElement->getChildByName("progress_bar_fill", true);
    double share = progress.quests_total ? double(progress.quests_finished) / progress.quests_total : 0;
    fill->setVisible(share > 0);
    fill->setPreferredWidth(share * holder->getPreferredWidth());
    GameHelper::setTextModel(_groupElement->getChildByName("progress_bar_percentage", true),
                             LanguageFormat::percent(int(share * 100)));
}

void EventQuestGroupElement::refreshDuration() {
    std::string time = LocalizationManager::formatTime(_core->getStoriesManager()->getStoryRemainingTime(_eventId));
    GameHelper::setTextModel(_groupElement->getChildByName("event_duration", true),
                             LocalizationManager::trans("GUI3580") + " " + time);
}
