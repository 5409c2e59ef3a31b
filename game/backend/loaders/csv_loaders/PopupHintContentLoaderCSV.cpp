/*
 * Gathers the rows of one hint from the whole table and sorts them by their order number.
 */
#include "game/backend/loaders/csv_loaders/PopupHintContentLoaderCSV.h"
#include "base/Register.h"
#include <algorithm>

static const Register<PopupHintContentLoaderCSV, DefinitionLoaderCSVBaseClass> registered("PopupHintContentLoaderCSV");

std::vector<int> PopupHintContentLoaderCSV::getContentList(int contentId) {
    std::vector<int> ids;
    for (int id : getKeys())
        if (getContentId(id) == contentId) ids.push_back(id);
    // Rows with equal numbers stay in the order of the keys.
    std::stable_sort(ids.begin(), ids.end(), [this](int a, int b) { return getOrder(a) < getOrder(b); });
    return ids;
}
