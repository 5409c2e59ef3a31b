#include "game/screens/ErrorView.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTexture.h"
#include "game/Core.h"
#include "game/screens/ScreenShape.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/components/MurroSprite.h"
#include "gui/components/MurroText.h"

static const Register<ErrorView, GComponent> registered("ErrorView");

static constexpr int UI_CAMERA_GROUP = 4;

void ErrorView::init() {
    getNode()->setCameraGroup(UI_CAMERA_GROUP);
    getNode()->setMouseEnabled(true);
    for (auto [sprite, texture] : {std::pair(&_background, "preloader_BG"), {&_panel, "error_panel"}})
        *sprite = GNode::createWithComponent<MurroSprite>()->setTexture(texture)->setParent(getNode());
    _title = createText(0, 700, 100, 1);
    _desc = createText(0, 800, 100, 0.9);
    _developerMessage = createText(-20, 1400, 200, 0.6);
    _developerMessage->setHAlign(GHAlignType::RIGHT)->getNode()->setAlpha(0.7);
    _devInfo = createText(20, 1400, 200, 0.6);
    _devInfo->setHAlign(GHAlignType::LEFT)->getNode()->setAlpha(0.7);

    _btnRestart =
        GNode::createWithComponent<MurroSprite>("error_button")->setTexture("btn_center1")->setParent(getNode());
    _btnRestart->getNode()->setMouseEnabled(true);
    _btnRestart->getNode()->onMouseDown().add(bind(this, &ErrorView::onRestart_handler));
    _confirm_icon =
        GNode::createWithComponent<MurroSprite>()->setTexture("shop_limit_reached")->setParent(_btnRestart->getNode());
    _btnRestartText = GNode::createWithComponent<MurroText>()
                          ->setTextureFont("oswald_bold")
                          ->setFontScale(1)
                          ->setVisible(false)
                          ->setParent(_btnRestart->getNode());
    _btnRestartText->getRenderer().setAutoSize(true);
    fitScreen();
    if (Core::instance) Core::instance->getScreenShape()->onNotchChanged.add(bind(this, &ErrorView::fitScreen));
}

void ErrorView::fitScreen() {
    IMurroCameraController* camera = Core::instance ? Core::instance->getUiCamera() : nullptr;
    if (camera) _middle = camera->getViewport().getVisibleWidth() / 2;
    for (MurroText* text : {_title.get(), _desc.get(), _developerMessage.get(), _devInfo.get()})
        text->setWidth(_middle * 2);
    if (const GTexture* cave = _background->getTexture(); cave && camera) {
        double height = camera->getViewport().getVisibleHeight();
        _background->setScale(std::max(2 * _middle / (cave->getNativeWidth() * cave->getScaleFactor()),
                                       height / (cave->getNativeHeight() * cave->getScaleFactor())));
        _background->setPosition(_middle, height / 2);
    }
    for (const Picture& picture : _pictures)
        if (picture.sprite) picture.sprite->setPosition(_middle + picture.fromMiddle, picture.y);
    layOut();
}

MurroText* ErrorView::createText(double x, double y, double height, double fontScale) {
    MurroText* text = GNode::createWithComponent<MurroText>()
                          ->setTextureFont("oswald_bold")
                          ->setFontScale(fontScale)
                          ->setWidth(_middle * 2)
                          ->setHeight(height);
    return text->setVAlign(GVAlignType::MIDDLE)
        ->setHAlign(GHAlignType::CENTER)
        ->setPosition(x, y)
        ->setParent(getNode());
}

/// A picture above moves the title and the button down; without a description the button comes up, and the panel is
/// smaller.
void ErrorView::layOut() {
    double down = _hasIcon ? 50 : 0;
    _panel->setScale(_hasDesc ? 2 : 1.6)->setPosition(_middle, (_hasDesc ? 890 : 850) + down);
    _title->setPosition(0, 700 + down);
    _desc->setPosition(0, 800 + down);
    _btnRestart->setPosition(_middle, 995 + down - (_hasDesc ? 0 : 70));
}

ErrorView* ErrorView::setTitle(const std::string& text) { return _title->setText(text), this; }
ErrorView* ErrorView::setDeveloperMessage(const std::string& text) { return _developerMessage->setText(text), this; }
ErrorView* ErrorView::setDeveloperInfo(const std::string& text) {
    return _devInfo->setText("DEVELOPER INFO\n" + text), this;
}

ErrorView* ErrorView::setDesc(const std::string& text) {
    _desc->setText(text);
    _hasDesc = !trim(text).empty();
    layOut();
    return this;
}

ErrorView* ErrorView::setCallback(const Callback<>& callback, bool once) {
    if (!callback) return this;
    _callbackSignal.removeAll();
    if (once) _callbackSignal.addOnce(callback);
    else _callbackSignal.add(callback);
    return this;
}

ErrorView* ErrorView::restartBtnVisible(bool visible) { return _btnRestart->setVisible(visible), this; }

ErrorView* ErrorView::restartBtnDesc(const std::string& text) {
    _btnRestart->setVisible(true);
    _btnRestartText->setText(text)->setVisible(true);
    const GTextureTextRenderer& label = _btnRestartText->getRenderer();
    GTexture* texture = _btnRestart->getTexture();
    double button = texture ? truncToInt(texture->getNativeWidth() * texture->getScaleFactor()) : 0;
    // the button grows, its letters don't
    double wider = button > 0 ? std::max(1.0, (truncToInt(label.getWidth()) + 40) / button) : 1;
    _btnRestart->setScaleX(wider);
    _btnRestartText->getNode()->setScaleX(1 / wider);
    _btnRestartText->setPosition(-label.getWidth() / (2 * wider), -label.getHeight() * 0.5 - 8);
    _confirm_icon->setVisible(false);
    return this;
}

void ErrorView::showIcon(const char* texture, double fromMiddle, double y, double scale) {
    MurroSprite* picture = GNode::createWithComponent<MurroSprite>();
    picture->setTexture(texture)->setScale(scale)->setParent(getNode());
    _pictures.push_back({picture, fromMiddle, y});
    _hasIcon = true;
    fitScreen();
}

ErrorView* ErrorView::showNoConnectionIcon() { return showIcon("no_connection", 0, 480, 1), this; }

ErrorView* ErrorView::showGameUpdatedIcon() {
    showIcon("popup_quest", 213, 522, 1);
    showIcon("update_pic", -124, 480, 2);
    return this;
}

void ErrorView::onRestart_handler(const GMouseInput&) { _callbackSignal.dispatch(); }

void ErrorView::onDispose() { GComponent::onDispose(); }
