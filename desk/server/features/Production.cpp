/*
 * Keeps what the camp is making as the text that the game reports, and takes it apart for the
 * profile. A place reads "kind:item:time:taken", and places are joined by commas; learned things
 * read "kind:id". addKind turns this text into the lists of one kind, while emptyWorkshop edits
 * the same text when the fair is over and hands unfinished goods to Leftovers.
 */
#include "base/Text.h"
#include "desk/server/Leftovers.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include <string>

namespace {

/// How the profile names the parts of each kind.
struct Kind {
    // An empty `learned` marks a kind for which the profile gets no list of learned things, as
    // with crafting.
    const char *name, *list, *slot, *item, *time, *owned, *learned = "";
};
constexpr Kind KINDS[] = {{.name = "caravan",
                           .list = "caravans",
                           .slot = "caravan_id",
                           .item = "dest_id",
                           .time = "arrival",
                           .owned = "max_caravan",
                           .learned = "destinations"},
                          {.name = "cooking",
                           .list = "pots",
                           .slot = "pot_id",
                           .item = "pot_recipe_id",
                           .time = "finish",
                           .owned = "max_pot",
                           .learned = "pot_recipes"},
                          {.name = "metalurg",
                           .list = "anvils",
                           .slot = "anvil_id",
                           .item = "alloy_id",
                           .time = "finish",
                           .owned = "max_anvils",
                           .learned = "alloys"},
                          {.name = "crafting",
                           .list = "craftings",
                           .slot = "production_slot_id",
                           .item = "production_id",
                           .time = "finish",
                           .owned = "max_crafting_production_slots"}};

/// Everybody begins with one caravan; the first pot and the first anvil are free, and so is the workshop of an event.
constexpr const char* FIRST_PLACES = "caravan:0:0:0,cooking:0:0:0,metalurg:0:0:0,";
constexpr int CRAFTING_PLACES = 3; // free as well, but he takes them in the workshop himself

// Fills in one kind. profile["camp"] has to be there already, because the number of places is
// written into it.
void addKind(const Kind& kind, const std::string& places, const std::string& learned, const Dynamic& profile) {
    Dynamic list = Dynamic::array(), ids = Dynamic::array();
    for (const std::string& place : split(places, ",")) {
        std::vector<std::string> parts = split(place, ":");
        // Skips other kinds, and also the empty piece that a comma at the end may leave.
        if (parts.size() != 4 || parts[0] != kind.name) continue;
        // Time 0 means that the place is idle. It is compared as text, so it must be written as
        // exactly "0".
        bool isWorking = parts[2] != "0";
        // Slots are numbered by their order within the kind, from 1, so the order in the text has
        // to be kept.
        list.push(Dynamic::object({{kind.slot, list.size() + 1},
                                   {kind.item, Dynamic(parts[1]).toInt()},
                                   {kind.time, Dynamic(parts[2]).toDouble()},
                                   {"cargo", isWorking ? 1 : 0},
                                   {"unloaded", Dynamic(parts[3]).toInt()}}));
    }
    for (const std::string& entry : split(learned, ",")) {
        std::vector<std::string> parts = split(entry, ":");
        if (parts.size() == 2 && parts[0] == kind.name) ids.push(Dynamic(parts[1]).toInt());
    }
    profile.set(kind.list, list);
    if (*kind.learned) profile.set(kind.learned, ids);
    profile["camp"].set(kind.owned, list.size());
}

/// When the fair is over, what its workshop was still making is done.
/// "crafting:47:1766000000:0" is a place of it: what, until when, and how much of it was taken.
void emptyWorkshop(Player& player, Leftovers& left) {
    // Its id also tells Leftovers which event the goods come from.
    Seasons::Span fair = Seasons::findEvent("crafting_event_id", 1);
    if (!Seasons::isOver(player, fair)) return;
    // The text is built anew with all places in their old order; only crafting places that were
    // working change.
    std::string places;
    for (const std::string& place : split(player.part("production")["places"].toText(), ",")) {
        std::vector<std::string> parts = split(place, ":");
        if (place.empty()) continue;
        bool isWorking = parts.size() == 4 && parts[0] == "crafting" && parts[2] != "0";
        // Once the place is idle, a further run finds nothing to pay there.
        places += (isWorking ? "crafting:0:0:0" : place) + ",";
        if (!isWorking) continue;
        // What was taken already is subtracted from each of the goods: with a max of 5 and
        // "crafting:47:1766000000:2", 3 are left over.
        for (int row : Tables::getList("productions", Dynamic(parts[1]).toInt(), "cargo"))
            left.of(Leftovers::FAIR, fair.id)
                .add(Tables::getText("productions_cargo", row, "type"),
                     Tables::getInt("productions_cargo", row, "object_id"),
                     Tables::getInt("productions_cargo", row, "max") - Dynamic(parts[3]).toInt());
    }
    // With no places reported yet nothing is written; an empty text would count as a report and
    // hide FIRST_PLACES from the profile.
    if (!places.empty()) player.part("production").set("places", places);
}

} // namespace

/// What is made in the camp, as the game reports it: it goes on while nobody plays.
static const ServerFeature production({
    .profile =
        [](Player& player, Dynamic& profile) {
            if (!profile.has("camp")) profile.set("camp", Dynamic::object());
            Dynamic stored = player.part("production");
            // The first places hold only until the game's first report, which then replaces them
            // whole.
            std::string places = stored.has("places") ? stored["places"].toText() : FIRST_PLACES;
            for (const Kind& kind : KINDS) addKind(kind, places, stored["learned"].toText(), profile);
            // Has to follow the loop: addKind has just written the number of crafting places found
            // in the text, which is 0 for a new player, and this puts 3 in its place.
            profile["camp"].set("max_crafting_production_slots", CRAFTING_PLACES);
        },
    .ended = emptyWorkshop,
    .actions = {{"desk_production",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     // Both texts are replaced, not merged, so a report has to name everything
                     // that he has.
                     player.part("production").set("places", task.text("places")).set("learned", task.text("learned"));
                 }}},
});
