#pragma once

/// What a tester has switched on. The developer console writes them; nobody else can.
struct TesterSwitches {
    static inline int timeOffset = 0;          // hours by which the game's clock is ahead
    static inline bool ghostWalk = false;      // walks through walls
    static inline bool massDig = false;        // digs whole areas
};
