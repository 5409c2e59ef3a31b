#pragma once

class Core;

/// The camp has two looks, by day and by night, with buildings of their own. Who shows one of them registers for this with
/// the core's `EventAggregator`: the player has changed to the other.
struct CampSwitched {};

void switchCamp(Core& core);
