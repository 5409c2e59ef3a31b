#pragma once
#include "client/signals/BaseSignal.h"
#include "engine/geom/GRectangle.h"
#include <string>
#include <vector>

/// One finger, as it stands in this frame.
struct HostTouch {
    enum Phase { BEGAN, MOVED, STATIONARY, ENDED, CANCELLED };
    int id = 0;
    double x = 0, y = 0; // pixels from the top left
    Phase phase = BEGAN;
};

/// The machine as the game sees it: its screen, what was touched and typed since the last frame, and what the system
/// has to tell. The window fills it; the headless driver does the same by hand.
class HostDevice {
public:
    enum Orientation { UNKNOWN = 0, PORTRAIT = 1, LANDSCAPE_RIGHT_UP = 3, LANDSCAPE_LEFT_UP = 4, FLAT = 5 };
    struct Screen {
        double width = 1920, height = 1080;
        double dpi = 0; // 0: unknown
        GRectangle safeArea{0, 0, 1920, 1080}; // what notches leave, counted from the bottom left
        int orientation = LANDSCAPE_RIGHT_UP;
    };
    struct PointerEvent {
        enum Action { PRESS, MOVE, RELEASE, CANCEL } action;
        double x, y;
        bool finger;
    };
    struct Keystroke {
        std::string key; // "escape", "return", "backspace", "left", "a" ..
        std::string text; // what it types; "" for the others
        bool shift = false, control = false;
        bool repeated = false; // it is held: only text fields go on
    };

    static Screen screen;
    static std::vector<HostTouch> touches;
    static std::vector<PointerEvent> pointer; // of the mouse or of one finger, in their order
    static std::vector<Keystroke> keys; // that went down
    static double wheelX, wheelY;
    static bool wasPressed(const std::string& key);

    /// Puts the safe area around the whole screen again.
    static void setSize(double width, double height);
    /// The pointer belongs to the finger that pressed, until that one is lifted. Two that pinch press nothing.
    static void touch(int id, HostTouch::Phase phase, double x, double y);
    static void cancelTouches(); // the system takes all fingers: a call comes
    /// Forgets this frame's input; fingers that rest stay.
    static void endFrame();

    static bool silent; // nothing is to be heard, as in headless runs

    // The game asks
    static void keepAwake(bool value);
    static void quit();
    static bool isQuitting();
    static void openUrl(const std::string& url);
    /// It keeps off the field that is written in, where that is known: pixels from the top left.
    static void showKeyboard(bool value, const GRectangle& field = {});
    static void shareText(const std::string& text);
    /// What a window does about these; each may be empty.
    struct Handlers {
        Callback<bool> keepAwake;
        Callback<bool, const GRectangle&> showKeyboard;
        Callback<const std::string&> openUrl, shareText;
    };
    static Handlers handlers;

    // The system tells
    static Signal1<bool>& onFocusChanged(); // true: it is back
    static Signal0& onLowMemory();
    static Signal0& onGraphicsLost(); // with all textures; there is a new, empty context
    static void reset(); // for tests
};
