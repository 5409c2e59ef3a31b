#pragma once
#include "engine/node/GNode.h"
#include <string>

class GUI;
class GUIElement;

/// What testers see over the running game: a line of figures, the last lines of the log, the place of the tile they
/// tapped, and the small button that opens their panel. It takes no input: the button is asked where it lies.
class TesterOverlay : public Object {
public:
    static constexpr double HEIGHT = 1536; // the screen's, in units of the overlay and the panel
    static double pixel(); // so many units
    static double width();
    /// A layer over all that there is now, with a camera of its own.
    static Ref<GNode> makeLayer(const char* name, int cameraGroup, WeakRef<GUI>& gui);

    bool isStatsVisible() const { return _stats; }
    bool isConsoleVisible() const { return _log; }
    bool isTilePositionVisible() const { return _tilePosition; }
    void setStatsVisible(bool value);
    void setConsoleVisible(bool value) { _log = value; }
    void setTilePositionVisible(bool value) { _tilePosition = value; }
    void setButtonActive(bool value) { _button = value; }
    bool isOnButton(double x, double y) const; // pixels
    void SetMineTilePositionText(const std::string& value) { _tile = value; }

    void update(double seconds);
    void rebuild(); // there is another game below it

protected:
    void onDispose() override;

private:
    void build();
    static std::string describe();
    static std::string lastLines();

    bool _stats = false, _log = false, _tilePosition = false, _button = false;
    double _timer = 0; // seconds until the next line of figures
    std::string _tile = "-";
    Ref<GNode> _layer;
    WeakRef<GUI> _gui;
    WeakRef<GUIElement> _statsLabel, _logLabel, _tileLabel, _buttonElement;
};
