/*
 * Checks the way from a drawn mine to its rows, its plan and its error messages. Each test writes
 * a tiny mine as 7.txt into a temporary folder, builds MineMaps from it and then looks at the
 * table rows, at the plan read back from disk, or at what was thrown. Tests that need the plan
 * point the static folder of MineMaps at the same place before they write it.
 */
#include "desk/server/MineFloor.h"
#include "desk/server/MineMaps.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

namespace {

// The process id in the folder's name keeps test processes that run side by side from deleting
// each other's files.
struct MineMapsTest : testing::Test {
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("murro-mine-maps-" + std::to_string(getpid()));
    void SetUp() override {
        // A run that was broken off may have left files under the same process id.
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
    }
    void TearDown() override { std::filesystem::remove_all(folder); }
    // The mine's id is 7 because of the file's name. A second call replaces the drawing, and the
    // stream closes at the end of the statement, so the text is complete before it is read.
    void write(const std::string& text) { std::ofstream(folder / "7.txt") << text; }
};

// Two cells of soil are drawn, hence a progress of 2 in both tables.
TEST_F(MineMapsTest, AMapBecomesAFloorAndATableRow) {
    write("name_loc LOC007\nreward_exp 5\n\nfloor 1\n#####\n#<dA#\n#d..#\n#####\nA lever 1,2 1,2\nloot material 3 1 2 "
          "x1\n");
    TableRows rows;
    MineMaps maps(folder.string(), rows);
    EXPECT_EQ(rows.getText("locations/locations_1", "id|name_loc|progress|region_id\n"), "7|LOC007|2|1\n");
    EXPECT_EQ(rows.getText("locations/locations_1_floors", "location_id|order_id|progress\n"), "7|1|2\n");
    MineMaps::folder = folder.string();
    maps.writePlans();
    Dynamic floor = MineMaps::readPlan(7)["floor"].items()[0];
    EXPECT_EQ(floor["start"]["columns"].toInt(), 5 + 2 * MineFloor::MARGIN);
    EXPECT_EQ(floor["start"]["cur_column"].toInt(), 1 + MineFloor::MARGIN);
    EXPECT_EQ(floor["beacons"]["beacon"].items().size(), 1u);
    // Tiles are told as row, then column, with the margin of 2 added: the soil at column 2 of row
    // 1 becomes "3,4", and that at column 1 of row 2 becomes "4,3". Notes name cells the other way
    // round, column first.
    EXPECT_EQ(floor["loot_areas"]["loot_area"].items()[0]["tiles"].toText(), "3,4;4,3;");
}

/// What he did without a network arrives after the mine has been drawn anew.
TEST_F(MineMapsTest, OnlyWhatWasDoneOnAFloorThatHasGoneIsForgotten) {
    write("name_loc LOC007\n\nfloor 1\n#####\n#<..#\n#####\n");
    TableRows rows;
    MineMaps::folder = folder.string();
    MineMaps(folder.string(), rows).writePlans();
    Player player;
    std::string error;
    // The player has dug on floor 2, while the mine as drawn now has only floor 1; floor 3 is in
    // neither.
    player.state.set("mines", Dynamic::fromJson(R"({"7":{"floor":2,"floors":{"2":{"dug":3}}}})", &error));
    Dynamic result = Dynamic::object();
    auto tell = [&](const char* floor) {
        ServerFeature::apply(player, {"desk_floor", {{"loc_id", "7"}, {"level", floor}, {"floor", "{}"}}}, result);
    };
    EXPECT_THROW(tell("2"), TooLate);
    EXPECT_THROW(tell("3"), Refusal) << "he was never there";
}

// The lever's note names only the mark T; the token's number 5 has to be found through T's own
// note, whichever of them comes first.
TEST_F(MineMapsTest, WhatSwitchesWantAndGive) {
    write("floor 1\n#######\n#<P.MH#\n#dddTd#\n#######\nM mirror 1\nP plate mirror 4 wait 1\nT walled token 5\n"
          "H lever gives T\nloot material 1 3 3 x2 grows 0.1\n");
    TableRows rows;
    MineMaps maps(folder.string(), rows);
    MineMaps::folder = folder.string();
    maps.writePlans();
    Dynamic floor = MineMaps::readPlan(7)["floor"].items()[0];
    Dynamic plate = floor["beacons"]["beacon"].items()[0]["parts"]["part"].items()[0];
    EXPECT_EQ(plate["req_drag"].toInt(), 3);
    EXPECT_EQ(plate["req_drag_rotation"].toText(), "up");
    EXPECT_EQ(floor["mobile_assets"]["spawning_tokens"].toText(), "5");
    EXPECT_EQ(floor["loot_areas"]["loot_area"].items()[1]["coef"].toDouble(), 0.1);
}

// The map has an A but the note speaks of B. The text looked for spans both halves of the message,
// the file from MineMaps and the complaint about the mark.
TEST_F(MineMapsTest, ABrokenMapSaysWhere) {
    write("floor 1\n####\n#<A#\n####\nB npc 3\n");
    try {
        TableRows rows;
        MineMaps maps(folder.string(), rows);
        // This records a failure and returns; it doesn't throw, so the catch below can't swallow
        // it.
        FAIL();
    } catch (const std::exception& error) {
        EXPECT_NE(std::string(error.what()).find("7.txt: there is no B"), std::string::npos) << error.what();
    }
}

TEST_F(MineMapsTest, WhatASwitchGivesItGivesOnce) {
    TableRows rows;
    write("floor 1\n#####\n#<TH#\n#####\nT walled token 5\nH lever gives T crumbles T\n");
    EXPECT_NO_THROW(MineMaps(folder.string(), rows));
    // Each variant changes one thing against the accepted mine: a handle gives the token instead
    // of a lever, or the token is buried instead of walled.
    for (const char* again : {"T walled token 5\nH handle gives T", "T buried token 5\nH lever gives T"}) {
        write(std::string("floor 1\n#####\n#<TH#\n#####\n") + again + "\n");
        EXPECT_THROW(MineMaps(folder.string(), rows), std::runtime_error) << again;
    }
}

TEST_F(MineMapsTest, EverythingCanBeReached) {
    // The path is relative, so the test has to run from the directory that holds desk.
    Tables::setFolders({"desk/cdn"});
    struct Case {
        const char *map, *notes, *problem; // "": it is as it should be
    };
    // Cells count from 0 without the margin, column first: in "#<#d#" the soil at 3,0 lies behind
    // the rock at 2,0. People, signs, levers and lamps bar the way like rock, a crate doesn't.
    // Door 10 passes when its key isn't on the map, but not when the key lies behind it. The key
    // to door 32 can be bought, so only soil behind that door is a problem, unless the key lies
    // before it. In the last case buying doesn't help, as door 10 comes first.
    constexpr Case CASES[] = {
        {"#<#d#", "", "nobody gets to 3,0"},
        {"#<.Nd", "N npc 5", "nobody gets to 4,0"},
        {"#<.Sd", "S hint MIN001", "nobody gets to 4,0"},
        {"#<.Hd", "H lever 4,0 4,0", "nobody gets to 4,0"},
        {"#<.M.d", "M lamp 1", "nobody gets to 4,0"},
        {"#<.C.d", "C crate", ""},
        {"#<.Td\n###.#\n###.#", "T addon 33", "nobody gets to 4,0"}, // a throne of 2 x 3 cells
        {"#<.T.\n###.#\n###.#", "T addon 33", ""},
        {"#<.Dd", "D door 10 4,0 4,0", ""},
        {"#<.Dd", "D door 32 4,0 4,0", "only who buys a key digs 4,0"},
        {"#<.D.", "D door 32 4,0 4,0", ""},
        {"#<KDd", "D door 32 4,0 4,0\nK buried token 32", ""},
        {"#<.DK", "D door 10 4,0 4,0\nK buried token 10", "nobody gets to 3,0"},
        {"#<.DdEK", "D door 10 4,0 4,0\nE door 32 6,0 6,0\nK buried token 10", "nobody gets to 3,0"},
    };
    for (const Case& each : CASES) {
        write(std::string("floor 1\n") + each.map + "\n" + each.notes + "\n");
        std::string problem;
        try {
            TableRows rows;
            MineMaps(folder.string(), rows);
        } catch (const std::exception& error) {
            problem = error.what();
        }
        // The message starts with the path of the temporary folder, so only its end is compared; a
        // case without a problem must not throw at all.
        EXPECT_TRUE(*each.problem ? problem.ends_with(each.problem) : problem.empty()) << each.map << ": " << problem;
    }
}

// The lever stands at 3,1. Uncovering the soil at 2,2 is accepted, uncovering its own cell is not,
// as it would have to be reached before it could be pulled.
TEST_F(MineMapsTest, NothingUncoversItselfOnly) {
    write("floor 1\n######\n#<dL##\n##d###\n######\nL lever 2,2 2,2\n");
    TableRows rows;
    EXPECT_NO_THROW(MineMaps(folder.string(), rows));
    write("floor 1\n######\n#<dL##\n##d###\n######\nL lever 3,1 3,1\n");
    EXPECT_THROW(MineMaps(folder.string(), rows), std::runtime_error);
}

} // namespace
