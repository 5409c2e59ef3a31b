#include "game/backend/clientCommands/ClientCommandsManager.h"
#include "base/Class.h"
#include "base/Lists.h"
#include "client/log/MurroError.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/JsonValues.h"

namespace {
constexpr std::pair<const char*, const char*> COMMANDS[] = {
    {"OfferWall:WasPrepared", "OfferWallRewardPrepared"},
    {"CookingEvent:ClaimCompletedMineReward", "CookingEventClaimCompletedMineReward"},
    {"CookingEventGame:Start", "CookingEventStartCooking"},
    {"CookingEventGame:AddItem", "CookingEventAddItem"},
    {"CookingEventGame:AddGameScore", "CookingEventEndCooking"},
    {"Tower:Activate", "TowerEventActivate"},
    {"Energy:Create", "TowerEventEnergyCreate"},
};
}

ClientCommandsManager::ClientCommandsManager(IBackendCore* core) : _ignoredCommands{"TowerFloor:Unlock"} {
    registerCommands(core);
}

void ClientCommandsManager::registerCommands(IBackendCore* core) {
    Dynamic owner(core ? ObjectAccess::objectOf(core) : nullptr);
    for (auto [name, className] : COMMANDS) {
        const Class* handler = Class::find(className);
        if (!handler) continue;
        if (Ref<Object> made = handler->create({owner}))
            if (auto* command = dynamic_cast<IClientCommand*>(made.get())) registerCommand(name, command);
    }
}

void ClientCommandsManager::processResponse(const Dynamic& reply) {
    for (const Dynamic& command : readList(reply["client_commands"])) _stack.push_back(command);
}

void ClientCommandsManager::processStack() {
    for (size_t i = 0; i < _stack.size(); ++i) { // a command may bring others
        Dynamic command = _stack[i];
        if (!command.has("name") || !command.has("data")) continue;
        std::string name = command["name"].toText();
        MurroError::info("processing command name: " + name);
        auto found = _commandsMap.find(name);
        if (found != _commandsMap.end()) found->second->process(command["data"]);
        else if (!contains(_ignoredCommands, name))
            MurroError::info("ClientCommandsManager.process: Unknown client command: '" + name + "'");
    }
    _stack.clear();
}
