#pragma once
#include "base/Dynamic.h"
#include <map>
#include <string>
#include <utility>
#include <vector>

/// What the server remembers of one player. It touches nothing of the game's process but plain values, since it runs on
/// another thread.
struct Player {
    std::string id;
    Dynamic profile = Dynamic::object(); // fields of the profile that differ from a new player's; sent as they are
    Dynamic state = Dynamic::object(); // what only the server knows: a feature keeps its own field here

    // for the game, with the next reply: name and data
    bool hasNewTeam = false; // the next reply tells the game to read his team again
    std::vector<std::pair<std::string, Dynamic>> commands;

    std::map<std::string, Player>* everybody = nullptr; // who plays on this server, by their ids

    /// An object or list inside `state`, made when it is missing.
    Dynamic part(const std::string& name, bool list = false) {
        if (!state.has(name)) state.set(name, list ? Dynamic::array() : Dynamic::object());
        return state[name];
    }
};
