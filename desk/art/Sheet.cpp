/*
 * Gathers bitmaps under unique names, then packs them onto one page and writes that page with an
 * XML list of where each lies. Pictures are converted as they are added, so later changes to them
 * don't reach the sheet.
 */
#include "desk/art/Sheet.h"
#include "desk/art/SmallestPage.h"
#include "engine/files/GFileOutput.h"
#include "engine/textures/GBitmap.h"
#include <algorithm>
#include <stdexcept>

namespace {
constexpr int PADDING = 2; // filled with the pictures' own edges, or seams would show
} // namespace

Sheet& Sheet::add(const std::string& name, const Picture& picture) {
    if (!_pictures.emplace(name, picture.toBitmap()).second) throw std::runtime_error("Two pictures are named " + name);
    return *this;
}

// In alphabetical order, as the map is sorted, whatever the order of adding.
std::vector<std::string> Sheet::getNames() const {
    std::vector<std::string> names;
    for (const auto& [name, picture] : _pictures) names.push_back(name);
    return names;
}

void Sheet::save(const std::string& path) const {
    std::vector<GPackerRectangle> places;
    for (const auto& [name, picture] : _pictures) {
        GPackerRectangle place;
        place.id = name;
        place.width = picture->getWidth();
        place.height = picture->getHeight();
        places.push_back(place);
    }
    SmallestPage size(places, PADDING);
    if (!size.width) throw std::runtime_error("The pictures of " + path + " don't fit on one page");
    Ref<GBitmap> page = make<GBitmap>(size.width, size.height);
    std::string xml = "<TextureAtlas>\n";
    for (const GPackerRectangle& place : places) {
        // Found by its id, so the order of the places doesn't matter.
        const GBitmap& picture = *_pictures.at(place.id);
        int width = picture.getWidth(), height = picture.getHeight();
        // Runs over the border, too, and clamps back into the picture: at a width of 10, columns
        // -2 and -1 repeat column 0, and 10 and 11 repeat column 9. The XML names the place
        // without this border.
        for (int y = -PADDING; y < height + PADDING; ++y)
            for (int x = -PADDING; x < width + PADDING; ++x)
                page->setPixel(place.x + x, place.y + y,
                               picture.getPixel(std::clamp(x, 0, width - 1), std::clamp(y, 0, height - 1)));
        xml += "  <SubTexture name=\"" + place.id + "\" x=\"" + std::to_string(place.x) + "\" y=\"" +
               std::to_string(place.y) + "\" width=\"" + std::to_string(width) + "\" height=\"" +
               std::to_string(height) + "\"/>\n";
    }
    Ref<GFileOutput> file = make<GFileOutput>(path + ".xml");
    file->writeBytes(xml + "</TextureAtlas>\n");
    // The page is written only once the list is, so a failure can leave a list without its page.
    if (!file->flush() || !page->savePng(path + ".png")) throw std::runtime_error("Can't write " + path);
}
