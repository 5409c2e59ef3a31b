#pragma once
#include "game/backend/IVideoRewardsManager.h"
#include <map>
#include <vector>

/// The ids under which the server pays for films, by placement. Each is kept until its film has been paid.
class VideoRewardIds {
public:
    using Id = VideoRewardGeneratedId;
    Id make(const std::string& placement, int defId, const std::string& seed);
    void forgetAll(const std::string& placement); // none can follow
    bool wasMade(const std::string& placement) const { return _ids.contains(placement); }
    std::optional<Id> getLast(const std::string& placement) const;
    /// The one made for a certain thing, such as "_Q34_" for a quest.
    std::optional<Id> find(const std::string& placement, const std::string& part) const;
    bool removeLast(const std::string& placement);
    bool remove(const std::string& placement, const Id& id);

private:
    std::map<std::string, std::vector<Id>> _ids;
};
