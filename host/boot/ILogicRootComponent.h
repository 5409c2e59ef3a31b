#pragma once
#include <string>

/// What the boot script forwards to the root component, and reads from it.
class ILogicRootComponent {
public:
    virtual ~ILogicRootComponent() = default;
    virtual int getDrawCalls() const = 0;
    virtual std::string getConfigVersion() const = 0;
    virtual std::string getPID() const = 0;
    virtual int getLastMine() const = 0;
    virtual int getLastRegion() const = 0;
    virtual bool isEnabled() const = 0;
    virtual void setEnabled(bool value) = 0; // off: no frames
    virtual void OnEscapeKeyDown() = 0;
    virtual void OnApplicationStateChanged(bool paused) = 0;
    virtual void OnUncaughtException(const std::string& logString, const std::string& stackTrace) = 0;
    virtual void OnLogWarning(const std::string& name, const std::string& msg) = 0;
};
