#include "game/world/finder/TileFinderController.h"
#include "game/world/mine/AStarLib.h"
#include <gtest/gtest.h>

namespace {

/// One row of cells: "<" and ">" are stairs, numbered from the left, "d" is to be dug, "#" a wall.
struct Row : ISearchableFloor {
    int order;
    std::string cells;
    Dynamic json = Dynamic::object({{"entrances", Dynamic::array()}, {"exits", Dynamic::array()}});
    std::vector<int> entrances, exits, teleports;
    Row(int order, const std::string& cells) : order(order), cells(cells) {
        for (size_t x = 0; x < cells.size(); ++x) {
            if (cells[x] != '<' && cells[x] != '>') continue;
            std::vector<int>& ids = cells[x] == '<' ? entrances : exits;
            ids.push_back(int(ids.size()) + 1);
            json[cells[x] == '<' ? "entrances" : "exits"].push(
                Dynamic::object({{"def_id", ids.back()}, {"column", int(x)}, {"row", 0}}));
        }
    }
    PathArray getPath(int sx, int, int xx, int) override {
        PathArray path;
        for (int x = sx; x != xx;) {
            x += x < xx ? 1 : -1;
            if (cells[size_t(x)] == '#') return {};
            path.insert(path.end(), {x, 0});
        }
        return path;
    }
    int getOrderID() const override { return order; }
    int getLocationID() const override { return 1; }
    const Dynamic& getMineJson() const override { return json; }
    const std::vector<int>& getEntrances() const override { return entrances; }
    const std::vector<int>& getExits() const override { return exits; }
    std::vector<int> getUndugTiles() const override {
        std::vector<int> found;
        for (size_t x = 0; x < cells.size(); ++x)
            if (cells[x] == 'd') found.insert(found.end(), {int(x), 0});
        return found;
    }
    std::vector<int> getTeleports() const override { return teleports; }
    void updateTFPathfinding(bool) override {}
};

TEST(TileFinder, TheNearestTileWinsAlsoOnAnotherFloor) {
    TileFinderController finder;
    Row upper(1, "<...>.......d"), lower(2, "<d....");
    finder.init(1, {{1, &upper}, {2, &lower}}, 2, false);
    EXPECT_EQ(finder.find(3, 0, &upper), (PathArray{4, 0})); // the stairs
    EXPECT_EQ(finder.find(10, 0, &upper), (PathArray{11, 0, 12, 0}));
}

TEST(TileFinder, UnknownFloorsAreTheLastHope) {
    TileFinderController finder;
    Row upper(1, "<..>"), blocked(1, "<.#d");
    finder.init(1, {{1, &upper}}, 2, false);
    EXPECT_EQ(finder.find(1, 0, &upper), (PathArray{2, 0, 3, 0}));
    finder.init(1, {{1, &blocked}}, 1, false);
    EXPECT_TRUE(finder.find(0, 0, &blocked).empty());
}

TEST(TileFinder, TheFloorThatHeIsOnIsLookedAtAsItIs) {
    TileFinderController finder;
    Row asItWas(1, ">.d..d"), asItIs(1, ">....d"), lower(2, "<.......");
    finder.init(1, {{1, &asItWas}, {2, &lower}}, 2, false);
    EXPECT_EQ(finder.find(1, 0, &asItIs), (PathArray{2, 0, 3, 0, 4, 0, 5, 0}));
}

TEST(TileFinder, TheWayMayLeadOverAnotherFloorAndBack) {
    TileFinderController finder;
    Row upper(1, ">.#.>.d"), lower(2, "<...<");
    finder.init(1, {{1, &upper}, {2, &lower}}, 2, false);
    EXPECT_EQ(finder.find(1, 0, &upper), (PathArray{0, 0}));
    EXPECT_EQ(finder.find(1, 0, &lower), (PathArray{2, 0, 3, 0, 4, 0}));
}

TEST(TileFinder, OneWayTeleportsLeadOnFromWhereOneComesOut) {
    TileFinderController finder;
    Row floor(1, "..#.#.#.d");
    floor.teleports = {1, 2, 1, 0, 2, 3, 3, 0, 3, 4, 5, 0, 4, 0, 7, 0}; // id, target, column, row
    finder.init(1, {{1, &floor}}, 1, false);
    EXPECT_EQ(finder.find(0, 0, &floor), (PathArray{1, 0}));
    EXPECT_EQ(finder.find(1, 0, &floor), (PathArray{1, 0})); // he stands on it
}

TEST(TileFinder, StairsMayNameWhereTheyLead) {
    TileFinderController finder;
    Row upper(1, ">..>"), middle(2, "<"), lowest(3, "<d#<");
    upper.json["exits"][size_t(1)].set("floor_id", 70).set("order_id", 1);
    finder.init(1, {{50, &upper}, {60, &middle}, {70, &lowest}}, 3, false);
    EXPECT_EQ(finder.find(1, 0, &upper), (PathArray{2, 0, 3, 0}));
}

} // namespace
