#pragma once
#include "base/Object.h"
#include <string>
#include <vector>

class GCameraController;
class GMouseInput;
class GNode;
class GUIElement;

/// Brings the pointer's events to nodes and elements: finds what lies under it, camera by camera from the front, and
/// lets the event rise from the innermost one hit through its parents.
///
/// "mouseUp" and "click" tell of a tap, and of nothing else: pressed and lifted on the same thing, without a drag between.
/// A touch means what has lain there for a fifth of a second: a button that has only just come isn't tapped yet, but its
/// list can be pulled. A second tap on the same spot means the same again: what else has come there since the first one
/// isn't tapped before 0.6 seconds have passed.
class GPointer {
public:
    static constexpr double SHAKES = 32; // pixels that a finger may go and still tap
    enum Action { PRESS, MOVE, RELEASE, CANCEL }; // the last: the system takes the finger, that is no tap
    /// One event of the mouse or the first finger, in pixels of the screen. A lifted finger leaves, a mouse stays.
    static void handle(Action action, double x, double y, bool finger = true);
    /// Once a frame after layout: what moved away from under a resting pointer is left, what came is entered.
    static void frame();
    /// Something follows the finger from now on: what was pressed is left, and the release is no tap. A land that
    /// follows it everywhere names its camera; a button in front of it stays pressed.
    static void startDrag(const GCameraController* land = nullptr);
    /// A press stops what glides, by `step` pixels in the last frame: it means nothing that lies there, unless that moved so
    /// slowly that it rested before a finger's eyes.
    static void catchGlide(double step, const GCameraController* land = nullptr);
    /// What was pressed isn't meant any more: it is left, drags end, and the finger counts again when it comes anew.
    static void forgetPress();
    static void reset();

    /// For how many milliseconds the player has looked at the last picture. A frame that took long had work to do first.
    static double getLook();
    /// Whether a touch at this place of the screen would mean what lies there.
    static bool isMeantAt(double x, double y);
    /// While a tap is told: what comes in this place is the next step, and he may go on as soon as he has seen it.
    static void letGoOn();
    /// While a tap is told: it comes soon after one on the same spot, and this button has come since, or was renewed. It
    /// may have another price: who takes gems, money or a film's time leaves it.
    static bool isHurried();

    // For components that capture input
    static void captureElement(GUIElement& element, GMouseInput& input);
    static void addNode(GNode& node); // it, or one below it, was hit

private:
    static bool find(GUIElement& element, const GMouseInput& input, std::vector<WeakRef<Object>>& path);
    static std::vector<WeakRef<Object>> findPath(GMouseInput& input);
    static void deliver(const std::vector<WeakRef<Object>>& path, const GMouseInput& input, const char* type);
    static void deliverTo(Object* target, const GMouseInput& input, const char* type, Object* dispatcher);
    static void crossed(const std::vector<WeakRef<Object>>& path, const GMouseInput& input);
    static GMouseInput leaveAll(); // without a tap; how it is told
};
