#pragma once
#include "desk/server/Player.h"
#include <functional>
#include <map>
#include <random>

/// What a player had reached in an event and not taken when it was over comes by mail, once. Then the event begins anew
/// for him (see `Seasons`). Each feature pays its own, as its `ServerFeature::Share::ended`:
///
///     void payWhatIsLeft(Player& player, Leftovers& left) {
///         Seasons::Span fair = Seasons::findEvent("crafting_event_id", 1);
///         if (Seasons::isOver(player, fair)) left.of(Leftovers::FAIR, fair.id).add("material", 65, 2);
///     }
class Leftovers {
public:
    enum Kind { COOK_OFF = 21, FAIR, PASS, EVENT, PAID_BACK }; // in the table of mails
    static constexpr const char* MAILS = "leftovers"; // a list in his state, with "num_id", "def_id", "rewards"

    /// The rewards in one mail.
    class Rewards {
    public:
        Rewards(Player& player, int region, int number);
        void add(const std::string& type, int id, int amount);
        /// A row with the columns that all rewards have. Who has bought a pass gets at once what its film would double.
        void add(const char* table, int row, int times = 1, const char* film = nullptr);
        const Dynamic& getList() const { return _list; }

    private:
        void draw(int pool, int times);

        Player& _player;
        int _region;
        Dynamic _list = Dynamic::array();
        std::minstd_rand _dice;
    };

    explicit Leftovers(Player& player) : _player(player) {}
    static void gather(Player& player); // of all features, before he gets his profile
    /// One mail for each event. `region`: where he has earned it, if not where he began the event.
    Rewards& of(Kind kind, int event, int region = 0);
    void send();

    // For features

    /// Calls `take(level, times)` for all levels that so much progress has reached. A chest at the end fills again and again.
    static void forReached(const char* table, const std::vector<int>& levels, const char* column, int progress,
                           const std::function<void(int level, int times)>& take);
    static int count(const Dynamic& list, int id); // lists come as such, or as "1,2,2"

private:
    Player& _player;
    std::map<std::pair<int, int>, Rewards> _mails;
};
