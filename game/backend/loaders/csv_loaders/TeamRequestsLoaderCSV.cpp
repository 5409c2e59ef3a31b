/*
 * Works out which requests a team's members can make now in a region. getOfferedUntil decides
 * whether a row is on offer and until when, and getRequestsForRegion builds the list from it and
 * keeps it by region. getRequestByRegionAndId searches that kept list first and has it built anew
 * on a miss.
 */
#include "game/backend/loaders/csv_loaders/TeamRequestsLoaderCSV.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "game/backend/ServerTime.h"
#include "game/backend/records/StoryDef.h"

static const Register<TeamRequestsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("TeamRequestsLoaderCSV");

TeamRequestsLoaderCSV::TeamRequestsLoaderCSV() : _amountsLoader(make<TeamRequestAmountsLoaderCSV>()) {
    addSubmodule(_amountsLoader.get(), "team_requests_items");
}

/// -1: for ever; nothing: it isn't offered now.
std::optional<int> TeamRequestsLoaderCSV::getOfferedUntil(int id, const Stories& activeStories) {
    int event = getEventId(id), start = getStart(id), end = getEnd(id), now = ServerTime::now();
    if (!event && !start && !end) return -1;
    // The row's own dates come before its story. With start 100 and end 200, a time of 150 gives
    // 200; at 200 itself the dates no longer count and an active story must carry the row.
    if (start < now && now < end) return end;
    for (const StoryDef* story : activeStories)
        if (story->getId() == event) return story->getFinished();
    return {};
}

Ref<TeamRequestAmountDef> TeamRequestsLoaderCSV::getRequestsForRegion(int regionId, const Stories& activeStories) {
    std::vector<Ref<TeamRequestAmountItemDef>> offered;
    std::vector<int> ids = getKeys();
    // Walked backwards, so the last rows of the table come first in the list.
    for (auto id = ids.rbegin(); id != ids.rend(); ++id) {
        std::optional<int> until = getOfferedUntil(*id, activeStories);
        if (!until) continue;
        for (int item : getValueVectorInt(*id, _index_items))
            if (_amountsLoader->getRegion(item) == regionId)
                offered.push_back(make<TeamRequestAmountItemDef>(regionId, _amountsLoader->getAmount(item),
                                                                 _amountsLoader->getDonate(item), *id, -1, *until));
    }
    if (offered.empty())
        MurroError::info("TeamRequestsLoaderCSV: amountItems is empty for region: " + formatNumber(regionId));
    // The new list replaces the one kept for the region, even when it is empty, so the caller gets
    // a list in either case.
    return _requestItems[regionId] = make<TeamRequestAmountDef>(offered);
}

TeamRequestAmountItemDef* TeamRequestsLoaderCSV::getRequestByRegionAndId(int regionId, int id,
                                                                         const Stories& activeStories) {
    // Items take the id of their row, so if a row has several for the region, the first is found.
    // The null check covers a region whose list hasn't been built yet.
    auto find = [id](const TeamRequestAmountDef* offered) -> TeamRequestAmountItemDef* {
        if (offered)
            for (const Ref<TeamRequestAmountItemDef>& item : offered->requestAmountItems)
                if (item->id == id) return item;
        return nullptr;
    };
    // A kept item is returned as it was built, without another look at the time.
    if (TeamRequestAmountItemDef* known = find(_requestItems[regionId])) return known;
    // A miss may just mean that the offer began after the list was built, hence one rebuild before
    // giving up.
    if (TeamRequestAmountItemDef* begun = find(getRequestsForRegion(regionId, activeStories))) return begun;
    MurroError::warning("TeamRequestsLoaderCSV.getRequestByRegionAndId",
                        "request with id " + formatNumber(id) + " not found");
    return nullptr;
}
