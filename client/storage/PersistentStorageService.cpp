/*
 * Settings all go to the one store under "QV". As long as no store can be made, reads give the
 * default and writes are dropped silently. Whole numbers have no format of their own: they pass as
 * texts through getString() and setString().
 */
#include "client/storage/PersistentStorageService.h"
#include "base/Numbers.h"
#include "client/ReflectUtil.h"

PersistentStorageService& PersistentStorageService::instance() {
    static PersistentStorageService made;
    return made;
}

// Asked for anew at each call, so a store that was null before PersistentStorage::init() is found
// as soon as there is a maker.
IPersistentStorage* PersistentStorageService::getStorage() const { return PersistentStorage::getByKey("QV"); }

std::string PersistentStorageService::getString(const std::string& key, const std::string& defaultValue) const {
    IPersistentStorage* storage = getStorage();
    return storage ? storage->loadString(key, defaultValue) : defaultValue;
}

void PersistentStorageService::setString(const std::string& key, const std::string& value) {
    if (IPersistentStorage* storage = getStorage()) storage->storeString(key, value);
}

bool PersistentStorageService::getBool(const std::string& key, bool defaultValue) const {
    IPersistentStorage* storage = getStorage();
    return storage ? storage->loadBool(key, defaultValue) : defaultValue;
}

void PersistentStorageService::setBool(const std::string& key, bool value) {
    if (IPersistentStorage* storage = getStorage()) storage->storeBool(key, value);
}

int PersistentStorageService::getInt(const std::string& key, int defaultValue) const {
    // The default is turned into text too, so a missing key takes the same way through the parser
    // as a stored one.
    return ReflectUtil::stringToInt(getString(key, formatNumber(defaultValue)));
}

void PersistentStorageService::setInt(const std::string& key, int value) { setString(key, formatNumber(value)); }
