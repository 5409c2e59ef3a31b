#pragma once
#include "base/Object.h"
#include "engine/components/clip/animation/Timeline.h"
#include <optional>
#include <string>
#include <vector>

/// A named movement of a clip: its timelines, how long it lasts, and whether it is meant to loop.
class Animation : public Object {
public:
    Animation(const std::optional<std::string>& name, std::vector<Ref<Timeline>> timelines, double duration,
              const std::optional<std::string>& type);
    const std::vector<Ref<Timeline>>& getTimelines() const { return _timelines; }
    void apply(ClipStructure* structure, double lastTime, double time, bool loop, std::vector<Ref<Event>>* events,
               double endTime);
    void removeTimelinesBySymbolIndex(int symbolIndex);
    const std::string& getName() const { return _name; }
    const std::string& toString() const { return _name; }
    const std::string& getType() const { return _type; }
    double duration; // seconds

    /// Where in a row of keys of `step` entries the first one after `target` begins; the last one if there is none.
    static int binarySearch(const std::vector<double>& values, double target, int step);
    static int binarySearch1(const std::vector<double>& values, double target);

protected:
    void onDispose() override;

private:
    std::string _name, _type;
    std::vector<Ref<Timeline>> _timelines; // those that hide come first; a removed one leaves a gap
};
