#pragma once
#include <string>
#include <vector>

/// The device's files. Paths are UTF-8 with "/" between folders.
class GFileSystem {
public:
    static std::string applicationDirectory; // files shipped with the game; set by the host before the start
    static std::string storageDirectory; // kept for ever
    static std::string cacheDirectory; // the system may empty it

    static bool exists(const std::string& path);
    static bool isDirectory(const std::string& path);
    static std::vector<std::string> getDirectoryListing(const std::string& path); // names
    static bool createDirectory(const std::string& path); // with its parents
    static bool deleteFile(const std::string& path);
    static bool deleteDirectory(const std::string& path); // with all that is in it
    static std::string getParent(const std::string& path);
    static void excludeFromBackup(const std::string& path);
};
