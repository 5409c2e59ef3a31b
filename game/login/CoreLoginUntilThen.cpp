// Stands in until Core's login part is there, whose own definitions win at the link. Delete this file then.
#include "engine/Engine.h"
#include "game/Core.h"
#include "game/login/LoginScreenManager.h"

__attribute__((weak)) LoginScreenManager* Core::getLoginScreenManagerInstance() {
    if (!_loginScreenManager) _loginScreenManager = make<LoginScreenManager>(this, getLoginManager(), getCoreNode() ? getCoreNode() : Engine::instance().root());
    return _loginScreenManager;
}
__attribute__((weak)) void Core::changeLang(const std::string&) {}
