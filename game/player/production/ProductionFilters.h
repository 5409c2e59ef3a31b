#pragma once
#include "base/Object.h"
#include <string>
#include <vector>

/// What of a kind the player wants to choose from: regions, events, destinations that cost a ticket. The device remembers
/// it for each kind.
class ProductionFilters : public Object {
public:
    static constexpr int EVENT_REGION = 999, CARAVAN_TICKET_FILTER = 9999;
    ProductionFilters(const std::string& kind, int lastRegion);
    bool has(int value) const;
    bool isOnly(int value) const { return _values.size() == 1 && _values.front() == value; }
    void toggle(int value); // and stores it
    void add(int value); // until the next change only

private:
    static bool read(const std::string& key, std::vector<int>& values); // false: nothing was stored
    std::string _key;
    std::vector<int> _values;
};
