/*
 * Cuts the picture into a square of blocks, hides the one at the bottom right as the hole and
 * shuffles by sliding. Touches go into a queue, and one slide runs at a time; when updateBoard
 * learns that it has ended, it checks for the solution and only then takes the next touch. The
 * grid, each block's coord and its place on the board describe the same order, so a move has to
 * change all three.
 */
#include "host/minigames/SlidingPuzzleGame.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "client/log/MurroError.h"
#include "engine/components/GSprite.h"
#include "engine/node/GNode.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include "host/minigames/MiniGamesManager.h"
#include "host/minigames/SlidingPuzzleImageSlicer.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr double MOVE_TILE_SPEED = 0.2, PADDING = 5, TOLERANCE = 1000; // seconds; pixels; square pixels
const std::string PICTURE = "minigames_preview", PART = "minigames_block_";

} // namespace

void SlidingPuzzleGame::setupBoard(GNode& board) {
    if (_rows != _columns || _rows < 2) { // a picture has as many rows as columns
        MurroError::warning("SlidingPuzzleGame.StartGame",
                            "not a square board: " + formatNumber(_rows) + " x " + formatNumber(_columns));
        // A board of 4 by 3 becomes 3 by 3, and nothing gets smaller than 2 by 2.
        _rows = _columns = std::max(2, std::min(_rows, _columns));
    }
    CreatePuzzle(board);
    SetupPicturePreview(board);
    _emptySlidingPuzzleBlock->setVisible(false);
    // Real slides only, so the way back exists. On a 2 by 2 board the hole can only go round, and
    // 12 moves bring all blocks home; one more then breaks the order.
    for (int i = 0; i < _difficulty; ++i) MakeNextShuffleMove();
    while (_difficulty > 0 && isSolved()) MakeNextShuffleMove(); // it went in a circle
    state = Playing;
}

GPoint SlidingPuzzleGame::getBlockPosition(int column, int row) const {
    // The gaps are left out here, so the board's middle is off by half of them. With 3 rows of 100
    // pixels the places are -100, 5 and 110, and the anchor takes back the 5.
    double middle = (_rows - 1) * oneSquareScale / 2.0;
    return {column * (oneSquareScale + PADDING) - middle, row * (oneSquareScale + PADDING) - middle};
}

void SlidingPuzzleGame::CreatePuzzle(GNode& board) {
    int side = std::min(_picture->getWidth(), _picture->getHeight());
    oneSquareScale = side / _rows;
    double gaps = (_rows - 1) * PADDING;
    _zoom = BOARD_SIZE / (_rows * oneSquareScale + gaps);
    Ref<GNode> anchor = make<GNode>("puzzleAnchor");
    anchor->setScale(_zoom, _zoom);
    // Up on the board is a smaller y for the node, hence the opposite signs.
    anchor->setPosition(-gaps / 2 * _zoom, gaps / 2 * _zoom);
    board.addChild(anchor);
    std::vector<std::vector<Ref<GBitmap>>> slices = SlidingPuzzleImageSlicer::GetSlices(*_picture, _rows);
    blocks.resize(size_t(_columns));
    for (int x = 0; x < _columns; ++x)
        for (int y = 0; y < _rows; ++y) {
            GTexture* texture =
                GTextureManager::createTexture(PART + formatNumber(x * _rows + y), *slices[size_t(x)][size_t(y)]);
            blocks[size_t(x)].push_back(
                make<SlidingPuzzleBlock>(anchor, texture, SlidingPuzzleCell{x, y}, getBlockPosition(x, y)));
        }
    // Rows count from the bottom, so this is the lower right corner.
    _emptySlidingPuzzleBlock = blocks[size_t(_columns - 1)][0];
    inputs.clear();
    blockIsMoving = false;
}

/// The whole picture hangs beside the board.
void SlidingPuzzleGame::SetupPicturePreview(GNode& board) {
    constexpr double SIZE = 380, X = -775;
    double side = std::min(_picture->getWidth(), _picture->getHeight());
    auto add = [&](const char* name, const std::string& texture, double size, int color) {
        auto* sprite = GNode::createWithComponent<GSprite>(name);
        sprite->setTextureId(texture);
        sprite->getNode()->setPosition(X, 0);
        double scale = size / sprite->getTexture()->getNativeWidth();
        sprite->getNode()->setScale(scale, scale);
        sprite->getNode()->setColor(color);
        board.addChild(sprite->getNode());
    };
    // The texture has to be there before the sprite below asks for it by name.
    GTextureManager::createTexture(PICTURE, *_picture);
    if (side > 0) {
        // Added first, the frame lies under the picture and shows 14 units on each side.
        add("previewFrame", "g2d_white", SIZE + 28, 0x4a2a18);
        add("picturePreviewObject", PICTURE, SIZE, 0xffffff);
    }
}

// Sliding

void SlidingPuzzleGame::swapWithEmpty(SlidingPuzzleBlock& block) {
    // The grid and the coords change together, so that the block in blocks[x][y] has the coord (x,
    // y). Places on the board are left to the caller.
    SlidingPuzzleBlock& empty = *_emptySlidingPuzzleBlock;
    std::swap(blocks[size_t(block.coord.x)][size_t(block.coord.y)],
              blocks[size_t(empty.coord.x)][size_t(empty.coord.y)]);
    std::swap(block.coord, empty.coord);
}

/// Any slide but the one that takes back the last.
void SlidingPuzzleGame::MakeNextShuffleMove() {
    constexpr SlidingPuzzleCell OFFSETS[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
    SlidingPuzzleBlock& empty = *_emptySlidingPuzzleBlock;
    for (int i = 0, first = Random::below(4); i < 4; ++i) {
        SlidingPuzzleCell offset = OFFSETS[(first + i) % 4], target{empty.coord.x + offset.x, empty.coord.y + offset.y};
        // The offset is the way the hole goes. After {1, 0} only {-1, 0} is barred, and as even a
        // corner has two neighbours, one move remains.
        if (offset == SlidingPuzzleCell{-prevShuffleOffset.x, -prevShuffleOffset.y}) continue;
        if (target.x < 0 || target.x >= _columns || target.y < 0 || target.y >= _rows) continue;
        SlidingPuzzleBlock& block = *getBlock(target.x, target.y);
        swapWithEmpty(block);
        GPoint position = block.getPosition();
        block.setPosition(empty.getPosition());
        empty.setPosition(position);
        prevShuffleOffset = offset;
        return;
    }
}

void SlidingPuzzleGame::pressBoard(const GPoint& point) {
    // Undoes the anchor's shift and zoom. Half a gap belongs to each block, so a touch between two
    // of them still finds one.
    double half = (oneSquareScale + PADDING) / 2, shift = (_rows - 1) * PADDING / 2;
    GPoint at{point.x / _zoom + shift, -point.y / _zoom + shift};
    for (const auto& column : blocks)
        for (const Ref<SlidingPuzzleBlock>& block : column)
            if (block->isVisible() && std::abs(at.x - block->getPosition().x) <= half &&
                std::abs(at.y - block->getPosition().y) <= half)
                return PlayerMoveBlockInput(block);
}

void SlidingPuzzleGame::PlayerMoveBlockInput(SlidingPuzzleBlock* block) {
    if (state != Playing) return;
    inputs.push_back(block);
    MakeNextPlayerMove();
}

void SlidingPuzzleGame::MakeNextPlayerMove() {
    // A refused block starts no slide, so the loop goes on to the next touch. Each is judged when
    // its turn comes, by where the hole is then.
    while (!inputs.empty() && !blockIsMoving) {
        WeakRef<SlidingPuzzleBlock> block = inputs.front();
        inputs.pop_front();
        MoveBlock(*block, MOVE_TILE_SPEED);
    }
}

/// Only a block beside the hole moves.
void SlidingPuzzleGame::MoveBlock(SlidingPuzzleBlock& block, double duration) {
    SlidingPuzzleBlock& empty = *_emptySlidingPuzzleBlock;
    GPoint from = block.getPosition(), to = empty.getPosition();
    // Squares save the root. With a step of 105 a neighbour is at 11025 and a diagonal block at
    // 22050, far beyond the tolerance; the hole itself, at 0, is refused as well.
    double distance = (from.x - to.x) * (from.x - to.x) + (from.y - to.y) * (from.y - to.y),
           step = oneSquareScale + PADDING;
    if (std::abs(distance - step * step) >= TOLERANCE) return;
    // The coords are final before the slide has begun, so whether the board is solved is asked
    // only at its end.
    swapWithEmpty(block);
    empty.setPosition(from);
    block.MoveToPosition(to, duration);
    blockIsMoving = true;
    if (MiniGamesManager* place = MiniGamesManager::Instance()) place->playSound("puzzle_slide");
}

void SlidingPuzzleGame::updateBoard(double seconds) {
    bool ended = false;
    for (const auto& column : blocks)
        for (const Ref<SlidingPuzzleBlock>& block : column) ended = block->update(seconds) || ended;
    if (!ended || state != Playing) return;
    blockIsMoving = false;
    // Before the next move, or a waiting touch would disturb a solved board.
    CheckIfSolved();
    if (state == Playing) MakeNextPlayerMove();
}

// The end

bool SlidingPuzzleGame::isSolved() const {
    return std::all_of(blocks.begin(), blocks.end(), [](const auto& column) {
        return std::all_of(column.begin(), column.end(), [](const auto& block) { return block->isAtStartingCoord(); });
    });
}

void SlidingPuzzleGame::CheckIfSolved() {
    if (!isSolved()) return;
    // The missing block completes the picture.
    _emptySlidingPuzzleBlock->setVisible(true);
    GameIsFinished();
}

void SlidingPuzzleGame::solveBoard() {
    inputs.clear();
    blockIsMoving = false;
    // The grid is overwritten cell by cell below; this list keeps the blocks that are pushed out
    // of it until they get their own cell.
    std::vector<Ref<SlidingPuzzleBlock>> all;
    for (const auto& column : blocks) all.insert(all.end(), column.begin(), column.end());
    for (const Ref<SlidingPuzzleBlock>& block : all) {
        block->coord = block->startingCoords;
        blocks[size_t(block->coord.x)][size_t(block->coord.y)] = block;
        block->MoveToPosition(getBlockPosition(block->coord.x, block->coord.y), MOVE_TILE_SPEED);
        block->setVisible(true);
    }
    // All coords are home already, so the game ends here while the blocks still slide for 0.2
    // seconds.
    CheckIfSolved();
}

void SlidingPuzzleGame::clearBoard() {
    inputs.clear();
    int count = 0;
    for (const auto& column : std::exchange(blocks, {}))
        for (const Ref<SlidingPuzzleBlock>& block : column) {
            block->dispose();
            // After a shuffle the number needn't be this block's own, but the count runs through
            // all the names that CreatePuzzle gave.
            GTextureManager::disposeTexture(PART + formatNumber(count++));
        }
    GTextureManager::disposeTexture(PICTURE);
}

void SlidingPuzzleGame::onDispose() {
    clearBoard();
    MiniGame::onDispose();
}
