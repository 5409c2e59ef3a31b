/*
 * Ties a child's row to two further tables, one for its drops and one for test figures. The main
 * loader makes both as submodules and resolves the ids in its own columns through them, so callers
 * only deal with child ids.
 */
#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

// A drop row copied out by value, so that callers need no access to the drops table.
struct ChildDropStruct {
    int object_id = 0;
    std::string type;
    int min = 0, max = 0, region_id = 0;
};

/// What children bring.
class ChildsDropsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getObjectId{this, "object_id"};
    TextColumn getType{this, "type"};
    IntColumn getMin{this, "min"};
    IntColumn getMax{this, "max"};
    IntColumn getRegionId{this, "region_id"}; // 0: everywhere
};

/// Other figures for the groups of a test.
class ChildsAbTestLoaderCSV : public DefinitionLoaderCSVBaseClass, public IGroupLoader {
public:
    // Overrides a lookup of a base class, so code that knows only the base can ask for a row's
    // group.
    std::string getGroup(int id) override { return getValueString(id, _index_group); }
    int getMinStamina(int id) { return getValueInt(id, _index_min_stamina); }
    int getMaxStamina(int id) { return getValueInt(id, _index_max_stamina); }

private:
    Column _index_group{this, "group"};
    Column _index_min_stamina{this, "min_stamina"};
    Column _index_max_stamina{this, "max_stamina"};
};

/// Lost children whom the hero picks up in mines.
class ChildsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    ChildsLoaderCSV();
    int getMinStamina(int id); // of the energy that one brings
    int getMaxStamina(int id);
    IntColumn getEventId{this, "event_id"};
    std::vector<ChildDropStruct> getLootsForSegmentedRegion(int id, int segmentedRegionId);

private:
    // Picks the test row for this child from the ids in its ab_tests column. Both stamina getters
    // use the result as a row id of the test table, with 0 for none, so the minimum and the
    // maximum are chosen in the same way.
    int variant(int id) {
        return getEarlyRebalanceAbTestGroupId(_childsAbTestLoader, id, getValueVectorInt(id, _index_ab_tests));
    }
    Column _index_min_stamina{this, "min_stamina"};
    Column _index_max_stamina{this, "max_stamina"};
    Column _index_drops{this, "drops"};
    Column _index_ab_tests{this, "ab_tests"};
    Ref<ChildsDropsLoaderCSV> _childsDropLoader;
    Ref<ChildsAbTestLoaderCSV> _childsAbTestLoader;
};
