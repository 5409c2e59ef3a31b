#pragma once
#include "base/Guests.h"

/// Whoever opens something small over a screen that is no popup: the panel below a counter, a hint, a filter, the stories
/// of a folded button. The back key closes that before it leaves the screen.
class OpenPanel : public Guests<OpenPanel> {
public:
    virtual bool closePanel() = 0; // false: none is open there
};
