/*
 * Finds out what is embedded by listing folders under the application directory, so adding a file
 * there is enough to have it reported. Nothing is cached: each call reads the folder again.
 */
#include "game/backend/storage/TutorialResourceId.h"
#include "engine/files/GFileSystem.h"

namespace {

// Keeps the files with the given ending and cuts it off: `12.json` has 7 characters, less 5 leaves
// `12`. The names stay in the order of the listing.
std::vector<std::string> namesIn(const std::string& folder, const std::string& ending, const std::string& prefix = "") {
    std::vector<std::string> names;
    for (const std::string& file : GFileSystem::getDirectoryListing(GFileSystem::applicationDirectory + "/" + folder))
        if (file.ends_with(ending)) names.push_back(prefix + file.substr(0, file.size() - ending.size()));
    return names;
}

} // namespace

std::vector<std::string> TutorialResourceId::EMBEDDED_TUTORIAL_FLOORS() {
    return namesIn(EMBEDDED_FLOORS_LOCATION, ".json");
}
std::vector<std::string> TutorialResourceId::EMBEDDED_SOUNDS() { return namesIn(EMBEDDED_SOUNDS_LOCATION, ".ogg"); }
std::vector<std::string> TutorialResourceId::EMBEDDED_SPINES() { return namesIn(EMBEDDED_SPINES_LOCATION, ".atlas"); }
std::vector<std::string> TutorialResourceId::EMBEDDED_CITIES() { return namesIn(EMBEDDED_CITIES_LOCATION, ".png"); }
std::vector<std::string> TutorialResourceId::EMBEDDED_ALL() { return namesIn(EMBEDDED_ALL_LOCATION, ".png"); }

std::vector<std::string> TutorialResourceId::EMBEDDED_OTHER() {
    std::vector<std::string> names;
    // The folder is passed twice, to look into it and to stay in front of the names.
    for (const char* folder : {"gui/", "quests/", "tutorial/"})
        for (const std::string& name : namesIn(EMBEDDED_OTHER_LOCATION + folder, ".png", folder)) names.push_back(name);
    return names;
}
