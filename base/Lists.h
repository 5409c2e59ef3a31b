#pragma once
#include <algorithm>
#include <concepts>
#include <initializer_list>
#include <string_view>

/// Is it in the list? `contains(_waiting, id)`, `contains({"coin", "gem"}, type)`; `Text.h` asks the same of texts.
template<class List, class Item>
    requires(!std::convertible_to<const List&, std::string_view>)
bool contains(const List& list, const Item& item) {
    return std::find(std::begin(list), std::end(list), item) != std::end(list);
}

template<class One, class Item> bool contains(std::initializer_list<One> list, const Item& item) {
    return std::find(list.begin(), list.end(), item) != list.end();
}

/// To the end, unless it is in the list already.
template<class List, class Item> void addUnique(List& list, const Item& item) {
    if (!contains(list, item)) list.push_back(item);
}
