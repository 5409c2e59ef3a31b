#pragma once
#include "game/backend/clientCommands/IClientCommand.h"
#include <map>
#include <string>
#include <vector>

class IBackendCore;

/// Collects the commands that replies bring, and runs them in a frame in which the game may change.
class ClientCommandsManager : public Object {
public:
    explicit ClientCommandsManager(IBackendCore* core);
    void registerCommand(const std::string& name, Ref<IClientCommand> command) { _commandsMap[name] = command; }
    void processResponse(const Dynamic& reply);
    void processStack();

private:
    void registerCommands(IBackendCore* core);
    std::map<std::string, Ref<IClientCommand>> _commandsMap;
    std::vector<Dynamic> _stack;
    std::vector<std::string> _ignoredCommands;
};
