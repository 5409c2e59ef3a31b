#include "game/seasons/builder/BuilderEventMeTabBehaviour.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/SalesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/shop/ShopScreen.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/builder/BuilderEventManager.h"
#include "game/seasons/builder/BuilderEventProgressPopupBehaviour.h"
#include "game/seasons/builder/BuilderEventScreenBehaviour.h"
#include "game/story/quests/QuestManager.h"
#include "game/world/map/MapManager.h"
#include "game/world/museum/AchievementManager.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"
#include "host/wrapper/Text.h"
#include <algorithm>

static const Register<BuilderEventMilestoneBehaviour, Component>
    milestone("BuilderEventMilestoneBehaviour", [](auto& c) {
        using T = BuilderEventMilestoneBehaviour;
        c.template members<&T::BgImage, &T::TicketImage, &T::MedalImage, &T::MaterialImage, &T::Table, &T::LockImage,
                           &T::CheckImage, &T::DescPanel, &T::ToolTipPanel, &T::ToolTipText, &T::ContributorsText,
                           &T::MaterialText, &T::BlueButton, &T::OrangeButton, &T::OnBlueButtonClicked,
                           &T::OnOrangeButtonClicked, &T::OnShowToolTipClick>();
    });
static const Register<BuilderEventMeTabBehaviour, TabBehaviour> registered("BuilderEventMeTabBehaviour", [](auto& c) {
    using T = BuilderEventMeTabBehaviour;
    c.template members<&T::DonateButton, &T::DonateMaterials, &T::AcquireMaterials, &T::MedalImage, &T::GoldenTicket,
                       &T::TokenImage, &T::GlowImage, &T::GoldenTicketLock, &T::GoldenTicketCheck, &T::LeftPanel,
                       &T::ToolTipClick, &T::DonateText, &T::DonateAmount, &T::AcquireAmount, &T::AcquireText,
                       &T::ContributorText, &T::Scroll, &T::MilestonePrefab, &T::MilestoneBigPrefab,
                       &T::MilestoneTicketPrefab, &T::OnDonateClicked, &T::OnGoldenTicket, &T::OnContributorClick,
                       &T::OnToolTipCloseClicked>();
});

namespace {

constexpr int LIT = 0x5DC5FA, GREY = 0x969696;
constexpr int LAST_LEVEL = 8; // of the region: then the golden ticket can be found
constexpr double FLIGHT = 0.8, QUIET = 3, CLOSED_FOR = 0.5; // seconds
constexpr const char* ALL = "graphics/all/";
constexpr const char* MEDALS = "graphics/gui/global_contract/";

BuilderEventManager& events() { return *Core::instance->getGameManagers()->getBuilderEventManager(); }
AchievementLevels levelsOf(int achievement) {
    return Core::instance->getLoadersManager()->getAchievementsLoader()->getLevels(achievement);
}

} // namespace

// A milestone

void BuilderEventMilestoneBehaviour::SetReached(bool reached, bool withAnimation) {
    _actuator.stop();
    BgImage->setColor(reached && !withAnimation ? LIT : GREY);
    if (!reached || !withAnimation) return;
    _actuator = GTween::delay(0.3, bind(this, [this] {
                                  _actuator = GTween::create(BgImage, 0.5)
                                                  ->to("r", (LIT >> 16) / 255.0)
                                                  ->to("g", (LIT >> 8 & 255) / 255.0)
                                                  ->to("b", (LIT & 255) / 255.0);
                              }));
}

void BuilderEventMilestoneBehaviour::OnDestroy() {
    _actuator.stop();
    MurroBehaviour::OnDestroy();
}

// What the tab knows

BuilderEventProgressPopupBehaviour* BuilderEventMeTabBehaviour::popup() const {
    return dynamic_cast<BuilderEventProgressPopupBehaviour*>(ParentBehaviour.get());
}
const GlobalContractRegionDef& BuilderEventMeTabBehaviour::region() const {
    return *_globalContract->getPlayersRegionContractStats().definition;
}
AchievementDef* BuilderEventMeTabBehaviour::achievement() const {
    return getCore()->getAchievementManager()->getAchievement(
        _globalContract->getPlayersRegionContractStats().personalAchievementId);
}
int BuilderEventMeTabBehaviour::amountOf(int materialId) const {
    return getCore()->getInventoryManager()->getItemAmount(ItemType::MATERIAL, materialId);
}

/// What he gave beyond a level that waits to be claimed counts for the next ones. A level that has just been claimed is
/// still shown full.
BuilderEventMeTabBehaviour::Progress BuilderEventMeTabBehaviour::CalculateProgress() const {
    const AchievementDef* own = achievement();
    if (!own || region().change_stack < 1) return {};
    const std::vector<AchievementLevelDef>& levels = *levelsOf(own->getId());
    int done = own->isCompleted() ? own->getLevel() : own->getLevel() - 1, left = own->getProgress();
    Progress result{done, 0, left};
    for (int i = 0; i < done; ++i) result.total += levels[i].amount;
    int from = done;
    if (left == 0 && own->isConfirmed() && done > 0) left = levels[--from].amount;
    for (int i = from; i < int(levels.size()) && left > 0; left -= levels[i++].amount) {
        result.level = i;
        result.milestone = std::min(levels[i].amount, left) / region().change_stack;
    }
    return result;
}

// It opens

void BuilderEventMeTabBehaviour::Start() {
    TabBehaviour::Start();
    _globalContract = events().getFirstActiveContract();
    if (!_globalContract) return;
    Scroll->SetUiCamera(getCore()->getUiCameraNew());
    setShown(ToolTipClick, false);
    MaterialsLoaderCSV& materials = *getCore()->getLoadersManager()->getMaterialsLoader();
    for (Image* image : DonateMaterials)
        ParentBehaviour->LoadSpriteToImage(image, materials.getMobileAsset(region().material_id), ALL);
    for (Image* image : AcquireMaterials)
        ParentBehaviour->LoadSpriteToImage(image, materials.getMobileAsset(region().change_material_id), ALL);
    ParentBehaviour->LoadSpriteToImage(GoldenTicket, materials.getMobileAsset(region().ticket_material_id), ALL);
    if (std::optional<ItemDef> key =
            events().getTokenRewardForAchievementLevel(achievement() ? achievement()->getLevel() : 1))
        ParentBehaviour->LoadSpriteToImage(
            TokenImage, getCore()->getLoadersManager()->getTokensLoader()->getMobileAsset(key->object_id), ALL);
    AcquireText->setText(LocalizationManager::trans(
        "GUI3830", {GameHelper::formatNumber(region().change_rate * region().change_stack)}));
    DonateText->setText(LocalizationManager::trans("GUI3858", {GameHelper::formatNumber(region().change_stack)}));
    RefreshTexts();
    CreateScrollPart();
    RefreshScrollPart(SCROLLED);
    RefreshMyMedal();
    _globalContract->onMyDonatePercentInTop.add(bind(this, &BuilderEventMeTabBehaviour::RefreshMyMedal));
}

void BuilderEventMeTabBehaviour::RefreshTexts() {
    DonateButton->setEnabled(_globalContract->canExchangeResources(*getCore()->getInventoryManager()));
    DonateAmount->setText(GameHelper::formatNumber(amountOf(region().material_id)));
    AcquireAmount->setText(GameHelper::formatNumber(amountOf(region().change_material_id)));
}

/// A milestone for each stack; the last of a level is a big one, and the golden ticket ends the list.
void BuilderEventMeTabBehaviour::CreateScrollPart() {
    std::vector<int> sizes;
    std::vector<AchievementLevelDef> levels =
        *levelsOf(_globalContract->getPlayersRegionContractStats().personalAchievementId);
    if (region().change_stack < 1) levels.clear(); // nobody can give anything
    for (const AchievementLevelDef& level : levels) {
        auto& milestones = _milestones.emplace_back();
        for (int i = 1; i < level.amount / region().change_stack; ++i)
            milestones.push_back(addMilestone(*MilestonePrefab, sizes));
        milestones.push_back(addMilestone(*MilestoneBigPrefab, sizes));
        milestones.back()->onOrange = [this] { openMuseum(); };
        if (std::optional<ItemDef> key = events().getTokenRewardForAchievementLevel(int(_milestones.size())))
            ParentBehaviour->LoadSpriteToImage(
                milestones.back()->TicketImage,
                getCore()->getLoadersManager()->getTokensLoader()->getMobileAsset(key->object_id), ALL);
    }
    _ticketMilestoneBehaviour = addMilestone(*MilestoneTicketPrefab, sizes);
    _ticketMilestoneBehaviour->onOrange = [this] { openMine(); };
    _ticketMilestoneBehaviour->onBlue = [this] { openShop(); };
    _ticketMilestoneBehaviour->onToolTip = [this] { openToolTip(); };
    ParentBehaviour->LoadSpriteToImage(
        _ticketMilestoneBehaviour->TicketImage,
        getCore()->getLoadersManager()->getMaterialsLoader()->getMobileAsset(region().ticket_material_id), ALL);
    Scroll->SetItemSizes(sizes);
}

BuilderEventMilestoneBehaviour* BuilderEventMeTabBehaviour::addMilestone(const Prefab& prefab,
                                                                         std::vector<int>& sizes) {
    auto* made = prefab.InstantiatePrefab(Scroll->content)->GetComponent<BuilderEventMilestoneBehaviour>();
    sizes.push_back(roundHalfUp(made->getRectTransform()->getSizeDeltaX()));
    ParentBehaviour->LoadSpriteToImage(
        made->MaterialImage, getCore()->getLoadersManager()->getMaterialsLoader()->getMobileAsset(region().material_id),
        ALL);
    return made;
}

// How far he is

void BuilderEventMeTabBehaviour::RefreshScrollPart(Refreshing how) {
    Progress now = CalculateProgress();
    int index = 0, reachedCount = 0, waitingAt = -1;
    for (int level = 0; level < int(_milestones.size()); ++level)
        for (int step = 1; step <= int(_milestones[level].size()); ++step, ++index) {
            BuilderEventMilestoneBehaviour& shown = *_milestones[level][step - 1];
            bool reached = level < now.level || (level == now.level && step <= now.milestone),
                 isEnd = step == int(_milestones[level].size());
            setReached(shown, index, reached, how == ANIMATED);
            reachedCount += reached;
            setShown(shown.Table,
                     level == now.level && step == now.milestone && !(isEnd && level + 1 == int(_milestones.size())));
            shown.MaterialText->setText(GameHelper::formatNumber(now.total));
            bool isWaiting = false;
            if (isEnd) refreshLevelEnd(shown, level, isWaiting);
            if (isWaiting) waitingAt = reachedCount;
        }
    refreshTicket(index, how == ANIMATED);
    if (how != SCROLLED) return;
    bool isAll = achievement() && achievement()->isCompleted();
    int target = std::max(0, (waitingAt >= 0 ? waitingAt : reachedCount + isAll) - 1);
    if (popup()->isWithoutScroll()) return Scroll->SetToIndex(target, 1);
    Scroll->ScrollToIndex(target, 1);
    Scroll->SetStopAutoScrollOnDrag(true);
}

void BuilderEventMeTabBehaviour::setReached(BuilderEventMilestoneBehaviour& milestone, int index, bool reached,
                                            bool doAnimations) {
    milestone.SetReached(reached, reached && doAnimations && !events().GetAnimationFlag(index));
    if (reached) events().SetAnimationFlag(index);
}

/// A level that is full is claimed in the museum.
void BuilderEventMeTabBehaviour::refreshLevelEnd(BuilderEventMilestoneBehaviour& milestone, int level,
                                                 bool& isWaiting) {
    const AchievementDef* own = achievement();
    int current = own ? own->getLevel() - 1 + own->isCompleted() : -1;
    bool isFull = own && level == current && own->getProgress() >= (*levelsOf(own->getId()))[level].amount;
    isWaiting = isFull && !own->isConfirmed();
    setShown(milestone.CheckImage, level < current || (isFull && own->isConfirmed()));
    setShown(milestone.OrangeButton, isWaiting);
}

/// Whoever gave all can find a golden ticket in the mine of the contract, once his region has finished the monument too.
void BuilderEventMeTabBehaviour::refreshTicket(int index, bool doAnimations) {
    static constexpr const char* HINTS[] = {"GUI3832", "GUI3846", "GUI3847", "GUI3848",
                                            "GUI3849", "GUI3850", "GUI3851", "GUI3852"};
    const GlobalContractRegionStats& mine = _globalContract->getPlayersRegionContractStats();
    BuilderEventMilestoneBehaviour& ticket = *_ticketMilestoneBehaviour;
    bool reached = achievement() && achievement()->isCompleted(), isLocked = mine.level != LAST_LEVEL;
    bool hasTicket = amountOf(mine.definition->ticket_material_id) > 0,
         isUsed = getCore()->getQuestManager()->isQuestFinished(mine.ticketQuestId);
    setReached(ticket, index, reached, doAnimations);
    setShown(ticket.ToolTipPanel, false);
    for (Component* check : {ticket.CheckImage.get(), GoldenTicketCheck.get()}) setShown(check, isUsed);
    for (Component* lock : {ticket.LockImage.get(), ticket.DescPanel.get(), GoldenTicketLock.get()})
        setShown(lock, isLocked);
    bool canFind = !hasTicket && !isUsed && reached && !isLocked;
    setShown(ticket.OrangeButton, canFind);
    setShown(ticket.BlueButton, hasTicket);
    setShown(GlowImage, hasTicket || canFind);
    if (!_alphaActuator.isRunning()) AnimateAlpha(true);
    ticket.ToolTipText->setText(LocalizationManager::trans(HINTS[mine.level < LAST_LEVEL ? mine.level : 0]));
    ticket.MaterialText->setText(GameHelper::formatNumber(CalculateProgress().total));
}

void BuilderEventMeTabBehaviour::AnimateAlpha(bool brighter) {
    _alphaActuator =
        GTween::create(GlowImage, 1)->to("a", brighter ? 0.8 : 0.2)->onComplete(bind(this, [this, brighter] {
            AnimateAlpha(!brighter);
        }));
}

/// His place among all who give: the medal of the best so many of a hundred.
void BuilderEventMeTabBehaviour::RefreshMyMedal() {
    static const std::map<std::string, const char*> TITLES = {{"medal_0", "GUI3827"},
                                                              {"medal_1", "GUI3823"},
                                                              {"medal_2", "GUI3824"},
                                                              {"medal_3", "GUI3825"},
                                                              {"medal_4", "GUI3826"}};
    std::string medal = "medal_0", name = "GUI3112";
    bool isRanked = getCore()->getLoadersManager()->getConfigsLoader()->getUseGlobalContractStats();
    if (!isRanked) {
        medal = "murro_digging";
        name = "GUI3113";
    }
    int percent = _globalContract->getMyDonatePercentInTop();
    for (const GlobalContractPlayerTierDef& tier :
         getCore()->getLoadersManager()->getGlobalContractsLoader()->getPlayerTiers(_globalContract->def_id))
        if (isRanked && percent >= tier.min_range && percent <= tier.max_range) {
            medal = tier.asset;
            name = tier.name_loc;
        }
    for (Image* image : {MedalImage.get(), _ticketMilestoneBehaviour->MedalImage.get()})
        ParentBehaviour->LoadSpriteToImage(image, medal, MEDALS);
    _ticketMilestoneBehaviour->ContributorsText->setText(LocalizationManager::trans(name));
    ContributorText->setText(LocalizationManager::trans(TITLES.contains(medal) ? TITLES.at(medal) : "GUI3827"));
}

// He gives

void BuilderEventMeTabBehaviour::OnDonateClicked() {
    if (!events().exchangeContractMaterial(_globalContract->def_id, region().change_stack)) return;
    RefreshTexts();
    fly();
    _refreshAchievementActuator = GTween::delay(FLIGHT, bind(this, [this] { RefreshScrollPart(ANIMATED); }));
    // His place is asked for once, when he has stopped giving.
    _donateActuator = GTween::delay(QUIET, bind(this, [] { events().refreshGlobalContractStats(); }));
    popup()->keepOpen(CLOSED_FOR);
}

void BuilderEventMeTabBehaviour::fly() {
    AbstractPopup& drops = *popup()->GetAbstractPopup();
    auto flyBetween = [&](Image* from, int material, int amount, GUIElement* target) {
        drops.clearRewardElements();
        drops.addRewardElement(from->getImageElement());
        drops.createRewardDrops({ItemDef(material, ItemType::MATERIAL, amount)}, target);
    };
    flyBetween(DonateMaterials.front(), region().material_id, -region().change_stack,
               DonateButton->getImage()->getRectTransform()->GetGUIElement());
    flyBetween(DonateButton->getImage(), region().change_material_id, region().change_stack * region().change_rate,
               AcquireMaterials.front()->getRectTransform()->GetGUIElement());
}

// Ways from there; the popup stays while a gift flies

void BuilderEventMeTabBehaviour::openMuseum() {
    if (popup()->close()) getCore()->showScreen(ScreenType::MUSEUM, Dynamic::object());
}

void BuilderEventMeTabBehaviour::openMine() {
    int mine = region().location_id;
    if (MapManager::isReachable(getCore(), mine) && popup()->close())
        getCore()->showScreen(ScreenType::MINE, Dynamic::object({{"mineId", mine}}));
}

void BuilderEventMeTabBehaviour::openShop() {
    if (!popup()->close()) return;
    Core* core = getCore();
    auto comeBack = bind(core, [core] { // unless a building that he has bought leads him to the camp
        if (core->getShowingScreen() == ScreenType::BUILDER_EVENT_SCREEN)
            BuilderEventScreenBehaviour::openProgress(true);
    });
    BuilderEventScreenBehaviour::openShop(_globalContract->event_id,
                                          bind(core, [comeBack] { GTween::delay(0, comeBack); }));
}

void BuilderEventMeTabBehaviour::OnGoldenTicket() {
    int region = getCore()->getStoriesManager()->getSegmentedRegionId(_globalContract->event_id);
    int sale = getCore()->getLoadersManager()->getSalesLoader()->getSaleIdWithMaterialPrice(
        this->region().ticket_material_id, region);
    if (popup()->close())
        getCore()->showScreen(ScreenType::SHOP,
                              Dynamic::object({{"activeTab", ShopScreen::TAB_NEWS}, {"scrollToSale", sale}}));
}

void BuilderEventMeTabBehaviour::OnContributorClick() { Scroll->ScrollToEnd(); }

void BuilderEventMeTabBehaviour::openToolTip() {
    const GlobalContractRegionStats& mine = _globalContract->getPlayersRegionContractStats();
    bool isFound = amountOf(mine.definition->ticket_material_id) > 0 ||
                   getCore()->getQuestManager()->isQuestFinished(mine.ticketQuestId);
    for (Component* part : {_ticketMilestoneBehaviour->ToolTipPanel.get(), ToolTipClick.get()})
        setShown(part, !isFound && mine.level != LAST_LEVEL);
}

void BuilderEventMeTabBehaviour::OnToolTipCloseClicked() {
    for (Component* part : {_ticketMilestoneBehaviour->ToolTipPanel.get(), ToolTipClick.get()}) setShown(part, false);
}

void BuilderEventMeTabBehaviour::OnParentClosed() {
    for (RunningTween* running : {&_donateActuator, &_refreshAchievementActuator, &_alphaActuator}) running->stop();
    if (_globalContract)
        _globalContract->onMyDonatePercentInTop.remove(bind(this, &BuilderEventMeTabBehaviour::RefreshMyMedal));
}

void BuilderEventMeTabBehaviour::RefreshNotch() {
    LeftPanel->setSizeDeltaX(getCore()->getScreenShape()->hasNotch() ? 562 : 482);
}
