#pragma once
#include <string>

class Sheet;

/// The ground of the mines: blocks with a lit top and a grain of their own, and the shadows between them.
class Ground {
public:
    static constexpr int CELL = 120; // pixels: a cell is 60 units wide, and screens are dense
    static void draw(Sheet& sheet); // ground_dirt_0 .. 3, ground_floor_0 .. 3, ground_shadow_top ..
    /// One cell as shapes of 120 x 120, for other pictures.
    static std::string getBlock(const std::string& kind, unsigned seed);
    static std::string getFloor(unsigned seed);
    static std::string getMound(); // earth over the lower half of what looks out of it
    /// The same as files of the delivery network, in the sizes that floor plans expect.
    static void saveLoose(const std::string& content);
};
