#include "game/seasons/cooking/CookingEventScreen.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/HudButton.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/rewards/RewardsListBehaviour.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/cooking/CookingEventManager.h"
#include "game/seasons/cooking/CookingRoadGame.h"
#include "game/story/events/InfoPagesBehaviour.h"
#include "game/world/map/MapLocation.h"
#include "game/world/map/MapManager.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"
#include "host/wrapper/Text.h"
#include <algorithm>

using L = LocalizationManager;

static const Register<CookingEventScreen, HostScreenBehaviour> screen("CookingEventScreen", [](auto& c) {
    using T = CookingEventScreen;
    c.template members<&T::TabsButtons, &T::TabsArray, &T::RemainingText, &T::Game, &T::InfoPanel, &T::InfoHolder,
                       &T::InfoPages, &T::OnBackButtonClick, &T::OnInfoClicked>();
});
static const Register<CookingTab, TabBehaviour> kitchen("CookingTab", [](auto& c) {
    using T = CookingTab;
    c.template members<&T::SackText, &T::TicketText, &T::MineText, &T::CookText, &T::MineTimeText, &T::CookTimeText,
                       &T::TitleText, &T::MineButton, &T::CookButton, &T::GemImage, &T::MineGemImage, &T::MineCostText,
                       &T::Ingredients, &T::IngredientPrefab, &T::OnMineClicked, &T::OnCookClicked>();
});
static const Register<CookingIngredientBehaviour, UIBehaviour> ingredient("CookingIngredientBehaviour", [](auto& c) {
    using T = CookingIngredientBehaviour;
    c.template members<&T::Image, &T::AmountText, &T::Highlight>();
});
static const Register<CookingEventLevelRewardElement, UIBehaviour>
    element("CookingEventLevelRewardElement", [](auto& c) {
        using T = CookingEventLevelRewardElement;
        c.template members<&T::Icon, &T::ScoreText, &T::Highlight, &T::CheckImage, &T::FillImage, &T::OnClick>();
    });
static const Register<RewardsTab, TabBehaviour> rewards("RewardsTab", [](auto& c) {
    using T = RewardsTab;
    c.template members<&T::Scroll, &T::ScoreText, &T::RewardPrefab>();
});

static const HudButton::Register
    button({.name = "cookingEventBtn",
            .icon = "ico_kitchen",
            .isShown =
                [](Core& core) {
                    return core.getActiveScreen() == ScreenType::CAMP_UPPER &&
                           CookingEventManager::current().getActiveCookingEvent();
                },
            .open = [](Core& core) { core.showScreen(ScreenType::COOKING_EVENT_SCREEN, Dynamic::object()); },
            .getText = [](Core&) { return L::formatTime(CookingEventManager::current().getRemainingTimeToShow(), 24); },
            .getBadge = [](Core&) { return CookingEventManager::current().getNumberOfUnclaimedRewards(); }});

// The screen

void CookingEventScreen::Start() {
    HostScreenBehaviour::Start();
    getCore()->getBottomMenu()->hide();
    Game->getUiObject()->SetActive(false);
    Game->onFinished = bind(this, &CookingEventScreen::gameFinished);
    _tabsController = make<TabsController>(this);
    _tabsController->Start(COOKING_TAB, {L::trans("GUI3417"), L::trans("GUI3418")});
    Game->listen();
}

void CookingEventScreen::gameFinished() { _tabsController->OnTabClickedHandler(TabsButtons[REWARDS_TAB - 1]); }

void CookingEventScreen::Hide() {
    if (Game) Game->leave();
    _tabsController->dispose();
    HostScreenBehaviour::Hide();
}

std::string CookingEventScreen::GetTopTitle() const {
    const CookingEventDef* event = CookingEventManager::current().getActiveCookingEvent();
    return event ? L::trans(getCore()->getLoadersManager()->getStoriesLoader()->getNameLoc(event->eventId)) : "";
}

void CookingEventScreen::Update2PerSecond() {
    if (!_tabsController) return;
    _tabsController->Update2PerSecond();
    RemainingText->setText(L::formatTime(CookingEventManager::current().getRemainingTimeToShow(), 24));
    int waiting = CookingEventManager::current().getNumberOfUnclaimedRewards();
    TabsButtons[REWARDS_TAB - 1]->NotifIcon->getUiObject()->SetActive(waiting > 0);
    TabsButtons[REWARDS_TAB - 1]->NotifText->setText(std::to_string(waiting));
}

void CookingEventScreen::OnBackButtonClick() { HandleSystemBackButton(); }

/// The game is explained by those pages that are about it.
void CookingEventScreen::OnInfoClicked() {
    struct Tip {
        const char *title, *text, *picture;
        bool isOfGame;
    };
    constexpr Tip TIPS[] = {
        {"GUI3436", "GUI3437", "cooking_event_tip_1", false}, {"GUI3440", "GUI3441", "cooking_event_tip_2", false},
        {"GUI3444", "GUI3445", "cooking_event_tip_3", true},  {"GUI3438", "GUI3439", "cooking_event_tip_4", true},
        {"GUI3442", "GUI3443", "cooking_event_tip_5", true},  {"GUI3446", "GUI3447", "cooking_event_tip_6", false}};
    setShown(InfoPanel, !isShown(InfoPanel));
    if (_infoPages) _infoPages->dispose();
    if (!isShown(InfoPanel)) return;
    std::vector<EventInfoData> pages;
    for (const Tip& tip : TIPS)
        if (tip.isOfGame || !isShown(Game))
            pages.push_back({tip.title, tip.text, tip.picture, "graphics/gui/cooking_event/"});
    _infoPages = InfoPages->InstantiatePrefab(InfoHolder->getTransform());
    _infoPages->GetComponent<InfoPagesBehaviour>()->Open(pages);
}

bool CookingEventScreen::HandleSystemBackButton() {
    if (!isShown(InfoPanel)) return closeOrStop();
    OnInfoClicked();
    return true;
}

bool CookingEventScreen::closeOrStop() { return Game->goBack() || HostScreenBehaviour::HandleSystemBackButton(); }

// The kitchen

void CookingIngredientBehaviour::Set(const CookingEventItemDef& item, const std::string& amount,
                                     MurroBehaviour& parent) {
    parent.LoadSpriteToImage(
        Image, getCore()->getLoadersManager()->getObjectMobileAsset(item.tokenId, CookingEventItemDef::TYPE),
        "graphics/all/", {}, false);
    AmountText->setText(amount);
}

void CookingTab::Start() {
    TabBehaviour::Start();
    for (const CookingEventItemDef& item : CookingEventManager::current().getCookingEventItems())
        if (item.isForPot())
            IngredientPrefab->InstantiatePrefab(Ingredients->getTransform())
                ->GetComponent<CookingIngredientBehaviour>()
                ->Set(item, GameHelper::formatNumber(item.currentAmount) + "x", *this);
    getAssetsWrapper()->loadAssets();
    Update2PerSecond();
}

static int countSack() {
    int owned = 0;
    for (const CookingEventItemDef& item : CookingEventManager::current().getCookingEventItems())
        owned += item.isForPot() ? item.currentAmount : 0;
    return owned;
}

void CookingTab::Update2PerSecond() {
    if (!CookingEventManager::current().getActiveCookingEvent()) return;
    SackText->setText(GameHelper::formatNumber(countSack()) + "x");
    bool isOpen = CookingEventManager::current().isCookingEventProgressUnlocked();
    TitleText->setText(L::trans(!isOpen ? "GUI3449" : countSack() > 0 ? "GUI3395" : "GUI3385"));
    refreshMineButton();
    refreshCookButton();
}

/// Who can't go there has nothing to cook either.
static bool isGardenOpen(Core& core) {
    MapLocation* mine = CookingEventManager::current().getEventRefreshableMine();
    return mine && MapManager::isReachable(&core, mine->def_id);
}

void CookingTab::refreshMineButton() {
    MapLocation* mine = CookingEventManager::current().getEventRefreshableMine();
    int cooldown = mine ? std::max(0, truncToInt(mine->refreshTime - ServerTime::getTimestamp())) : 0;
    MineButton->setEnabled(isGardenOpen(*getCore()));
    MineText->setText(L::trans(cooldown < 1 ? "GUI3390" : "GUI3391"));
    MineTimeText->setText(cooldown < 1 ? "" : L::trans("GUI3389") + " " + L::formatTime(cooldown));
    setShown(MineGemImage, cooldown > 0);
    setShown(MineCostText, cooldown > 0);
    MineCostText->setText(cooldown > 0 ? GameHelper::formatNumber(mine->getResetGemCost()) : "");
}

/// Free once in a while; in between for a ticket, or for gems.
void CookingTab::refreshCookButton() {
    int cooldown = CookingEventManager::current().getCookingCooldown();
    const CookingEventItemDef* ticket = CookingEventManager::current().getItem(CookingEventItemType::TICKET);
    int tickets = ticket ? ticket->currentAmount : 0;
    CookButton->setEnabled(isGardenOpen(*getCore()) && !CookingEventManager::current().isWaitingForGame() &&
                           countSack() > 0);
    CookTimeText->setText(cooldown < 1 ? "" : L::trans("GUI3389") + " " + L::formatTime(cooldown));
    GemImage->getUiObject()->SetActive(cooldown > 0 && tickets < 1);
    CookText->setText(
        cooldown < 1 ? L::trans("GUI3399")
        : tickets    ? L::trans("GUI3400")
                     : L::trans("GUI3401") + " " +
                        std::to_string(CookingEventManager::current().getActiveCookingEvent()->startCookingCost));
    TicketText->setText(ticket ? L::trans("COO111", {std::to_string(tickets)}) : "");
}

void CookingTab::OnMineClicked() {
    if (MapLocation* mine = CookingEventManager::current().getEventRefreshableMine())
        MapManager::checkAndEnterMine(getCore(), mine->def_id, false);
}

void CookingTab::OnCookClicked() {
    if (CookingEventManager::current().isWaitingForGame() || !CookingEventManager::current().getActiveCookingEvent())
        return;
    if (CookingEventManager::current().getCookingCooldown() < 1) return CookingEventManager::current().startGame({});
    const CookingEventItemDef* ticket = CookingEventManager::current().getItem(CookingEventItemType::TICKET);
    if (ticket && ticket->currentAmount > 0)
        return CookingEventManager::current().startGame({ticket->tokenId, CookingEventItemDef::TYPE, 1});
    askForGems(
        *getCore(), [this] { return getPrice(); }, bind(this, [this] {
            CookingEventManager::current().startGame({ItemId::ITEM_GEM, ItemType::MATERIAL, getPrice()});
        }));
}

/// Free once it has cooled down.
int CookingTab::getPrice() const {
    const CookingEventDef* event = CookingEventManager::current().getActiveCookingEvent();
    if (!event || CookingEventManager::current().isWaitingForGame() || !isGardenOpen(*getCore())) return NOT_FOR_SALE;
    return CookingEventManager::current().getCookingCooldown() > 0 ? event->startCookingCost : 0;
}

// What the points pay

void CookingEventLevelRewardElement::Set(const CookingEventLevelRewardDef& level, MurroBehaviour& parent) {
    _level = level;
    RewardsListBehaviour::Fill(*Icon, level.reward, parent, *getCore()->getLoadersManager());
    ScoreText->setText(GameHelper::formatNumber(level.totalRequiredScore));
    Refresh(CookingEventManager::current().scoreSeen);
}

void CookingEventLevelRewardElement::Refresh(int score) {
    bool isClaimed = CookingEventManager::current().isClaimed(_level.levelId);
    Highlight->getUiObject()->SetActive(CookingEventManager::current().canClaim(_level) &&
                                        _level.totalRequiredScore <= score);
    CheckImage->getUiObject()->SetActive(isClaimed);
    double before = _level.totalRequiredScore - _level.requiredScore,
           part = _level.requiredScore > 0 ? std::clamp((score - before) / _level.requiredScore, 0.0, 1.0) : 1;
    FillImage->getUiObject()->SetActive(part > 0);
    FillImage->setSizeDeltaX(part * getRectTransform()->getSizeDeltaX());
}

void CookingEventLevelRewardElement::OnClick() {
    if (!CookingEventManager::current().canClaim(_level)) return;
    CookingEventManager::current().claimReward(_level.levelId);
    make<RewardDrop>(getCore(), getCore()->getPopupManager()->getAssetWrapper(), _level.reward)
        ->showAtElementPosition(Icon->GetGUIElement());
    Refresh(CookingEventManager::current().getScore());
}

void RewardsTab::Start() {
    TabBehaviour::Start();
    Scroll->SetUiCamera(getCore()->getUiCameraNew());
    std::vector<int> sizes;
    for (const CookingEventLevelRewardDef& level : CookingEventManager::current().getCookingEventLevelRewards()) {
        auto* card = RewardPrefab->InstantiatePrefab(Scroll->content)->GetComponent<CookingEventLevelRewardElement>();
        card->Set(level, *this);
        sizes.push_back(roundHalfUp(card->getRectTransform()->getSizeDeltaX()));
        _rewardElements.push_back(card);
    }
    Scroll->WhenSized(bind(this, [this, sizes] {
        Scroll->SetItemSizes(sizes);
        Scroll->SetToIndex(getCurrentIndex(), 1);
    }));
    getAssetsWrapper()->loadAssets();
}

int RewardsTab::getCurrentIndex() const {
    const std::vector<CookingEventLevelRewardDef>& levels =
        CookingEventManager::current().getCookingEventLevelRewards();
    auto next = std::ranges::find_if(levels, [](const CookingEventLevelRewardDef& level) {
        return level.totalRequiredScore > CookingEventManager::current().scoreSeen;
    });
    return std::min(int(next - levels.begin()), std::max(0, int(levels.size()) - 1));
}

static constexpr double COUNT = 3000; // milliseconds

/// What has been won since he was here last is counted before his eyes.
void RewardsTab::Show() {
    TabBehaviour::Show();
    _countedFrom = CookingEventManager::current().scoreSeen;
    _counting = CookingEventManager::current().getScore() > _countedFrom ? COUNT : 0;
    if (!_counting) CookingEventManager::current().scoreSeen = CookingEventManager::current().getScore();
    refresh();
}

void RewardsTab::Update(double deltaMilliseconds) {
    TabBehaviour::Update(deltaMilliseconds);
    if (_counting <= 0) return;
    int before = getCurrentIndex();
    _counting = std::max(0.0, _counting - deltaMilliseconds);
    double part = 1 - _counting / COUNT;
    CookingEventManager::current().scoreSeen =
        _countedFrom + roundHalfUp((CookingEventManager::current().getScore() - _countedFrom) * part * part);
    if (getCurrentIndex() != before) Scroll->ScrollToIndex(getCurrentIndex(), 1);
    refresh();
}

void RewardsTab::refresh() {
    ScoreText->setText(GameHelper::formatNumber(CookingEventManager::current().scoreSeen));
    for (const auto& card : _rewardElements) card->Refresh(CookingEventManager::current().scoreSeen);
}

void RewardsTab::Update2PerSecond() {
    if (getUiObject()->isActiveSelf() && _counting <= 0) {
        CookingEventManager::current().scoreSeen = CookingEventManager::current().getScore();
        refresh();
    }
}
