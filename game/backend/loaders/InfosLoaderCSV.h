#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/InfoScreensDef.h"

/// The pages that explain something, one a row.
class InfosLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    InfoScreensDef getInfos(const std::vector<int>& ids) const {
        std::vector<InfoScreenItemDef> pages;
        for (int id : ids) pages.push_back({getOrderId(id), getTitle(id), getDesc(id), getAsset(id)});
        return InfoScreensDef(pages);
    }

protected:
    virtual std::string getTitle(int /*id*/) const { return ""; }

private:
    IntColumn getOrderId{this, "order_id"};
    TextColumn getDesc{this, "desc"};
    TextColumn getAsset{this, "asset"};
};
