#pragma once
class Core;

/// How deep the player gets below the camp: the first lines are 2 slots high, and a longer rope reaches those of 3 and 4.
class CampRope {
public:
    /// By a line's height, the level that brings its rope.
    static constexpr int FREE_ROPE_LEVELS[] = {0, 0, 25, 25, 45, 45};
    static bool reaches(const Core& core, int line); // numbered from the top
    /// The level from which a building so high has a place; 0: it has one already.
    static int getLevelFor(const Core& core, int rows);
    static int countRubble(const Core& core); // places that he could clear
};
