#pragma once
#include "desk/server/Player.h"

/// What comes round every four weeks: when it takes place, and what belongs to it. Each event with a date, each special
/// week and each pass lies within one round, and a player's first login in a new one leaves him nothing of the last.
class Seasons {
public:
    static double getBegin(); // of this round, in the server's seconds
    static constexpr int DAYS = 28;

    /// The time of this round in which something takes place.
    struct Span {
        int id = 0; // of the event or week
        double start = 0, end = 0;
        bool isRunning = false;
    };
    /// The event to which something belongs: "cooking_event_id" 1. Some things stay as long as its shop does.
    static Span findEvent(const std::string& column, int id, bool withShop = false);
    static Span findWeek(const std::string& type);
    static Span findStoryPass(int pass);
    static int getRegion(Player& player, int event); // in which he began it

    static std::vector<int> getMines(int event); // a tower's floors, too
    static int getTicket(int event); // a material that is good for one thing of its shop, in this round
    static bool isNewRound(Player& player); // he wasn't here in this one yet
    /// What he has of it is from its last time. It may run again by now.
    static bool isOver(Player& player, const Span& span) { return !span.isRunning || isNewRound(player); }
    static void begin(Player& player); // at a login: once in a round he loses what belonged to the last
    /// Its mines, quests, tokens, pieces, achievements and what was bought of its shop go.
    static void forget(Player& player, int event);
};
