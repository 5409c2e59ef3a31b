/*
 * Keeps two lists in the player's state, active quests as objects with def_id and step, and
 * finished ones as plain ids. accept_quest and complete_quest_step change single entries of the
 * active list, while desk_quests replaces both lists at once.
 */
#include "desk/server/ServerFeature.h"

/// Accepted quests with the step that they are at, and finished ones. How many steps a quest has stands in the game's
/// tables.
static const ServerFeature quests({
    .profile =
        [](Player& player, Dynamic& profile) {
            // The game takes active quests as a list, but finished ones as one text such as "3,7".
            profile.set("quests_a", player.part("quests_active", true));
            std::string finished;
            for (const Dynamic& id : player.part("quests_finished", true).items())
                finished += (finished.empty() ? "" : ",") + id.toText();
            profile.set("quests_f", finished);
        },
    .actions =
        {
            {"accept_quest",
             [](Player& player, const ServerTask& task, Dynamic&) {
                 // Accepting a quest twice changes nothing; otherwise it would stand there twice,
                 // the second time back at step 1.
                 for (const Dynamic& quest : player.part("quests_active", true).items())
                     if (quest["def_id"].toInt() == task.number("quest_id")) return;
                 player.part("quests_active", true)
                     .push(Dynamic::object({{"def_id", task.number("quest_id")}, {"step", 1}}));
             }},
            {"desk_quests", // from the Ledger: the same with their objectives
             [](Player& player, const ServerTask& task, Dynamic&) {
                 std::string error;
                 player.state.set("quests_active", Dynamic::fromJson(task.text("active"), &error));
                 // The ids come as "3,7"; the brackets make a JSON array of them, and an empty
                 // text becomes an empty array.
                 player.state.set("quests_finished", Dynamic::fromJson("[" + task.text("finished") + "]", &error));
                 // A region of 0 leaves the known one as it is.
                 if (int region = task.number("region")) player.profile.set("region", region);
             }},
            {"complete_quest_step",
             [](Player& player, const ServerTask& task, Dynamic&) {
                 // A quest that isn't active is passed over without an error.
                 Dynamic active = player.part("quests_active", true);
                 for (int i = 0; i < active.size(); ++i)
                     if (active[i]["def_id"].toInt() == task.number("quest_id"))
                         active[i].set("step", active[i]["step"].toInt() + 1);
             }},
        },
});
