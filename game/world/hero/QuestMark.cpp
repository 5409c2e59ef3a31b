#include "game/world/hero/QuestMark.h"
#include "base/Register.h"
#include "engine/components/GSprite.h"
#include "engine/components/GText.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/GameHelper.h"
#include <numbers>

static const Register<QuestMark, GComponent> registered("QuestMark");

static GSprite* addPicture(GNode* node, const char* texture, double scale) {
    auto* sprite = GNode::createWithComponent<GSprite>();
    sprite->setTexture(GTextureManager::getTexture(texture));
    sprite->getNode()->setScale(scale, scale);
    node->addChild(sprite->getNode());
    return sprite;
}

void QuestMark::playConfig(int config, int type, int bubbleColor, const std::string& text) {
    questMarkType = type;
    questMarkConfig = config;
    bubble_color = bubbleColor;
    if (!_background) build();
    static constexpr const char* COLORS[] = {"speech_bubble_quest_exc_blue", "speech_bubble_quest_exc_green",
                                             "speech_bubble_quest_exc_gold", "speech_bubble_quest_exc_red"};
    const char* picture = type == TYPE_OFFERWALL                    ? "speech_bubble_gem"
                          : type == TYPE_OFFERWALL_DOUBLE_PROMOTION ? "speech_bubble_double_gem"
                          : bubbleColor >= 0 && bubbleColor <= 3    ? COLORS[bubbleColor]
                                                                    : nullptr;
    if (picture) _foreground->setTexture(GTextureManager::getTexture(picture));
    animate();
    getNode()->setVisible(true);
    _text->getNode()->setVisible(!text.empty());
    _text->setText(text);
}

void QuestMark::build() {
    GNode* node = getNode();
    if (questMarkConfig != CONFIG_NPC) {
        double side = questMarkConfig == CONFIG_CITY_L ? -1 : 1;
        for (WeakRef<GSprite>* arrow : {&_arrow, &_arrowCopy}) {
            *arrow = addPicture(node, "sipka_quest_mesto", 0.75 * side);
            (*arrow)->getNode()->setX(40 * side);
        }
    }
    _background = addPicture(node, "speech_bubble_highlight", 0.8);
    _foreground = addPicture(node, "", 1);
    _foreground->getNode()->setMouseEnabled(true);
    if (questMarkConfig == CONFIG_NPC)
        // the face stays free
        for (GSprite* picture : {_background.get(), _foreground.get()}) picture->getNode()->setY(-32);
    else _background->getNode()->setMouseEnabled(true); // the rays of people would cover what stands behind them
    auto* text = GNode::createWithComponent<GText>();
    GTextureTextRenderer& letters = text->getRenderer();
    text->setFont("oswald_bold");
    letters.setFontScale(0.6);
    letters.setAutoSize(false);
    letters.setWidth(100);
    letters.setHeight(80);
    letters.setHAlign(GHAlignType::CENTER);
    text->getNode()->setColor(0x000000);
    text->getNode()->setPosition(-50, -30);
    node->addChild(text->getNode());
    _text = text;
    double scale = questMarkConfig == CONFIG_NPC ? 0.5 : ScreenShape::MOBILE_SCREEN ? 1.65 : 1;
    node->setScale(scale, scale);
}

void QuestMark::animate() {
    stopAnimation();
    GNode *node = getNode(), *light = _background->getNode();
    _scaling = GTween::create(light, 0.5)
                   ->name("start")
                   ->to("scaleX", 1.15)
                   ->to("scaleY", 1.15)
                   ->next(0.5)
                   ->to("scaleX", 0.9)
                   ->to("scaleY", 0.9)
                   ->repeat("start");
    light->setRotation(0);
    _turning = GTween::create(light, 3.5)
                   ->name("start")
                   ->from("rotation", 0)
                   ->to("rotation", 2 * std::numbers::pi)
                   ->repeat("start");
    _y = node->getY();
    if (questMarkConfig == CONFIG_NPC)
        _bobbing = GTween::create(node, 0.8)->name("start")->by("y", 5)->next(0.8)->by("y", -5)->repeat("start");
    else pulseArrow(0);
}

/// The copy leaves the arrow, fades and comes back, twice in quick succession.
void QuestMark::pulseArrow(double wait) {
    if (!_arrowCopy) return;
    GNode* copy = _arrowCopy->getNode();
    double side = questMarkConfig == CONFIG_CITY_L ? -1 : 1;
    copy->setX(40 * side);
    copy->setAlpha(1);
    _pointing =
        GTween::create(copy, wait)->next(0.5)->to("x", 90 * side)->to("alpha", 0)->onComplete(bind(this, [this, wait] {
            pulseArrow(wait == 0.2 ? 2 : 0.2);
        }));
}

void QuestMark::stopAnimation() {
    if (_bobbing.isRunning() && getNode()) getNode()->setY(_y); // the next one begins there again
    for (RunningTween* tween : {&_scaling, &_turning, &_bobbing, &_pointing}) tween->stop();
}

void QuestMark::hide() {
    questMarkType = TYPE_NONE;
    stopAnimation();
    if (getNode()) getNode()->setVisible(false);
}

void QuestMark::onDispose() {
    stopAnimation();
    GComponent::onDispose();
}
