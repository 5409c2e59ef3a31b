#include "game/screens/NoConnectionIndicator.h"
#include "base/Register.h"
#include "client/Screen.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/backend/records/CameraType.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/components/MurroSprite.h"

static const Register<NoConnectionIndicator, GComponent> registered("NoConnectionIndicator");

void NoConnectionIndicator::init() {
    getNode()->setCameraGroup(CameraType::POPUP_CAMERA);
    _icon =
        GNode::createWithComponent<MurroSprite>()->setTexture("no_connection")->setVisible(false)->setParent(getNode());
}

void NoConnectionIndicator::showAnimation() {
    if (_animating || !_icon) return;
    _animating = true;
    _animateStep = 0;
    _icon->getNode()->setPosition(1024 / Screen::getRatioConverstion(), 480);
    _icon->getNode()->setAlpha(0);
    _icon->setVisible(true);
    animateAlphaUp();
}

void NoConnectionIndicator::hideAnimation() {
    if (!_animating) return;
    _animating = false;
    _tween.stop();
    if (_icon) _icon->setVisible(false);
}

void NoConnectionIndicator::animateAlphaUp() {
    _tween = GTween::create(_icon->getNode(), TIME_UP)
                 ->to("alpha", 1)
                 ->ease(GQuad::easeOut)
                 ->onComplete(bind(this, &NoConnectionIndicator::animateAlphaDown));
}

void NoConnectionIndicator::animateAlphaDown() {
    _tween = GTween::create(_icon->getNode(), TIME_DOWN)
                 ->to("alpha", 0)
                 ->ease(GQuad::easeIn)
                 ->onComplete(bind(this, &NoConnectionIndicator::waitBeforeNextAnimation));
}

void NoConnectionIndicator::waitBeforeNextAnimation() {
    if (++_animateStep < TOTAL_STEPS) _tween = GTween::delay(DELAY, bind(this, &NoConnectionIndicator::animateAlphaUp));
    else _animating = false;
}

void NoConnectionIndicator::onDispose() {
    _tween.stop();
    GComponent::onDispose();
}
