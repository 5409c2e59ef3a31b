#pragma once

// What the player has switched and sees at once, behind the settings.
struct ParticlesSwitched {
    bool on;
};
struct IndicatorSwitched {}; // the arrow to a hero who is off the screen
