#pragma once
#include "engine/gui/GUIElement.h"

/// The tile finder's button in a mine. Its picture tells whether the finder can be switched on here, has to charge, or
/// is on.
class GUITileFinderButtonElement : public GUIElement {
public:
    static constexpr const char *STATE_ACTIVATE = "activate", *STATE_CHARGE = "charge", *STATE_USE = "use",
                                *STATE_INACTIVE = "inactive"; // too many tiles are left: it hides
    GUITileFinderButtonElement();
    void setIconState(const std::string& state);
    const std::string& getIconState() const { return _state; }

private:
    std::string _state;
    Ref<GUIElement> _icon;
};
