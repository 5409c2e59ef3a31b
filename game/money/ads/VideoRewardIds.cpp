#include "game/money/ads/VideoRewardIds.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"

VideoRewardGeneratedId VideoRewardIds::make(const std::string& placement, int defId, const std::string& seed) {
    std::string text =
        Session::getUid() + "_" + placement + "_" + (seed.empty() ? "" : seed + "_") + formatNumber(ServerTime::now());
    return _ids[placement].emplace_back(Id{defId, text});
}

void VideoRewardIds::forgetAll(const std::string& placement) { _ids.erase(placement); }

std::optional<VideoRewardGeneratedId> VideoRewardIds::getLast(const std::string& placement) const {
    auto found = _ids.find(placement);
    if (found == _ids.end() || found->second.empty()) return std::nullopt;
    return found->second.back();
}

std::optional<VideoRewardGeneratedId> VideoRewardIds::find(const std::string& placement,
                                                           const std::string& part) const {
    if (auto found = _ids.find(placement); found != _ids.end())
        for (const Id& id : found->second)
            if (contains(id.generated_def_id, part)) return id;
    return std::nullopt;
}

bool VideoRewardIds::removeLast(const std::string& placement) {
    if (!getLast(placement)) return false;
    _ids[placement].pop_back();
    return true;
}

bool VideoRewardIds::remove(const std::string& placement, const Id& id) {
    auto found = _ids.find(placement);
    return found != _ids.end() &&
           std::erase_if(found->second, [&](const Id& each) { return each.generated_def_id == id.generated_def_id; });
}
