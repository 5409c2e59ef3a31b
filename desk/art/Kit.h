#pragma once
#include <string>
#include <vector>

class Sheet;

/// The shared look of all screens: panels, buttons, bars, badges and the letters on them. Screens are built from these
/// skins and draw nothing of their own kind. Sizes are units of the layers that are 1536 high.
class Kit {
public:
    static constexpr double SCALE = 1536 / 1080.0; // the look is drawn for a screen of 1080

    /// All pieces, or only the named ones.
    static void draw(Sheet& sheet, const std::vector<std::string>& only = {});
    /// The rims that keep their size when a piece is stretched, in pixels of its picture. False: it is none of those.
    struct Rims {
        double width, height, left, top, right, bottom;
    };
    static bool getRims(const std::string& name, Rims& rims);
    /// The skins of all that, as the game reads them.
    static std::string getSkins();
};
