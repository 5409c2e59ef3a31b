#include "game/seasons/tower/TowerPopups.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/MurroSkinsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TowersLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/rewards/RewardsListBehaviour.h"
#include "game/seasons/tower/TowerEventManager.h"
#include "game/seasons/tower/TowerScreenBehaviour.h"
#include "game/story/events/EventEnd.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/LayoutGroup.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"
#include "host/wrapper/Text.h"

using L = LocalizationManager;

static const Register<TowerEnergyPopupBehaviour, UIBehaviour> energy("TowerEnergyPopupBehaviour", [](auto& c) {
    c.method("OnCloseButtonClick", &HostPopupBehaviour::OnCloseButtonClick);
});
static const Register<TowerEndedPopupBehaviour, UIBehaviour> ended("TowerEndedPopupBehaviour", [](auto& c) {
    c.method("OnContinueClicked", &TowerEndedPopupBehaviour::OnContinueClicked);
});
static const Register<TowerCharacterScrollItemBehaviour, UIBehaviour>
    character("TowerCharacterScrollItemBehaviour", [](auto& c) {
        using T = TowerCharacterScrollItemBehaviour;
        c.template members<&T::Image, &T::SelectedImage, &T::OnClicked>();
    });
static const Register<TowerCharacterSelectPopupBehaviour, UIBehaviour>
    choice("TowerCharacterSelectPopupBehaviour", [](auto& c) {
        using T = TowerCharacterSelectPopupBehaviour;
        c.template members<&T::Characters, &T::CharacterPrefab, &T::ConfirmButton, &T::OnConfirmClicked,
                           &HostPopupBehaviour::OnCloseButtonClick>();
    });
static const Register<TowerRewardPopupBehaviour, UIBehaviour> reward("TowerRewardPopupBehaviour", [](auto& c) {
    using T = TowerRewardPopupBehaviour;
    c.template members<&T::RewardsList, &T::PositionText, &T::OnCollectClicked,
                       &HostPopupBehaviour::OnCloseButtonClick>();
});

void TowerEnergyPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    constexpr int KIND = EnergyManagers::TOWER_ENERGY;
    EnergyManagers& energy = *getCore()->getEnergyManager();
    InventoryManager& inventory = *getCore()->getInventoryManager();
    DWHEvents::sendNewEvent(
        "tower_out_of_energy",
        Dynamic::object({{"location_id", getCore()->getDataManager()->getLastMine()},
                         {"max_stamina", energy.getMaxEnergy(KIND)},
                         {"stamina", energy.getCurrentEnergy(KIND)},
                         {"stamina_reg", energy.getEnergyRegen(KIND)},
                         {"gems_status", inventory.getItemAmount(ItemType::MATERIAL, ItemId::ITEM_GEM)},
                         {"crowns", inventory.getItemAmount(ItemType::MATERIAL, ItemId::TOWER_MATERIAL_CROWN)},
                         {"coins", inventory.getItemAmount(ItemType::MATERIAL, ItemId::TOWER_MATERIAL_COIN)}}));
}

void TowerEndedPopupBehaviour::OnContinueClicked() {
    OnClose();
    TowerScreenBehaviour::open(TowerScreenBehaviour::LEADERBOARD_TAB);
}

// Who climbs it

void TowerCharacterSelectPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    getCore()->getStoriesManager()->onDeadlineStory.add(bind(this, [this](int event) {
        if (event != TowerEventManager::current().getEventId()) return;
        OnCloseButtonClick();
        EventEnd::tell(*getCore(), event, false);
    }));
    LoadersManager& tables = *getCore()->getLoadersManager();
    for (int skin : tables.getTowersLoader()->getAvailableCharacterSkins(TowerEventManager::current().getTowerId())) {
        auto* item = CharacterPrefab->InstantiatePrefab(Characters->content->getTransform())
                         ->GetComponent<TowerCharacterScrollItemBehaviour>();
        item->CharacterId = skin;
        item->onClicked = bind(this, &TowerCharacterSelectPopupBehaviour::OnCharacterSelected);
        item->SelectedImage->getUiObject()->SetActive(false);
        LoadSpriteToImage(item->Image, tables.getMurroSkinsLoader()->getMobileAsset(skin), "graphics/gui/murro_skin/");
        _elements.push_back(item);
    }
    ConfirmButton->getUiObject()->SetActive(false);
    Characters->SetUiCamera(getCore()->getUiCameraNew());
    Characters->WhenSized(bind(this, [this] {
        if (Characters->MeasureItems() > Characters->viewport->getRectW()) return;
        Characters->content->GetComponent<HorizontalLayoutGroup>()->setChildAlignment(TextAnchor::MiddleCenter);
        Characters->InvalidateLayouts();
    }));
    _assetsWrapper->loadAssets();
}

void TowerCharacterSelectPopupBehaviour::OnCharacterSelected(int id) {
    _selectedCharacter = id;
    ConfirmButton->getUiObject()->SetActive(true);
    for (const auto& item : _elements) item->SelectedImage->getUiObject()->SetActive(item->CharacterId == id);
}

void TowerCharacterSelectPopupBehaviour::OnConfirmClicked() {
    if (!_selectedCharacter) return;
    TowerEventManager::current().selectCharacter(_selectedCharacter);
    OnCloseButtonClick();
    TowerScreenBehaviour::open(TowerScreenBehaviour::INFO_TAB);
}

// What his place is worth

std::vector<ItemDef> TowerRewardPopupBehaviour::getRewards() const {
    return getCore()->getLoadersManager()->getLeaderBoardsLoader()->getRewards(
        _openProperties["LeaderBoardId"].toInt(), _openProperties["Position"].toInt(),
        getCore()->getDataManager()->getLastRegion());
}

void TowerRewardPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    RewardsList->ShowRewards(getRewards(), *this, *getCore()->getLoadersManager());
    PositionText->setText(L::trans("GUI3767", {_openProperties["Position"].toText()}));
    _assetsWrapper->loadAssets();
}

void TowerRewardPopupBehaviour::OnCollectClicked() {
    if (std::exchange(_claimed, true)) return;
    if (TowerEventManager::current().isFinalRewardclaimed()) return OnCloseButtonClick();
    std::vector<ItemDef> rewards = getRewards();
    GetAbstractPopup()->clearRewardElements();
    for (GUIElement* element : RewardsList->GetElements()) GetAbstractPopup()->addRewardElement(element);
    GetAbstractPopup()->createRewardDrops(rewards);
    getCore()->getInventoryManager()->collectReward("TowerRewardPopupBehaviour", rewards);
    getCore()->getDataManager()->claimLedearboardReward(_openProperties["LeaderBoardId"].toInt(),
                                                        _openProperties["Position"].toInt());
    TowerEventManager::current().setFinalRewardClaimed();
    OnCloseButtonClick();
}
