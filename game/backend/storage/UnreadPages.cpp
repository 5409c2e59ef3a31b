/*
 * Keeps the numbers as comma-separated text in persistent storage, under a key of kind and player
 * id, so players on one device have separate lists.
 */
#include "game/backend/storage/UnreadPages.h"
#include "base/Dynamic.h"
#include "base/Lists.h"
#include "client/storage/PersistentStorageService.h"
#include "game/backend/JsonValues.h"
#include "game/backend/Session.h"

std::string UnreadPages::getKey() const { return _kind + Session::getUid(); }

std::vector<int> UnreadPages::get() const {
    return readIntList(PersistentStorageService::instance().getString(getKey()));
}

void UnreadPages::set(int id, bool isUnread) const {
    std::vector<int> ids = get();
    // Spares a needless write and keeps a number from being listed twice.
    if (contains(ids, id) == isUnread) return;
    if (isUnread) ids.push_back(id);
    else std::erase(ids, id);
    std::string list;
    for (int each : ids) list += (list.empty() ? "" : ",") + std::to_string(each);
    PersistentStorageService::instance().setString(getKey(), list);
}
