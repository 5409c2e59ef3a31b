#pragma once
#include "engine/geom/GPoint.h"
#include "engine/node/GNode.h"

class GTexture;

/// A cell of the board: column, and row from the bottom.
struct SlidingPuzzleCell {
    int x = 0, y = 0;
    bool operator==(const SlidingPuzzleCell&) const = default;
};

/// One block of a sliding puzzle. Places are the board's, y upwards.
class SlidingPuzzleBlock : public Object {
public:
    SlidingPuzzleBlock(GNode* holder, GTexture* texture, const SlidingPuzzleCell& startingCoord,
                       const GPoint& position);
    const SlidingPuzzleCell startingCoords; // its own cell
    SlidingPuzzleCell coord; // where it is now
    bool isAtStartingCoord() const { return coord == startingCoords; }

    const GPoint& getPosition() const { return _position; }
    void setPosition(const GPoint& position);
    void MoveToPosition(const GPoint& target, double duration);
    bool update(double seconds); // true: its slide has just ended
    void setVisible(bool value) { _node->setVisible(value); }
    bool isVisible() const { return _node->isVisible(); }

protected:
    void onDispose() override;

private:
    Ref<GNode> _node;
    GPoint _position, _from, _to;
    double _progress = 0, _duration = 0; // 0: it doesn't slide
};
