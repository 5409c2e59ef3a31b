#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include <deque>
#include <set>
#include <string>
#include <vector>

/// What the preloader asks of the mines and their tables. Whoever brings mines installs it.
class IMineGraphics {
public:
    static IMineGraphics* instance; // null: there are no mines yet
    virtual ~IMineGraphics() = default;
    /// Gives the mine's floors, or none when its plan can't be had.
    virtual void loadFloors(int mineId, const Callback<const std::vector<Dynamic>&>& done) = 0;
    virtual std::string backgroundGraphic(int id) = 0;
    virtual std::string backgroundSound(int id) = 0;
    virtual std::string addonGraphic(int id) = 0;
    virtual std::string subtypeGraphic(int id) = 0;
    virtual std::string draggableGraphic(int id) = 0;
    virtual std::string tokenGraphic(int id) = 0;
    virtual std::string objectGraphic(int id, const std::string& type) = 0;
};

/// Fetches, in the background and one file after the other, what the mines will need that the player enters soon. It
/// rests while the screen changes, and away from camp, city and mine. A mine of which something didn't come counts as not
/// asked for.
class AssetsPreloader : public AbstractGameObject {
public:
    static bool disabled;
    void preloadMine(int p_mineId);
    void assetLoadedFromAssetManager(const std::string& p_asset); // a file that the game got itself
    void onChangingScreen_handler(bool value, const std::string& activeScreen);
    void pause() { _paused = true; }
    void unpause();
    void mineGraphicsGone(); // the session ends: the next one begins with the same mine
    bool isPaused() const { return _paused || disabled; }

protected:
    void dispose_protected() override;

private:
    void loadNext();
    void floorsLoaded(const std::vector<Dynamic>& floors);
    void parseFloor(const Dynamic& floor);
    void addToLoad(const std::string& id);
    void loadNextAsset();
    std::deque<std::string> _assetsToLoad;
    std::set<std::string> _assetsLoaded;
    std::deque<int> _minesToPreload;
    std::set<int> _minesPreloaded;
    int _currentId = 0;
    bool _paused = false, _planRead = false, _downloading = false, _isWhole = true; // of the current mine
};
