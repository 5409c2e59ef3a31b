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
    c.template members<&T::RegionImage, &T::BgImage, &T::ProgressFill, &T::RegionNameText, &T::RankText, &T::ScoreText,
                       &T::Bg2Image, &T::Rank1Image, &T::Rank2Image, &T::Rank3Image>();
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
        item->BgImage->setColor(region.rank == 1 ? 0xffe070 : 0xffffff);
        item->Bg2Image->setColor(isMine ? 0x8fd0ff : 0xe8d3b0);
        setShown(item->Rank1Image, region.rank == 1);
        setShown(item->Rank2Image, region.rank == 2);
        setShown(item->Rank3Image, region.rank == 3);
        item->RegionNameText->setText(LocalizationManager::trans(regions.getNameLoc(id)));
        item->RankText->setText(region.rank > 3 ? std::to_string(region.rank) : "");
        double percent = region.getGlobalProgressPercentRounded();
        item->ScoreText->setText(LanguageFormat::percent(percent, 1));
        RectTransform* fill = item->ProgressFill->getRectTransform();
        fill->setSizeDeltaX(roundHalfUp(fill->getSizeDeltaX() * std::min(percent, 100.0) / 100));
        item->ProgressFill->getUiObject()->SetActive(percent > 0);
    }
    Scroll->SetItemSizes(sizes);
    Scroll->SetToIndex(mine);
}
