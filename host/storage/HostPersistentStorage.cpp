#include "host/storage/HostPersistentStorage.h"
#include "base/Numbers.h"
#include "client/ReflectUtil.h"
#include "host/storage/HostPreferences.h"

void HostPersistentStorage::store(const std::string& key, const std::string& value) {
    HostPreferences::set(_prefix + "__" + key, value);
}
std::string HostPersistentStorage::load(const std::string& key) {
    return HostPreferences::get(_prefix + "__" + key).value_or(NOT_SET_VAL);
}
bool HostPersistentStorage::isSet(const std::string& key) { return load(key) != NOT_SET_VAL; }

std::string HostPersistentStorage::loadString(const std::string& key, const std::string& defaultValue) {
    std::string value = load(key);
    return value == NOT_SET_VAL ? defaultValue : value;
}

void HostPersistentStorage::storeFloat(const std::string& key, double value) { store(key, formatNumber(value)); }

double HostPersistentStorage::loadFloat(const std::string& key, double defaultValue) {
    std::string value = load(key);
    return value == NOT_SET_VAL ? defaultValue : ReflectUtil::stringToFloat(value);
}

void HostPersistentStorage::storeBool(const std::string& key, bool value) { store(key, value ? "true" : "false"); }

bool HostPersistentStorage::loadBool(const std::string& key, bool defaultValue) {
    std::string value = load(key);
    return value == NOT_SET_VAL ? defaultValue : value == "true" || value == "1";
}
