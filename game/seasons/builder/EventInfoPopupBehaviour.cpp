#include "game/seasons/builder/EventInfoPopupBehaviour.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/EventMaterialTotalsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/seasons/builder/BuilderEventManager.h"
#include "game/story/events/InfoPagesBehaviour.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"

static const Register<MaterialBehaviour, MurroBehaviour> material("MaterialBehaviour", [](auto& c) {
    c.property("Image", &MaterialBehaviour::Image), c.property("NameText", &MaterialBehaviour::NameText);
});
static const Register<EventInfoTabBehaviour, TabBehaviour> about("EventInfoTabBehaviour", [](auto& c) {
    using T = EventInfoTabBehaviour;
    c.property("TitleText", &T::TitleText), c.property("DescText", &T::DescText),
        c.property("RemainingText", &T::RemainingText);
    c.property("LocationsText", &T::LocationsText), c.property("RepeatablesText", &T::RepeatablesText),
        c.property("AchievementsText", &T::AchievementsText);
    c.property("QuestsText", &T::QuestsText), c.property("TreasuresText", &T::TreasuresText),
        c.property("MaterialsHolder", &T::MaterialsHolder);
    c.property("MaterialPrefab", &T::MaterialPrefab);
});
static const Register<BuilderEventHTPBehaviour, TabBehaviour> pages("BuilderEventHTPBehaviour", [](auto& c) {
    c.property("Pages", &BuilderEventHTPBehaviour::Pages);
});
static const Register<EventInfoPopupBehaviour, HostPopupBehaviour> popup("EventInfoPopupBehaviour", [](auto& c) {
    c.property("TabButtons", &EventInfoPopupBehaviour::TabsButtons),
        c.property("TabsArray", &EventInfoPopupBehaviour::TabsArray);
    c.method("OnCloseButtonClick", &HostPopupBehaviour::OnCloseButtonClick);
});

static BuilderEventManager& events() { return *Core::instance->getGameManagers()->getBuilderEventManager(); }

void EventInfoTabBehaviour::Start() {
    TabBehaviour::Start();
    int event = events().getEventId();
    LoadersManager& tables = *getCore()->getLoadersManager();
    TitleText->setText(LocalizationManager::trans(tables.getStoriesLoader()->getNameLoc(event)));
    DescText->setText(LocalizationManager::trans(tables.getStoriesLoader()->getDesc(event)));
    StoryProgress progress = getCore()->getStoriesManager()->getStoryProgress(event);
    LocationsText->setText(std::to_string(progress.locations_total));
    RepeatablesText->setText(std::to_string(progress.locations_refresh));
    auto showShare = [](Text* text, int finished, int total) {
        text->setText(std::to_string(finished) + "/" + std::to_string(total));
    };
    showShare(AchievementsText, progress.achievements_finished, progress.achievements_total);
    showShare(QuestsText, progress.quests_finished, progress.quests_total);
    showShare(TreasuresText, progress.collections_finished, progress.collections_total);
    EventMaterialTotalsLoaderCSV& totals = *tables.getEventMaterialTotals();
    for (int row : totals.getKeys()) {
        if (totals.getEventId(row) != event) continue;
        int id = totals.getMaterialId(row), amount = totals.getAmount(row);
        auto* shown =
            MaterialPrefab->InstantiatePrefab(MaterialsHolder->getTransform())->GetComponent<MaterialBehaviour>();
        ParentBehaviour->LoadSpriteToImage(shown->Image, tables.getMaterialsLoader()->getMobileAsset(id),
                                           "graphics/all/");
        shown->NameText->setText((amount > 0 ? formatNumber(amount) + "x " : "") +
                                 LocalizationManager::trans(tables.getMaterialsLoader()->getNameLoc(id)));
    }
    Update2PerSecond();
}

void EventInfoTabBehaviour::Update2PerSecond() {
    int left = getCore()->getStoriesManager()->getStoryRemainingTime(events().getEventId());
    RemainingText->setText(left > 0 ? LocalizationManager::formatTime(left) : LocalizationManager::trans("GUI3337"));
}

void BuilderEventHTPBehaviour::Start() {
    TabBehaviour::Start();
    if (!events().isEventActive()) return;
    std::vector<EventInfoData> shown;
    for (const InfoScreenItemDef& page : getCore()
                                             ->getLoadersManager()
                                             ->getGlobalContractsLoader()
                                             ->getInfos(events().getFirstActiveContract()->def_id)
                                             .items)
        shown.push_back({"", page.desc, page.asset, "graphics/gui/global_contract/"});
    Pages->Open(shown);
}

void EventInfoPopupBehaviour::Awake() {
    HostPopupBehaviour::Awake();
    _tabsController = make<TabsController>(this);
}

void EventInfoPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    _tabsController->Start(1, {LocalizationManager::trans("GUI3663"), LocalizationManager::trans("GUI3836")});
}

void EventInfoPopupBehaviour::Hide() {
    HostPopupBehaviour::Hide();
    _tabsController->dispose();
}
