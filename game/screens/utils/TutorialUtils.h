#pragma once

class GUIElement;
class Object;

/// Draws the player's eye to something: a hand that points at it, or a glow. Both work on GUI elements and on nodes of the
/// scene; starting one twice changes nothing. All end with `stopAll`.
class TutorialUtils {
public:
    /// The side on which the hand stands, as on a keypad: 1 below left, 2 below .. 9 above right.
    static void startHand(Object* target, int side, double delay = 0);
    static void stopHand(Object* target);
    static bool hasHand(Object* target);
    static void startGlow(Object* target, double delay = 0);
    static void startShake(GUIElement* button); // in place of a glow, and ended like one
    static void stopGlow(Object* target);
    static bool isGlowing(Object* target);
    static inline bool isHandVariant = false; // where others see a glow, a hand points
    static void startHint(Object* target, int side); // one of them
    static void stopHints(Object* target); // both
    static void stopAll();
};
