#pragma once
#include "client/storage/PersistentStorage.h"

/// The game's settings in the device's preferences, each key behind the store's prefix.
class HostPersistentStorage : public IPersistentStorage {
public:
    static inline const std::string NOT_SET_VAL = "__NOT_SET__";
    explicit HostPersistentStorage(std::string prefix) : _prefix(std::move(prefix)) {}

    bool isSet(const std::string& key) override;
    void storeString(const std::string& key, const std::string& value) override { store(key, value); }
    std::string loadString(const std::string& key, const std::string& defaultValue) override;
    void storeFloat(const std::string& key, double value) override;
    double loadFloat(const std::string& key, double defaultValue) override;
    void storeBool(const std::string& key, bool value) override;
    bool loadBool(const std::string& key, bool defaultValue) override;
    void store(const std::string& key, const std::string& value);
    std::string load(const std::string& key); // the marker when there is none

private:
    std::string _prefix;
};
