/*
 * Tests puzzles against a fake native extension instead of a real game screen. One test reads
 * table rows into MiniGameStruct and checks triggers and types; the other plays a puzzle through,
 * cancelling it once and then solving it. Scene logs each request and keeps the callbacks, so a
 * test can end the game itself by calling one.
 */
#include "engine/tween/GTween.h"
#include "game/backend/loaders/csv_loaders/MiniGamesLoaderCSV.h"
#include "game/backend/records/MiniGameStruct.h"
#include "host/services/IMiniGamesExtension.h"
#include "host/services/StaticNativeExtension.h"
#include <gtest/gtest.h>

namespace {

/// Writes down what it is asked, in that order, and keeps whom to call.
struct Scene : IMiniGamesExtension {
    std::string asked;
    Callback<> finished, solved, cancelled;
    void startGame(const std::string& game) override { asked += "start " + game; }
    // Only the numbers and the picture are logged, because these are what the test compares with
    // the table row.
    void configureGame(const std::string&, int difficulty, int rows, int columns, int timer,
                       const std::string& picture) override {
        asked += "game " + std::to_string(difficulty) + " " + std::to_string(rows) + "x" + std::to_string(columns) +
                 " " + std::to_string(timer) + " " + picture + "; ";
    }
    void configureUI(const std::string&, const std::string&, const std::string&, const std::string&,
                     const std::string&) override {
        asked += "ui; ";
    }
    void configureSkipDialogTexts(const std::string&, const std::string&, const std::string&,
                                  const std::string&) override {
        asked += "question; ";
    }
    void gameCancelledCallback(const std::string&, const Callback<>& callback) override {
        // Each start stores its callbacks over the previous ones, so a test always calls those of
        // the latest game.
        asked += "cancelled; ", cancelled = callback;
    }
    void gameFinishedCallback(const std::string&, const Callback<>& callback) override {
        asked += "finished; ", finished = callback;
    }
    void gameAutoSolvedCallback(const std::string&, const Callback<>& callback) override {
        asked += "solved; ", solved = callback;
    }
};

struct MineMiniGames : testing::Test {
    Ref<MiniGamesLoaderCSV> table = make<MiniGamesLoaderCSV>();
    Ref<Scene> scene = make<Scene>();
    MineMiniGames() {
        // Rows 1 and 2 share floor 1 of location 3. Row 3 is the odd one: another floor, inactive,
        // an unfamiliar type and 0 for its trigger.
        table->read("id|type|name|difficulty|auto_solve|location|floor|row_y|column_x|show_object_type|show_object_id|"
                    "active|configs|rewards\n"
                    "1|PuzzleGame|a|6|60|3|1|5|16|Tile|13|1||\n2|SlidingPuzzleGame|b|20|-1|3|1|5|17|npc|14|1||\n3|"
                    "PUZZLE|c|1|0|3|2|0|0||0|0||\n");
        // The extension gets a plain pointer, while the fixture's Ref keeps the scene alive for
        // the whole test.
        StaticNativeExtension::instance().setMiniGamesExtension(scene.get());
    }
    ~MineMiniGames() override {
        // Both are global: without this the next test would find this scene, or run a leftover
        // tween whose callbacks refer to locals that are gone.
        StaticNativeExtension::instance().reset();
        GTween::disposeAll();
    }
};

} // namespace

TEST_F(MineMiniGames, ReadFromTheTable) {
    EXPECT_EQ(table->getMiniGamesForLocation(3, 1), (std::vector{1, 2}));
    Ref<MiniGameStruct> tile = MiniGameStruct::createMiniGameStruct(1, table, {}),
                        npc = MiniGameStruct::createMiniGameStruct(2, table, {}),
                        unknown = MiniGameStruct::createMiniGameStruct(3, table, {});
    EXPECT_TRUE(tile->isTileTrigger() && tile->getTriggerId() == 13 && tile->getX() == 16 && tile->getY() == 5 &&
                tile->isActive());
    EXPECT_TRUE(npc->isNpcTrigger() && npc->typeToString() == "SlidingPuzzleGame");
    // An unfamiliar type falls back to PuzzleGame, and a trigger that is neither tile nor npc
    // counts as a step.
    EXPECT_TRUE(unknown->isStepTrigger() && unknown->typeToString() == "PuzzleGame" && !unknown->isActive());
    // No row has id 0, so there is no game at all.
    EXPECT_FALSE(MiniGameStruct::createMiniGameStruct(0, table, {}));
}

TEST_F(MineMiniGames, StaysUntilItIsSolved) {
    std::string said;
    Ref<MiniGameStruct> game =
        MiniGameStruct::createMiniGameStruct(2, table, bind([&](int id, bool) { said += std::to_string(id) + " "; }));
    auto start = [&] {
        // The log is cleared for each start, but what was said adds up over both, which shows the
        // order of callbacks across the two rounds.
        scene->asked = "";
        game->startGame(bind([&] { said += game->isActive() ? "too early " : "solved "; }),
                        bind([&] { said += "cancelled "; }));
    };
    start();
    // Callbacks are in place before anything is configured, and the start comes last. The 20 and
    // -1 are row 2's difficulty and auto_solve.
    EXPECT_EQ(
        scene->asked,
        "finished; solved; cancelled; ui; question; game 20 5x5 -1 puzzle_obrazok_egypt_kluc; start SlidingPuzzleGame");
    // Cancelling leaves the puzzle active, so it can be started again.
    scene->cancelled();
    EXPECT_TRUE(game->isActive());
    start();
    // The second call stands for a repeated report from the extension; it must not pay again,
    // hence a single "2".
    for (int i = 0; i < 2; ++i) scene->solved();
    EXPECT_EQ(said, "cancelled 2 ") << "it pays at once, and once";
    // The solved callback waits for a tween step. By then the game is inactive, otherwise it would
    // have said "too early".
    GTween::update(1);
    EXPECT_EQ(said, "cancelled 2 solved ") << "the hero goes on when the game does";
}
