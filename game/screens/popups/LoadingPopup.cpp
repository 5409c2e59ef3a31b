#include "game/screens/popups/LoadingPopup.h"
#include "base/Register.h"
#include "engine/components/GSprite.h"
#include "engine/gui/GUIElement.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/screens/Curtain.h"
#include "game/screens/MouseLock.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "gui/cameras/IMurroCameraController.h"

static const Register<LoadingPopup, AbstractPopup> registered("LoadingPopup");

static WeakRef<LoadingPopup> latest;
static constexpr double TURN = 0.004; // radians a millisecond
static constexpr double TO_BE_READ = 0.7, PATIENCE = 10; // seconds

GCallback1<bool>& LoadingPopup::onShownChanged() {
    static GCallback1<bool> list;
    return list;
}

void LoadingPopup::show_protected() {
    latest = this;
    if (_prototypeInstance) _prototypeInstance->setState("weak_device"); // no picture of the game behind it
    createPictures();
    AbstractPopup::show_protected();
    _told = true;
    onShownChanged().dispatch(true);
}

/// Whoever opened it goes on when it covers the screen, not before.
void LoadingPopup::showReady() {
    AbstractPopup::showReady();
    _data["callback"](_data["callbackParams"]);
}

void LoadingPopup::createPictures() {
    IMurroCameraController* camera = getUICamera();
    if (!camera) return;
    const GViewport& view = camera->getViewport();
    auto add = [&](const char* texture, double scale) {
        auto* sprite = GNode::createWithComponent<GSprite>(texture);
        sprite->setTextureId(texture);
        sprite->getNode()->setPosition((view.screenLeft + view.screenRight) / 2,
                                       (view.screenTop + view.screenBottom) / 2);
        sprite->getNode()->setScale(scale, scale);
        getNode()->addChild(sprite->getNode());
        return sprite->getNode();
    };
    add("camp_ui_switch_btn_bg", 1);
    _loadingSandGlass = add("sand_glass", 1.3);
}

void LoadingPopup::update_protected(double deltaMs) {
    if (_loadingSandGlass) _loadingSandGlass->setRotation(_loadingSandGlass->getRotation() + TURN * deltaMs);
    _age += deltaMs / 1000;
    if (_age > TO_BE_READ) getElement("load_info_txt")->setVisible(true);
    if (_isSlow || _age < PATIENCE || !isWayBack()) return;
    _isSlow = true;
    setText("load_info_txt", LocalizationManager::trans("NET01"));
    setText("btn_back_txt", LocalizationManager::trans("NET02"));
    getElement("btn_back")->setVisible(true);
    addButton(Button::create(getElement("btn_back"), bind(this, &LoadingPopup::close), _core));
    _core->getCurtain()->enableMouse(MouseLock::SCREEN_MANAGER_LOCK); // this popup covers what lies below
}

bool LoadingPopup::isWayBack() const {
    if (!_data["wayBack"].isNull()) return true;
    ScreenManager* screens = _core ? _core->getScreenManager() : nullptr;
    return screens && _core->isChangingScreen() && screens->isBackPossible() &&
           screens->getActiveScreen() == screens->getShowingScreen();
}

void LoadingPopup::onClose() {
    if (!_isSlow || !isWayBack()) return;
    _isSlow = false;
    _age = 0;
    getElement("btn_back")->setVisible(false);
    setText("load_info_txt", "");
    if (Dynamic wayBack = _data["wayBack"]; !wayBack.isNull()) wayBack();
    else _core->getScreenManager()->back();
}

void LoadingPopup::setLoadingText(const std::string& text) {
    if (GUIElement* line = latest ? latest->getElement("load_info_txt") : nullptr) line->setModel(text);
}

void LoadingPopup::dispose_protected() {
    if (std::exchange(_told, false)) onShownChanged().dispatch(false);
    AbstractPopup::dispose_protected();
}
