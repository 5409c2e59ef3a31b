/*
 * Builds a jigsaw of five by five pieces from one picture, all of them in place at first, and then
 * sends some out to the sides. Touches arrive in board units and are turned into pieces' widths,
 * in which the pieces count. A drop or the solver only locks pieces; updateBoard alone notices
 * that all are in and ends the game. The textures are known by name, so clearing has to go through
 * the same names as the setup.
 */
#include "host/minigames/PuzzleGame.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "engine/components/GSprite.h"
#include "engine/node/GNode.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include "host/minigames/MiniGamesManager.h"
#include "host/minigames/PictureCutter.h"
#include "host/minigames/PuzzlePiece.h"
#include <algorithm>

namespace {

constexpr int LINE = PuzzleGame::PIECES_PER_LINE;
constexpr double PIECE = MiniGame::BOARD_SIZE / LINE; // units
// A knob reaches 0.12 + 0.082 = 0.202 beyond the side, so the room of 0.25 around a piece holds
// it.
constexpr double KNOB = 0.12, KNOB_AWAY = 0.082, ROOM = 0.25; // of a piece's width
const std::string PICTURE = "minigames_picture", PART = "minigames_piece_";

void play(const char* sound) {
    if (MiniGamesManager* place = MiniGamesManager::Instance()) place->playSound(sound);
}

/// Whether the knob between two neighbours belongs to the upper or left one.
bool isKnobForward(int column, int row, bool upright) { return (column * 7 + row * 13 + (upright ? 5 : 0)) % 3 != 1; }

/// The outline of a piece that begins at (room, room) of its own picture.
PictureCutter::Edge outline(int column, int row, double size) {
    struct Side {
        double x, y; // the knob's middle
        bool outward;
    };
    double room = size * ROOM, middle = size / 2, away = size * KNOB_AWAY, radius = size * KNOB;
    std::vector<Side> sides;
    // An outward knob has its middle outside the side, an inward one inside. For two neighbours
    // that is the same circle, so knob and hole fit.
    auto add = [&](bool exists, double x, double y, double dx, double dy, bool outward) {
        double way = outward ? away : -away;
        if (exists) sides.push_back({x + dx * way, y + dy * way, outward});
    };
    // Left and upper sides ask about the neighbour's knob and take the opposite. Between columns 1
    // and 2 of row 0, 7 % 3 is 1, so the right piece has the knob and the left one the hole.
    add(column > 0, 0, middle, -1, 0, !isKnobForward(column - 1, row, false));
    add(column < LINE - 1, size, middle, 1, 0, isKnobForward(column, row, false));
    add(row > 0, middle, 0, 0, -1, !isKnobForward(column, row - 1, true));
    add(row < LINE - 1, middle, size, 0, 1, isKnobForward(column, row, true));
    return [=](double x, double y) {
        x -= room, y -= room;
        double outside = PictureCutter::box(x, y, size, size, 4);
        for (const Side& side : sides) {
            double knob = PictureCutter::circle(x - side.x, y - side.y, radius);
            // The smaller distance joins a knob to the piece; the larger one with the sign turned
            // cuts a hole into it.
            outside = side.outward ? std::min(outside, knob) : std::max(outside, -knob);
        }
        return outside;
    };
}

} // namespace

void PuzzleGame::setupBoard(GNode& board) {
    SetupPuzzlePieces(board);
    // This draws from the pieces, so they must exist. With a difficulty of 0 none goes out, and
    // the first update ends the game.
    RandomizePuzzles();
    state = Playing;
}

/// A faint picture shows where they belong.
void PuzzleGame::SetupPuzzlePieces(GNode& board) {
    int side = std::min(_picture->getWidth(), _picture->getHeight());
    double size = double(side) / LINE, scale = BOARD_SIZE / side;
    GTextureManager::createTexture(PICTURE, *_picture, scale);
    auto* background = GNode::createWithComponent<GSprite>("PuzzleBackgroundImage");
    background->setTextureId(PICTURE);
    background->getNode()->setAlpha(0.16);
    board.addChild(background->getNode());
    Ref<GNode> holder = make<GNode>("PuzzlesHolder");
    board.addChild(holder);
    // For a side of 1000 pixels a piece measures 200, its room 50 and its bitmap 300, and the
    // piece in column 2, row 1 is cut from (350, 150).
    int room = int(size * ROOM), whole = int(size) + 2 * room;
    for (int row = 0; row < LINE; ++row)
        for (int column = 0; column < LINE; ++column) {
            Ref<GBitmap> part = PictureCutter::cut(*_picture, int(column * size) - room, int(row * size) - room, whole,
                                                   whole, outline(column, row, size));
            GTexture* texture = GTextureManager::createTexture(PART + formatNumber(row * LINE + column), *part, scale);
            PuzzlePieces.push_back(
                make<PuzzlePiece>(holder, texture, GPoint{column - (LINE - 1) / 2.0, row - (LINE - 1) / 2.0}, PIECE));
            _order.push_back(PuzzlePieces.back());
        }
}

/// There is room for twenty beside the picture.
void PuzzleGame::RandomizePuzzles() {
    std::vector<GPoint> anchors = getOutsideAnchors(std::clamp(_difficulty, 0, 20));
    for (size_t i = anchors.size(); i-- > 0;) {
        PuzzlePiece* piece = nullptr;
        // Draws until it hits a piece that is still in place. At most 20 of the 25 go out, so
        // there is always one left to find.
        do piece = PuzzlePieces[size_t(Random::below(int(PuzzlePieces.size())))];
        while (!piece->IsLockedIn);
        piece->SetOutsidePosition(anchors[i]);
    }
}

/// On both sides, in one column or two, in the middle of the free space.
std::vector<GPoint> PuzzleGame::getOutsideAnchors(int count) const {
    std::vector<GPoint> anchors;
    for (int side : {0, 1}) {
        // The left side gets the odd one: 3 pieces are split into 2 and 1. More than four on a
        // side make two columns, with the rows rounded up, so 7 stand as 4 and 3.
        int here = side ? count / 2 : count - count / 2, columns = here > 4 ? 2 : 1,
            rows = (here + columns - 1) / std::max(1, columns);
        for (int i = 0; i < here; ++i) {
            int column = i / std::max(1, rows), row = i % std::max(1, rows);
            double x = 3.84 + (columns == 2 ? (column - 0.5) * 1.12 : 0),
                   y = (row - (rows - 1) / 2.0) * (rows > 4 ? 1.18 : 1.34);
            anchors.push_back({side ? x : -x, y});
        }
    }
    return anchors;
}

void PuzzleGame::updateBoard(double seconds) {
    for (const Ref<PuzzlePiece>& piece : PuzzlePieces) piece->update(seconds);
    // The pieces move on after the end, but only a running game can be won, so it is won once.
    if (state != Playing ||
        !std::all_of(PuzzlePieces.begin(), PuzzlePieces.end(), [](const auto& piece) { return piece->IsLockedIn; }))
        return;
    // The delay grows with row plus column, so the shine runs from the top left corner to the
    // bottom right within 0.4 seconds.
    for (size_t i = 0; i < PuzzlePieces.size(); ++i) PuzzlePieces[i]->shine(double(i / LINE + i % LINE) * 0.05);
    GameIsFinished();
}

void PuzzleGame::pressBoard(const GPoint& point) {
    GPoint at{point.x / PIECE, point.y / PIECE};
    // From the back, as the last one lies on top and must get the touch where pieces overlap.
    for (size_t i = _order.size(); i-- > 0;) {
        WeakRef<PuzzlePiece> piece = _order[i];
        if (!piece || piece->IsLockedIn || !piece->contains(at)) continue;
        _order.erase(_order.begin() + long(i));
        _order.push_back(piece);
        SelectedPiece = piece;
        piece->pick(at);
        return play("puzzle_pick");
    }
}

void PuzzleGame::moveBoard(const GPoint& point) {
    if (SelectedPiece) SelectedPiece->follow({point.x / PIECE, point.y / PIECE});
}

void PuzzleGame::releaseBoard(const GPoint& point) {
    if (!SelectedPiece) return;
    // The piece is judged by where the finger left, not by the last move before that.
    moveBoard(point);
    play(SelectedPiece->drop() ? "puzzle_snap" : "puzzle_back");
    SelectedPiece = nullptr;
}

void PuzzleGame::solveBoard() {
    SelectedPiece = nullptr;
    for (const Ref<PuzzlePiece>& piece : PuzzlePieces) piece->LockInPuzzle();
    // No time passes, so nothing glides yet, but the end is noticed at once.
    updateBoard(0);
}

void PuzzleGame::clearBoard() {
    SelectedPiece = nullptr;
    _order.clear();
    // The list is emptied before the pieces go, so a second call, as from onDispose, finds none to
    // dispose.
    for (const Ref<PuzzlePiece>& piece : std::exchange(PuzzlePieces, {})) piece->dispose();
    for (int i = 0; i < LINE * LINE; ++i) GTextureManager::disposeTexture(PART + formatNumber(i));
    GTextureManager::disposeTexture(PICTURE);
}

void PuzzleGame::onDispose() {
    clearBoard();
    MiniGame::onDispose();
}
