/*
 * Turns a pool's row into concrete rewards and draws one of them by weight. getItems reads the
 * items' own table, which hangs on this loader as a submodule, and drops what belongs to other
 * regions. getRandomRewardFromPool adds up the weights of what is left, so region and order of the
 * items decide what a seed gives, while the level changes just the amounts.
 */
#include "game/backend/loaders/csv_loaders/RandomRewardLoaderCSV.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "client/utils/CustomRandom.h"
#include "game/backend/Figures.h"
#include <cmath>

static const Register<RandomRewardLoaderCSV, DefinitionLoaderCSVBaseClass> registered("RandomRewardLoaderCSV");

RandomRewardLoaderCSV::RandomRewardLoaderCSV() : _randomRewardItemLoader(make<RandomRewardItemLoaderCSV>()) {
    addSubmodule(_randomRewardItemLoader.get(), "random_rewards_items");
}

std::vector<RandomRewardItemDef> RandomRewardLoaderCSV::getItems(int id, int regionId, int level) {
    std::vector<RandomRewardItemDef> items;
    for (int item : getValueVectorInt(id, _index_items)) {
        int region = _randomRewardItemLoader->getRegionId(item);
        // Region 0 on the item's side means that it fits everywhere.
        if (regionId != 0 && region != 0 && region != regionId) continue;
        // The level goes into the text before it is evaluated: "[level]*2" at level 5 becomes
        // "5*2".
        std::string formula = replaceAll(_randomRewardItemLoader->getAmount(item), "[level]", formatNumber(level));
        RandomRewardItemDef def;
        def.object_id = _randomRewardItemLoader->getObjectId(item);
        def.type = _randomRewardItemLoader->getType(item);
        def.amount = truncToInt(evaluateFormula(formula));
        def.region_id = region;
        def.chance = _randomRewardItemLoader->getChance(item);
        def.def_id = item;
        items.push_back(def);
    }
    return items;
}

std::optional<RandomRewardItemDef> RandomRewardLoaderCSV::getRandomRewardFromPool(int id, int regionId,
                                                                                  double randomSeed, int level) {
    std::vector<RandomRewardItemDef> items = getItems(id, regionId, level);
    std::string where = formatNumber(id) + " and region " + formatNumber(regionId);
    double sum = 0, total = 0;
    for (const RandomRewardItemDef& item : items) sum += item.chance;
    if (items.empty())
        MurroError::error("RandomRewardLoaderCSV.getRandomRewardFromPool", "No items found for " + where);
    if (sum == 0)
        MurroError::error("RandomRewardLoaderCSV.getRandomRewardFromPool", "Total chance is 0 for p_id " + where);
    // A lone item needs no draw and comes whatever its weight.
    if (items.size() == 1) return items[0];
    // With weights 30, 50 and 20, a draw of 245 leaves 45: not below 30, but below 80, so the
    // second item wins. A sum of 0 is kept out of fmod, which would give NaN.
    double drawn = std::trunc(CustomRandom::RND(randomSeed)), pick = sum == 0 ? drawn : std::fmod(drawn, sum);
    for (const RandomRewardItemDef& item : items)
        if (pick < (total += item.chance)) return item;
    return std::nullopt;
}
