#pragma once
#include "game/screens/popups/WarningPopup.h"
#include <vector>

/// Fills the memory while it is open, so that testers see what the game does when the device runs out of it.
class SpamMemoryPopup : public WarningPopup {
protected:
    void update_protected(double deltaMs) override;
    void dispose_protected() override;

private:
    static constexpr int BLOCK = 16, MOST = 1024; // megabytes
    std::vector<std::vector<char>> _blocks;
    double _seconds = 0;
};
