#pragma once
#include "host/device/HostDevice.h"
#include "host/stage/NativeStage.h"

class GMouseInput;

/// The stage of a real machine. It is the first to hear of every frame, and passes it on to the game while the app has
/// the focus; without it engine, timers and the activity clock stand still.
class HostNativeStage : public NativeStage {
public:
    explicit HostNativeStage(Object* native);
    static HostNativeStage* instance();

    // What the root component tells; nothing without a stage
    static void OnTouches(const std::vector<HostTouch>& touches);
    static void OnEscapeKeyDown();
    static void OnMouseScrollDelta(double dx, double dy);
    static void OnUncaughtException(const std::string& message, const std::string& stackTrace);
    static void OnApplicationPauseChanged(bool pauseStatus);

    Signal1<const std::vector<HostTouch>&> onTouches;
    Signal1<double> onMouseScrollDelta; // the vertical one
    bool isActive() const { return _isActive; }

protected:
    void onDispose() override;

private:
    void onFocusChanged(bool hasFocus);
    void genomeUpdate_handler(double delta);
    void onActivate();
    void onDeactivate();
    void onMouseDownHandler(const GMouseInput& mouseInput);
    void onResizeChecker();
    void onOrientationChange();
    void onHostResize();

    int _nativeOrientation = 0;
    bool _isActive = true;
};
