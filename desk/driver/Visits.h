#pragma once

class Driver;

/// A player who comes at his hours: tired, he eats what he holds, then leaves and digs on when he is back.
/// `visits 8 13 20` tells the hours; without it he stays, and digs nothing when he is tired.
class Visits {
public:
    static void rest(Driver& driver, int energy); // until he has that much
    static void awaitMine(Driver& driver, int id); // until it is new again
    static bool isPuzzled(); // a puzzle is in his way; without `visits` the script solves it
    static bool solvePuzzle(Driver& driver); // false: there was none
    static inline int blocks = 0; // dug in all
};
