/*
 * Keeps two lists of hints, one for hands and one for glows and shakes, with one entry for each
 * target. A start function puts the entry in first, and then a delay or a tween is stored in it;
 * the delayed step finds the entry again by its target. Stopping ends the tweens, disposes the
 * hand, puts the target back as it was and drops the entry. The lists are static, so all callers
 * share them, and targets are held weakly, so a hint does not keep its target alive.
 */
#include "game/screens/utils/TutorialUtils.h"
#include "engine/components/GSprite.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tween/GTween.h"
#include "game/screens/utils/GameHelper.h"
#include <cmath>
#include <optional>
#include <vector>

namespace {

constexpr double FIRST_DELAY = 1, PULSE = 0.3, BOUNCE = 30;
// The largest 32-bit int: in practice the loops run until somebody stops them.
constexpr int REPEATS = 2147483647;

/// What points at a target, or makes it glow.
struct Hint {
    WeakRef<Object> target;
    WeakRef<GTweenStep> delay, tween;
    WeakRef<Object> hand; // an element or a node
    std::optional<double> anchorY; // of one that shakes, where it belongs
};
std::vector<Hint>& hands() {
    static std::vector<Hint> all;
    return all;
}
std::vector<Hint>& glows() {
    static std::vector<Hint> all;
    return all;
}

// Entries whose target has died are swept out first, so a null target finds nothing. The sweep and
// any `push_back` can move the entries: use the returned pointer at once and do not keep it.
Hint* find(std::vector<Hint>& hints, Object* target) {
    std::erase_if(hints, [](const Hint& hint) { return !hint.target; });
    for (Hint& hint : hints)
        if (hint.target.get() == target) return &hint;
    return nullptr;
}

void stop(std::vector<Hint>& hints, Object* target) {
    Hint* hint = find(hints, target);
    if (!hint) return;
    // Either may be empty: before the delay runs out there is no tween yet, and a shake has no
    // delay at all.
    GameHelper::disposeTween(hint->delay);
    GameHelper::disposeTween(hint->tween);
    if (Object* hand = hint->hand) hand->dispose();
    // A hop stopped in mid-air would leave the button too high, so the saved place is put back
    // rather than worked out from the tween.
    if (auto* element = dynamic_cast<GUIElement*>(target); element && hint->anchorY)
        element->setAnchorY(*hint->anchorY);
    std::erase_if(hints, [target](const Hint& other) { return other.target.get() == target; });
}

/// From the target's middle to the hand, in whole steps.
struct Side {
    int x, y;
};
Side sideOf(int key) {
    // Key 1 gives {-1, 1}, below left, and key 9 gives {1, -1}, above right, as y grows downwards.
    // The 5 in the middle and numbers off the keypad mean straight below.
    return key >= 1 && key <= 9 && key != 5 ? Side{(key - 1) % 3 - 1, 1 - (key - 1) / 3} : Side{0, 1};
}

/// The hand is drawn pointing up. It stands outside the target, and turns to it.
void showHand(Object* target, int key) {
    Hint* hint = find(hands(), target);
    if (!hint) return;
    Side side = sideOf(key);
    // Below the target, {0, 1} gives angle 0, and the hand points up as drawn; on the right, {1,
    // 0} gives minus a quarter turn, and it points left. The bounce goes against the side, so it
    // moves towards the target.
    double rotation = std::atan2(double(-side.x), double(side.y)), dx = -side.x * BOUNCE, dy = -side.y * BOUNCE;
    GTweenStep* tween = nullptr;
    if (auto* element = dynamic_cast<GUIElement*>(target)) {
        static const Ref<GPrototype> prototype = GXmlPrototypeParser::fromXml(
            "<element name=\"hand\" skin=\"@hand\" mouseEnabled=\"false\" pivotX=\"0.5\" pivotY=\"0.5\" "
            "preferredWidth=\"180\" preferredHeight=\"180\" expand=\"false\"/>");
        // Half of the 180 in the markup. With the pivot in the hand's middle, a target 200 wide
        // with the hand on the right gives 100 + (100 + 90) = 290, so the hand begins at 200, just
        // at the edge.
        constexpr double HALF = 90;
        Ref<GUIElement> hand = GPrototypeFactory::create<GUIElement>(*prototype);
        double width = element->getFinalWidth(), height = element->getFinalHeight();
        hand->setAnchorX(width / 2 + side.x * (width / 2 + HALF));
        hand->setAnchorY(height / 2 + side.y * (height / 2 + HALF));
        if (hand->getSkin()) hand->getSkin()->setRotation(rotation);
        element->addChild(hand);
        hint->hand = hand.get();
        // The second step undoes the first, so the hand does not drift however often the loop
        // runs.
        tween = GTween::create(hand, PULSE)
                    ->name("start")
                    ->by("anchorX", dx)
                    ->by("anchorY", dy)
                    ->next(PULSE)
                    ->by("anchorX", -dx)
                    ->by("anchorY", -dy)
                    ->repeat("start", REPEATS);
    } else if (auto* node = dynamic_cast<GNode*>(target)) {
        // A node's size is not asked for here, so the hand stands at a fixed distance: straight
        // below is y = 30 + 62 = 92. The bounce is halved to 15.
        constexpr double MIDDLE = 30, DISTANCE = 62, SIZE = 0.45;
        auto* sprite = GNode::createWithComponent<GSprite>("hand");
        sprite->setTexture(GTextureManager::getTexture("hand"));
        GNode* hand = sprite->getNode();
        hand->setPosition(MIDDLE + side.x * DISTANCE, MIDDLE + side.y * DISTANCE);
        hand->setRotation(rotation);
        hand->setScale(SIZE, SIZE);
        node->addChild(hand);
        hint->hand = hand;
        tween = GTween::create(hand, PULSE)
                    ->name("start")
                    ->by("x", dx / 2)
                    ->by("y", dy / 2)
                    ->next(PULSE)
                    ->by("x", -dx / 2)
                    ->by("y", -dy / 2)
                    ->repeat("start", REPEATS);
    }
    hint->tween = tween;
}

void showGlow(Object* target) {
    constexpr double BRIGHT = 1.6;
    if (Hint* hint = find(glows(), target)) {
        hint->tween = GTween::create(target, PULSE)
                          ->name("start")
                          ->to("red", BRIGHT)
                          ->to("green", BRIGHT)
                          ->to("blue", BRIGHT)
                          ->next(PULSE)
                          ->to("red", 1)
                          ->to("green", 1)
                          ->to("blue", 1)
                          ->repeat("start", REPEATS);
    }
}

} // namespace

void TutorialUtils::startHand(Object* target, int side, double delay) {
    // A hand that still waits for its delay is in the list too, so a second start neither restarts
    // the wait nor changes the side.
    if (!target || find(hands(), target)) return;
    hands().push_back({target, {}, {}, {}, {}});
    // A delay of zero or less becomes FIRST_DELAY. The entry is already in the list by now, as
    // `showHand` does nothing without one.
    WeakRef<GTweenStep> waiting =
        GTween::delay(delay > 0 ? delay : FIRST_DELAY, bind(target, [target, side] { showHand(target, side); }));
    find(hands(), target)->delay = waiting;
}

void TutorialUtils::stopHand(Object* target) { stop(hands(), target); }
bool TutorialUtils::hasHand(Object* target) { return find(hands(), target); }

void TutorialUtils::startHint(Object* target, int side) {
    if (isHandVariant) startHand(target, side);
    else startGlow(target);
}

/// It hops: below the buttons the screen ends.
void TutorialUtils::startShake(GUIElement* button) {
    constexpr double HEIGHT = -48;
    // Shakes and glows share a list: a target can have one or the other, and `isGlowing` is true
    // for a button that shakes.
    if (!button || find(glows(), button)) return;
    glows().push_back({button, {}, {}, {}, button->getAnchorY()});
    WeakRef<GTweenStep> tween = GTween::create(button, PULSE)
                                    ->name("start")
                                    ->by("anchorY", HEIGHT, GCubic::easeOut)
                                    ->next(PULSE)
                                    ->by("anchorY", -HEIGHT, GCubic::easeOut)
                                    ->repeat("start", REPEATS);
    find(glows(), button)->tween = tween;
}

void TutorialUtils::startGlow(Object* target, double delay) {
    if (!target || find(glows(), target)) return;
    glows().push_back({target, {}, {}, {}, {}});
    // Unlike a hand, a glow with no delay begins at once.
    if (delay <= 0) return showGlow(target);
    WeakRef<GTweenStep> waiting = GTween::delay(delay, bind(target, [target] { showGlow(target); }));
    find(glows(), target)->delay = waiting;
}

void TutorialUtils::stopGlow(Object* target) {
    // Without this check a target that never glowed would have its colours set to 1 as well.
    if (!target || !find(glows(), target)) return;
    stop(glows(), target);
    for (const char* color : {"red", "green", "blue"}) setProperty(*target, color, 1);
}

bool TutorialUtils::isGlowing(Object* target) { return find(glows(), target); }

void TutorialUtils::stopHints(Object* target) {
    stopGlow(target);
    stopHand(target);
}

void TutorialUtils::stopAll() {
    // Each stop erases its entry, so the list shrinks until the loop ends. Glows go through
    // `stopGlow`, not `stop`, to get their colours back.
    while (!hands().empty())
        if (Object* target = hands().back().target) stopHand(target);
        else hands().pop_back();
    while (!glows().empty())
        if (Object* target = glows().back().target) stopGlow(target);
        else glows().pop_back();
}
