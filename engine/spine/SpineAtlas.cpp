/*
 * Reads a text atlas into regions and maps picture pixels to texture coordinates. The constructor
 * goes through the lines once: a blank line ends a page, the next line without a colon names a
 * page, further ones name regions, and lines with a colon describe the current page or region.
 */
#include "engine/spine/SpineAtlas.h"
#include "base/Numbers.h"
#include "base/Text.h"

GPoint SpineAtlas::Region::inPage(double px, double py) const {
    // Trimming is given from the bottom but `py` counts from the top, so the rows cut off at the
    // top are what remains of the original height.
    double u = px - left, v = py - (originalHeight - bottom - height);
    // With x 32, y 0, width 9, height 3 and one column trimmed on the left, pixel (1, 0) gives u =
    // v = 0 and lands at (32, 9) in the page; pixel (10, 3) lands at (35, 0).
    if (turned) return {(x + v) / pageWidth, (y + width - u) / pageHeight};
    return {(x + u) / pageWidth, (y + v) / pageHeight};
}

SpineAtlas::SpineAtlas(std::string_view text, double textureWidth, double textureHeight) {
    double pageWidth = textureWidth, pageHeight = textureHeight;
    bool pageNamed = false;
    Region* region = nullptr;
    for (const std::string& raw : split(text, "\n")) {
        std::string line = trim(raw);
        size_t colon = line.find(':');
        if (line.empty()) {
            pageNamed = false;
            region = nullptr;
        } else if (colon == std::string::npos) {
            if (pageNamed) {
                // Growing the vector can move earlier regions, so only the pointer to the newest
                // is kept.
                region = &_regions.emplace_back();
                region->name = line;
                // The page's size is copied now, so its `size` line has to stand before its first
                // region.
                region->pageWidth = pageWidth;
                region->pageHeight = pageHeight;
            } else {
                pageNamed = true;
                pageWidth = textureWidth;
                pageHeight = textureHeight;
            }
        } else {
            std::string key = trim(line.substr(0, colon));
            std::vector<std::string> parts = split(line.substr(colon + 1), ",");
            auto number = [&](size_t i) { return i < parts.size() ? parseNumber(parts[i]).value_or(0) : 0; };
            // "size" means the page before the first region and the picture after it.
            if (!region) {
                if (key == "size" && number(0) > 0 && number(1) > 0) {
                    pageWidth = number(0);
                    pageHeight = number(1);
                }
            } else if (key == "rotate") {
                region->turned = trim(parts[0]) == "true" || number(0) == 90;
            } else if (key == "xy" || key == "bounds") {
                region->x = number(0);
                region->y = number(1);
            } else if (key == "orig") {
                region->originalWidth = number(0);
                region->originalHeight = number(1);
            } else if (key == "offset" || key == "offsets") {
                region->left = number(0);
                region->bottom = number(1);
            }
            if (region && (key == "size" || key == "bounds")) {
                size_t first = key == "size" ? 0 : 2;
                region->width = number(first);
                region->height = number(first + 1);
                // Untrimmed pictures may tell no original size. An `orig` or `offsets` line that
                // follows overwrites this one.
                if (region->originalWidth == 0) region->originalWidth = region->width;
                if (region->originalHeight == 0) region->originalHeight = region->height;
            } else if (region && key == "offsets") {
                region->originalWidth = number(2);
                region->originalHeight = number(3);
            }
        }
    }
}

const SpineAtlas::Region* SpineAtlas::find(const std::string& name) const {
    for (const Region& region : _regions)
        if (region.name == name) return &region;
    return nullptr;
}
