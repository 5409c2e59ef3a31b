#include "game/seasons/cooking/CookingEventDataManager.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/DataStackTask.h"
#include "game/backend/JsonValues.h"
#include "game/backend/clientCommands/IClientCommand.h"

static const FeatureData::Register<CookingEventDataManager> registered;

CookingEventDataManager* DataManager::getCookingEventDataManager() const {
    return getFeature<CookingEventDataManager>();
}

CookingEventDataManager::CookingEventDataManager(DataManager* dataManager) : _dataManager(dataManager) {
    onStart.add(bind(this, [this] { _asked = 0; }));
    onItemAdded.add(bind(this, [this](int, int) { _asked = 0; }));
    onGameEnded.add(bind(this, [this](int, int) { _asked = 0; }));
}

/// Some command follows from it.
void CookingEventDataManager::ask(const DataStackTask& task) {
    _dataManager->onSynchronizeReply.add(bind(this, &CookingEventDataManager::synchronized));
    _asked = ++_questions;
    _replies = 0;
    _dataManager->addTask(task, SendTime::AT_ONCE);
}

/// The first packet that comes back may have been on its way before the question was.
void CookingEventDataManager::synchronized() {
    constexpr double PATIENCE = 1; // commands are worked off in the frames after it
    if (!_asked || (++_replies < 2 && _dataManager->hasUnsent())) return;
    GTween::delay(PATIENCE, bind(this, [this, question = _asked] {
                      if (_asked != question) return;
                      _asked = 0;
                      onNoAnswer.dispatch();
                  }));
}

void CookingEventDataManager::cookingStart(const char* how, int eventId) {
    ask(DataStackTask(std::string("CookingEventGame:") + how).with("event_id", eventId));
}
void CookingEventDataManager::addGameItem(int eventId) {
    ask(DataStackTask("CookingEventGame:AddItem").with("event_id", eventId));
}
void CookingEventDataManager::endCookingGame(int eventId) {
    ask(DataStackTask("CookingEventGame:EndGame").with("event_id", eventId));
}
void CookingEventDataManager::removeDeathToken(int eventId) {
    _dataManager->addTask(DataStackTask("CookingEventGame:RemoveDeathToken").with("event_id", eventId));
}
void CookingEventDataManager::claimReward(int eventId, int levelId) {
    _dataManager->addTask(DataStackTask("CookingEvent:ClaimReward").with("event_id", eventId).with("level", levelId));
}

// What the server sends

namespace {

class CookingCommand : public IClientCommand {
public:
    explicit CookingCommand(Core* core) : _core(core) {}

protected:
    CookingEventDataManager& data() const { return *_core->getDataManager()->getCookingEventDataManager(); }

    /// False, and a line in the log, when one of them is missing.
    static bool hasAll(const Dynamic& data, const char* command, std::initializer_list<const char*> fields) {
        if (data.isNull()) return false;
        for (const char* field : fields) {
            if (data.has(field)) continue;
            MurroError::info(std::string(command) + ".process: missing " + field);
            return false;
        }
        return true;
    }

private:
    WeakRef<Core> _core;
};

class CookingEventStartCooking : public CookingCommand {
public:
    using CookingCommand::CookingCommand;
    void process(const Dynamic& reply) override {
        if (hasAll(reply, "CookingEventStartCooking", {"items"})) data().onStart.dispatch();
    }
};

class CookingEventAddItem : public CookingCommand {
public:
    using CookingCommand::CookingCommand;
    void process(const Dynamic& reply) override {
        if (hasAll(reply, "CookingEventAddItem", {"item_id", "item_score", "game_score"}))
            data().onItemAdded.dispatch(readInt(reply["item_id"]), readInt(reply["item_score"]));
    }
};

class CookingEventClaimCompletedMineReward : public CookingCommand {
public:
    using CookingCommand::CookingCommand;
    void process(const Dynamic& reply) override {
        if (hasAll(reply, "CookingEventClaimCompletedMineReward", {"item_id", "death_token_progress"}))
            data().onMineFinished.dispatch(readInt(reply["item_id"]), readInt(reply["death_token_progress"]));
    }
};

class CookingEventEndCooking : public CookingCommand {
public:
    using CookingCommand::CookingCommand;
    void process(const Dynamic& reply) override {
        if (hasAll(reply, "CookingEventEndCooking", {"game_score", "total_score"}))
            data().onGameEnded.dispatch(readInt(reply["game_score"]), readInt(reply["total_score"]));
    }
};

const Register<CookingEventStartCooking, IClientCommand> start("CookingEventStartCooking",
                                                               [](auto& c) { c.template constructor<Core*>(); });
const Register<CookingEventAddItem, IClientCommand> addItem("CookingEventAddItem",
                                                            [](auto& c) { c.template constructor<Core*>(); });
const Register<CookingEventClaimCompletedMineReward, IClientCommand>
    mine("CookingEventClaimCompletedMineReward", [](auto& c) { c.template constructor<Core*>(); });
const Register<CookingEventEndCooking, IClientCommand> end("CookingEventEndCooking",
                                                           [](auto& c) { c.template constructor<Core*>(); });

} // namespace
