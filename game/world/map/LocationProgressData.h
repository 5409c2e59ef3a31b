#pragma once
#include "base/Dynamic.h"
#include "engine/GCallback.h"
#include <map>

class LocationsLoaderCSV;

/// How much of a location is dug, and how much there is.
class ILocationProgressData : public Object {
public:
    virtual void addProgress(int level, int count) = 0;
    virtual bool isMissingLastTileAtLastFloor(int level) = 0; // one tile is left, on that floor
    virtual int getDiggedTiles() const = 0;
    virtual int getTotalTiles() const = 0;
    int getDiggableTiles() const { return getTotalTiles() - getDiggedTiles(); }
    virtual bool mapIsDone() const = 0;
    virtual void refreshMineCompleted() = 0;
    virtual void reset() = 0;
    /// What the server says when one enters.
    virtual void parseProgressFromEnterMine(const Dynamic& floorProgress, int currentRotationFloor) = 0;
    virtual void setFloorResetCount(int count) = 0;
    int getFloorResetCount() const { return _floorResetCount; }
    GCallback0& getDiggedTilesChangeSignal() { return _diggedTilesChangeSignal; }

protected:
    GCallback0 _diggedTilesChangeSignal;
    int _floorResetCount = -1;
};

/// An ordinary location: all of its floors count. What is dug beyond a floor's tiles counts on both sides.
class LocationProgressData : public ILocationProgressData {
public:
    LocationProgressData(int locationId, const Dynamic& record, LocationsLoaderCSV* loader);
    void addProgress(int level, int count) override;
    bool isMissingLastTileAtLastFloor(int level) override;
    int getDiggedTiles() const override { return _diggedTiles; }
    int getTotalTiles() const override { return _totalTiles + _extraProgress; }
    bool mapIsDone() const override { return _totalTiles && getTotalTiles() == _diggedTiles; }
    void refreshMineCompleted() override;
    void reset() override;
    void parseProgressFromEnterMine(const Dynamic& floorProgress, int currentRotationFloor) override;
    void setFloorResetCount(int count) override { _floorResetCount = count; }
    int getProgressAtLevel(int level) const;
    int getMaxProgressAtLevel(int level) const;

private:
    void addAll(const Dynamic& floors, const char* levelField);
    int _locationId;
    std::map<int, int> _floorProgress, _floorMaxProgress;
    int _diggedTiles = 0, _totalTiles = 0, _extraProgress = 0;
};

/// A location that is new again after a while: it has one floor at a time, which the count of its renewals chooses.
class RefreshableLocationProgressData : public ILocationProgressData {
public:
    RefreshableLocationProgressData(int locationId, const Dynamic& record, LocationsLoaderCSV* loader);
    void addProgress(int level, int count) override;
    bool isMissingLastTileAtLastFloor(int) override { return getDiggableTiles() == 1; }
    int getDiggedTiles() const override { return _diggedTiles; }
    int getTotalTiles() const override { return _totalTiles; }
    bool mapIsDone() const override { return false; }
    void refreshMineCompleted() override;
    void reset() override { _diggedTiles = 0; }
    void parseProgressFromEnterMine(const Dynamic& floorProgress, int currentRotationFloor) override;
    void setFloorResetCount(int count) override;

private:
    void choose(int index);
    int calculateRandomLevel(int index) const;
    int getAllTilesForFloorOfRefreshableMine(int level) const;
    int _locationId;
    WeakRef<LocationsLoaderCSV> _locationLoader;
    int _diggedTiles = 0, _totalTiles = 0, _rotatedLevel = 0, _resetCount = -1;
};
