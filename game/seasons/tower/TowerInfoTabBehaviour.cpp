#include "game/seasons/tower/TowerInfoTabBehaviour.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TowersLoaderCSV.h"
#include "game/seasons/tower/TowerEventManager.h"
#include "game/story/events/InfoPagesBehaviour.h"

static const Register<TowerInfoTabBehaviour, TabBehaviour> info("TowerInfoTabBehaviour", [](auto& c) {
    c.property("InfoPages", &TowerInfoTabBehaviour::InfoPages);
});

void TowerInfoTabBehaviour::Start() {
    TabBehaviour::Start();
    std::vector<EventInfoData> pages;
    for (const InfoScreenItemDef& page :
         getCore()->getLoadersManager()->getTowersLoader()->getInfos(TowerEventManager::current().getTowerId()).items)
        pages.push_back(
            {.TitleLoca = page.title, .DescLoca = page.desc, .Asset = page.asset, .AssetPath = "graphics/gui/tower/"});
    InfoPages->InstantiatePrefab(getTransform())->GetComponent<InfoPagesBehaviour>()->Open(pages);
}
