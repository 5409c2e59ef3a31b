#pragma once

/// Keeps the desk's server up to date about the floor that is played: switches, things that were moved, uncovered
/// places, people. So it needs no copy of the mines' rules; `features/Mines.cpp` stores what this reports.
struct FloorLedger {
    static void follow(); // whatever game runs in this process, from now on
};
