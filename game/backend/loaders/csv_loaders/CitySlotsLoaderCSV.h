#pragma once
#include "engine/geom/GPoint.h"
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Where a slot lies in its city's grid.
class CitySlotsTabletLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getRow{this, "row"};
    IntColumn getColumns{this, "column"};
};

/// The places in cities on which people and decorations stand.
class CitySlotsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    CitySlotsLoaderCSV();
    GPoint getTabletPositionForSlot(int id); // x: the column, y: the row

private:
    Column _index_tablet{this, "tablet"};
    Ref<CitySlotsTabletLoaderCSV> _tabletLoaderCSV;
};
