#include "game/screens/templates/HostPopup.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/ScreenShape.h"
#include "host/wrapper/HostEngineWrapper.h"
#include "host/wrapper/RectTransform.h"
#include <exception>

static const Register<HostPopupHolder, AbstractPopupNew> holder("HostPopupHolder");
static const Register<HostPopupBehaviour, MurroBehaviour> behaviour("HostPopupBehaviour", [](auto& c) {
    c.method("OnCloseButtonClick", &HostPopupBehaviour::OnCloseButtonClick);
});

static constexpr double HALF_A_SECOND = 500;

std::map<std::string, Popups::WrapperFactory>& Popups::customWrapperFactories() {
    static std::map<std::string, WrapperFactory> factories;
    return factories;
}

// The behaviour

void HostPopupBehaviour::SetData(HostPopupHolder* holder, PopupAssetWrapper* assetWrapper,
                                 const Dynamic& openProperties) {
    _popupHolder = holder;
    _assetsWrapper = assetWrapper;
    _openProperties = openProperties;
}

void HostPopupBehaviour::Awake() {
    MurroBehaviour::Awake();
    getUiObject()->SetActive(false);
}

void HostPopupBehaviour::Show() {
    getUiObject()->SetActive(true);
    Update2PerSecond();
    RefreshNotch();
    if (getCore()) getCore()->getScreenShape()->onNotchChanged.add(bind(this, &HostPopupBehaviour::RefreshNotch));
}

void HostPopupBehaviour::Hide() {
    getUiObject()->SetActive(false);
    if (getCore()) getCore()->getScreenShape()->onNotchChanged.remove(bind(this, &HostPopupBehaviour::RefreshNotch));
}

BaseAssetsWrapper* HostPopupBehaviour::GetAssetWrapper() { return _assetsWrapper; }

void HostPopupBehaviour::OnCloseButtonClick() {
    if (_popupHolder) _popupHolder->close();
}

void HostPopupBehaviour::OnClose() {
    if (_popupHolder) _popupHolder->hideDialog();
}

// Its holder

void HostPopupHolder::CreateHostPopup(const std::string& popupId, const Dynamic& openProperties,
                                      const Callback<>& callback) {
    _popupId = popupId;
    _openProperties = openProperties;
    destroyTree();
    auto factory = Popups::customWrapperFactories().find(popupId);
    if (factory == Popups::customWrapperFactories().end()) return finishBehaviourInit(callback);
    _assetWrapper = factory->second(_core);
    _assetWrapper->initialize(bind(this, [this, callback] { finishBehaviourInit(callback); }));
}

void HostPopupHolder::finishBehaviourInit(const Callback<>& callback) {
    try {
        _tree = HostEngineWrapper::InstanteniatePrefab(_popupId);
        _hostPopupBehaviour = _tree->GetComponent<HostPopupBehaviour>();
    } catch (const std::exception& error) {
        MurroError::warning("HostPopupHolder.CreateHostPopup", error.what(), false);
    }
    if (!_hostPopupBehaviour) {
        MurroError::warning("HostPopupHolder.CreateHostPopup", _popupId + " can't be built", false);
        return hideDialog(); // the next try may succeed
    }
    _hostPopupBehaviour->getRectTransform()->SetGUIElementParent(_ui->getRoot());
    if (!_assetWrapper) _assetWrapper = getAssetWrapperInstance();
    _hostPopupBehaviour->SetData(this, _assetWrapper, _openProperties);
    callback();
}

void HostPopupHolder::showReady() {
    AbstractPopupNew::showReady();
    if (_hostPopupBehaviour) _hostPopupBehaviour->Show();
}

void HostPopupHolder::update_protected(double deltaMs) {
    if (!_hostPopupBehaviour || (_delta += deltaMs) < HALF_A_SECOND) return;
    _delta -= HALF_A_SECOND;
    _hostPopupBehaviour->Update2PerSecond();
}

void HostPopupHolder::onClose() {
    if (_hostPopupBehaviour) _hostPopupBehaviour->OnClose();
}

void HostPopupHolder::hide() {
    destroyTree();
    AbstractPopupNew::hide();
}

void HostPopupHolder::destroyTree() {
    if (_hostPopupBehaviour) _hostPopupBehaviour->Hide();
    if (_tree) HostEngineWrapper::Destroy(_tree);
    _tree = nullptr;
    _hostPopupBehaviour = nullptr;
}

void HostPopupHolder::onDispose() {
    destroyTree();
    AbstractPopupNew::onDispose();
}
