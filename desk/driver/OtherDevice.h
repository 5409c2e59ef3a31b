#pragma once

/// The same person's second device, which scripts play on by `elsewhere`. It is a game of its own, in another process, on the
/// same server, and its storage lies beside this one's.
class OtherDevice {
public:
    static void forget(); // all that it keeps
};
