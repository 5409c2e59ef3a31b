#pragma once
#include "base/Object.h"
#include <vector>

/// Something that a member may ask his team for, or has asked for.
class TeamRequestAmountItemDef : public Object {
public:
    TeamRequestAmountItemDef(int p_region_id, int p_amount, int p_donate, int p_id, int p_requestedById,
                             int p_requestEndTime)
        : region_id(p_region_id), amount(p_amount), donate(p_donate), id(p_id), requestedById(p_requestedById),
          timedRequestEndTime(p_requestEndTime) {}
    bool isTimedRequest() const { return timedRequestEndTime >= 0; }

    const int region_id;
    const int amount, donate; // in all; with one gift
    const int id; // of the table team_requests
    const int requestedById; // the member; -1: nobody has asked yet
    const int timedRequestEndTime; // until when it is offered; -1: for ever

    int current_progress = 0, request_id = 0, current_cooldown = 0, createdAt = 0;
};

/// What may be asked for in one region.
class TeamRequestAmountDef : public Object {
public:
    explicit TeamRequestAmountDef(const std::vector<Ref<TeamRequestAmountItemDef>>& items)
        : requestAmountItems(items) {}
    const std::vector<Ref<TeamRequestAmountItemDef>> requestAmountItems;
};
