#pragma once
#include "game/screens/AbstractPopup.h"

class MineScreen;
class SandGlass;
class TileFinderManager;

/// Switches the tile finder on in the mine that is played, or tells when that can be done. Its data: "tiles_left".
class TileFinderPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/tile_finder_popup_prototype.xml"; }
    void show_protected() override;
    void update_protected(double deltaMs) override;

private:
    TileFinderManager& finder() const;
    MineScreen* mine() const;
    void onButtonOK();
    void speedup();
    void showVideoUp_handler();
    Ref<SandGlass> _sandGlass; // turns while one is played
    bool _fewEnough = true, _isFilmOffered = false, _isCharging = false;
};
