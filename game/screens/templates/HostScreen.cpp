#include "game/screens/templates/HostScreen.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/ScreenShape.h"
#include "host/wrapper/HostEngineWrapper.h"
#include "host/wrapper/RectTransform.h"
#include <exception>

static const Register<HostScreenHolder, AbstractScreen> holder("HostScreenHolder");
static const Register<HostScreenBehaviour, MurroBehaviour> behaviour("HostScreenBehaviour", [](auto& c) {
    c.property("SafeArea", &HostScreenBehaviour::SafeArea);
    c.property("Centered", &HostScreenBehaviour::Centered);
});

static constexpr double HALF_A_SECOND = 500, NOTCH = 90;

const std::vector<Screens>& Screens::all() {
    static const std::vector<Screens> screens = {
        {ScreenType::TOWER_SCREEN, "TowerScreenPrefab", "TowerScreenBehaviour"},
        {ScreenType::STORYPASS_SCREEN, "StoryPassScreenPrefab", "StoryPassScreenBehaviour"},
        {ScreenType::EVENT_PASS, "StoryPassScreenPrefab", "StoryPassScreenBehaviour"},
        {ScreenType::CRAFTING_EVENT_SCREEN, "CraftingEventScreenPrefab", "CraftingEventScreen"},
        {ScreenType::COOKING_EVENT_SCREEN, "CookingEventScreenPrefab", "CookingEventScreen"},
        {ScreenType::BUILDER_EVENT_SCREEN, "BuilderEventScreenPrefab", "BuilderEventScreenBehaviour"}};
    return screens;
}

const Screens* Screens::find(const std::string& type) {
    for (const Screens& screen : all())
        if (screen.Type == type) return &screen;
    return nullptr;
}

// The behaviour

void HostScreenBehaviour::SetData(HostScreenHolder* screenHolder, ScreenAssetWrapper* assetWrapper,
                                  const Dynamic& data) {
    _screenHolder = screenHolder;
    _assetsWrapper = assetWrapper;
    _openProperties = data;
}

void HostScreenBehaviour::Awake() {
    MurroBehaviour::Awake();
    getUiObject()->SetActive(false);
}

void HostScreenBehaviour::Show() {
    getUiObject()->SetActive(true);
    RefreshNotch();
    if (getCore()) getCore()->getScreenShape()->onNotchChanged.add(bind(this, &HostScreenBehaviour::RefreshNotch));
    Update2PerSecond();
}

void HostScreenBehaviour::Hide() {
    getUiObject()->SetActive(false);
    if (getCore()) getCore()->getScreenShape()->onNotchChanged.remove(bind(this, &HostScreenBehaviour::RefreshNotch));
}

void HostScreenBehaviour::RefreshNotch() {
    if (!SafeArea || !getCore()) return;
    keepOffNotch(*getCore(), *SafeArea);
    double shift = -(SafeArea->getOffsetMinX() + SafeArea->getOffsetMaxX()) / 2;
    for (RectTransform* part : Centered) part->setOffsetMinX(shift), part->setOffsetMaxX(shift);
}

void keepOffNotch(Core& core, RectTransform& safeArea) {
    safeArea.setOffsetMinX(core.getScreenShape()->hasNotch() ? NOTCH : 0);
    safeArea.setOffsetMaxX(core.getScreenShape()->hasRightNotch() ? -NOTCH : 0);
}

BaseAssetsWrapper* HostScreenBehaviour::GetAssetWrapper() { return _assetsWrapper; }
Ref<ScreenAssetWrapper> HostScreenBehaviour::GetAssetWrapperInstance() { return make<ScreenAssetWrapper>(getCore()); }
bool HostScreenBehaviour::HandleSystemBackButton() { return getCore() && getCore()->back(); }

// Its holder

IMurroCameraController* HostScreenHolder::getCamera() const { return _core ? _core->getUiCameraNew() : nullptr; }
Ref<ScreenAssetWrapper> HostScreenHolder::getAssetWrapperInstance() {
    return _hostScreenBehaviour ? _hostScreenBehaviour->GetAssetWrapperInstance()
                                : make<ScreenAssetWrapper>(_core.get());
}
std::string HostScreenHolder::getTopTitle() const {
    return _hostScreenBehaviour ? _hostScreenBehaviour->GetTopTitle() : "";
}
bool HostScreenHolder::handleSystemBackButton() {
    return _hostScreenBehaviour && _hostScreenBehaviour->HandleSystemBackButton();
}
void HostScreenHolder::initBeforeFirstShow_custom() { setupUI(); }

void HostScreenHolder::build() {
    const Screens* record = Screens::find(screenId);
    if (!record) return MurroError::warning("HostScreenHolder.show", screenId + " has no template");
    try {
        _tree = HostEngineWrapper::InstanteniatePrefab(record->Id);
        _hostScreenBehaviour = _tree->GetComponent<HostScreenBehaviour>();
        if (!_hostScreenBehaviour)
            MurroError::error("HostScreenHolder.show", record->Id + " has no behaviour of a screen");
    } catch (const std::exception& error) {
        MurroError::error("HostScreenHolder.show", error.what());
    }
}

void HostScreenHolder::show(const Dynamic& data, const Done& callback) {
    if (!_hostScreenBehaviour) build();
    AbstractScreen::show(data, {});
    callback(this); // the template appears when its pictures are there
}

void HostScreenHolder::showStart() {
    if (_hostScreenBehaviour) {
        _hostScreenBehaviour->getRectTransform()->SetGUIElementParent(_ui->getRoot());
        _hostScreenBehaviour->SetData(this, _assetWrapper, _data);
    }
    if (_core) _core->setTitle(getTopTitle());
    showEnd();
}

void HostScreenHolder::showEnd() {
    AbstractScreen::showEnd();
    if (_hostScreenBehaviour) _hostScreenBehaviour->Show();
}

void HostScreenHolder::hide(const Done& callback) {
    disposeBehaviourAndAssets();
    AbstractScreen::hide(callback);
}

void HostScreenHolder::disposeBehaviourAndAssets() {
    if (_hostScreenBehaviour) _hostScreenBehaviour->Hide();
    if (_tree) HostEngineWrapper::Destroy(_tree);
    _tree = nullptr;
    _hostScreenBehaviour = nullptr;
    if (_assetWrapper) _assetWrapper->dispose();
    _assetWrapper = nullptr;
}

void HostScreenHolder::update_protected(double delta) {
    if (_wasError || !_hostScreenBehaviour || (_delta += delta) < HALF_A_SECOND) return;
    _delta -= HALF_A_SECOND;
    _hostScreenBehaviour->Update2PerSecond();
}

void HostScreenHolder::onDispose() {
    disposeBehaviourAndAssets();
    AbstractScreen::onDispose();
}
