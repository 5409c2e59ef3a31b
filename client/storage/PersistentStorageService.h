#pragma once
#include "client/storage/PersistentStorage.h"
#include <string>

/// The game's settings. Each write goes straight to the device's preferences, each read comes from there.
class PersistentStorageService {
public:
    static PersistentStorageService& instance();
    IPersistentStorage* getStorage() const; // null before the host has begun

    std::string getString(const std::string& key, const std::string& defaultValue = "") const;
    void setString(const std::string& key, const std::string& value);
    bool getBool(const std::string& key, bool defaultValue = false) const;
    void setBool(const std::string& key, bool value);
    /// A text that is no whole number gives what ReflectUtil::stringToInt makes of it.
    int getInt(const std::string& key, int defaultValue = 0) const;
    void setInt(const std::string& key, int value);
};
