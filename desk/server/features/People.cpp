#include "desk/server/ServerFeature.h"

/// Who stands in everybody's camp: Professor Hill, the innkeeper, the smith and the cook. Others come with quests.
static const ServerFeature people({
    .profile =
        [](Player&, Dynamic& profile) {
            if (!profile.has("camp")) profile.set("camp", Dynamic::object());
            Dynamic camp = profile["camp"], npcs = Dynamic::array();
            for (int id : {25, 1, 2, 10}) npcs.push(Dynamic::object({{"def_id", id}}));
            camp.set("npcs", npcs);
        },
});
