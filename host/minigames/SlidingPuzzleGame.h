#pragma once
#include "host/minigames/MiniGame.h"
#include "host/minigames/SlidingPuzzleBlock.h"
#include <deque>

/// The sliding puzzle: a touched block beside the hole slides into it. What is touched meanwhile waits for its turn.
class SlidingPuzzleGame : public MiniGame {
public:
    SlidingPuzzleGame() : MiniGame("SlidingPuzzleGame") {}
    SlidingPuzzleBlock* getBlock(int column, int row) const { return blocks[size_t(column)][size_t(row)]; }
    void PlayerMoveBlockInput(SlidingPuzzleBlock* block);
    GPoint getBlockPosition(int column, int row) const; // in the board's own units, y upwards

protected:
    void setupBoard(GNode& board) override;
    void clearBoard() override;
    void solveBoard() override;
    void updateBoard(double seconds) override;
    void pressBoard(const GPoint& point) override;
    void onDispose() override;

private:
    void CreatePuzzle(GNode& board);
    void SetupPicturePreview(GNode& board);
    void MakeNextShuffleMove();
    void MakeNextPlayerMove();
    void MoveBlock(SlidingPuzzleBlock& block, double duration);
    void swapWithEmpty(SlidingPuzzleBlock& block);
    bool isSolved() const;
    void CheckIfSolved();

    std::vector<std::vector<Ref<SlidingPuzzleBlock>>> blocks; // by column, then by row from the bottom
    WeakRef<SlidingPuzzleBlock> _emptySlidingPuzzleBlock; // plays the hole
    std::deque<WeakRef<SlidingPuzzleBlock>> inputs;
    SlidingPuzzleCell prevShuffleOffset;
    bool blockIsMoving = false;
    int oneSquareScale = 200;
    double _zoom = 1; // from the picture's pixels to the table's units
};
