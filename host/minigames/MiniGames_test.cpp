/*
 * Plays whole rounds of both puzzles by hand: the fixture gives a game its texts and three
 * callbacks, starts it on the engine's root node, and the tests then send touches and frames. Each
 * callback adds its word to one string, which shows which of them spoke, how often and in what
 * order. Every test starts a game object more than once, so a round that leaves something behind
 * spoils the next.
 */
#include "engine/Engine.h"
#include "engine/files/GFileSystem.h"
#include "host/minigames/PuzzleGame.h"
#include "host/minigames/PuzzlePiece.h"
#include "host/minigames/SlidingPuzzleGame.h"
#include <gtest/gtest.h>

namespace {

constexpr double FRAME = 1.0 / 60, PIECE = MiniGame::BOARD_SIZE / PuzzleGame::PIECES_PER_LINE;

class MiniGames : public testing::Test {
protected:
    MiniGames() { GFileSystem::applicationDirectory = "desk/shipped"; }
    ~MiniGames() override { Engine::instance().disposeAll(); }

    // The callbacks are added anew at each start. A second round still expects each word once,
    // which holds only if the game has dropped those of the round before.
    void start(MiniGame& game, int difficulty, int size = 0, int autoSolve = -1) {
        said.clear();
        game.ConfigureUI("Solve", "Title", "Done", "Go on");
        game.ConfigureSkipDialogTexts("Really?", "No", "Yes");
        game.ConfigureGame(difficulty, size, size, autoSolve, "");
        game.OnFinishedCallback.add(bind([this] { said += "finished "; }));
        game.OnAutoSolvedCallback.add(bind([this] { said += "solved itself "; }));
        game.OnCancelledCallback.add(bind([this] { said += "cancelled "; }));
        game.StartGame(Engine::instance().root());
    }
    // Time passes in whole frames, so 1.9 seconds are about 114 updates.
    void pass(MiniGame& game, double seconds) {
        for (int i = 0; i < seconds / FRAME; ++i) game.Update(FRAME);
    }
    static GPoint onTable(const GPoint& place) {
        return {MiniGame::BOARD.x + place.x * PIECE, MiniGame::BOARD.y + place.y * PIECE};
    }
    std::string said;
};

} // namespace

TEST_F(MiniGames, PieceSnapsInNearItsPlaceOnly) {
    Ref<PuzzleGame> game = make<PuzzleGame>();
    for (int round = 0; round < 2; ++round) { // nothing is left of the first one
        start(*game, 3);
        int loose = 0;
        for (const Ref<PuzzlePiece>& piece : std::vector(game->getPieces())) {
            if (piece->IsLockedIn) continue;
            ++loose;
            // Once the piece is back, the finger takes it by its middle, so the middle lands where
            // the finger lets go.
            auto drag = [&](double beside) {
                pass(*game, 1); // it has gone back to where it waits
                game->press(onTable(piece->StartPosition));
                game->move(onTable({0, 0}));
                game->release(onTable({piece->CorrectPosition.x + beside, piece->CorrectPosition.y}));
            };
            // The limit is half a piece's width: 0.51 beside its place it glides back, 0.49 beside
            // it snaps in.
            drag(0.51);
            EXPECT_FALSE(piece->IsLockedIn);
            drag(0.49);
            EXPECT_TRUE(piece->IsLockedIn);
        }
        EXPECT_EQ(loose, 3);
        // The last drop only locks the piece; the next update notices that all are in.
        game->Update(FRAME);
        ASSERT_EQ(game->getState(), MiniGame::Solved);
        EXPECT_EQ(said, "finished ") << "who doesn't touch \"Continue\" has solved it, too";
        EXPECT_TRUE(game->back());
        EXPECT_EQ(said, "finished ");
    }
}

TEST_F(MiniGames, SolvesItselfAfterAWhileAndAQuestion) {
    Ref<PuzzleGame> game = make<PuzzleGame>();
    start(*game, 20, 0, 2);
    pass(*game, 1.9);
    EXPECT_FALSE(game->isSolveButtonUsable());
    pass(*game, 0.2);
    EXPECT_TRUE(game->isSolveButtonUsable());
    game->OpenSolveConfirmPopup();
    game->back(); // only the question goes
    EXPECT_EQ(said, "");
    game->AutoSolvePuzzle();
    ASSERT_EQ(game->getState(), MiniGame::Solved);
    // Checked after closing, the string also shows that closing a solved game doesn't count as
    // cancelling it.
    game->CloseGame();
    EXPECT_EQ(said, "solved itself ");

    start(*game, 3);
    game->back();
    EXPECT_EQ(said, "cancelled ");
}

TEST_F(MiniGames, NothingIsLeftOfOneThatTheSystemHasEnded) {
    for (const Ref<MiniGame>& game : {Ref<MiniGame>(make<PuzzleGame>()), Ref<MiniGame>(make<SlidingPuzzleGame>())}) {
        start(*game, 3, 3);
        game->OnGameFinished();
        start(*game, 3, 3);
        game->AutoSolvePuzzle();
        pass(*game, 1);
        EXPECT_EQ(game->getState(), MiniGame::Solved) << game->getGameName();
        EXPECT_EQ(said, "solved itself ");
        game->CloseGame();
    }
}

TEST_F(MiniGames, BlocksSlideIntoTheHoleOneAfterTheOther) {
    Ref<SlidingPuzzleGame> game = make<SlidingPuzzleGame>();
    start(*game, 0, 4);
    SlidingPuzzleBlock *left = game->getBlock(2, 0), *further = game->getBlock(1, 0), *diagonal = game->getBlock(2, 1);
    // The hole is at (3, 0). The diagonal block and the one two cells away are refused at once,
    // the left one starts to slide, and the second touch of the further one waits for that slide
    // to end.
    for (SlidingPuzzleBlock* block : {diagonal, further, left, further}) game->PlayerMoveBlockInput(block);
    pass(*game, 0.15);
    EXPECT_LT(left->getPosition().x, game->getBlockPosition(3, 0).x);
    pass(*game, 0.4);
    EXPECT_EQ(left->coord, (SlidingPuzzleCell{3, 0}));
    EXPECT_DOUBLE_EQ(left->getPosition().x, game->getBlockPosition(3, 0).x);
    EXPECT_EQ(further->coord, (SlidingPuzzleCell{2, 0})); // the second time it lay beside the hole
    EXPECT_TRUE(diagonal->isAtStartingCoord());
    // This takes both slides back in reverse order, which brings an unshuffled board home.
    for (SlidingPuzzleBlock* block : {further, left}) game->PlayerMoveBlockInput(block);
    pass(*game, 0.5);
    EXPECT_EQ(game->getState(), MiniGame::Solved);
    game->CloseGame();

    start(*game, 30, 3);
    game->AutoSolvePuzzle();
    EXPECT_EQ(game->getState(), MiniGame::Solved);
    game->CloseGame();
    EXPECT_EQ(said, "solved itself ");
}
