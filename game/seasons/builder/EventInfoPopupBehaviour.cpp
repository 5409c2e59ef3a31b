#include "game/seasons/builder/EventInfoPopupBehaviour.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUILayout.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/EventMaterialTotalsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/builder/BuilderEventManager.h"
#include "game/story/events/InfoPagesBehaviour.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <algorithm>
#include <map>

static const Register<MaterialBehaviour, MurroBehaviour> material("MaterialBehaviour", [](auto& c) {
    using T = MaterialBehaviour;
    c.template members<&T::Image, &T::AmountText, &T::ToolTip, &T::ToolTipText, &T::OnClicked>();
});
static const Register<EventInfoTabBehaviour, TabBehaviour> about("EventInfoTabBehaviour", [](auto& c) {
    using T = EventInfoTabBehaviour;
    c.template members<&T::TitleText, &T::DescText, &T::RemainingText, &T::LocationsText, &T::RepeatablesText,
                       &T::AchievementsText, &T::QuestsText, &T::TreasuresText, &T::MaterialsHolder, &T::MaterialPrefab,
                       &T::MaterialsText, &T::DurationText, &T::RemainingValueText>();
});
static const Register<BuilderEventHTPBehaviour, TabBehaviour> pages("BuilderEventHTPBehaviour", [](auto& c) {
    c.property("Pages", &BuilderEventHTPBehaviour::Pages);
});
static const Register<EventInfoPopupBehaviour, HostPopupBehaviour> popup("EventInfoPopupBehaviour", [](auto& c) {
    c.property("TabButtons", &EventInfoPopupBehaviour::TabsButtons);
    c.template members<&EventInfoPopupBehaviour::TabsArray, &EventInfoPopupBehaviour::EventImage,
                       &HostPopupBehaviour::OnCloseButtonClick, &EventInfoPopupBehaviour::OnCloseToolTipClick>();
});

static BuilderEventManager& events() { return *Core::instance->getGameManagers()->getBuilderEventManager(); }

// Its materials

void MaterialBehaviour::Start() {
    MurroBehaviour::Start();
    setShown(ToolTip, false);
    RegisterEvent<CloseMaterialTooltipEvent>(
        bind(this, [this](const CloseMaterialTooltipEvent&) { setShown(ToolTip, false); }));
}

void MaterialBehaviour::OnClicked() {
    bool isOpen = isShown(ToolTip);
    TriggerEvent(CloseMaterialTooltipEvent());
    setShown(ToolTip, !isOpen);
}

void EventInfoTabBehaviour::CreateEventMaterials() {
    LoadersManager& tables = *getCore()->getLoadersManager();
    EventMaterialTotalsLoaderCSV& totals = *tables.getEventMaterialTotals();
    std::map<int, int> amounts;
    for (int row : totals.getKeys())
        if (totals.getEventId(row) == _eventId) amounts[totals.getMaterialId(row)] = totals.getAmount(row);
    setShown(MaterialsText, !amounts.empty());
    for (const auto& [id, amount] : amounts) {
        auto* shown =
            MaterialPrefab->InstantiatePrefab(MaterialsHolder->getTransform())->GetComponent<MaterialBehaviour>();
        ParentBehaviour->LoadSpriteToImage(shown->Image, tables.getMaterialsLoader()->getMobileAsset(id),
                                           "graphics/all/");
        shown->AmountText->setText(amount > 0 ? GameHelper::formatNumber(amount) : "");
        shown->ToolTipText->setText(LocalizationManager::trans(tables.getMaterialsLoader()->getNameLoc(id)));
    }
    constexpr double EACH = 174; // with the gap beside it
    MaterialsHolder->setSizeDeltaX(std::max(MaterialsHolder->getSizeDeltaX(), EACH * double(amounts.size())));
    MaterialsHolder->GetGUIElement()->setLayout(make<GUIScaledLayout>()); // many are smaller
}

// What there is to it

void EventInfoTabBehaviour::Start() {
    TabBehaviour::Start();
    _eventId = events().getEventId();
    StoriesLoaderCSV& table = *getCore()->getLoadersManager()->getStoriesLoader();
    TitleText->setText(LocalizationManager::trans(table.getNameLoc(_eventId)));
    DescText->setText(LocalizationManager::trans(table.getDesc(_eventId)));
    StoryProgress progress = getCore()->getStoriesManager()->getStoryProgress(_eventId);
    // An event without any mines of a kind has no line for them.
    auto showMines = [](Text* number, int count) {
        number->getUiObject()->getParent()->SetActive(count > 0);
        number->setText(std::to_string(count));
    };
    auto showShare = [](Text* share, int finished, int total) {
        share->setText(std::to_string(finished) + "/" + std::to_string(total));
    };
    showMines(LocationsText, progress.locations_total);
    showMines(RepeatablesText, progress.locations_refresh);
    showShare(AchievementsText, progress.achievements_finished, progress.achievements_total);
    showShare(QuestsText, progress.quests_finished, progress.quests_total);
    showShare(TreasuresText, progress.collections_finished, progress.collections_total);
    CreateEventMaterials();
    Update2PerSecond();
}

/// Once it is over, one reads how long it was.
void EventInfoTabBehaviour::Update2PerSecond() {
    StoriesManager& stories = *getCore()->getStoriesManager();
    bool isActive = stories.isStoryActive(_eventId);
    std::string left = LocalizationManager::formatTime(stories.getStoryRemainingTime(_eventId));
    DurationText->setText(LocalizationManager::trans("GUI3580") + " " +
                          (isActive ? left
                                    : LocalizationManager::formatTime(
                                          getCore()->getLoadersManager()->getStoriesLoader()->getDuration(_eventId))));
    RemainingText->setText(LocalizationManager::trans(isActive ? "GUI3638" : "GUI3337"));
    RemainingValueText->setText(isActive ? left : "");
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
    LoadSpriteToImage(EventImage,
                      getCore()->getLoadersManager()->getStoriesLoader()->getShelfGraphics(events().getEventId()),
                      "graphics/map/");
    _tabsController->OnTabClicked.add(bind(this, [this](int) { OnCloseToolTipClick(); }));
    _tabsController->Start(1, {LocalizationManager::trans("GUI3663"), LocalizationManager::trans("GUI3836")});
}

void EventInfoPopupBehaviour::Hide() {
    HostPopupBehaviour::Hide();
    _tabsController->dispose();
}
