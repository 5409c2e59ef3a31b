#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include <algorithm>
#include <cmath>

// The colossus of each island: the neighbours give day and night, and what the player gives counts like the gifts of
// many. The event begins on the eleventh day of each round of four weeks (see CdnFolder).

namespace {

constexpr int DAY = 86400, ROUND = 28 * DAY, SHIFT = 3 * DAY, BEGIN = 10 * DAY;
constexpr double ALL = 1800000; // all milestones of the table
constexpr int WEIGHT = 400; // of a player's gift
constexpr double DAYS_NEEDED[] = {8, 8.6, 9.5, 12}; // of the islands, in their order

int getBegin() {
    int64_t now = ServerClock::utcMilliseconds() / 1000;
    return int(now - (now + SHIFT) % ROUND + BEGIN);
}

/// How much he gave in this round.
int giftsOf(Player& player) {
    return player.part("contract")["begin"].toInt() == getBegin() ? player.part("contract")["gifts"].toInt() : 0;
}

void tellProgress(Player& player, const ServerCall&, Dynamic& reply) {
    Dynamic records = Dynamic::array();
    int now = int(ServerClock::utcMilliseconds() / 1000), region = 0;
    for (double days : DAYS_NEEDED) {
        double share = std::max(0, now - getBegin()) / (days * DAY),
               given = region++ == 0 ? giftsOf(player) * WEIGHT : 0;
        Dynamic record = Dynamic::object(
            {{"global_contract_id", 1}, {"region_id", region}, {"progress", int(std::min(ALL, share * ALL + given))}});
        if (share >= 1) record.set("completed_at", getBegin() + int(days * DAY));
        records.push(record);
    }
    reply.set("records", records);
}

/// Among the best so many of a hundred.
void tellRank(Player& player, const ServerCall&, Dynamic& reply) {
    int given = giftsOf(player);
    Dynamic records = Dynamic::array();
    if (given > 0) records.push(Dynamic::object({{"rank", int(std::max(1.0, 100 * std::exp(-given / 120.0)))}}));
    reply.set("records", records);
}

const ServerFeature builder({
    .actions = {{"add_contract_material",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     int gifts = giftsOf(player) + task.number("amount");
                     player.part("contract").set("begin", getBegin()).set("gifts", gifts);
                 }}},
    .calls = {{"global-contract-progress/*", tellProgress}, {"global-contract/player-rank/*/*", tellRank}},
});

} // namespace
