#pragma once
#include "desk/server/Player.h"
#include <atomic>

/// The teams that were there before the player, and those who play in them. They are always the same ones, made anew for
/// each call. Some players are in no team and like to be invited.
class TeamWorld {
public:
    static constexpr int LIMIT = 30; // members of a team

    static inline std::atomic<bool> writesOddly = false; // half of them, for scripts

    static inline std::atomic<size_t> language = 0; // in which most teams describe themselves
    static void speak(const std::string& lang); // that of the player

    static int count();
    static Dynamic team(int id, bool withMembers); // null: there is no such team
    static Dynamic loners(); // players without a team
    static Dynamic member(int id); // anybody of the above; null: nobody
    static int teamOfMember(const Player& player, int id); // among the teams of all who play here; 0: none
    static bool isNameTaken(const std::string& name); // of a team
    static bool isMemberNameTaken(const std::string& name);
    static bool looksLike(const std::string& name,
                          const std::string& other); // whoever reads them takes one for the other
    static std::string dateText(int seconds); // as the game reads it
    static void requireLeader(Player& player); // what only a leader may do, with his own team
};
