#pragma once
#include <algorithm>
#include <string>
#include <vector>

/// One page of an explanation: keys of its texts, and its picture.
struct InfoScreenItemDef {
    int order_id = 0;
    std::string title, desc, asset;
};

/// The pages that tell how something is played, by their order ids.
class InfoScreensDef {
public:
    explicit InfoScreensDef(std::vector<InfoScreenItemDef> items = {}) : items(std::move(items)) {
        std::stable_sort(this->items.begin(), this->items.end(),
                         [](const auto& a, const auto& b) { return a.order_id < b.order_id; });
    }
    int getInfoPageCount() const { return int(items.size()); }
    const InfoScreenItemDef* getInfoItemAtPage(int orderId) const {
        auto found =
            std::find_if(items.begin(), items.end(), [&](const auto& item) { return item.order_id == orderId; });
        return found != items.end() ? &*found : nullptr;
    }
    std::string getDescAtPage(int orderId) const {
        return getInfoItemAtPage(orderId) ? getInfoItemAtPage(orderId)->desc : "";
    }
    std::string getAssetAtPage(int orderId) const {
        return getInfoItemAtPage(orderId) ? getInfoItemAtPage(orderId)->asset : "";
    }

    std::vector<InfoScreenItemDef> items;
};
