#include "game/people/teams/GiftAccount.h"
#include <algorithm>

void GiftAccount::take(const std::string& type, int objectId, int amount, bool wasListed) {
    _taken.push_back({type, objectId, amount, ++_now, 0, wasListed ? amount : 0});
}

/// They arrive in their order.
void GiftAccount::confirm() {
    auto first = std::find_if(_taken.begin(), _taken.end(), [](const Taken& taken) { return !taken.confirmed; });
    if (first != _taken.end()) first->confirmed = ++_now;
}

int GiftAccount::restOfList(const std::string& type, int objectId, int amount, int asked) const {
    for (const Taken& taken : _taken)
        if (taken.type == type && taken.objectId == objectId && (!taken.confirmed || taken.confirmed > asked))
            amount -= taken.amount;
    return std::max(amount, 0);
}

int GiftAccount::restOfProgress(const std::string& type, int objectId, int amount) {
    for (Taken& taken : _taken) {
        if (taken.type != type || taken.objectId != objectId) continue;
        int told = std::clamp(taken.untold, 0, amount);
        taken.untold -= told;
        amount -= told;
    }
    return amount;
}

void GiftAccount::readProgress(int asked) {
    for (Taken& taken : _taken)
        if (taken.at <= asked) taken.untold = 0;
}
