#include "game/seasons/builder/BuilderEventRegionsTabBehaviour.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/seasons/builder/BuilderEventManager.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"
#include "host/wrapper/Text.h"
#include <algorithm>

static const Register<BuilderEventRegionBehaviour, Component> row("BuilderEventRegionBehaviour", [](auto& c) {
    using T = BuilderEventRegionBehaviour;
    c.property("RegionImage", &T::RegionImage), c.property("BgImage", &T::BgImage),
        c.property("ProgressFill", &T::ProgressFill);
    c.property("RegionNameText", &T::RegionNameText), c.property("RankText", &T::RankText),
        c.property("ScoreText", &T::ScoreText);
});
static const Register<BuilderEventRegionsTabBehaviour, TabBehaviour>
    registered("BuilderEventRegionsTabBehaviour", [](auto& c) {
        c.property("Scroll", &BuilderEventRegionsTabBehaviour::Scroll);
        c.property("ScrollItemPrefab", &BuilderEventRegionsTabBehaviour::ScrollItemPrefab);
    });

void BuilderEventRegionsTabBehaviour::Start() {
    TabBehaviour::Start();
    Scroll->SetUiCamera(getCore()->getUiCameraNew());
    RefreshRegions();
}

void BuilderEventRegionsTabBehaviour::RefreshRegions() {
    GlobalContract* contract = getCore()->getGameManagers()->getBuilderEventManager()->getFirstActiveContract();
    if (!contract) return;
    RegionsLoaderCSV& regions = *getCore()->getLoadersManager()->getRegionsLoader();
    std::vector<int> sizes;
    int mine = 0;
    for (const GlobalContractRegionStats& region : contract->getAllRegionContractStats()) {
        int id = region.definition->region_id;
        auto* item = ScrollItemPrefab->InstantiatePrefab(Scroll->content)->GetComponent<BuilderEventRegionBehaviour>();
        bool isMine = id == contract->region_id;
        if (isMine) mine = int(sizes.size());
        sizes.push_back(roundHalfUp(item->getRectTransform()->getSizeDeltaY()));
        ParentBehaviour->LoadSpriteToImage(item->RegionImage, regions.getIconMobileAsset(id), "graphics/gui/");
        item->BgImage->setSprite(isMine ? "panel_card_active" : "panel_card");
        item->RegionNameText->setText(LocalizationManager::trans(regions.getNameLoc(id)));
        item->RankText->setText(region.rank ? std::to_string(region.rank) : "");
        double percent = region.getGlobalProgressPercentRounded();
        item->ScoreText->setText(LanguageFormat::percent(percent, 1));
        RectTransform* fill = item->ProgressFill->getRectTransform();
        fill->setSizeDeltaX(roundHalfUp(fill->getSizeDeltaX() * std::min(percent, 100.0) / 100));
        item->ProgressFill->getUiObject()->SetActive(percent > 0);
    }
    Scroll->SetItemSizes(sizes);
    Scroll->SetToIndex(mine);
}
