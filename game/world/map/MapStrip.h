#pragma once
#include "base/Object.h"
#include "engine/tween/RunningTween.h"
#include <functional>
#include <string>
#include <vector>

class Core;
class DragController;
class GMouseInput;
class GUIElement;
class IMurroCameraController;
class MapLocation;
class ScreenAssetWrapper;

/// Mines on a strip of land that scrolls sideways: pages of the map, and the maps of events. A tap on a mine opens the
/// popup to enter it, or tells why it is locked.
///
/// The prototype that it is given has "scroll", and in it "backgrounds", "dots" and "locations". Whoever shows it says
/// where each mine lies:
///
///     _strip = make<MapStrip>(_core, _assetWrapper, _prototypeInstance, getCamera());
///     for (MapLocation* mine : mines) _strip->add(mine, x += 390, y);
///     _strip->show("map_bg_home");
class MapStrip : public Object {
public:
    static constexpr double MARGIN = 330; // beside the last mine
    static constexpr double SIGN = 400; // a mine with its name is that wide
    static double getStep(); // from one mine of a row to the next

    MapStrip(Core* core, ScreenAssetWrapper* assets, GUIElement* content, IMurroCameraController* camera);
    std::function<bool()> isOpen = [] { return true; }; // false: all mines are locked, as their event is over

    void add(MapLocation* location, double x, double y, bool hasPath = true); // from the one before
    void show(const std::string& background);
    void refresh(); // draws all mines anew
    void update(double delta); // milliseconds

    /// What opens next by itself, and in how many seconds; null: nothing.
    GUIElement* getNextToOpen(double& seconds) const;

    Ref<DragController> drag(const GMouseInput& input);
    // to the last open one if there is no such
    void scrollTo(const std::function<bool(MapLocation&)>& isWanted);
    void scrollTo(GUIElement* element, double seconds);
    void setScroll(double x);
    double getScroll() const;
    /// What the player looks at, for the strip that takes this one's place in another window.
    struct View {
        double scroll;
        int explainedMine; // its bubble says why it is locked; 0: none
    };
    View getView() const;
    void setView(const View& view);

protected:
    void onDispose() override;

private:
    struct Mark {
        WeakRef<MapLocation> location;
        WeakRef<GUIElement> element;
        double x, y;
        bool isRefreshing = false; // it can be dug, as soon as that time is over
        bool isWaiting = false; // for the time at which it opens
        bool wasLocked = false; // a new level opens some while he looks at them
    };
    void addPath(const Mark& from, const Mark& to);
    void draw(Mark& mark);
    void drawBadges(const Mark& mark, bool locked);
    void drawInfo(Mark& mark);
    static void showPressed(const Mark& mark, bool isPressed);
    void locationMouseUp(const Mark& mark);
    void tellWhyLocked(const Mark& mark);
    bool isLocked(const MapLocation& location, bool ignoreStartTime = false) const;
    void invalidate();
    double clampScroll(double x) const; // with this place in the middle
    GUIElement* layer(const char* name) const;

    WeakRef<Core> _core;
    WeakRef<ScreenAssetWrapper> _assets;
    WeakRef<GUIElement> _content;
    WeakRef<IMurroCameraController> _camera;
    std::vector<Mark> _marks;
    WeakRef<GUIElement> _bubble; // the last one that said why a mine is locked
    RunningTween _bubbleFades;
    double _scrollRight = 0, _sinceInfo = 0;
    // what moves it ends with it: the next strip lies on the same layers
    WeakRef<DragController> _drag;
    RunningTween _glide;
    bool _wasOpen = true;
};
