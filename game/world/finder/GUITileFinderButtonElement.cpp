/*
 * Builds a square glass button with a centred picture, and swaps that picture or hides the whole
 * button when its state changes.
 */
#include "game/world/finder/GUITileFinderButtonElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/gui/GUISkinManager.h"

constexpr int SIZE = 160, ICON = 120;

GUITileFinderButtonElement::GUITileFinderButtonElement()
    : GUIElement(GUISkinManager::getSkin("panel_glass")), _icon(make<GUIElement>()) {
    setName("finder");
    setPreferredWidth(SIZE);
    setPreferredHeight(SIZE);
    _icon->setAnchorAlign(GUIAlignType::MIDDLE_CENTER);
    _icon->setPivotAlign(GUIAlignType::MIDDLE_CENTER);
    _icon->setPreferredWidth(ICON);
    _icon->setPreferredHeight(ICON);
    _icon->setExpand(false);
    addChild(_icon);
    setIconState(STATE_ACTIVATE);
}

void GUITileFinderButtonElement::setIconState(const std::string& state) {
    // The member starts empty, so the constructor's first state counts as a change; a repeated
    // state ends here and touches no skin.
    if (std::exchange(_state, state) == state) return;
    setVisible(state != STATE_INACTIVE);
    const char* skin = state == STATE_CHARGE ? "tile_finder_charging"
                       : state == STATE_USE  ? "tile_finder_recharge"
                                             : "tile_finder_activate";
    // A hidden button keeps its last picture. Leaving that state is a change again, so the fitting
    // skin is set then.
    if (state != STATE_INACTIVE) _icon->setSkin(GUISkinManager::getSkin(skin));
}
