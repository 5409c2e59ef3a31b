#pragma once
#include <string>

/// The player looks at a tab of the shop. Whoever waits for it registers with the core's `EventAggregator`.
struct ShopTabOpened {
    std::string tab;
};
