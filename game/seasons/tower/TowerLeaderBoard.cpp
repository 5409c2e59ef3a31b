#include "game/seasons/tower/TowerLeaderBoard.h"
#include "base/Register.h"
#include "client/timers/TimeUtils.h"
#include "client/utils/ObjectsPool.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/screens/PopupManager.h"
#include "game/screens/rewards/RewardsListBehaviour.h"
#include "game/screens/templates/HostPopup.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/passes/EventpassScreenController.h"
#include "gui/text/WrittenText.h"
#include "host/services/INativeStage.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"
#include "host/wrapper/Text.h"
#include <algorithm>

using L = LocalizationManager;

static const Register<TowerLeaderBoardPlayer, UIBehaviour> player("TowerLeaderBoardPlayer", [](auto& c) {
    using T = TowerLeaderBoardPlayer;
    c.template members<&T::NameText, &T::DescText, &T::ScoreText, &T::BgImage>();
});
static const Register<TowerLeaderBoardItem, UIBehaviour> place("TowerLeaderBoardItem", [](auto& c) {
    using T = TowerLeaderBoardItem;
    c.template members<&T::RankText, &T::BgImage, &T::ChestImage, &T::CheckImage, &T::Rank1Image, &T::Rank2Image,
                       &T::Rank3Image, &T::PlayersContainer, &T::PlayerPrefab, &T::OnChestClicked>();
});
static const Register<TowerLeaderBoardTabBehaviour, TabBehaviour> best("TowerLeaderBoardTabBehaviour", [](auto& c) {
    using T = TowerLeaderBoardTabBehaviour;
    c.template members<&T::Scroll, &T::ScrollItemPrefab, &T::CountingPanel, &T::ToolTip, &T::CountingTitleText,
                       &T::CountingText, &T::RewardsList>();
});

void TowerLeaderBoardPlayer::Set(const TowerLeaderBoardPlayerData& player, int index) {
    constexpr int LONGEST = 20; // letters
    NameText->setText(asWritten(cleanWritten(player.Name, LONGEST)));
    DescText->setText(asWritten(cleanWritten(player.TeamName, LONGEST)));
    ScoreText->setText(GameHelper::formatNumber(player.Progress));
    BgImage->setColor(player.IsMe ? 0x8fd0ff : 0xe8d3b0);
    BgImage->setA(player.IsMe || index % 2 == 0 ? 1 : 0.3);
}

void TowerLeaderBoardItem::Set(const TowerLeaderBoardData& place, TowerLeaderBoardTabBehaviour& tab) {
    _tab = &tab;
    _rewards = place.Rewards;
    size_t count = place.Players.size();
    while (_players.size() < count)
        _players.push_back(
            PlayerPrefab->InstantiatePrefab(PlayersContainer->getTransform())->GetComponent<TowerLeaderBoardPlayer>());
    for (size_t i = 0; i < _players.size(); ++i) {
        _players[i]->getUiObject()->SetActive(i < count);
        if (i < count) _players[i]->Set(place.Players[i], int(i));
    }
    bool isMine = std::ranges::any_of(place.Players, &TowerLeaderBoardPlayerData::IsMe);
    RankText->setText(place.Order > 3 ? std::to_string(place.Order) : "");
    setShown(Rank1Image, place.Order == 1);
    setShown(Rank2Image, place.Order == 2);
    setShown(Rank3Image, place.Order == 3);
    BgImage->setColor(place.Order == 1 ? 0xffe070 : 0xffffff);
    ChestImage->getUiObject()->SetActive(!_rewards.empty());
    ChestImage->setSprite(place.Order == 1   ? "chest_strong"
                          : place.Order == 2 ? "chest_mid"
                          : place.Order == 3 ? "chest_weak"
                                             : "chest_basic");
    ChestImage->setA(TowerEventManager::current().isFinalRewardclaimed() ? 0.4 : 1);
    CheckImage->getUiObject()->SetActive(isMine && TowerEventManager::current().isFinalRewardclaimed());
}

void TowerLeaderBoardItem::OnChestClicked() {
    if (_tab) _tab->showRewards(_rewards);
}

static constexpr int BETWEEN = 10; // two places
static int getHeight(const TowerLeaderBoardData& place) {
    constexpr int PLAYER = 64, FRAME = 36;
    return FRAME + PLAYER * int(place.Players.size());
}

void TowerLeaderBoardTabBehaviour::Start() {
    TabBehaviour::Start();
    _itemsPool = make<ObjectsPool>();
    Scroll->SetUiCamera(getCore()->getUiCameraNew());
    Scroll->SetPoolMode();
    Scroll->InvalidateCallback()->add(bind(this, &TowerLeaderBoardTabBehaviour::InvalidateItems));
    ToolTip->getUiObject()->SetActive(false);
    CountingTitleText->setText(L::trans("GUI3762"));
    CountingText->setText(L::trans("GUI3763"));
    TowerEventManager::current().LeaderbordLoaded.add(bind(this, &TowerLeaderBoardTabBehaviour::OnLeaderBoardLoaded));
    TowerEventManager::current().LeaderbordRewardClaimed.add(
        bind(this, &TowerLeaderBoardTabBehaviour::OnRewardClaimed));
    TowerEventManager::current().loadLeaderBoard(TowerEventManager::current().getLeaderBoardId(), true);
}

void TowerLeaderBoardTabBehaviour::OnDestroy() {
    if (getCore() && getCore()->getGameManagers()) {
        TowerEventManager::current().LeaderbordLoaded.remove(
            bind(this, &TowerLeaderBoardTabBehaviour::OnLeaderBoardLoaded));
        TowerEventManager::current().LeaderbordRewardClaimed.remove(
            bind(this, &TowerLeaderBoardTabBehaviour::OnRewardClaimed));
    }
    TabBehaviour::OnDestroy();
}

void TowerLeaderBoardTabBehaviour::OnLeaderBoardLoaded(int id) {
    constexpr double TO_LOOK_AROUND = 0.5;
    if (id != TowerEventManager::current().getLeaderBoardId()) return;
    for (int i = 0; i < int(_itemsData.size()); ++i) InvalidateItems(i, true, 0); // the old cards go
    _itemsData.clear();
    _myPosition = 0;
    std::vector<int> heights;
    int mine = 0;
    if (const auto* places = TowerEventManager::current().getLeaderBoardData(id))
        for (const auto& [position, place] : *places) {
            for (const TowerLeaderBoardPlayerData& player : place->Players)
                if (player.IsMe) {
                    _myPosition = position;
                    mine = int(_itemsData.size());
                }
            _itemsData.push_back(place);
            heights.push_back(getHeight(*place) + BETWEEN);
        }
    CountingPanel->getUiObject()->SetActive(!_myPosition);
    if (!_myPosition)
        CountingText->setText(L::trans(TowerEventManager::current().isLeaderBoardMissing(id) ? "GUI3763"
                                       : TowerEventManager::current().isFinished()           ? "TOWERNONE"
                                                                                             : "GUI3855"));
    Scroll->InvalidateViewPort();
    Scroll->SetItemSizes(heights);
    Scroll->SetToIndex(mine, 1);
    _delayActuator.stop();
    if (TowerEventManager::current().isFinalRewardReady())
        _delayActuator = GTween::delay(TO_LOOK_AROUND, bind(this, &TowerLeaderBoardTabBehaviour::ShowRewardsPopup));
}

/// Until the server has answered.
void TowerLeaderBoardTabBehaviour::Update2PerSecond() {
    TowerEventManager::current().loadLeaderBoard(TowerEventManager::current().getLeaderBoardId());
}

void TowerLeaderBoardTabBehaviour::OnRewardClaimed() { Scroll->IvalidateScrollItems(); }

void TowerLeaderBoardTabBehaviour::ShowRewardsPopup() {
    if (_myPosition && TowerEventManager::current().isFinalRewardReady() &&
        !getCore()->getPopupManager()->getDialogByPopupId(Popups::TowerRewardPopup))
        getCore()->getPopupManager()->showDialogByPopupId(
            Popups::TowerRewardPopup,
            Dynamic::object(
                {{"LeaderBoardId", TowerEventManager::current().getLeaderBoardId()}, {"Position", _myPosition}}));
}

void TowerLeaderBoardTabBehaviour::InvalidateItems(int dataIndex, bool hide, int anchor) {
    ScrollPoolHelper::InvalidateItems(_itemsData, dataIndex, *Scroll, *_itemsPool, *this, hide, anchor);
}
Component* TowerLeaderBoardTabBehaviour::CreateElement(ScrollData&) {
    return ScrollItemPrefab->InstantiatePrefab(Scroll->content)->GetComponent<TowerLeaderBoardItem>();
}

void TowerLeaderBoardTabBehaviour::InvalidateElement(ScrollData& data, Component* element) {
    auto& place = static_cast<TowerLeaderBoardData&>(data);
    auto& item = *static_cast<TowerLeaderBoardItem*>(element);
    item.getRectTransform()->setSizeDeltaY(getHeight(place));
    item.Set(place, *this);
}

void TowerLeaderBoardTabBehaviour::showRewards(const std::vector<ItemDef>& rewards) {
    if (ToolTip->getUiObject()->isActiveSelf()) return;
    ToolTip->getUiObject()->SetActive(true);
    RewardsList->ReturnElementsToPool();
    RewardsList->ShowRewards(rewards, *ParentBehaviour, *getCore()->getLoadersManager());
    if (BaseAssetsWrapper* wrapper = getAssetsWrapper()) wrapper->loadAssets();
    TimeUtils::onNextFrame(bind(this, [this] {
        NativeStageWrapper::instance()->onMouseDown.addOnce(bind(this, &TowerLeaderBoardTabBehaviour::hideRewards));
    }));
}

void TowerLeaderBoardTabBehaviour::hideRewards(const GMouseInput&) { ToolTip->getUiObject()->SetActive(false); }

bool TowerLeaderBoardTabBehaviour::closePanel() {
    bool isOpen = isShown(ToolTip);
    if (isOpen) hideRewards({});
    return isOpen;
}
