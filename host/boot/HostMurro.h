#pragma once
#include "base/Dynamic.h"
#include "engine/GProject.h"
#include "engine/geom/GPoint.h"
#include "host/boot/ILogicRootComponent.h"
#include "host/device/HostDevice.h"

class HostFacebookExtension;
class HostNativeStage;
class IGameSession;
class MiniGamesManager;

/// The root component. It prepares the machine's services once, builds the game and rebuilds it when that asks for it,
/// and feeds it what was touched and typed, frame by frame.
class HostMurro : public GProject, public ILogicRootComponent {
public:
    void update(double seconds) override;

    int getDrawCalls() const override;
    std::string getConfigVersion() const override;
    std::string getPID() const override;
    int getLastMine() const override;
    int getLastRegion() const override;
    bool isEnabled() const override { return _enabled; }
    void setEnabled(bool value) override { _enabled = value; }
    void OnEscapeKeyDown() override;
    void OnApplicationStateChanged(bool paused) override;
    void OnUncaughtException(const std::string& logString, const std::string& stackTrace) override;
    void OnLogWarning(const std::string& name, const std::string& msg) override;

protected:
    void init() override;
    void onDispose() override;
    virtual void initializeNativeServices();
    virtual void runGame();
    virtual void initCore();
    bool isForcedWeakDevice(); // a run before this one was short of memory
    bool isMemoryHandlingAllowed();

private:
    void installAdapters();
    void readInput();
    void readPointer();
    void lowMemoryHandler();
    void onGraphicsLost();
    void resizeGenome();
    void resizeGame();
    void onResize(const GPoint& size, const GPoint& safeSize, const GPoint& safePosition);
    void onCoreRestart();
    void onCoreAttachConsole();
    void onUncaughtError(const Dynamic& error);

    Ref<IGameSession> _core;
    Ref<HostNativeStage> _nativeStage;
    Ref<HostFacebookExtension> _facebook;
    Ref<MiniGamesManager> _miniGames;
    int _forcedWeak = -1, _memoryHandlingAllowed = -1; // -1: not decided yet; then it holds for the whole run
    std::string _lastErrorStamp;
    std::vector<HostDevice::PointerEvent> _touched; // and not told yet
    bool _enabled = true, _isConsoleButtonPressed = false, _isShortOfMemory = false;
};
