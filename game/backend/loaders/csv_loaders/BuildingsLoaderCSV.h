/*
 * Reads the buildings table by row id, one value per call. Getters that override IObjectLoader go
 * through the private columns at the end, while the rest are public column members called like
 * methods. The per-column figures are worked out from the other getters on each call.
 */
#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/IObjectLoader.h"

/// The lower camp's buildings: each makes energy, or room for it.
class BuildingsLoaderCSV : public DefinitionLoaderCSVBaseClass, public IObjectLoader {
public:
    std::string getNameLoc(int id) override { return getValueString(id, _index_name_loc); }
    std::string getMobileAsset(int id) override { return getValueString(id, _index_mobile_asset); }
    TextColumn getPackMobileAsset{this, "pack_mobile_asset"};
    int getRows(int id) override { return getValueInt(id, _index_rows); } // its height: 2, 3 or 4
    int getColumns(int id) override { return getValueInt(id, _index_columns); } // slots of a line that it takes
    int getStaminaReg(int id) override { return getValueInt(id, _index_stamina_reg); }
    int getMaxStamina(int id) override { return getValueInt(id, _index_max_stamina); }
    // The cast comes before the division to keep the fraction: 5 over 2 columns gives 2.5, where
    // whole numbers would give 2.
    double getStaminaRegPerColumn(int id) { return double(getStaminaReg(id)) / getColumns(id); }
    double getMaxStaminaPerColumn(int id) { return double(getMaxStamina(id)) / getColumns(id); }
    IntColumn getSellPrice{this, "sell_price"}; // in coins
    IntColumn getLimit{this, "limit"}; // as many one may own
    int getBadgeMark(int id) override { return getValueInt(id, _index_badge_mark); }

private:
    // The texts are the column names in the table, so they must change together with it.
    Column _index_name_loc{this, "name_loc"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_rows{this, "rows"};
    Column _index_columns{this, "columns"};
    Column _index_stamina_reg{this, "stamina_reg"};
    Column _index_max_stamina{this, "max_stamina"};
    Column _index_badge_mark{this, "badge_mark"};
};
