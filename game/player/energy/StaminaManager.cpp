#include "game/player/energy/StaminaManager.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/tasks/TaskManager.h"
#include <algorithm>
#include <cmath>

static constexpr double HOUR = 3600000;
static constexpr size_t LONGEST_LOG = 5000, MOST_GAINS = 5000;

StaminaManager::StaminaManager(DataManager* dataManager, LoadersManager* loadersManager,
                               GlobalTaskManager* globalTaskManager, InventoryManager* inventoryManager)
    : _dataManager(dataManager), _loadersManager(loadersManager), _globalTaskManager(globalTaskManager),
      _inventoryManager(inventoryManager) {
    dataManager->onRefusal.add(bind(this, [this](const std::string&, const std::string& reason) { report(reason); }));
}

void StaminaManager::initStamina() {
    const Dynamic& profile = _dataManager->getMainXml();
    _isLogged = readInt(profile["config_stamina_log"]) == 1;
    _gains.clear();
    _staminaCurrent = readNumber(profile["stamina"]);
    if (!std::isfinite(_staminaCurrent)) _staminaCurrent = 0;
    _staminaBaseRegen = std::min(_loadersManager->getConfigsLoader()->getStaminaReg(), readInt(profile["stamina_reg"]));
    _inventoryManager->refreshStaminaStats(true);
    log("init", _generated);
    calculateCycle();
    _staminaTime = ServerTime::getElapsed() * 1000 - (_staminaCycle - 1000.0 * readInt(profile["stamina_time"]));
    _owedUntil = _staminaTime;
}

void StaminaManager::calculateCycle() { _staminaCycle = _staminaRegen < 1 ? 0 : std::ceil(HOUR / _staminaRegen); }
double StaminaManager::getStaminaTime() const { return ServerTime::getElapsed() * 1000 - _staminaTime; }

/// Every cycle that has passed brings one unit, up to the limit. Nothing is saved for later.
void StaminaManager::catchUp() {
    if (_staminaCycle <= 0) return;
    giveBack();
    // the one that ends this very moment comes next time
    double cycles = std::ceil(getStaminaTime() / _staminaCycle) - 1;
    if (cycles < 1) return;
    double from = std::exchange(_staminaTime, _staminaTime + cycles * _staminaCycle);
    double gain = std::min(cycles, std::max(0.0, std::ceil(_staminaMax - _staminaCurrent)));
    if (gain < 1) return;
    for (int i = 1; i <= gain; ++i) _gains.push_back(from + i * _staminaCycle);
    if (_gains.size() > MOST_GAINS) _gains.erase(_gains.begin(), _gains.end() - MOST_GAINS);
    _staminaCurrent += gain;
    _generated += int(gain);
    onStaminaChanged.dispatch(EnergyManagers::STAMINA, false);
}

/// A device's clock ran fast, and the server has put it right: what came too early goes again. For what is eaten up
/// already he waits.
void StaminaManager::giveBack() {
    double now = std::max(ServerTime::getElapsed() * 1000, _owedUntil), ahead = _staminaTime - now;
    if (ahead < _staminaCycle) return;
    auto early = std::upper_bound(_gains.begin(), _gains.end(), now);
    double given = double(_gains.end() - early), left = std::min(given, std::floor(std::max(0.0, _staminaCurrent)));
    _gains.erase(early, _gains.end());
    _staminaTime -= (std::ceil(ahead / _staminaCycle) - (given - left)) * _staminaCycle;
    _owedUntil = _staminaTime;
    if (left < 1) return;
    _staminaCurrent -= left;
    onStaminaChanged.dispatch(EnergyManagers::STAMINA, false);
}

void StaminaManager::update() {
    double before = _staminaCurrent;
    calculateCycle();
    catchUp();
    if (_staminaCurrent != before) onStaminaChanged.dispatch(EnergyManagers::STAMINA, true);
}

double StaminaManager::getCurrentEnergy(bool withRevalidate) {
    if (withRevalidate) catchUp();
    return _staminaCurrent;
}

int StaminaManager::getEnergyFinishTime() {
    catchUp();
    double missing = std::max(0.0, _staminaMax - _staminaCurrent);
    if (_staminaRegen < 1) return 0; // never: nobody counts down to it
    return truncToInt(missing / _staminaRegen * 3600 + ServerTime::getTimestamp() - getStaminaTime() / 1000);
}

void StaminaManager::switchBaseRegen(bool on) {
    if (on) {
        if (!_staminaBaseRegen) _staminaTime = ServerTime::getElapsed() * 1000;
        _staminaBaseRegen = _loadersManager->getConfigsLoader()->getStaminaReg();
        _dataManager->turnOnStaminaReg();
    } else {
        _staminaBaseRegen = 0;
        _dataManager->turnOffStaminaReg();
    }
}

void StaminaManager::addEnergy(int amount, const std::string& reason) { change(reason, amount); }

void StaminaManager::removeEnergy(int amount, const std::string& reason) {
    change(reason, -amount);
    if (_globalTaskManager) _globalTaskManager->doTaskAction("spend_energy", amount);
}

void StaminaManager::change(const std::string& reason, int value) {
    if (_generated > 0) log("stamina_generated", std::exchange(_generated, 0));
    log(reason, value);
    _staminaCurrent += value;
    onStaminaChanged.dispatch(EnergyManagers::STAMINA, false);
}

/// The server gets it when it doesn't believe in our energy.
void StaminaManager::log(const std::string& reason, double value) {
    if (!_isLogged) return;
    for (const std::string& entry :
         {reason, formatNumber(value), formatNumber(_staminaCurrent), formatNumber(ServerTime::now())})
        _log.push_back(entry);
    if (_log.size() > LONGEST_LOG) _log.erase(_log.begin(), _log.end() - LONGEST_LOG);
}

void StaminaManager::report(const std::string& refusal) {
    if (contains(refusal, "insufficient stamina") && !_log.empty())
        MurroError::warning("insufficient_stamina", join(std::exchange(_log, {}), "|"), false);
}
