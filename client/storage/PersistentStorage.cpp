/*
 * Stores are made at the first request for a key, by the maker given to init(), and then kept.
 */
#include "client/storage/PersistentStorage.h"
#include <map>
#include <stdexcept>

namespace {
PersistentStorage::Maker makeStorage;
// Never deleted, so that stores still work while other static objects are destroyed at exit.
std::map<std::string, Ref<IPersistentStorage>>& stores() {
    static auto* map = new std::map<std::string, Ref<IPersistentStorage>>;
    return *map;
}
} // namespace

void PersistentStorage::init(Maker maker) {
    if (makeStorage) throw std::logic_error("PersistentStorage already initialized!");
    makeStorage = std::move(maker);
}

bool PersistentStorage::isInitialized() { return bool(makeStorage); }

IPersistentStorage* PersistentStorage::getByKey(const std::string& key) {
    // Without a maker this leaves an empty entry, which a request after init() fills.
    Ref<IPersistentStorage>& store = stores()[key];
    if (!store && makeStorage) store = makeStorage(key);
    return store;
}

void PersistentStorage::reset() {
    makeStorage = nullptr;
    stores().clear();
}
