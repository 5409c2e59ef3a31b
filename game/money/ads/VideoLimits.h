#pragma once
#include "base/Dynamic.h"
#include "client/signals/EventSignal.h"
#include <map>
#include <string>

class DataManager;
class VideoAdsLoaderCSV;

/// How many films the player has seen, by placement: of this day, and towards a bonus that comes after so many. The
/// server counts them; until it has told, this counts along.
class VideoLimits {
public:
    void init(VideoAdsLoaderCSV* table, DataManager* dataManager);
    void read(const Dynamic& item); // what the server tells of one placement
    void add(const std::string& placement); // he has seen one

    int getCount(const std::string& placement) const; // today
    bool isReached(const std::string& placement) const;
    int getSecondsToReset(const std::string& placement) const;
    int getCooldown(const std::string& placement) const; // seconds until the next one; -1: none is offered there
    int getStackCounter(const std::string& placement) const;
    void addToStackCounter(const std::string& placement, int change);
    int getBonuses(const std::string& placement) const; // that he hasn't taken yet

    event::Signal0 onChanged, onStackCounterChanged;

private:
    struct Seen {
        int count = 0, watchedAt = 0, stackCounter = 0;
    };
    Seen get(const std::string& placement) const;
    std::map<std::string, Seen> _seen;
    WeakRef<VideoAdsLoaderCSV> _table;
    WeakRef<DataManager> _dataManager;
};
