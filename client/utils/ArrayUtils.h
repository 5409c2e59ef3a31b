#pragma once
#include "base/Random.h"
#include <algorithm>
#include <vector>

/// Helpers for lists that many screens share.
class ArrayUtils {
public:
    /// A quicksort that is not stable, and whose comparator's result is cut to a whole number first. Lists on screens
    /// show equal entries in just the order that it leaves.
    template<class T, class Compare> static void sort(std::vector<T>& list, Compare compare) {
        if (!list.empty()) sortRange(list, compare, 0, int(list.size()) - 1);
    }
    template<class T> static bool removeItem(std::vector<T>& list, const T& item) {
        auto found = std::find(list.begin(), list.end(), item);
        if (found == list.end()) return false;
        list.erase(found);
        return true;
    }
    template<class T> static void addAll(std::vector<T>& to, std::vector<T> from) {
        to.insert(to.end(), from.begin(), from.end());
    }
    template<class T> static bool addObjToArray(std::vector<T>& list, const T& item, bool unique = false) {
        if (unique && std::find(list.begin(), list.end(), item) != list.end()) return false;
        list.push_back(item);
        return true;
    }
    template<class T> static int getRandomIndex(const std::vector<T>& list) { return Random::below(int(list.size())); }
    template<class T> static T getRandomItem(const std::vector<T>& list) {
        return list.empty() ? T() : list[size_t(getRandomIndex(list))];
    }

private:
    template<class T, class Compare> static void sortRange(std::vector<T>& a, Compare& compare, int low, int high) {
        T pivot = a[size_t((low + high) / 2)];
        int i = low, j = high;
        while (i <= j) {
            while (i < high && int(compare(a[size_t(i)], pivot)) < 0) ++i;
            while (j > low && int(compare(a[size_t(j)], pivot)) > 0) --j;
            if (i <= j) std::swap(a[size_t(i++)], a[size_t(j--)]);
        }
        if (low < j) sortRange(a, compare, low, j);
        if (i < high) sortRange(a, compare, i, high);
    }
};
