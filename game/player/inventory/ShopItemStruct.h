#pragma once
#include <string>

/// What a card of the storage and of the shops stands for.
struct ShopItemStruct {
    int id = 0;
    std::string item_type;
    int item_id_instance = 0;
    bool other_camp_set = false; // a building that stands in the other camp
    bool info = false;
    int stamina_value = 0, order_id = 0; // to sort by
};
