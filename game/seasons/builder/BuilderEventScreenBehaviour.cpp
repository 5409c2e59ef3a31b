#include "game/seasons/builder/BuilderEventScreenBehaviour.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/spine/GUISpineSkin.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/spines/SpineExtended.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/templates/HostPopup.h"
#include "game/seasons/builder/BuilderEventManager.h"
#include "game/seasons/passes/EventPassManager.h"
#include "game/story/events/EventScreen.h"
#include "game/story/quests/QuestScreen.h"
#include "game/world/hero/CharacterSpineAnimation.h"
#include "game/world/map/MapManager.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <numbers>

static const Register<BuilderEventScreenBehaviour, HostScreenBehaviour>
    registered("BuilderEventScreenBehaviour", [](auto& c) {
        using T = BuilderEventScreenBehaviour;
        c.template members<&T::TitleText, &T::TimerText, &T::BgImage, &T::MonumentHolder, &T::GlassImage, &T::KeyImage,
                           &T::NpcHolder, &T::LoadingPanel, &T::NotifImage, &T::LeftUIPanel, &T::RightUIPanel,
                           &T::GoButton, &T::LastMineButton, &T::EventPassButton, &T::EventpassProgressFill,
                           &T::EventPassNotification, &T::EventPassNotificationText, &T::EventPassProgressText,
                           &T::OnEventPassButtonClick, &T::OnShopButtonClick, &T::OnCampButtonClick,
                           &T::OnQuestsButtonClick, &T::OnMapButtonClick, &T::OnStorageButtonClick,
                           &T::OnInfoButtonClick, &T::OnProgressButtonClick, &T::OnGoClicked, &T::OnLastMineClicked>();
    });

namespace {

constexpr const char* PICTURES = "graphics/gui/global_contract/";
constexpr double HERO_SCALE = 4, TURN = 0.8, LONGEST_WAIT = 20; // seconds
constexpr double PANEL = 485;

BuilderEventManager& events() { return *Core::instance->getGameManagers()->getBuilderEventManager(); }

} // namespace

GlobalContract* BuilderEventScreenBehaviour::contract() const { return events().getFirstActiveContract(); }

void BuilderEventScreenBehaviour::Start() {
    HostScreenBehaviour::Start();
    _eventId = events().getEventId();
    refreshEventPassBtn();
    TitleText->setText(LocalizationManager::trans(events().getNameLoc()));
    LoadSpriteToImage(BgImage, "map_bg_builder", "graphics/map/");
    showMonument(0);
    CreateCharacterSpine();
    GoButton->setEnabled(false);
    KeyImage->getUiObject()->SetActive(false);
    LastMineButton->getUiObject()->SetActive(
        !MapManager::isMineDisabled(getCore(), getCore()->getDataManager()->getLastMine()));
    RefreshProgressNotification();
    StartWaitingAnimation();
    if (!contract()) return SetEventData();
    events().refreshContractProgress(contract()->def_id, bind(this, &BuilderEventScreenBehaviour::SetEventData));
    if (getCore()->getLoadersManager()->getConfigsLoader()->getUseGlobalContractStats())
        events().refreshGlobalContractStats();
    _timeoutActuator = GTween::delay(LONGEST_WAIT, bind(this, &BuilderEventScreenBehaviour::SetEventData));
}

void BuilderEventScreenBehaviour::StartWaitingAnimation() {
    GlassImage->setRotation(0);
    _glassTween = GTween::create(GlassImage, TURN)
                      ->to("rotation", 2 * std::numbers::pi, GQuint::easeOut)
                      ->onComplete(bind(this, &BuilderEventScreenBehaviour::StartWaitingAnimation));
}

void BuilderEventScreenBehaviour::showMonument(int level) {
    LoadSpriteToImage(MonumentHolder, "coloss_" + std::to_string(level), PICTURES);
}

void BuilderEventScreenBehaviour::CreateCharacterSpine() {
    _characterSpine = make<CharacterSpineAnimation>();
    _characterSpine->setAllowedTiredAnimations(false);
    _characterSpine->setAllowedSpecialAnimations(false);
    _characterSpine->onRefreshed.add(bind(this, [this] {
        Ref<GUISpineSkin> skin = make<GUISpineSkin>("", _characterSpine->getSpineExtended()->getSpine()->getSpine());
        skin->scaleX = skin->scaleY = HERO_SCALE;
        NpcHolder->GetGUIElement()->setSkin(skin);
    }));
    _characterSpine->setup(getCore(), nullptr);
}

void BuilderEventScreenBehaviour::SetEventData() {
    for (RunningTween* running : {&_glassTween, &_timeoutActuator}) running->stop();
    LoadingPanel->getUiObject()->SetActive(false);
    GlobalContract* event = contract();
    if (!event) return;
    int level = event->getPlayersRegionContractStats().level;
    showMonument(level);
    GoButton->setEnabled(getOpenMine() != 0);
    RefreshProgressNotification();
    // A key that opens something there: the way leads to it.
    for (int reward = 1; reward < level && getOpenMine(); ++reward) {
        std::optional<ItemDef> key = events().getTokenRewardForAchievementLevel(reward);
        if (!key || !getCore()->getInventoryManager()->hasItem(key->type, key->object_id, 1)) continue;
        KeyImage->getUiObject()->SetActive(true);
        LoadSpriteToImage(KeyImage, getCore()->getLoadersManager()->getTokensLoader()->getMobileAsset(key->object_id),
                          "graphics/all/");
        break;
    }
}

int BuilderEventScreenBehaviour::getOpenMine() const {
    int mine = contract() ? contract()->getPlayersRegionContractStats().definition->location_id : 0;
    return MapManager::isReachable(getCore(), mine) ? mine : 0;
}

void BuilderEventScreenBehaviour::RefreshProgressNotification() {
    NotifImage->getUiObject()->SetActive(contract() &&
                                         contract()->canExchangeResources(*getCore()->getInventoryManager()));
}

void BuilderEventScreenBehaviour::Update2PerSecond() {
    refreshEventPassBtn();
    RefreshProgressNotification(); // he may have got bronze from a quest, or given it
    int left = contract() ? contract()->getStoryRemainingTime() : 0;
    if (TimerText) TimerText->setText(left > 0 ? LocalizationManager::formatTime(left) : "");
}

void BuilderEventScreenBehaviour::RefreshNotch() {
    LeftUIPanel->setSizeDeltaX(PANEL + getCore()->getScreenShape()->getLeftNotch());
    RightUIPanel->setSizeDeltaX(PANEL + getCore()->getScreenShape()->getRightNotch());
}

// Ways from there

void BuilderEventScreenBehaviour::openShop(int eventId, const Callback<>& onClosed) {
    GlobalContract* event = events().getFirstActiveContract();
    int material = event ? event->getPlayersRegionContractStats().definition->change_material_id : ItemId::ITEM_COIN;
    Core::instance->getPopupManager()->showDialogByPopupId(
        Popups::EventShopPopup,
        Dynamic::object({{"eventId", eventId}, {"eventMaterialId", material}, {"onClosed", onClosed}}));
}

void BuilderEventScreenBehaviour::openProgress(bool withoutScroll) {
    if (events().isEventActive())
        Core::instance->getPopupManager()->showDialogByPopupId(Popups::BuilderEventProgressPopup,
                                                               Dynamic::object({{"WithoutScroll", withoutScroll}}));
}

static PassInstance* eventPass() {
    EventPassManager& passes = *Core::instance->getGameManagers()->getEventPassManager();
    return passes.getEventPassId() > 0 ? passes.getPassById(passes.getEventPassId(), false) : nullptr;
}

void BuilderEventScreenBehaviour::refreshEventPassBtn() {
    constexpr double ROOM = 138, SHORTEST = 30; // a shorter bar would be a dot
    PassInstance* pass = eventPass();
    EventPassButton->getUiObject()->SetActive(pass);
    if (!pass) return;
    int waiting = pass->getNumberOfUnclaimedRewards();
    double width = ROOM * pass->getRewardProgress();
    EventpassProgressFill->setSizeDeltaX(width);
    EventpassProgressFill->getUiObject()->SetActive(width > SHORTEST);
    EventPassProgressText->setText(pass->getWayToReward().getText());
    EventPassNotification->getUiObject()->SetActive(waiting > 0);
    EventPassNotificationText->setText(std::to_string(waiting));
}

void BuilderEventScreenBehaviour::OnEventPassButtonClick() {
    if (eventPass()) getCore()->showScreen(ScreenType::EVENT_PASS, Dynamic::object());
}

void BuilderEventScreenBehaviour::OnCampButtonClick() {
    getCore()->showScreen(ScreenType::CAMP_UPPER, Dynamic::object());
}

void BuilderEventScreenBehaviour::OnQuestsButtonClick() {
    getCore()->showScreen(ScreenType::QUEST, Dynamic::object({{"force_open_tab", QuestScreen::EVENT_QUEST_TAB}}),
                          {.force = true});
}
void BuilderEventScreenBehaviour::OnStorageButtonClick() {
    getCore()->showScreen(ScreenType::STORAGE, Dynamic::object());
}

void BuilderEventScreenBehaviour::OnMapButtonClick() {
    if (contract())
        getCore()->showScreen(ScreenType::EVENT_SCREEN, Dynamic::object({{"eventId", contract()->event_id},
                                                                         {"force_open_tab", EventScreen::MAP_TAB},
                                                                         {"hide_other_tabs", true}}));
}

void BuilderEventScreenBehaviour::OnInfoButtonClick() {
    if (contract()) getCore()->getPopupManager()->showDialogByPopupId(Popups::EventInfoPopup, Dynamic::object());
}

void BuilderEventScreenBehaviour::OnGoClicked() {
    if (int mine = getOpenMine()) getCore()->showScreen(ScreenType::MINE, Dynamic::object({{"mineId", mine}}));
}

void BuilderEventScreenBehaviour::OnLastMineClicked() {
    MapManager::checkAndEnterMine(getCore(), getCore()->getDataManager()->getLastMine());
}

bool BuilderEventScreenBehaviour::HandleSystemBackButton() {
    return LoadingPanel->getUiObject()->isActiveSelf() || HostScreenBehaviour::HandleSystemBackButton();
}

void BuilderEventScreenBehaviour::Hide() {
    for (RunningTween* running : {&_glassTween, &_timeoutActuator}) running->stop();
    HostScreenBehaviour::Hide();
}
