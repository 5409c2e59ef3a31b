/*
 * Makes one object from a class name and keeps two views of it: the project, which is started and
 * driven frame by frame, and the interface that takes events and answers queries. start() has to
 * come first. Before it, and again after disposal, events are dropped, queries answer 0 or an
 * empty string, and frames go to the mini games if there are any.
 */
#include "host/boot/MurroRoot.h"
#include "base/Class.h"
#include "base/Text.h"
#include "engine/GDebug.h"
#include "engine/GProject.h"
#include "host/boot/ILogicRootComponent.h"
#include "host/minigames/MiniGamesManager.h"
#include <stdexcept>

namespace {
WeakRef<MurroRoot> running;
}

MurroRoot* MurroRoot::instance() { return running; }

void MurroRoot::start() {
    running = this;
    if (trim(LogicComponentTypeName).empty())
        throw std::runtime_error("LogicHostGate.LogicRootComponentName not defined!");
    const Class* type = Class::find(LogicComponentTypeName);
    if (!type) throw std::runtime_error("LogicHostGate " + LogicComponentTypeName + " assembly not found!");
    Ref<Object> made = type->create();
    // Both casts look at one object. _project is the reference that keeps it once made goes out of
    // scope; _rootComponent owns nothing.
    _rootComponent = dynamic_cast<ILogicRootComponent*>(made.get());
    _project = dynamic_cast<GProject*>(made.get());
    if (!_rootComponent || !_project) {
        // A class that has the interface but is no GProject dies with made, so the bare pointer
        // must not outlive it.
        _rootComponent = nullptr;
        throw std::runtime_error("LogicHostGate " + LogicComponentTypeName + " have to implement ILogicRootComponent!");
    }
    _project->start();
}

void MurroRoot::update(double seconds) {
    // _project needs no check of its own, as start() leaves _rootComponent set only when both
    // casts worked.
    if (_rootComponent && _rootComponent->isEnabled()) _project->update(seconds);
    // it plays in the game's place
    else if (MiniGamesManager* miniGames = MiniGamesManager::Instance()) miniGames->update(seconds);
}

void MurroRoot::OnUncaughtException(const std::string& logString, const std::string& stackTrace) {
    try {
        if (_rootComponent) _rootComponent->OnUncaughtException(logString, stackTrace);
    } catch (const std::exception&) {
        // a report that fails must not bring down the frame
        GDebug::warning("MurroRoot.OnUncaughtException failed!!!");
    }
}

void MurroRoot::SetRootComponentEnabled(bool enabled) {
    if (_rootComponent) _rootComponent->setEnabled(enabled);
}
void MurroRoot::OnEscapeKeyDown() {
    if (_rootComponent) _rootComponent->OnEscapeKeyDown();
}
void MurroRoot::OnApplicationStateChanged(bool paused) {
    if (_rootComponent) _rootComponent->OnApplicationStateChanged(paused);
}
void MurroRoot::OnLogWarning(const std::string& name, const std::string& msg) {
    if (_rootComponent) _rootComponent->OnLogWarning(name, msg);
}
int MurroRoot::getDrawCalls() const { return _rootComponent ? _rootComponent->getDrawCalls() : 0; }
std::string MurroRoot::getConfigVersion() const { return _rootComponent ? _rootComponent->getConfigVersion() : ""; }
std::string MurroRoot::getPID() const { return _rootComponent ? _rootComponent->getPID() : ""; }
int MurroRoot::getLastMine() const { return _rootComponent ? _rootComponent->getLastMine() : 0; }
int MurroRoot::getLastRegion() const { return _rootComponent ? _rootComponent->getLastRegion() : 0; }

void MurroRoot::onDispose() {
    // Cleared first, so that whatever arrives while the project is being disposed finds no
    // component.
    _rootComponent = nullptr;
    if (_project) _project->dispose();
    _project = nullptr;
    Object::onDispose();
}
