/*
 * Reads the figures for lost children. The stamina range can come from a row of the A/B test table
 * instead of the child's own row, while drops are always taken from the child's row and filtered
 * by region.
 */
#include "game/backend/loaders/csv_loaders/ChildsLoaderCSV.h"
#include "base/Register.h"

static const Register<ChildsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("ChildsLoaderCSV");

ChildsLoaderCSV::ChildsLoaderCSV()
    : _childsDropLoader(make<ChildsDropsLoaderCSV>()), _childsAbTestLoader(make<ChildsAbTestLoaderCSV>()) {
    addSubmodule(_childsDropLoader.get(), "childs_drops");
    addSubmodule(_childsAbTestLoader.get(), "childs_ab_tests");
}

int ChildsLoaderCSV::getMinStamina(int id) {
    // A variant of 0 means that no test row applies, so the child's own column is read.
    int test = variant(id);
    return test ? _childsAbTestLoader->getMinStamina(test) : getValueInt(id, _index_min_stamina);
}

int ChildsLoaderCSV::getMaxStamina(int id) {
    int test = variant(id);
    return test ? _childsAbTestLoader->getMaxStamina(test) : getValueInt(id, _index_max_stamina);
}

std::vector<ChildDropStruct> ChildsLoaderCSV::getLootsForSegmentedRegion(int id, int segmentedRegionId) {
    std::vector<ChildDropStruct> drops;
    for (int drop : getValueVectorInt(id, _index_drops)) {
        ChildsDropsLoaderCSV& table = *_childsDropLoader;
        int region = table.getRegionId(drop);
        // Asked for region 3, this keeps rows with region 0 or 3 and leaves out a row with region
        // 2.
        if (region == 0 || region == segmentedRegionId)
            drops.push_back(
                {table.getObjectId(drop), table.getType(drop), table.getMin(drop), table.getMax(drop), region});
    }
    return drops;
}
