#include "game/seasons/tower/TowerTabBehaviour.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "base/Register.h"
#include "client/timers/TimeUtils.h"
#include "client/utils/ObjectsPool.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/spine/GSpine.h"
#include "engine/spine/GUISpineSkinScalable.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TowersLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/media/assets/QVTextureHelper.h"
#include "game/media/spines/SpineExtended.h"
#include "game/seasons/tower/TowerEventManager.h"
#include "game/seasons/tower/TowerScreenBehaviour.h"
#include "game/world/hero/CharacterSpineAnimation.h"
#include "host/services/INativeStage.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/ScrollView.h"
#include "host/wrapper/Text.h"
#include <algorithm>
#include <map>

using L = LocalizationManager;

static const Register<TowerShieldBehaviour, UIBehaviour> shield("TowerShieldBehaviour", [](auto& c) {
    c.template members<&TowerShieldBehaviour::CrownImage, &TowerShieldBehaviour::Tip, &TowerShieldBehaviour::TipText>();
});
static const Register<TowerScrollItemElement, UIBehaviour> item("TowerScrollItemElement", [](auto& c) {
    using T = TowerScrollItemElement;
    c.template members<&T::Shields, &T::OrderText, &T::UnlockText, &T::Lock, &T::UnlockTip, &T::CheckImage,
                       &T::LedderImage, &T::CharacterContainer, &T::DoorSpineContainer, &T::GoButton, &T::GoBlueButton,
                       &T::CloudImage1, &T::CloudImage2, &T::OnGoClicked, &T::OnLockedTipClicked,
                       &T::OnShield1ClickedHandler, &T::OnShield2ClickedHandler, &T::OnShield3ClickedHandler>();
});
static const Register<TowerTabBehaviour, TabBehaviour> tab("TowerTabBehaviour", [](auto& c) {
    using T = TowerTabBehaviour;
    c.template members<&T::Scroll, &T::FloorPrefab, &T::EndedPanel, &T::EndedText>();
});

static constexpr double CHARACTER_SCALE = 1.5;
// A floor

void TowerScrollItemElement::SetData(const TowerFloorScrollData& data, bool locked, bool current,
                                     TowerTabBehaviour& tab) {
    static constexpr const char* TIPS[] = {"GUI3737", "GUI3753", "GUI3735"};
    _tab = &tab;
    _locationId = data.locationId;
    _order = data.order;
    _locked = locked;
    OrderText->setText(std::to_string(_order));
    UnlockText->setText(L::trans("GUI3754"));
    UnlockTip->getUiObject()->SetActive(false);
    for (size_t i = 0; i < Shields.size(); ++i) {
        Shields[i]->CrownImage->getUiObject()->SetActive(
            TowerEventManager::current().hasCrownOnFloor(_order, int(i) + 1));
        Shields[i]->TipText->setText(L::trans(TIPS[i]));
        Shields[i]->Tip->getUiObject()->SetActive(false);
    }
    bool complete = TowerEventManager::current().isFloorCompleted(_order),
         open = !locked && !complete && !TowerEventManager::current().isFinished();
    Lock->getUiObject()->SetActive(locked && !complete);
    GoButton->getUiObject()->SetActive(open && current);
    GoBlueButton->getUiObject()->SetActive(open && !current);
    for (wrapper::Button* button : {GoButton.get(), GoBlueButton.get()}) button->Text->setText(L::trans("GUI3562"));
    CheckImage->getUiObject()->SetActive(complete);
    LedderImage->getUiObject()->SetActive(!locked && !current);
    showClouds();
}

/// Each hangs before about one floor in five, from the third on. A floor keeps its own until the game ends.
void TowerScrollItemElement::showClouds() {
    struct Cloud {
        bool isShown;
        double alpha, scale, x, y;
    };
    struct Place {
        double x, y, width, height;
    };
    constexpr int FIRST = 3, ONE_IN = 5;
    static std::map<std::pair<int, int>, Cloud> clouds; // by floor and number
    static std::map<int, Place> places; // as the template has them
    int number = 0;
    for (Image* image : {CloudImage1.get(), CloudImage2.get()}) {
        if (!image) continue;
        RectTransform& rect = *image->getRectTransform();
        const Place& place = places
                                 .try_emplace(++number, Place{rect.getAnchoredPositionX(), rect.getAnchoredPositionY(),
                                                              rect.getSizeDeltaX(), rect.getSizeDeltaY()})
                                 .first->second;
        auto [known, isNew] = clouds.try_emplace({_order, number});
        Cloud& cloud = known->second;
        if (isNew)
            cloud = {_order >= FIRST && int(Random::next() * ONE_IN) == 1, 0.5 + 0.5 * Random::next(),
                     0.5 + 0.5 * Random::next(), 600 * Random::next() - 400, 100 * Random::next() - 50};
        setShown(image, cloud.isShown);
        image->setA(cloud.alpha);
        rect.setSizeDeltaX(place.width * cloud.scale), rect.setSizeDeltaY(place.height * cloud.scale);
        rect.setAnchoredPositionX(place.x + cloud.x), rect.setAnchoredPositionY(place.y + cloud.y);
    }
}

void TowerScrollItemElement::OnGoClicked() {
    if (_tab) _tab->goToFloor(_locationId);
}

void TowerScrollItemElement::OnLockedTipClicked() {
    if (_tab) _tab->showTip(UnlockTip);
}

void TowerScrollItemElement::shieldClicked(size_t index) {
    if (_locked) return OnLockedTipClicked();
    if (_tab && !TowerEventManager::current().isFloorCompleted(_order)) _tab->showTip(Shields[index]->Tip);
}

// All of them

void TowerTabBehaviour::Start() {
    TabBehaviour::Start();
    _itemsPool = make<ObjectsPool>();
    Scroll->SetUiCamera(getCore()->getUiCameraNew());
    Scroll->SetPoolMode();
    createCharacter();
    createDoor();
    auto& screen = *static_cast<TowerScreenBehaviour*>(ParentBehaviour.get());
    screen.PlayingUnlockAnimation = _showPrevState = TowerEventManager::current().getAndResetScrollToUnlocked();
    createFloors();
    EndedText->setText(L::transToUpperCase("GUI3647"));
    EndedPanel->getUiObject()->SetActive(false);
    Scroll->WhenSized(bind(this, &TowerTabBehaviour::showFirstFloor));
}

void TowerTabBehaviour::createFloors() {
    LoadersManager& tables = *getCore()->getLoadersManager();
    int highest = tables.getTowersLoader()->getHighestFloorLevel(TowerEventManager::current().getTowerId()), height = 0;
    for (int location : tables.getLocationLoader()->getLocationsByTowerId(TowerEventManager::current().getTowerId())) {
        int floor = tables.getLocationLoader()->getTowerFloor(location);
        if (floor > highest) continue;
        auto data = make<TowerFloorScrollData>();
        data->locationId = location;
        data->order = floor;
        _floors.push_back(data);
        if (height) continue;
        auto* first = static_cast<TowerScrollItemElement*>(CreateElement(*data));
        height = roundHalfUp(first->getRectTransform()->getSizeDeltaY());
        Scroll->RemoveItem(first->GetGUIElement());
        first->getUiObject()->SetActive(false);
        _itemsPool->addToPool("", Ref<Object>(static_cast<Object*>(first)), false);
    }
    Scroll->InvalidateCallback()->add(bind(this, &TowerTabBehaviour::InvalidateItems));
    Scroll->SetItemSizes(std::vector<int>(_floors.size(), height));
}

int TowerTabBehaviour::indexOf(int floor) const {
    auto found = std::ranges::find_if(_floors, [floor](const auto& data) { return data->order == floor; });
    return found == _floors.end() ? int(_floors.size()) - 1 : int(found - _floors.begin());
}

/// The floor below the one that he has come to stands at the lower edge.
void TowerTabBehaviour::showFirstFloor() {
    constexpr int AT_LOWER_EDGE = 2;
    constexpr double SCROLL = 0.75, WAIT = 0.25;
    int reached = TowerEventManager::current().getMaxUnlockedFloor();
    auto& screen = *static_cast<TowerScreenBehaviour*>(ParentBehaviour.get());
    Scroll->SetToIndex(indexOf(std::max(1, reached - (screen.PlayingUnlockAnimation ? 2 : 1))), AT_LOWER_EDGE);
    if (!screen.PlayingUnlockAnimation) return;
    Scroll->SetInteractable(false);
    if (reached >= 3) Scroll->ScrollToIndex(indexOf(reached - 1), AT_LOWER_EDGE);
    GTween::delay(reached >= 3 ? SCROLL : WAIT, bind(this, &TowerTabBehaviour::openDoor));
}

void TowerTabBehaviour::openDoor() {
    constexpr double OPENS = 1;
    if (auto* floor = dynamic_cast<TowerScrollItemElement*>(
            _floors[size_t(indexOf(TowerEventManager::current().getMaxUnlockedFloor()))]->Element.get())) {
        floor->DoorSpineContainer->GetGUIElement()->setSkin(_doorSpineSkin);
        _doorSpine->setAnimation(0, "open", false);
    }
    GTween::delay(OPENS, bind(this, &TowerTabBehaviour::showNewFloor));
}

void TowerTabBehaviour::showNewFloor() {
    static_cast<TowerScreenBehaviour*>(ParentBehaviour.get())->PlayingUnlockAnimation = _showPrevState = false;
    Scroll->SetInteractable(true);
    Scroll->IvalidateScrollItems();
}

void TowerTabBehaviour::createCharacter() {
    _characterSpine = make<CharacterSpineAnimation>();
    _characterSpine->setAllowedSpecialAnimations(false);
    _characterSpine->setAllowedTiredAnimations(false);
    _characterSpine->setAllowedFastAnimations(false);
    _characterSpine->onRefreshed.add(bind(this, [this] {
        Ref<GUISpineSkinScalable> figure =
            make<GUISpineSkinScalable>("towerCharacter", _characterSpine->getSpineExtended()->getSpine()->getSpine());
        figure->scaleX = figure->scaleY = CHARACTER_SCALE;
        _characterSpineSkin = figure;
        Scroll->IvalidateScrollItems();
    }));
    int skin = TowerEventManager::current().getCharacterId();
    _characterLoader = make<CharacterSpineAnimationLoader>(skin, getCore(), bind(this, [this, skin] {
                                                               _characterSpine->setForcedSkinId(skin);
                                                               _characterSpine->setup(getCore(), nullptr);
                                                           }));
}

void TowerTabBehaviour::createDoor() {
    const std::string path = "assets/spines/tower_dvere";
    EmbeddedData* files = EmbeddedData::instance();
    _doorSpine = make<GSpine>(files->getAsString(path + ".atlas"), QVTextureHelper::getTexture(path + ".png"));
    _doorSpine->addSkeleton("default", files->getAsString(path + ".json"));
    _doorSpine->setActiveSkeleton("default");
    _doorSpineSkin = make<GUISpineSkinScalable>("", _doorSpine);
}

// The list

void TowerTabBehaviour::InvalidateItems(int dataIndex, bool hide, int anchor) {
    ScrollPoolHelper::InvalidateItems(_floors, dataIndex, *Scroll, *_itemsPool, *this, hide, anchor);
}
Component* TowerTabBehaviour::CreateElement(ScrollData&) {
    return FloorPrefab->InstantiatePrefab(Scroll->content)->GetComponent<TowerScrollItemElement>();
}

void TowerTabBehaviour::InvalidateElement(ScrollData& data, Component* element) {
    auto& floor = static_cast<TowerFloorScrollData&>(data);
    auto& item = *static_cast<TowerScrollItemElement*>(element);
    int reached = TowerEventManager::current().getMaxUnlockedFloor() - (_showPrevState ? 1 : 0);
    item.SetData(floor, floor.order > reached, floor.order == reached, *this);
    bool isHere = floor.order == reached && !TowerEventManager::current().isFloorCompleted(floor.order);
    item.CharacterContainer->GetGUIElement()->setSkin(isHere ? _characterSpineSkin : nullptr);
    if (!_showPrevState) item.DoorSpineContainer->GetGUIElement()->setSkin(nullptr);
}

void TowerTabBehaviour::OnReturnToPool(Component* element) {
    auto& item = *static_cast<TowerScrollItemElement*>(element);
    for (RectTransform* holder : {item.CharacterContainer.get(), item.DoorSpineContainer.get()})
        holder->GetGUIElement()->setSkin(nullptr);
}

void TowerTabBehaviour::goToFloor(int locationId) {
    if (!static_cast<TowerScreenBehaviour*>(ParentBehaviour.get())->IsTabInteractable() ||
        TowerEventManager::current().isFinished())
        return;
    getCore()->showScreen(ScreenType::MINE, Dynamic::object({{"mineId", locationId}}));
}

// Tips

void TowerTabBehaviour::showTip(RectTransform* tip) {
    if (_tip) return;
    _tip = tip;
    tip->getUiObject()->SetActive(true);
    TimeUtils::onNextFrame(bind(this, [this] {
        NativeStageWrapper::instance()->onMouseDown.addOnce(bind(this, &TowerTabBehaviour::hideTip));
    }));
}

void TowerTabBehaviour::hideTip(const GMouseInput&) {
    if (_tip) _tip->getUiObject()->SetActive(false);
    _tip = nullptr;
}

bool TowerTabBehaviour::closePanel() {
    bool isOpen = bool(_tip);
    hideTip({});
    return isOpen;
}

// Its end

void TowerTabBehaviour::Update2PerSecond() {
    if (_isSale || !TowerEventManager::current().isSale() || !_itemsPool) return;
    _isSale = true;
    EndedPanel->getUiObject()->SetActive(true);
    Scroll->IvalidateScrollItems();
}

void TowerTabBehaviour::OnParentClosed() {
    for (const Ref<TowerFloorScrollData>& floor : _floors)
        if (floor->Element) OnReturnToPool(floor->Element);
    _characterSpine = nullptr;
}
