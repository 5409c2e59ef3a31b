#pragma once
#include <string>

/// A desk has no list of friends and no store: an invitation goes to the clipboard, and the player is told so; the game's
/// pages are those of the desk's server.
class DeskSharing {
public:
    static void install(const std::string& pages); // their address
    static inline std::string lastText; // for the scripts' word `shared`
};
