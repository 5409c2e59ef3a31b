#include "game/people/news/DirectMessagesManager.h"
#include "base/Text.h"
#include "client/storage/PersistentStorageService.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/DirectMessagesLoaderCSV.h"
#include "game/managers/GameManagers.h"
#include "game/screens/Greeting.h"
#include "game/screens/PopupManager.h"

static const std::string VIEWS = "direct_message_views"; // "12:3,7:1": message 12 was seen three times

void DirectMessagesManager::init(Core* core) { _core = core; }

static void greet(Core& core) { core.getGameManagers()->getDirectMessagesManager()->checkUnreadMessages(); }
static const Greeting::Register letters({.name = "letters", .after = 8, .tell = greet});

void DirectMessagesManager::checkUnreadMessages() {
    if (isDisposed() || !_core) return;
    _core->getBackendManagers()->getServerApi()->directMessageUnread(
        bind(this, &DirectMessagesManager::getUnreadMessages_complete));
}

void DirectMessagesManager::getUnreadMessages_complete(const Dynamic& reply) {
    if (!_core || _core->isDisposed()) return;
    DirectMessagesLoaderCSV& table = *_core->getLoadersManager()->getDirectMessagesLoader();
    for (const Dynamic& record : readList(reply["records"])) {
        if (!record.has("direct_message_def_id")) continue;
        int id = readInt(record["direct_message_def_id"]);
        bool isSurvey = table.getMessageType(id) == "survey";
        if (isSurvey && getNumberOfViews(id) >= table.getShowLimit(id)) continue;
        _core->getPopupManager()->showDialog(isSurvey ? "TakeSurveyPopup" : "DirectMessagesPopup",
                                             Dynamic::object({{"direct_message_def_id", id}}));
    }
}

void DirectMessagesManager::markMessageAsRead(int messageId) {
    if (!isDisposed() && _core) _core->getDataManager()->markDirectMessageAsRead(messageId);
}

int DirectMessagesManager::getNumberOfViews(int messageId, bool withIncrement) {
    PersistentStorageService& settings = PersistentStorageService::instance();
    std::string stored = settings.getString(VIEWS), changed, id = std::to_string(messageId);
    int views = -1;
    for (const std::string& entry : split(stored, ",")) {
        if (entry.empty()) continue;
        size_t colon = entry.find(':');
        bool isThis = views < 0 && entry.substr(0, colon) == id;
        if (isThis) views = colon == std::string::npos ? 0 : Dynamic(entry.substr(colon + 1)).toInt();
        changed += (changed.empty() ? "" : ",") + (isThis ? id + ":" + std::to_string(views + 1) : entry);
    }
    if (views < 0) changed += (changed.empty() ? "" : ",") + id + ":1";
    if (withIncrement) settings.setString(VIEWS, changed);
    return std::max(views, 0);
}
