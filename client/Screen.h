#pragma once

/// The window, as the host last told it; 0 until then. It may be higher than wide.
class Screen {
public:
    static inline int screenWidth = 0, screenHeight = 0, screenSafeWidth = 0, screenSafeHeight = 0, screenSafeX = 0,
                      screenSafeY = 0;

    static double getCurrentRatio() { return isKnown() ? double(screenWidth) / screenHeight : 1; }
    // 1 on a 4:3 screen
    static double getRatioConverstion() { return isKnown() ? 4.0 / 3 / getCurrentRatio() : 1; }
    // 1 on a 16:9 screen
    static double getRatioConverstionFullHd() { return isKnown() ? 16.0 / 9 / getCurrentRatio() : 1; }

private:
    static bool isKnown() { return screenWidth && screenHeight; }
};
