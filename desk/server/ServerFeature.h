#pragma once
#include "desk/server/Player.h"
#include <map>
#include <string>
#include <vector>

class Leftovers;

/// One action of the game, as it arrived.
struct ServerTask {
    std::string action;
    std::map<std::string, std::string> fields;
    std::string text(const std::string& name) const {
        auto found = fields.find(name);
        return found != fields.end() ? found->second : "";
    }
    int number(const std::string& name) const { return Dynamic(text(name)).toInt(); }
};

/// One call of the JSON API. "*" in its pattern stands for any part of the path.
struct ServerCall {
    std::vector<std::string> parts; // of the path
    std::map<std::string, std::string> query;
    Dynamic body;
    std::string text(const std::string& name) const {
        auto found = query.find(name);
        return found != query.end() ? found->second : "";
    }
};

/// A feature's share of the game server: a file of its own in `features/`. What no feature answers is simply confirmed.
///
///     static const ServerFeature camp({
///         .profile = [](Player& player, Dynamic& profile) { profile.set("camp", player.part("camp")); },
///         .actions = {{"camp_switch", [](Player& player, const ServerTask&, Dynamic&) { .. }}},
///     });
class ServerFeature {
public:
    using Profile = void (*)(Player& player, Dynamic& profile); // adds to the profile's reply
    using Action = void (*)(Player& player, const ServerTask& task, Dynamic& result); // applies it, adds to its result
    using Call = void (*)(Player& player, const ServerCall& call, Dynamic& reply); // fills "records"
    using Ended = void (*)(Player& player, Leftovers& left); // pays what he has reached in an event that is over
    struct Share {
        Profile profile = nullptr;
        Ended ended = nullptr; // at each login, before the profile
        std::vector<std::pair<std::string, Action>> actions;
        std::vector<std::pair<std::string, Call>> calls;
    };
    explicit ServerFeature(Share share);

    static void payWhatIsLeft(Player& player, Leftovers& left);
    static void completeProfile(Player& player, Dynamic& profile);
    static void apply(Player& player, const ServerTask& task, Dynamic& result);
    static bool answer(Player& player, const std::string& path, ServerCall& call, Dynamic& reply); // false: unknown

private:
    Share _share;
    const ServerFeature* _next;
};

/// Turns down an action: throw it from a feature, and the game shows its error view.
struct Refusal {
    std::string desc, errorKey;
};

/// Turns down an action that isn't possible any more, since others were faster: throw it before anything is changed. The
/// rest of the packet counts, and the game goes on.
struct TooLate {
    static constexpr int CODE = 11; // of its result
};
