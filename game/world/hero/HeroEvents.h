#pragma once

class MineTile;

/// The hero did something on a mine's floor. Whoever waits for it (the tutorial, passes, offers) registers for this with
/// the core's `EventAggregator`.
struct HeroActed {
    enum Kind {
        digStarted, // the energy is spent
        dug, // the tile's loot may still be added to
        selected, // stands before something that can be moved
        moved,
        turned,
        used,
        teleported,
        talked,
        lacksEnergy,
    };
    Kind kind;
    MineTile* tile;
};
