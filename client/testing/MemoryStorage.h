/*
 * Values of whatever type are kept as text in one map, so a test can prepare or check them in
 * `values` directly. Types share the keys: a bool stored under a string's key replaces it.
 */
#pragma once
#include "base/Dynamic.h"
#include "client/storage/PersistentStorage.h"
#include <map>

/// A store that tests fill and read, and that ends with them.
struct MemoryStorage : IPersistentStorage {
    std::map<std::string, std::string> values;
    bool isSet(const std::string& key) override { return values.contains(key); }
    void storeString(const std::string& key, const std::string& value) override { values[key] = value; }
    std::string loadString(const std::string& key, const std::string& fallback) override {
        return isSet(key) ? values[key] : fallback;
    }
    void storeFloat(const std::string& key, double value) override { values[key] = Dynamic(value).toText(); }
    double loadFloat(const std::string& key, double fallback) override {
        return isSet(key) ? Dynamic(values[key]).toDouble() : fallback;
    }
    void storeBool(const std::string& key, bool value) override { values[key] = value ? "true" : "false"; }
    // Just the exact text "true" is true. Another stored text, such as "1", gives false and not
    // the fallback.
    bool loadBool(const std::string& key, bool fallback) override {
        return isSet(key) ? values[key] == "true" : fallback;
    }
};
