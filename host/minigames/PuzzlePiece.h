#pragma once
#include "engine/geom/GPoint.h"
#include "engine/node/GNode.h"
#include <string>

class GTexture;

/// One piece of a jigsaw. Places are counted in pieces' widths from the picture's middle.
///
/// It glides to where it belongs and follows a finger at once; its shadow tells how high it lies.
class PuzzlePiece : public Object {
public:
    static constexpr double SNAP_DISTANCE = 0.5;

    PuzzlePiece(GNode* holder, GTexture* texture, const GPoint& correctPosition, double size);
    const GPoint CorrectPosition;
    GPoint StartPosition; // where it waits
    bool IsLockedIn = true;

    void SetOutsidePosition(const GPoint& anchor);
    void pick(const GPoint& pointer);
    void follow(const GPoint& pointer);
    bool drop(); // true: it snapped in
    bool LockInPuzzle(); // false: it was there already
    bool contains(const GPoint& point) const; // a finger's width more than the piece
    void shine(double delay) { _shine = 1 + delay; } // once, after so many seconds
    void update(double seconds);

protected:
    void onDispose() override;

private:
    Ref<GNode> _node, _shadow;
    const double _size;
    GPoint _position, _grip; // the grip: from the finger to its middle
    double _height = 0, _tilt = 0, _shine = 0;
    bool _selected = false;
};
