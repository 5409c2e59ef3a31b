#pragma once
#include "base/Object.h"
#include "game/world/finder/SearchableMine.h"
#include <deque>
#include <map>

class MineLoader;
class ParticleTileFinder;
class TileFinderController;

/// Shows the player the way to the nearest tile of a mine that is still to be dug, over stairs and through teleports.
/// The server tells how he left the other floors; the one that he is on is looked at as it is.
class TileFinder : public Object {
public:
    explicit TileFinder(MineLoader* floor); // that is played
    ~TileFinder() override;
    /// With the finder switched on here he may want to search at any moment.
    void mineEntered(bool isActive);
    void floorChanged(bool isActive); // he has taken the stairs
    void findTile();

protected:
    void onDispose() override;

private:
    void getAllFloors();
    void addAnotherFloorData(const Dynamic& reply);
    void init(bool walkableNpcs);
    void forgetFloors();
    PathArray find();
    void hideWay();
    void animatePathfinderWay();
    void highlight(int x, int y);

    struct OtherFloor {
        explicit OtherFloor(const Ref<MineLoader>& mine) : mine(mine), view(*mine) {}
        Ref<MineLoader> mine;
        SearchableMine view;
    };
    WeakRef<MineLoader> _floor;
    SearchableMine _view; // of it
    Ref<TileFinderController> _controller;
    std::map<int, std::unique_ptr<OtherFloor>>
        _otherFloorsMap; // by the ids that stairs name; also the copy of the played one
    std::deque<int> _asked; // the search of each answer that is still to come
    int _search = 0, _number = 0; // the floor's that he is on
    bool _isWanted = false, _walkableNpcs = false; // he has tapped and waits; people don't block now
    PathArray _path; // still to be shown
    WeakRef<ParticleTileFinder> _effect;
};
