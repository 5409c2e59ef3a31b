#include "desk/server/Leftovers.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include <algorithm>
#include <cmath>
#include <iterator>

// The colossus of each island: the neighbours give day and night, and what the player gives counts like the gifts of many.

namespace {

constexpr int CONTRACT = 1, DAY = 86400;
constexpr int WEIGHT = 400; // of a player's gift
constexpr double DAYS_NEEDED[] = {8, 8.6, 9.5, 12}; // of the islands, in their order

int getEvent() { return Tables::getInt("global_contracts", CONTRACT, "event_id"); }

void tellProgress(Player& player, const ServerCall&, Dynamic& reply) {
    Dynamic records = Dynamic::array();
    const double begin = Seasons::findEvent("id", getEvent()).start;
    const double days = std::max(0.0, std::floor(ServerClock::utcSeconds()) - begin) / DAY;
    const int own = Seasons::getRegion(player, getEvent());
    for (int island : Tables::getList("global_contracts", CONTRACT, "regions")) {
        int region = Tables::getInt("global_contracts_regions", island, "region_id");
        double all = 0, needed = DAYS_NEEDED[size_t(region - 1) % std::size(DAYS_NEEDED)],
               given = region == own ? player.part("contract")["gifts"].toInt() * WEIGHT : 0;
        for (int level : Tables::getList("global_contracts_regions", island, "levels"))
            all += Tables::getInt("global_contracts_regions_levels", level, "amount");
        Dynamic record = Dynamic::object({{"global_contract_id", CONTRACT},
                                          {"region_id", region},
                                          {"progress", int(std::min(all, days / needed * all + given))}});
        if (days >= needed) record.set("completed_at", int(begin + needed * DAY));
        records.push(record);
    }
    reply.set("records", records);
}

/// Among the best so many of a hundred.
void tellRank(Player& player, const ServerCall&, Dynamic& reply) {
    int given = player.part("contract")["gifts"].toInt();
    Dynamic records = Dynamic::array();
    if (given > 0) records.push(Dynamic::object({{"rank", int(std::max(1.0, 100 * std::exp(-given / 120.0)))}}));
    reply.set("records", records);
}

/// Who hasn't used his golden ticket gets what it buys: the next one lies below the next colossus.
void useTickets(Player& player, Leftovers& left) {
    const int ticket = Seasons::getTicket(getEvent()),
              owned = player.part("goods")["material"][std::to_string(ticket)].toInt();
    if (!owned || !Seasons::isNewRound(player)) return;
    for (int sale : Tables::findRows("sales", "event_id", getEvent()))
        for (int price : Tables::getList("sales", sale, "requirements"))
            if (Tables::getInt("sales_requirements", price, "material_id") == ticket)
                left.of(Leftovers::EVENT, getEvent()).add("sales", sale, owned);
}

const ServerFeature builder({
    .ended = useTickets,
    .actions = {{"add_contract_material",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     Dynamic given = player.part("contract");
                     given.set("gifts", given["gifts"].toInt() + task.number("amount"));
                 }}},
    .calls = {{"global-contract-progress/*", tellProgress}, {"global-contract/player-rank/*/*", tellRank}},
});

} // namespace
