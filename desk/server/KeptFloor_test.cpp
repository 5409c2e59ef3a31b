#include "base/Text.h"
#include "desk/server/KeptFloor.h"
#include "desk/server/MineFloor.h"
#include <gtest/gtest.h>

namespace {

using Lines = std::vector<std::string>;

Dynamic draw(const Lines& map, const Lines& notes) { return MineFloor({"floor", "1"}, map, notes).toPlan(1); }

/// What is left to dig on the map, once all that can be seen is dug.
int digAll(KeptFloor& floor) {
    int columns = floor.toFloor()["columns"].toInt(), left = 0;
    Lines tiles = split(floor.toFloor()["tiles"].toText(), ";");
    for (int i = 0; i < int(tiles.size()); ++i) {
        bool isSoil = !tiles[size_t(i)].starts_with("0,") && !tiles[size_t(i)].starts_with("12,");
        if (isSoil && tiles[size_t(i)].back() == '1') floor.dig(i / columns, i % columns);
        else if (isSoil) ++left;
    }
    return left;
}

Dynamic gameTells(const Dynamic& floor, const std::string& visible) {
    return Dynamic::object({{"visible", visible},
                            {"ground", Dynamic::array()},
                            {"npcs", floor["npcs"]},
                            {"beacons", floor["beacons"]},
                            {"drags", floor["drags"]}});
}

const Lines NOTES = {"L lever 6,1 7,1 G", "G gate", "C crate", "P plate H", "H gate", "N npc 5"};
const Lines YESTERDAY = {"#########", "#<dLGdd##", "#dN..####", "#.C.PHdd#", "#########"};

/// He has dug, pulled the lever, pushed the crate onto the plate, and taken somebody along.
Dynamic playYesterday(const Dynamic& plan) {
    Dynamic record = Dynamic::object();
    KeptFloor floor(record, plan);
    floor.stand(5, 4);
    digAll(floor);
    Dynamic now = floor.toFloor(), beacons = Dynamic::array();
    for (const Dynamic& part : now["beacons"].items()) beacons.push(part.copy().set("state", 1));
    now.set("beacons", beacons).set("npcs", Dynamic::array());
    now.set("drags", Dynamic::array({now["drags"][0].copy().set("column", 6)}));
    floor.follow(gameTells(now, std::string(size_t(now["columns"].toInt() * now["rows"].toInt()), '1')));
    return record;
}

int stateOf(const Dynamic& floor, char mark) {
    for (const Dynamic& part : floor["beacons"].items())
        if (part["def_id"].toInt() == 100 + mark) return part["state"].toInt();
    return -1;
}

struct Redrawn {
    const char* name;
    Lines map, notes;
    int lever, plate; // their states afterwards
};

TEST(KeptFloorTest, YesterdaysSaveCanBeDugToItsEndOnTodaysMap) {
    const Redrawn CASES[] = {
        {"the same", YESTERDAY, NOTES, 1, 1},
        {"the lever's room has grown",
         {"###########", "#<dLGdddd##", "#dN..######", "#.C.PHdd###", "###########"},
         {"L lever 6,1 8,1 G", "G gate", "C crate", "P plate H", "H gate", "N npc 5"},
         1,
         1},
        {"all has moved down",
         {"#########", "#<ddddd##", "#ddLGdd##", "#dN..####", "#.C.PHdd#", "#########"},
         {"L lever 6,2 7,2 G", "G gate", "C crate", "P plate H", "H gate", "N npc 5"},
         1,
         0},
        {"another crate", {"#########", "#<dLGdd##", "#dN..####", "#CC.PHdd#", "#########"}, NOTES, 1, 0},
        {"the lever opens another gate, too",
         {"#########", "#<dLGdd##", "#dN..####", "#.C.PHdI#", "#########"},
         {"L lever 6,1 7,1 G I", "G gate", "I gate", "C crate", "P plate H", "H gate", "N npc 5"},
         0,
         1},
        {"less to dig", {"#########", "#<dLG.d##", "#.N..####", "#.C.PH..#", "#########"}, NOTES, 1, 1},
    };
    for (const Redrawn& today : CASES) {
        SCOPED_TRACE(today.name);
        Dynamic plan = draw(today.map, today.notes), record = playYesterday(draw(YESTERDAY, NOTES));
        KeptFloor floor(record, plan);
        EXPECT_EQ(stateOf(floor.toFloor(), 'L'), today.lever);
        EXPECT_EQ(stateOf(floor.toFloor(), 'P'), today.plate);
        EXPECT_EQ(floor.toFloor()["npcs"].size(), 0);
        if (!today.lever) continue;
        EXPECT_EQ(digAll(floor), 0); // what it has opened is open
        EXPECT_EQ(floor.countDug(), plan["tiles"].toInt());
    }
}

TEST(KeptFloorTest, FloorsThatWereKeptWholeAreReadOnce) {
    Dynamic yesterday = draw(YESTERDAY, NOTES), record = playYesterday(yesterday),
            whole = KeptFloor(record, yesterday).toFloor().copy();
    KeptFloor floor(whole, draw({"#########", "#<dLGdd##", "#dN..####", "#.C.PHdd#", "#ddddddd#", "#########"}, NOTES));
    EXPECT_FALSE(whole.has("tiles"));
    EXPECT_EQ(stateOf(floor.toFloor(), 'L'), 1);
    EXPECT_EQ(floor.toFloor()["drags"][0]["column"].toInt(), 6);
    EXPECT_EQ(floor.toFloor()["npcs"].size(), 0);
    EXPECT_EQ(floor.countDug(), yesterday["tiles"].toInt() - 1); // behind the lever one is left
    EXPECT_EQ(digAll(floor), 0);
    EXPECT_EQ(floor.countDug(), yesterday["tiles"].toInt() + 7);
    floor.leaveOne();
    EXPECT_EQ(floor.countDug(), yesterday["tiles"].toInt() + 6);
}

TEST(KeptFloorTest, AKeyIsSpentOnceAndACrackIsDugAnewWithWhatItOpens) {
    const Lines map = {"#######", "#<Dddd#", "#dKdd##", "#######"};
    Dynamic plan = draw(map, {"D door 32 3,1 5,1", "K crack 3,2 4,2"}), record = Dynamic::object();
    KeptFloor floor(record, plan);
    floor.stand(3, 3);
    ASSERT_TRUE(floor.dig(4, 4));
    Dynamic now = floor.toFloor(), beacons = Dynamic::array();
    for (const Dynamic& part : now["beacons"].items()) beacons.push(part.copy().set("state", 1));
    floor.follow(gameTells(now.set("beacons", beacons), std::string(11 * 8, '1')));
    KeptFloor moved(record,
                    draw({"########", "#<dDddd#", "#dKddd##", "########"}, {"D door 32 4,1 6,1", "K crack 3,2 5,2"}));
    EXPECT_EQ(stateOf(moved.toFloor(), 'D'), 1);
    EXPECT_EQ(digAll(moved), 0);
}

TEST(KeptFloorTest, AKeyThatCameWhereHeHadDugLiesThereAgain) {
    Dynamic record = Dynamic::object();
    KeptFloor before(record, draw({"#######", "#<dd###", "#######"}, {}));
    before.stand(3, 3);
    digAll(before);
    Dynamic plan = draw({"#######", "#<KdDd#", "#######"}, {"K buried token 15", "D door 15 5,1 5,1"});
    KeptFloor(record, plan).stand(3, 4); // he is in there while the server begins anew, and goes on
    KeptFloor after(record, plan);
    after.layKeys(Dynamic::object());
    EXPECT_EQ(after.countDug(), 1);
    after.dig(3, 4);
    KeptFloor later(record, plan);
    later.layKeys(Dynamic::object());
    EXPECT_EQ(later.countDug(), 2); // once
}

TEST(KeptFloorTest, AKeyComesBackOnceWhenOtherThingsLieBehindItsDoor) {
    Dynamic record = Dynamic::object(), plan = draw({"######", "#<Ddd#", "######"}, {"D door 32 3,1 4,1"});
    KeptFloor floor(record, plan);
    floor.stand(3, 3);
    Dynamic now = floor.toFloor();
    now.set("beacons", Dynamic::array({now["beacons"][0].copy().set("state", 1)}));
    floor.follow(gameTells(now, std::string(10 * 7, '1')));
    EXPECT_EQ(KeptFloor(record, plan).takeBackKeys(), Lines());
    Dynamic anew =
        draw({"######", "#<D.T#", "######"}, {"T walled material 1 5", "D door 32 3,1 4,1 gives T crumbles T"});
    EXPECT_EQ(KeptFloor(record, anew).takeBackKeys(), Lines{"32"});
    EXPECT_EQ(KeptFloor(record, anew).takeBackKeys(), Lines());
}

} // namespace
