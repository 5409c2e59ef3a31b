#include "game/story/events/EventEnd.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"

void EventEnd::tell(Core& core, int eventId, bool isAnyLeft) {
    std::string name = LocalizationManager::trans(core.getLoadersManager()->getStoriesLoader()->getNameLoc(eventId));
    std::string text = LocalizationManager::trans("EVE001", {name});
    if (isAnyLeft) text += "\n" + LocalizationManager::trans("EVE002");
    core.showWarning(text);
}
