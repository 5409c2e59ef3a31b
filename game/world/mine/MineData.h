#pragma once
#include <string>

class Dynamic;

/// The head of the server's answer about a floor.
struct MineData {
    int mineId = 0; // the location's
    int floorId = 0, mineWidth = 0, mineHeight = 0;
    int key = 0; // what is found follows from it
    std::string tiles, action;
    int curRow = 0, curColumn = 0; // where the hero stands
    int resetCount = 0;
    void parseJson(const Dynamic& reply); // all but the location
};
