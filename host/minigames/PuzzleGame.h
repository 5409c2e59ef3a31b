#pragma once
#include "host/minigames/MiniGame.h"

class PuzzlePiece;

/// The jigsaw: some pieces lie beside the picture, and each snaps in when it is dropped near its place.
class PuzzleGame : public MiniGame {
public:
    static constexpr int PIECES_PER_LINE = 5;
    PuzzleGame() : MiniGame("PuzzleGame") {}
    const std::vector<Ref<PuzzlePiece>>& getPieces() const { return PuzzlePieces; }

protected:
    void setupBoard(GNode& board) override;
    void clearBoard() override;
    void solveBoard() override;
    void updateBoard(double seconds) override;
    void pressBoard(const GPoint& point) override;
    void moveBoard(const GPoint& point) override;
    void releaseBoard(const GPoint& point) override;
    void onDispose() override;

private:
    void SetupPuzzlePieces(GNode& board);
    void RandomizePuzzles();
    std::vector<GPoint> getOutsideAnchors(int count) const;

    std::vector<Ref<PuzzlePiece>> PuzzlePieces;
    WeakRef<PuzzlePiece> SelectedPiece;
    std::vector<WeakRef<PuzzlePiece>> _order; // the one picked last lies on top
};
