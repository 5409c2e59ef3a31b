#include "game/screens/rewards/OwedRewards.h"
#include "game/backend/records/ItemType.h"
#include <algorithm>

void Debt::pay() {
    if (!std::exchange(_isPaid, true)) _credit(_rewards);
}

std::vector<ItemDef> Debt::raise(std::vector<ItemDef> rewards) {
    std::vector<ItemDef> before = std::exchange(_rewards, std::move(rewards)), rest;
    if (!_isPaid && _credit) return rest;
    for (ItemDef reward : _rewards) {
        auto paid = std::find_if(before.begin(), before.end(), [&](const ItemDef& each) {
            return each.type == reward.type && each.object_id == reward.object_id;
        });
        if (paid != before.end()) {
            reward.amount -= paid->amount;
            before.erase(paid);
        }
        if (reward.amount > 0) rest.push_back(reward);
    }
    return rest;
}

Ref<Debt> OwedRewards::owe(std::vector<ItemDef> rewards, const Debt::Credit& credit) {
    std::erase_if(_debts, [](const Ref<Debt>& debt) { return debt->isPaid(); });
    _debts.push_back(make<Debt>(std::move(rewards), credit));
    onOwed.dispatch();
    return _debts.back();
}

std::vector<ItemDef> OwedRewards::getCounted() const {
    std::vector<ItemDef> all;
    for (const Ref<Debt>& debt : _debts) {
        if (debt->isPaid() || debt->isOfferedAgain) continue;
        for (ItemDef reward : debt->getRewards()) {
            if (reward.type == ItemType::EVENTPASS_XP) reward.object_id = debt->event;
            all.push_back(reward);
        }
    }
    return all;
}

bool OwedRewards::isOwing() const {
    return std::any_of(_debts.begin(), _debts.end(), [](const Ref<Debt>& debt) { return !debt->isPaid(); });
}

void OwedRewards::payAll() {
    while (!_debts.empty()) {
        Ref<Debt> debt = _debts.front();
        _debts.erase(_debts.begin());
        debt->pay();
    }
}

void OwedRewards::eventEnds(int id) {
    onEventEnds.dispatch(id);
    payAll();
}
