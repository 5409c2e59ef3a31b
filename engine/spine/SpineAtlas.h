#pragma once
#include "engine/geom/GPoint.h"
#include <string>
#include <string_view>
#include <vector>

/// The pictures that a skeleton's text atlas names, in the older layout (one line a value) and the newer one (bounds,
/// offsets). All pages lie in one texture.
class SpineAtlas {
public:
    struct Region {
        std::string name;
        double x = 0, y = 0, width = 0, height = 0; // in the page; width and height as when upright
        double left = 0, bottom = 0; // trimmed off around it
        double originalWidth = 0, originalHeight = 0;
        bool turned = false; // stored a quarter turn against the clock
        double pageWidth = 1, pageHeight = 1;

        /// Where a pixel of the whole, upright picture (from its top left) lies in the page, from 0 to 1.
        GPoint inPage(double px, double py) const;
    };

    /// The texture's size counts for pages that tell none.
    SpineAtlas(std::string_view text, double textureWidth, double textureHeight);
    const Region* find(const std::string& name) const;

private:
    std::vector<Region> _regions;
};
