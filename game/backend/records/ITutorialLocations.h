#pragma once
#include <vector>

/// What the tutorial does to the map.
class ITutorialLocations {
public:
    virtual ~ITutorialLocations() = default;
    virtual std::vector<int> getTutorialRegionLocations() = 0; // all that it shows
    virtual std::vector<int> getLocationsToHide() = 0; // from the other pages
    virtual int getTutorialAtlasId() const = 0; // a page of its own, which comes first; 0: none
    virtual int getTutorialEventStory() const = 0; // an event that it teaches; 0: none
    static inline ITutorialLocations* instance = nullptr; // while somebody plays
};
