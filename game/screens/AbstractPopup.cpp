#include "game/screens/AbstractPopup.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/Screen.h"
#include "client/log/MurroError.h"
#include "engine/Engine.h"
#include "engine/components/GCamera.h"
#include "engine/context/IGContext.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GFocusManager.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/screens/Curtain.h"
#include "game/screens/MouseLock.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/rewards/RewardStage.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/text/GUITextLabel.h"
#include <algorithm>
#include <cmath>
#include <numbers>

static const Register<AbstractPopup, GComponent> popup("AbstractPopup", [](auto& c) {
    c.template members<&AbstractPopup::backMouseUp_handler, &AbstractPopup::buttonPushed_handler,
                       &AbstractPopup::buttonRestored_handler>();
});
static const Register<AbstractPopupNew, AbstractPopup> popupNew("AbstractPopupNew");

namespace {
constexpr double INPUT_DELAY = 1, ZOOM_DELAY = 0.01; // seconds
constexpr double ZOOM_MARGIN = 100, LARGEST_ZOOM = 1.5;
constexpr double FADE = 0.12, OVERSHOOT = 0.04; // seconds, and of its size

/// While a popup fades in it is a little larger than it stays.
class PopupView : public GUI {
public:
    void render(GCamera& camera, bool useMatrix) override {
        double larger = OVERSHOOT * std::sin(getNode()->getWorldAlpha() * std::numbers::pi);
        IGContext* context = Engine::instance().getContext();
        if (!context || larger < 0.001) return GUI::render(camera, useMatrix);
        GCamera nearer = camera;
        nearer.scaleX *= 1 + larger;
        nearer.scaleY *= 1 + larger;
        context->setCamera(nearer);
        GUI::render(nearer, useMatrix);
        context->setCamera(camera);
    }
};
const Register<PopupView, GUI> view("PopupView");
} // namespace

/// The view and its dark background fill the window, whatever shape that has now.
static void coverScreen(const IMurroCameraController* camera, GUI& ui, GUIElement* content) {
    if (!camera) return;
    const GViewport& view = camera->getViewport();
    ui.setBounds(view.getVisibleBounds());
    if (!content || content->getName() != "black_screen") return;
    content->setPreferredWidth(view.getVisibleWidth());
    content->setAnchorX(view.screenLeft);
}

// Set-up

void AbstractPopup::setup(Core* core, const Dynamic& dialogData) {
    _core = core;
    _data = dialogData;
    _name = Class::of(*this).getName();
    _textLabelContainer = make<TextLabelContainer>();
    if (PopupManager* popups = core ? core->getPopupManager() : nullptr)
        for (AbstractPopup* visible : popups->getVisiblePopups())
            _isOverNewer |= dynamic_cast<AbstractPopupNew*>(visible) && !visible->keepOnTop;
    GNode* node = getNode();
    if (IMurroCameraController* camera = getPopupCamera()) node->setCameraGroup(camera->getContextCamera().mask);
    node->setActive(false);
    node->setMouseEnabled(true);
    _ui = GNode::createWithComponent<PopupView>("popup");
    _ui->getNode()->setMouseEnabled(true);
    node->addChild(_ui->getNode());
    coverScreen(getUICamera(), *_ui, nullptr);
}

IMurroCameraController* AbstractPopup::getPopupCamera() const {
    return !_core ? nullptr : _isOverNewer ? _core->getPopupCameraTop() : _core->getPopupCamera();
}
IMurroCameraController* AbstractPopup::getUICamera() const { return _core ? _core->getUiCamera() : nullptr; }
IMurroCameraController* AbstractPopupNew::getPopupCamera() const {
    return _core ? _core->getPopupCameraNew() : nullptr;
}
IMurroCameraController* AbstractPopupNew::getUICamera() const { return _core ? _core->getUiCameraNew() : nullptr; }
Ref<PopupAssetWrapper> AbstractPopup::getAssetWrapperInstance() { return make<PopupAssetWrapper>(_core.get()); }

// Showing: first its pictures, then its content, then it comes into sight

void AbstractPopup::show() {
    if (!_assetWrapper) _assetWrapper = getAssetWrapperInstance();
    if (_assetWrapper->isInitialized()) assetWrapperInitialized();
    else if (_assetWrapper->isInitializationInProgress())
        _assetWrapper->addOnInitializeCallback(bind(this, &AbstractPopup::assetWrapperInitialized));
    else _assetWrapper->initialize(bind(this, &AbstractPopup::assetWrapperInitialized));
}

void AbstractPopup::assetWrapperInitialized() {
    if (_hidden) return;
    if (std::string id = getViewResourceId(); !id.empty()) {
        _prototypeInstance = _assetWrapper->getViewInstance(id);
        _prototypeInstance->setController(this);
        _ui->getRoot()->addChild(_prototypeInstance);
        setAlpha(_alpha);
    }
    coverScreen(getUICamera(), *_ui, _prototypeInstance); // the window may have changed while it waited
    show_protected();
}

void AbstractPopup::show_protected() {
    if (_inputDelay && _core) {
        _mouseDisabled = true;
        _core->getCurtain()->disableMouse(MouseLock::POPUP_LOCK);
        _showTimer = GTween::delay(INPUT_DELAY, bind(this, &AbstractPopup::releaseInput));
    }
    _refreshZoomTimer = GTween::delay(ZOOM_DELAY, bind(this, &AbstractPopup::callRefreshAutoZoom));
    if (isSoundEnabled() && _core && _core->getSoundManager())
        _core->getSoundManager()->playSound(SoundManager::SND_POPUP);
}

void AbstractPopup::releaseInput() {
    if (std::exchange(_mouseDisabled, false) && _core) _core->getCurtain()->enableMouse(MouseLock::POPUP_LOCK);
}

void AbstractPopup::callRefreshAutoZoom() {
    refreshAutoZoom();
    showReady();
}

void AbstractPopup::showReady() {
    getNode()->setActive(true);
    if (isFadedIn()) {
        getNode()->setAlpha(0);
        addTween(GTween::create(getNode(), FADE)->to("alpha", 1));
    }
    if (_core) _core->rest();
}

void AbstractPopup::update(double deltaMs) {
    if (!isDisposed()) update_protected(deltaMs);
}

void AbstractPopup::setAlpha(double value) {
    _alpha = value;
    if (_prototypeInstance) _prototypeInstance->setAlpha(value);
}

// Closing

void AbstractPopup::hide() {
    _hidden = true;
    for (const Ref<Debt>& debt : std::exchange(_debts, {})) debt->pay();
    hideTextInputs();
    for (const WeakRef<GTweenStep>& tween : std::exchange(_tweens, {})) GameHelper::disposeTween(tween);
    GameHelper::disposeTween(_showTimer);
    releaseInput();
    GameHelper::disposeTween(_refreshZoomTimer);
    if (GNode* node = getNode()) node->setActive(false);
}

void AbstractPopup::hideDialog() {
    if (manager) manager->hideDialog(this);
    else MurroError::warning("AbstractPopup.hideDialog", "cant hide " + getName());
}

void AbstractPopup::close() {
    if (canClose()) onClose();
}

void AbstractPopup::back() {
    if (canClose() && !goBack()) onClose();
}

/// The tap that puts the keyboard away leaves the form with all that he wrote; the next one closes it.
void AbstractPopup::backMouseUp_handler(const GMouseInput&) {
    if (closesBeside() && !GFocusManager::isTakenByTouch()) close();
}

void AbstractPopup::onDispose() {
    if (!std::exchange(_ended, true)) dispose_protected();
    GComponent::onDispose();
}

void AbstractPopup::dispose_protected() {
    releaseInput();
    for (const Ref<ButtonBase>& button : std::exchange(_buttons, {})) button->dispose();
    if (_textLabelContainer) _textLabelContainer->dispose();
}

// Zoom

void AbstractPopup::setAutoZoom() { _isAutoZoom = true; }

int AbstractPopup::getPopupBodyHeight() const {
    GUIElement* body = getElement("popup_body");
    return body ? roundHalfUp(body->getPreferredHeight()) : 0;
}

/// The camera grows for the one that may grow least of all that it shows, so none below gets larger than it was.
void AbstractPopup::refreshAutoZoom() {
    IMurroCameraController *camera = getPopupCamera(), *uiCamera = getUICamera();
    if (!camera || !uiCamera) return;
    if (_ui) coverScreen(uiCamera, *_ui, _prototypeInstance);
    double zoom = uiCamera->getZoom();
    camera->setZoomForce(zoom);
    if (!_isAutoZoom || !ScreenShape::MOBILE_SCREEN) return;
    if (!getElement("popup_body"))
        return MurroError::info("Autozoom enabled, but popup_body element not found: " + getViewResourceId());
    auto growth = [zoom](const AbstractPopup& popup) {
        GUIElement* body = popup._isAutoZoom ? popup.getElement("popup_body") : nullptr;
        double width = body ? body->getPreferredWidth() : 0, height = body ? popup.getPopupBodyHeight() : 0;
        if (width <= 0 || height <= 0) return 1.0;
        return std::min({LARGEST_ZOOM, (Screen::screenWidth / zoom - ZOOM_MARGIN) / width,
                         (Screen::screenHeight / zoom - ZOOM_MARGIN) / height});
    };
    double larger = growth(*this);
    if (manager)
        for (const AbstractPopup* popup : manager->getVisiblePopups())
            if (popup->_prototypeInstance && popup->getPopupCamera() == camera)
                larger = std::min(larger, growth(*popup));
    if (larger > 1) camera->setZoomForce(larger * zoom);
}

// Content

GUIElement* AbstractPopup::getElement(const std::string& name) const {
    return _prototypeInstance ? _prototypeInstance->getChildByName(name, true) : nullptr;
}
void AbstractPopup::setText(const std::string& elementName, const std::string& text) {
    GameHelper::setTextModel(getElement(elementName), text);
}
void AbstractPopup::showPicture(const std::string& elementName, const std::string& asset, double width,
                                const std::string& folder) {
    if (!asset.empty())
        AssetSkin::show(getElement(elementName), _assetWrapper->createAsset(asset, false, folder), width);
}
GUITextLabel* AbstractPopup::addTextLabel(const Ref<GUITextLabel>& label) {
    return _textLabelContainer->addTextLabel(label);
}
GUITextLabel* AbstractPopup::getTextLabel(const GUIElement* element) const {
    return _textLabelContainer->getTextLabel(element);
}

void AbstractPopup::own(const Ref<ButtonBase>& button) {
    if (button && std::none_of(_buttons.begin(), _buttons.end(),
                               [&](const Ref<ButtonBase>& held) { return held.get() == button.get(); }))
        _buttons.push_back(button);
}

GTweenStep* AbstractPopup::addTween(GTweenStep* tween) {
    _tweens.push_back(tween);
    return tween;
}

void AbstractPopup::buttonPushed_handler(const GMouseInput& input) {
    if (auto* element = dynamic_cast<GUIElement*>(input.target.get())) pushButton(element);
}

void AbstractPopup::buttonRestored_handler(const GMouseInput&) { restorePushedButton(); }

void AbstractPopup::pushButton(GUIElement* element) {
    element->setAnchorY(element->getAnchorY() - 7);
    showSkin(element, '2');
    _pushedButton = element;
}

void AbstractPopup::restorePushedButton() {
    if (!_pushedButton) return;
    _pushedButton->setAnchorY(_pushedButton->getAnchorY() + 7);
    showSkin(_pushedButton, '1');
    _pushedButton = nullptr;
}

/// Buttons have a skin for each look; their ids differ in the last character.
void AbstractPopup::showSkin(GUIElement* element, char lastCharacter) {
    GUISkin* skin = element->getSkin();
    if (!skin) return;
    std::string id = skin->getOrigin() ? skin->getOrigin()->getId() : skin->getId();
    if (id.empty()) return;
    id.back() = lastCharacter;
    element->setSkin(GUISkinManager::getSkin(id));
}

// Rewards

Debt* AbstractPopup::owe(std::vector<ItemDef> rewards, const Debt::Credit& credit) {
    _debts.push_back(_core->getOwedRewards()->owe(std::move(rewards), credit));
    return _debts.back();
}

void AbstractPopup::addRewardElement(GUIElement* element) { _rewardElem.push_back(element); }
void AbstractPopup::clearRewardElements() { _rewardElem.clear(); }

void AbstractPopup::createRewardDrops(const std::vector<ItemDef>& rewards, GUIElement* target, double dropOffsetX,
                                      double dropOffsetY) {
    if (!_core || !_core->getLoadersManager() || !_assetWrapper) return;
    size_t next = 0;
    for (const ItemDef& reward : rewards) {
        if (!RewardStage::isSeen(reward, *_core->getLoadersManager())) continue;
        if (next >= _rewardElem.size()) {
            std::string list;
            for (const ItemDef& each : rewards)
                list += (list.empty() ? "" : ",") + formatNumber(each.object_id) + "(" + each.type + ")";
            MurroError::warning("createRewardDrops", "offsetIndex == _rewardElem.length : " + list, false);
            continue;
        }
        std::string name =
            _core->getLoadersManager()->getObjectMobileAsset(reward.object_id, reward.type, "AbstractPopup");
        if (name.empty()) continue;
        GUIElement* element = _rewardElem[next++];
        if (!element) continue;
        if (GUIElement* image = element->getChildByName("rewardImage", true)) element = image;
        double x = element->getWorldLeft() + element->getFinalWidth() / 2 + dropOffsetX,
               y = element->getWorldTop() + dropOffsetY;
        ImageAsset* asset = _assetWrapper->createAsset(
            name, GameHelper::showSmallAssetForDrop(reward),
            reward.type == ItemType::MURRO_SKIN ? "graphics/gui/murro_skin/" : "graphics/all/", false);
        if (!asset || !std::isfinite(x)) continue;
        if (IMurroCameraController* camera = getPopupCamera()) { // from here on in pixels from the screen's middle
            x = (x - camera->getNode()->getWorldX()) * camera->getZoom();
            y = (y - camera->getNode()->getWorldY()) * camera->getZoom();
        }
        if (asset->isLoaded()) {
            dropLoaded(asset, reward, x, y, target);
            continue;
        }
        WeakRef<GUIElement> aim = target;
        // Most popups close with the claim, before the picture is there.
        asset->onLoaded.addOnce(bind(_core.get(), [=, popup = Ref<AbstractPopup>(this)](Asset* loaded) {
            popup->dropLoaded(loaded, reward, x, y, aim);
        }));
        asset->load();
    }
}

void AbstractPopup::dropLoaded(Asset* asset, const ItemDef& reward, double x, double y, GUIElement* target) {
    auto* image = dynamic_cast<ImageAsset*>(asset);
    if (!image || !image->getTexture() || !_core) return;
    double scale = reward.type == ItemType::MURRO_SKIN ? 0.5 : reward.type == ItemType::ADDON_BUILDING ? 1 : 2;
    bool inMenu = false;
    if (!target && !_forceNullTarget && _core->getScreenManager()) {
        target = _core->getScreenManager()->getDecalTargetElement(reward.type, reward.object_id);
        inMenu = target && (DecalContainer::decalTargetIsInTopMenu(reward.type, reward.object_id) ||
                            DecalContainer::decalTargetIsInBottomMenu(reward.type, reward.object_id));
    }
    DecalContainer* layer = _useHDDecalManager ? _core->getDecalManagerPopupHD() : _core->getDecalManagerPopup();
    if (inMenu && !_forcePopupDecalManager) layer = _core->getDecalManagerUIHD();
    if (!layer) return;
    // Popups, menus and their layers lie under different cameras.
    IMurroCameraController* camera = _core->getPopupCamera();
    if (layer == _core->getDecalManagerPopupHD()) camera = _core->getPopupCameraNew();
    if (layer == _core->getDecalManagerUIHD()) camera = _core->getUiCameraNew();
    if (camera) {
        x = x / camera->getZoom() + camera->getNode()->getWorldX();
        y = y / camera->getZoom() + camera->getNode()->getWorldY();
    }
    layer->createDropsEnd(layer->createStaticDrops(image->getTexture(), x, y, scale, scale), reward, scale, scale,
                          image->getTexture(), target);
}

void AbstractPopup::firework(GUIElement* element, const std::string& textureId, int density, double radius) {
    DecalContainer* layer = _core ? _core->getDecalManagerPopup() : nullptr;
    if (!getElement("popup_body")) return MurroError::warning("AbstractPopup.createFireworkDecal", getName());
    if (!layer || !element) return;
    int x = truncToInt(element->getWorldLeft() + element->getFinalWidth() / 2),
        y = truncToInt(element->getWorldTop() + element->getFinalHeight() / 2);
    for (int k = 1; k <= density; ++k) {
        double angle = k * 2 * std::numbers::pi / density;
        layer->createFireworkDecal(GTextureManager::getTexture(textureId), x, y,
                                   truncToInt(std::cos(angle) * radius + x), truncToInt(std::sin(angle) * radius + y));
    }
}
