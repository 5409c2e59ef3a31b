#pragma once
#include <string>
#include <vector>

/// What is shipped for a new player's first steps, so that the first minutes need no download. The folders themselves
/// are the lists.
class TutorialResourceId {
public:
    static inline const std::string EMBEDDED_FLOORS_LOCATION = "assets/tutorial/mine/floors/";
    static inline const std::string EMBEDDED_SPINES_LOCATION = "assets/tutorial/mine/graphics/npc/";
    static inline const std::string EMBEDDED_CITIES_LOCATION = "assets/tutorial/mine/graphics/cities/egypt/";
    static inline const std::string EMBEDDED_OTHER_LOCATION = "assets/tutorial/mine/graphics/";
    static inline const std::string EMBEDDED_ALL_LOCATION = "assets/tutorial/mine/graphics/all/";
    static inline const std::string EMBEDDED_SOUNDS_LOCATION = "mobile/sounds/ogg/"; // where others are kept, too

    static std::vector<std::string> EMBEDDED_TUTORIAL_FLOORS();
    static std::vector<std::string> EMBEDDED_SOUNDS();
    static std::vector<std::string> EMBEDDED_SPINES();
    static std::vector<std::string> EMBEDDED_CITIES();
    static std::vector<std::string> EMBEDDED_OTHER(); // with their folder: "gui/", "quests/" or "tutorial/"
    static std::vector<std::string> EMBEDDED_ALL();
};
