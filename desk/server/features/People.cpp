#include "desk/server/ServerFeature.h"

/// Who stands in everybody's camp: the innkeeper, the smith and the cook; and Professor Hill, once he has been dug out.
/// Others come with quests, and the architect with his event.
static const ServerFeature people({
    .profile =
        [](Player& player, Dynamic& profile) {
            constexpr int PROFESSOR = 25, HIS_RESCUE = 1;
            if (!profile.has("camp")) profile.set("camp", Dynamic::object());
            Dynamic camp = profile["camp"], npcs = Dynamic::array();
            for (int id : {1, 2, 10, 34}) npcs.push(Dynamic::object({{"def_id", id}}));
            for (const Dynamic& quest : player.part("quests_finished", true).items())
                if (quest.toInt() == HIS_RESCUE) npcs.push(Dynamic::object({{"def_id", PROFESSOR}}));
            camp.set("npcs", npcs);
        },
});
