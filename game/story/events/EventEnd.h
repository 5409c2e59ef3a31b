#pragma once

class Core;

/// An event ends while somebody is in the middle of it.
struct EventEnd {
    /// `isAnyLeft`: he had reached something and not taken it. The server sends it by mail.
    static void tell(Core& core, int eventId, bool isAnyLeft);
};
