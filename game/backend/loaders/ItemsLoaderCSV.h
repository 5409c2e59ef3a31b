#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"

/// Things, so many of each, one a row: what other tables pay or sell. They name these rows by their ids.
class ItemsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getObjectId{this, "object_id"};
    TextColumn getType{this, "type"};
    IntColumn getAmount{this, "amount"};
    virtual ItemDef getItem(int id) const { return {getObjectId(id), getType(id), getAmount(id)}; }
    std::vector<ItemDef> getItems(const std::vector<int>& ids) const;
    std::vector<ItemDef> getItems(const std::vector<int>& ids, int region) const; // of that region, and of all
    static bool isNothing(const ItemDef& item) { return !item.object_id || !item.amount; }
};

/// Things that differ by region.
class RegionItemsLoaderCSV : public ItemsLoaderCSV {
public:
    IntColumn getRegionId{this, "region_id"}; // 0: everywhere
    ItemDef getItem(int id) const override { return {getObjectId(id), getType(id), getAmount(id), getRegionId(id)}; }
};

/// What the players of one test group get instead.
class ItemsABTestLoaderCSV : public ItemsLoaderCSV, public IGroupLoader {
public:
    std::string getGroup(int id) override { return getValueString(id, _index_group); }

private:
    Column _index_group{this, "group"};
};

/// Things of which some test groups get others: the table `abTests` says which.
template<class Items> class TestedItemsLoaderCSV : public Items {
public:
    explicit TestedItemsLoaderCSV(const std::string& abTests) { this->addSubmodule(_abTests.get(), abTests); }
    ItemDef getItem(int id) const override {
        ItemDef item = Items::getItem(id);
        int other = this->getEarlyRebalanceAbTestGroupId(_abTests, id, _variants(id));
        return other ? ItemDef{_abTests->getObjectId(other), _abTests->getType(other), _abTests->getAmount(other),
                               item.region_id}
                     : item;
    }

private:
    typename Items::IntsColumn _variants{this, "ab_tests"};
    Ref<ItemsABTestLoaderCSV> _abTests = make<ItemsABTestLoaderCSV>();
};
