#pragma once
#include "base/Object.h"

/// What the player has switched on and off on this device. A setter stores its value at once.
class PlayerSettings : public Object {
public:
    void read();

    bool isGemConfirmation() const { return _gemConfirmation; } // he is asked before gems are spent
    void setGemConfirmation(bool value);
    bool isDiggingQueueSettings() const { return _diggingQueueSettings; } // the hero remembers further taps
    void setDiggingQueueSettings(bool value);
    bool isEnabledParticleEffects() const { return _enableParticleEffects; }
    void setEnabledParticleEffects(bool value);
    bool isEnabledOffScreenIndicator() const { return _enableOffScreenIndicator; } // points at a hero out of sight
    void setEnabledOffScreenIndicator(bool value);
    /// What his last login brought him for linking his account; see `LinkAccountPopup`.
    int getPairedAccountBonus() const { return _pairedAccountBonus; }
    void setPairedAccountBonus(int value);

private:
    bool _gemConfirmation = false, _diggingQueueSettings = false, _enableParticleEffects = false,
         _enableOffScreenIndicator = true;
    int _pairedAccountBonus = 0;
};
