#pragma once
#include <optional>
#include <string>

/// The device's preferences: texts under keys, in one file of the storage folder. What tells who a player is lies there
/// encrypted, with a key that only this user's account can read.
class HostPreferences {
public:
    static std::optional<std::string> get(const std::string& key);
    static void set(const std::string& key, const std::string& value);
    static void remove(const std::string& key);
    /// Writes what changed since the last call, off the frame; the host calls it once in each, paused or not.
    static void flush();
    static void flushNow(); // no frame may come again
    static void reload(); // forgets what is in memory
    static bool isSecret(const std::string& key);

private:
    static void load();
};
