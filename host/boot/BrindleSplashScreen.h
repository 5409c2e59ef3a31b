#pragma once
#include "base/Object.h"

class GNode;

/// The picture that covers the display while the program starts: two seconds whole, then it fades and is gone. The
/// game starts below it and knows nothing of it; what the player can't see yet, he can't tap.
class BrindleSplashScreen : public Object {
public:
    static constexpr const char* PICTURE = "assets/splash.png"; // of the shipped files; without it there is no splash
    static void show();
    static bool isShown();

private:
    void build();
    void decreaseAlpha();
    void destroy();
    Ref<GNode> _node, _picture;
};
