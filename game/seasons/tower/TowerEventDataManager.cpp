#include "game/seasons/tower/TowerEventDataManager.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/DataStackTask.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/clientCommands/IClientCommand.h"
#include "game/player/energy/EnergyManagers.h"
#include <algorithm>

static const FeatureData::Register<TowerEventDataManager> registered;

TowerEventDataManager* DataManager::getTowerEventDataManager() const { return getFeature<TowerEventDataManager>(); }

TowerEventDataManager::TowerEventDataManager(DataManager* dataManager) : _dataManager(dataManager) {}

void TowerEventDataManager::readProfile(const Dynamic& profile) {
    std::vector<Dynamic> towers = readList(profile["tower"]);
    if (towers.empty()) return;
    const Dynamic& tower = towers.front();
    initInstance(readInt(tower["tower_id"]), readInt(tower["ends_at"]), readInt(tower["activated_at"]));
    _instance->CharacterId = readInt(tower["selected_character_id"]);
    for (const Dynamic& floor : readList(tower["unlocked_tower_floors"])) {
        int level = readInt(floor["floor_level"]);
        _instance->MaxUnlockedFloor = std::max(_instance->MaxUnlockedFloor, level);
        _instance->Crowns[level] = {floor.has("exit_point_flag_acquired_at"), floor.has("hidden_flag_acquired_at"),
                                    floor.has("full_clear_flag_acquired_at")};
    }
}

void TowerEventDataManager::initInstance(int definitionId, int endsAt, int activatedAt) {
    _instance = TowerInstance{.TowerId = definitionId,
                              .ActivatedAt = activatedAt,
                              .EndsAt = endsAt,
                              .CharacterId = _instance ? _instance->CharacterId : 0};
}

void TowerEventDataManager::setEndtime(int value) {
    if (_instance) _instance->EndsAt = value;
}

void TowerEventDataManager::selectCharacter(int towerId, int characterId) {
    _dataManager->addTask(DataStackTask("Tower:SelectCharacter")
                              .with("TowerId", towerId)
                              .with("CharacterId", characterId)
                              .element("time", ServerTime::getTimestamp()),
                          SendTime::AT_ONCE);
    if (_instance) _instance->CharacterId = characterId;
}

void TowerEventDataManager::acquireExitCrown(int locationId) {
    _dataManager->addTask(DataStackTask("Tower:AcquireExitFlag")
                              .with("LocationId", locationId)
                              .element("time", ServerTime::getTimestamp()),
                          SendTime::AT_ONCE);
}

void TowerEventDataManager::unlockNextFloor() {
    if (_instance) ++_instance->MaxUnlockedFloor;
}

bool TowerEventDataManager::hasCrownOnFloor(int floor, int crown) const {
    if (!_instance || crown < CROWN_EXIT || crown > CROWN_CLEAR) return false;
    auto found = _instance->Crowns.find(floor);
    return found != _instance->Crowns.end() && found->second[size_t(crown - 1)];
}

void TowerEventDataManager::setCrownToFloor(int floor, int crown) {
    if (_instance && crown >= CROWN_EXIT && crown <= CROWN_CLEAR) _instance->Crowns[floor][size_t(crown - 1)] = true;
}

int TowerEventDataManager::getNumberOfCrowns(int floor) const {
    return hasCrownOnFloor(floor, CROWN_EXIT) + hasCrownOnFloor(floor, CROWN_VISIBLE) +
           hasCrownOnFloor(floor, CROWN_CLEAR);
}

// What the server sends on its own

namespace {

bool hasAll(const Dynamic& data, const char* name, std::initializer_list<const char*> keys) {
    if (data.isNull()) {
        MurroError::warning(name, "data is null!");
        return false;
    }
    MurroError::info(std::string(name) + ": received data => " + data.toJson());
    for (const char* key : keys) {
        if (data.has(key)) continue;
        MurroError::info(std::string(name) + ": missing " + key);
        return false;
    }
    return true;
}

/// The tower begins.
class TowerEventActivate : public IClientCommand {
public:
    explicit TowerEventActivate(Core* core) : _core(core) {}
    void process(const Dynamic& data) override {
        if (hasAll(data, "TowerEventActivate.process", {"definition_id", "activated_at", "ends_at"}))
            _core->getDataManager()->getTowerEventDataManager()->initInstance(
                readInt(data["definition_id"]), readInt(data["ends_at"]), readInt(data["activated_at"]));
    }

private:
    WeakRef<Core> _core;
};

/// With it comes its own energy.
class TowerEventEnergyCreate : public IClientCommand {
public:
    explicit TowerEventEnergyCreate(Core* core) : _core(core) {}
    void process(const Dynamic& data) override {
        if (hasAll(data, "TowerEventEnergyCreate.process",
                   {"last_regen_at", "remainder", "capacity", "amount", "regen"}))
            _core->getEnergyManager()->setEventEnergy(data);
    }

private:
    WeakRef<Core> _core;
};

const Register<TowerEventActivate, IClientCommand> activate("TowerEventActivate",
                                                            [](auto& c) { c.template constructor<Core*>(); });
const Register<TowerEventEnergyCreate, IClientCommand> energyCreate("TowerEventEnergyCreate",
                                                                    [](auto& c) { c.template constructor<Core*>(); });

} // namespace
