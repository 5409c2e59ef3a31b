#pragma once
#include "base/Dynamic.h"
#include "client/signals/BaseSignal.h"
#include "engine/geom/GPoint.h"
#include <string>

class GMouseInput;

/// The screen and the app's life as the game sees them.
class INativeStage : public Object {
public:
    static inline const std::string ORIENTATION_RIGHT_SIDE_UP = "RIGHT"; // the device's right edge is up
    static inline const std::string ORIENTATION_LEFT_SIDE_UP = "LEFT";

    virtual int getWidth() const = 0;
    virtual int getHeight() const = 0;
    virtual std::string getOrientation() const = 0;
    virtual bool canBeClosed() const = 0;
    virtual bool closeApplication() = 0;

    Signal1<const Dynamic&> onUncaughtError; // an error with id, message and stack trace
    Signal0 onContextLost, onContextRestored;
    Signal3<const GPoint&, const GPoint&, const GPoint&> onResize; // size, safe size, safe position
    Signal0 onActivateSignal, onDeactivateSignal;
    Signal1<const GMouseInput&> onMouseDown;
    Signal0 onExit;
    Signal1<const std::string&> onOrientationChanged;
    Signal1<const Callback<>&> onBackButtonDown;
};

/// Where everybody finds the stage.
class NativeStageWrapper {
public:
    static INativeStage* setInstance(INativeStage* stage);
    static INativeStage* instance(); // null before the host has begun
};
