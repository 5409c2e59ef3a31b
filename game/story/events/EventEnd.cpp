/*
 * Carries out what follows when a timed story finishes, runs out, closes its shop or starts over.
 * listen ties one handler to each of these signals of the StoriesManager, and each gets the
 * story's id. The end of the event and the end of its shop are handled apart, because the shop may
 * outlast the event; both send the player home if he stands in a place that is closing. A new
 * start wipes the progress kept by several managers. tell is called on its own and only shows a
 * message.
 */
#include "game/story/events/EventEnd.h"
#include "base/Lists.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/SalesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/inventory/TreasureManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/story/events/EventScreen.h"
#include "game/story/events/EventShopPopupBehaviour.h"
#include "game/story/events/StoryFinishedPopup.h"
#include "game/story/quests/QuestManager.h"
#include "game/world/camp/CampUpperScreen.h"
#include "game/world/finder/TileFinderManager.h"
#include "game/world/map/MapManager.h"
#include "game/world/mine/MineScreen.h"

/// On a floor of its tower, or on the tower's page.
static bool isInTower(Core& core, int storyId) {
    // A story without a tower gives 0 or less and is never matched. In a mine the tower of that
    // mine is compared; outside one, the tower screen itself is enough.
    int tower = core.getLoadersManager()->getStoriesLoader()->getTowerId(storyId);
    auto* mine = dynamic_cast<MineScreen*>(core.getScreenManager()->getActiveScreenComponent());
    return tower > 0 && (mine ? core.getLoadersManager()->getLocationLoader()->getTowerId(mine->getMineId()) == tower
                              : core.getActiveScreen() == ScreenType::TOWER_SCREEN);
}

/// Its quests end with it, and whoever is in one of its places goes home.
static void storyIsOver(Core& core, int storyId) {
    StoriesLoaderCSV& stories = *core.getLoadersManager()->getStoriesLoader();
    ScreenManager& screens = *core.getScreenManager();
    // Where the player is gets settled before anything is ended. Cancelling quests or hiding
    // dialogs first could change the answers that decide whether he is sent home.
    std::string place = core.getActiveScreen();
    auto* mine = dynamic_cast<MineScreen*>(screens.getActiveScreenComponent());
    bool isDigging = mine && contains(stories.getLocations(storyId), mine->getMineId()); // or it is still loading
    bool isBuilding =
        place == ScreenType::BUILDER_EVENT_SCREEN && core.getStoriesManager()->getGlobalContractId(storyId);
    // If the story still counts as active with the second argument true, he may stay in the tower,
    // and shopIsOver sends him home later.
    bool isClimbing =
        isInTower(core, storyId) && !core.getStoriesManager()->isStoryActive(storyId, true); // else its shop waits
    // The loop runs over a copy, so it does not depend on whether cancelQuest touches the list.
    for (int quest : std::vector<int>(stories.getQuests(storyId))) core.getQuestManager()->cancelQuest(quest);
    // The camp is looked up even when it is not the active screen, and is passed over if there is
    // none.
    if (auto* camp = dynamic_cast<CampUpperScreen*>(screens.getScreen(ScreenType::CAMP_UPPER)))
        camp->removeStoryNpc(storyId);
    if (isBuilding) core.getPopupManager()->hideAllDialogs();
    if (isDigging || isClimbing || isBuilding || place == ScreenType::QUEST)
        core.showScreen(ScreenType::CAMP_UPPER,
                        Dynamic::object({{"showWarning", LocalizationManager::trans("WAR213")}}));
}

/// The shop stays open for some days. Whoever stands in it when it closes reads so.
static void shopIsOver(Core& core, int storyId) {
    StoriesLoaderCSV& stories = *core.getLoadersManager()->getStoriesLoader();
    PopupManager& popups = *core.getPopupManager();
    if (stories.getSaleEnd(storyId) < 1) return; // it went with the event
    auto* page = dynamic_cast<EventScreen*>(core.getScreenManager()->getActiveScreenComponent());
    // On an event page the page's own id decides; on any other screen only the tower can make him
    // count as being there.
    bool isOnPage = page ? page->getEventId() == storyId : isInTower(core, storyId);
    bool isInShop = false;
    for (HostPopupHolder* popup : popups.getDialogsByPopupId(Popups::EventShopPopup)) {
        auto* shop = dynamic_cast<EventShopPopupBehaviour*>(popup->GetPopupBehaviour());
        // Popups of other events stay open, since only this story's shop has closed.
        if (!shop || shop->getEventId() != storyId) continue;
        isInShop = true;
        popup->hideDialog();
    }
    std::string text = LocalizationManager::trans("EVE004", {LocalizationManager::trans(stories.getNameLoc(storyId))});
    // Leaving the page carries the message along to the camp. If only the popup was open, he stays
    // where he is and gets the warning there; whoever was in neither place is told nothing.
    if (isOnPage) core.showScreen(ScreenType::CAMP_UPPER, Dynamic::object({{"showWarning", text}}));
    else if (isInShop) core.showWarning(text);
}

/// Nothing is left of what he did the last time.
static void beginAnew(Core& core, int storyId) {
    StoriesLoaderCSV& stories = *core.getLoadersManager()->getStoriesLoader();
    // Both the progress and what the tile finder keeps for the mine have to go, or the new run
    // would begin with remains of the old one.
    for (int mine : stories.getLocations(storyId)) {
        core.getMapManager()->resetMineProgress(mine);
        core.getGameManagers()->getTileFinderManager()->removeFromLocation(mine);
    }
    SalesLoaderCSV& sales = *core.getLoadersManager()->getSalesLoader();
    // The sales are found by their event id in the whole table. Without this step, what he bought
    // last time would still count towards the limits.
    for (int sale : sales.getKeys())
        if (sales.getEventId(sale) == storyId) core.getInventoryManager()->forgetSaleBought(sale);
    for (int treasure : stories.getCollections(storyId)) core.getTreasureManager()->beginAnew(treasure);
    // The quests were cancelled when the story ran out; here they are reset so that they can be
    // played again.
    for (int quest : stories.getQuests(storyId)) core.getQuestManager()->resetQuest(quest);
}

void EventEnd::listen(Core& core) {
    StoriesManager* stories = core.getStoriesManager();
    stories->onStoryFinished.add(bind(&core, [&core](int id) {
        // A tower event gets no closing popup; the other three handlers serve it like any story.
        if (!core.getStoriesManager()->isTowerEvent(id))
            core.getPopupManager()->showDialog<StoryFinishedPopup>(Dynamic::object({{"story_id", id}}));
    }));
    stories->onDeadlineStory.add(bind(&core, [&core](int id) { storyIsOver(core, id); }));
    stories->onStorySaleEnd.add(bind(&core, [&core](int id) { shopIsOver(core, id); }));
    stories->onStoryBeginsAnew.add(bind(&core, [&core](int id) { beginAnew(core, id); }));
}

void EventEnd::tell(Core& core, int eventId, bool isAnyLeft) {
    std::string name = LocalizationManager::trans(core.getLoadersManager()->getStoriesLoader()->getNameLoc(eventId));
    std::string text = LocalizationManager::trans("EVE001", {name});
    // The second sentence goes on a line of its own, and only if the caller says that something is
    // left.
    if (isAnyLeft) text += "\n" + LocalizationManager::trans("EVE002");
    core.showWarning(text);
}
