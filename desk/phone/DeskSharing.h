#pragma once
#include <string>

/// A desk has no list of friends and no store: an invitation goes to the clipboard, and the player is told so; the pages
/// that the game opens are those of the desk's server, whoever runs it.
class DeskSharing {
public:
    static void install(); // once the server is known
    static inline std::string lastText; // for the scripts' word `shared`
};
