#include "base/Text.h"
#include "desk/server/ServerFeature.h"
#include <algorithm>

namespace {

constexpr int LINE_IDS[] = {1, 2, 3, 5, 7, 9}, FIRST_OPEN[] = {8, 4, 0, 0, 0, 0}, SLOTS = 24;

/// "1,2,3," as numbers.
std::vector<int> numbers(const std::string& list, const char* delimiter) {
    std::vector<int> result;
    for (const std::string& part : split(list, delimiter))
        if (!part.empty()) result.push_back(Dynamic(part).toInt());
    return result;
}

/// Everybody begins with two buildings on the uppermost line.
Dynamic campOf(Player& player) {
    Dynamic camp = player.part("camp");
    if (!camp.has("buildings")) {
        std::string open;
        for (int count : FIRST_OPEN) open += std::to_string(count) + ",";
        camp.set("buildings", "1:1:1:22:0:-1,2:3:1:19:0:-1,").set("open", open).set("max_build", 2).set("rope", 1);
    }
    return camp;
}

/// Those of one of the two camps.
Dynamic buildingsIn(const std::string& list, int camp) {
    Dynamic buildings = Dynamic::array();
    for (const std::string& entry : split(list, ",")) {
        std::vector<int> building = numbers(entry, ":");
        size_t place = size_t(camp) * 2; // behind instance and kind
        if (building.size() == 6 && building[place + 1] >= 0)
            buildings.push(Dynamic::object({{"id", building[0]},
                                            {"def_id", building[1]},
                                            {"line_id", building[place]},
                                            {"slot", building[place + 1]}}));
    }
    return buildings;
}

/// What the levels until then have brought, also to who passed them before there were ropes.
int getRopeOf(int level) { return 1 + (level >= 25) + (level >= 45); }

/// What covers the lines, and how many slots were cleared for each height: prices go by that.
void addDebris(const std::vector<int>& open, const Dynamic& camp) {
    std::string ids, blocked, bought;
    int covered[3] = {};
    for (size_t i = 0; i < 6; ++i) {
        int count = SLOTS - (i < open.size() ? open[i] : 0);
        ids += (i ? "," : "") + std::to_string(LINE_IDS[i]);
        blocked += (i ? "," : "") + std::to_string(count);
        covered[i / 2] += count;
    }
    for (int i = 0; i < 3; ++i) bought += (i ? "," : "") + std::to_string((i ? 48 : 46) - covered[i]);
    camp.set("lines_ids", ids).set("lines_blocked", blocked).set("bought_tile_h", "2,3,4").set("bought_tile_c", bought);
}

} // namespace

/// The camp as the player laid it out. People and other buildings of the camp add themselves to the same object.
static const ServerFeature camp({
    .profile =
        [](Player& player, Dynamic& profile) {
            if (!profile.has("camp")) profile.set("camp", Dynamic::object());
            Dynamic stored = campOf(player), sent = profile["camp"];
            int shown = player.profile["camp_set"].toInt(1) == 2 ? 2 : 1;
            sent.set("buildings", buildingsIn(stored["buildings"].toText(), shown))
                .set("inactive_b", buildingsIn(stored["buildings"].toText(), 3 - shown));
            sent.set("max_build", stored["max_build"])
                .set("rope_id", std::max(stored["rope"].toInt(), getRopeOf(player.profile["level"].toInt())));
            addDebris(numbers(stored["open"].toText(), ","), sent);
        },
    .actions = {{"desk_camp",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     campOf(player)
                         .set("buildings", task.text("buildings"))
                         .set("open", task.text("open"))
                         .set("max_build", task.number("max_build"))
                         .set("rope", task.number("rope"));
                 }}},
});
