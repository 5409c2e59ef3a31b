#pragma once

class Core;

/// What the player sees when an event ends.
struct EventEnd {
    /// From now on its quests end with it, and whoever is in one of its places goes home. Who has finished its story
    /// gets the reward.
    static void listen(Core& core);
    /// He was in the middle of it. `isAnyLeft`: he had reached something and not taken it; the server sends it by mail.
    static void tell(Core& core, int eventId, bool isAnyLeft);
};
