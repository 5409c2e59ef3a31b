#pragma once
#include "base/Object.h"
#include <string>

class GProject;
class ILogicRootComponent;

/// The first thing that runs: it makes the root component whose class it is given by name, and from then on hands it
/// whatever the machine has to say.
class MurroRoot : public Object {
public:
    std::string LogicComponentTypeName = "HostMurro";

    void start(); // throws std::runtime_error when there is no such class
    void update(double seconds);
    void SetRootComponentEnabled(bool enabled);
    void OnUncaughtException(const std::string& logString, const std::string& stackTrace);
    void OnEscapeKeyDown();
    void OnApplicationStateChanged(bool paused);
    void OnLogWarning(const std::string& name, const std::string& msg);
    int getDrawCalls() const;
    std::string getConfigVersion() const;
    std::string getPID() const;
    int getLastMine() const;
    int getLastRegion() const;
    static MurroRoot* instance();

protected:
    void onDispose() override;

private:
    Ref<GProject> _project;
    ILogicRootComponent* _rootComponent = nullptr; // the same object
};
