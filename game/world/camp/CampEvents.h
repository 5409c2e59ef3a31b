#pragma once

/// The player changed his camp. The achievements count it: they register for this with the core's `EventAggregator`.
struct CampActed {
    enum Kind { buildingBought, debrisRemoved };
    Kind kind;
};
