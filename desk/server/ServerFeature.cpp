#include "desk/server/ServerFeature.h"
#include "base/Text.h"

namespace {

const ServerFeature*& first() {
    static const ServerFeature* feature = nullptr;
    return feature;
}

bool matches(const std::vector<std::string>& pattern, const std::vector<std::string>& path) {
    if (pattern.size() != path.size()) return false;
    for (size_t i = 0; i < pattern.size(); ++i)
        if (pattern[i] != "*" && pattern[i] != path[i]) return false;
    return true;
}

} // namespace

ServerFeature::ServerFeature(Share share) : _share(std::move(share)), _next(first()) { first() = this; }

void ServerFeature::payWhatIsLeft(Player& player, Leftovers& left) {
    for (const ServerFeature* f = first(); f; f = f->_next)
        if (f->_share.ended) f->_share.ended(player, left);
}

void ServerFeature::completeProfile(Player& player, Dynamic& profile) {
    for (const ServerFeature* f = first(); f; f = f->_next)
        if (f->_share.profile) f->_share.profile(player, profile);
}

void ServerFeature::apply(Player& player, const ServerTask& task, Dynamic& result) {
    for (const ServerFeature* f = first(); f; f = f->_next)
        for (const auto& [name, action] : f->_share.actions)
            if (name == task.action) action(player, task, result);
}

bool ServerFeature::answer(Player& player, const std::string& path, ServerCall& call, Dynamic& reply) {
    call.parts = split(path, "/");
    for (const ServerFeature* f = first(); f; f = f->_next)
        for (const auto& [pattern, answer] : f->_share.calls) {
            if (!matches(split(pattern, "/"), call.parts)) continue;
            answer(player, call, reply);
            return true;
        }
    return false;
}
