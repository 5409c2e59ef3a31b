#include "game/player/energy/EventEnergyManager.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/csv_loaders/EnergyLoaderCSV.h"
#include <algorithm>
#include <cmath>
#include <stdexcept>

static constexpr int KIND = EnergyManagers::TOWER_ENERGY;

EventEnergyManager::EventEnergyManager(EnergyLoaderCSV* loader) : _loader(loader) { addCallback(onEnergyChanged); }

void EventEnergyManager::loadFromData(const Dynamic& data) {
    auto read = [&](const char* field) { return readInt(data[field]); };
    _energyId = read("energy_id");
    _energyRegen = _energyBaseRegen = read("regen");
    _energyMax = read("capacity");
    _lastReneratedAt = read("last_regen_at");
    _energyCurrent = read("amount");
    _energyCurrentRem = read("remainder");
    _fullSince = 0;
    if (isRunning() && !_energyMax && _loader) {
        _energyMax = _loader->getBaseCapacity(_energyId);
        _energyRegen = _loader->getBaseRegen(_energyId);
        _energyCurrent = _loader->getBaseAmount(_energyId);
        _lastReneratedAt = ServerTime::getTimestamp();
    }
    setEnergyFinishTime();
    revalidateEnergy();
}

// What has come since

/// Less than nothing, when a device's clock that ran fast has been put right: what came too early goes again.
void EventEnergyManager::revalidateEnergy() {
    constexpr double CORRECTION = 6; // seconds by which replies may move any clock
    double now = ServerTime::getTimestamp(), before = _energyCurrent;
    if (now + CORRECTION < _fullSince) _lastReneratedAt = _fullSince;
    else if (_energyCurrent >= _energyMax) { // a surplus stays
        _energyCurrentRem = 0;
        _lastReneratedAt = now;
        return;
    }
    double elapsed = std::floor(now - _lastReneratedAt + 0.5);
    double sum = getEnergyWithFraction() + _energyRegen / 3600.0 * elapsed, most = _energyMax;
    double total = std::max(0.0, sum), whole = std::floor(total);
    if (whole == before && sum >= -most) return; // the time counts on
    _energyCurrent = std::min(whole, double(_energyMax));
    _energyCurrentRem = _energyCurrent < _energyMax ? (total - whole) * ENERGY_REM_DENOMINATOR : 0;
    _lastReneratedAt = sum < 0 ? now + std::min(-sum, most) * 3600 / _energyRegen : now; // it was eaten up: he waits
    _fullSince = _energyCurrent >= _energyMax ? now : 0;
    setEnergyFinishTime();
    if (_energyCurrent != before) onEnergyChanged.dispatch(KIND, _energyCurrent > before);
}

int EventEnergyManager::getMsForNextEnergy() const {
    if (_energyCurrent >= _energyMax) return 0;
    double missing = 1 - _energyCurrentRem / ENERGY_REM_DENOMINATOR;
    if (_energyRegen < 1) return ENERGY_REFRESH_MINIMAL_INTERVAL_MS;
    return std::max(ENERGY_REFRESH_MINIMAL_INTERVAL_MS, truncToInt(std::ceil(missing * 3600000 / _energyRegen)));
}

double EventEnergyManager::getSecondsToFullEnergy() {
    double missing = std::max(0.0, _energyMax - _energyCurrent), next = getMsForNextEnergy() / 1000.0;
    return missing <= 1 || _energyRegen < 1 ? next : next + (missing - 1) * 3600 / _energyRegen;
}

void EventEnergyManager::setEnergyFinishTime() {
    double from = _energyCurrent < _energyMax ? _lastReneratedAt : ServerTime::getTimestamp();
    _fullEnergyRegeneratedAt = std::round(from + getSecondsToFullEnergy());
}

// Changes

void EventEnergyManager::setEnergyMax(int value) {
    _energyMax = value;
    revalidateEnergy();
    setEnergyFinishTime();
    onEnergyChanged.dispatch(KIND, false);
}

void EventEnergyManager::setEnergyRegen(int value) {
    _energyRegen = value;
    revalidateEnergy();
    setEnergyFinishTime();
    onEnergyChanged.dispatch(KIND, false);
}

void EventEnergyManager::addEnergy(int amount, const std::string& reason) {
    revalidateEnergy();
    bool wasFull = _energyCurrent >= _energyMax;
    _energyCurrent += amount;
    if (_energyCurrent < 0) {
        MurroError::warning("EventEnergyManager.addEnergy", "added " + formatNumber(amount) + " energy and now have " +
                                                                formatNumber(_energyCurrent) + " [" + reason + "]");
        _energyCurrent = 0;
    }
    if (wasFull && _energyCurrent < _energyMax) {
        _energyCurrentRem = _fullSince = 0;
        _lastReneratedAt = ServerTime::getTimestamp();
    }
    revalidateEnergy();
    setEnergyFinishTime();
    onEnergyChanged.dispatch(KIND, false);
}

void EventEnergyManager::pause() { throw std::logic_error("The tower's energy can't be paused"); }
