/*
 * Reads a text atlas into pages and regions. The constructor runs through the lines once; each
 * page is handed to the texture loader before its regions are read, since their texture
 * coordinates divide by the page's size. Regions refer to the page read last. The loader is kept
 * until disposal, when it must still release the pages.
 */
#include "engine/components/clip/atlas/Atlas.h"
#include "base/Numbers.h"
#include "engine/components/clip/Exception.h"
#include "engine/components/clip/atlas/Reader.h"
#include <cstdlib>

/// A number that is none reads as 0.
static int toInt(const std::string& text) { return parseInt(text).value_or(0); }

static std::vector<int> toInts(const std::vector<std::string>& tuple) {
    std::vector<int> values;
    for (const std::string& text : tuple) values.push_back(toInt(text));
    return values;
}

Atlas::Atlas(std::string_view text, TextureLoader* textureLoader) : textureLoader(textureLoader) {
    if (!textureLoader) throw Exception("textureLoader cannot be null.");
    load(text);
}

void Atlas::load(std::string_view text) {
    Reader reader(text);
    bool pageOpen = false;
    while (std::optional<std::string> line = reader.readLine()) {
        std::string name = Reader::trim(*line);
        // An empty line closes the page, so the next line with text names a new page; while one is
        // open, such a line names a region.
        if (name.empty()) pageOpen = false;
        else if (pageOpen) readRegion(reader, name);
        else {
            readPage(reader, name);
            pageOpen = true;
        }
    }
}

void Atlas::readPage(Reader& reader, const std::string& name) {
    std::vector<std::string> tuple;
    Ref<AtlasPage> page = make<AtlasPage>();
    page->name = name;
    // Two values are the size. Otherwise the tuple already holds the format line, and reading
    // another would skip it.
    if (reader.readTuple(tuple) == 2) { // the size line may be missing
        page->width = toInt(tuple[0]);
        page->height = toInt(tuple[1]);
        reader.readTuple(tuple);
    }
    page->format = tuple[0];
    reader.readTuple(tuple);
    page->minFilter = tuple[0];
    page->magFilter = tuple[1];
    std::string repeated = reader.readValue();
    if (repeated == "x" || repeated == "xy") page->uWrap = "repeat";
    if (repeated == "y" || repeated == "xy") page->vWrap = "repeat";
    // The loader may replace the size read above by that of the real texture.
    textureLoader->loadPage(*page, name);
    pages.push_back(page);
}

void Atlas::readRegion(Reader& reader, const std::string& name) {
    std::vector<std::string> tuple;
    Ref<AtlasRegion> region = make<AtlasRegion>();
    const AtlasPage& page = *pages.back();
    region->page = pages.back();
    region->name = name;
    region->rotate = reader.readValue() == "true";
    reader.readTuple(tuple);
    region->x = toInt(tuple[0]);
    region->y = toInt(tuple[1]);
    reader.readTuple(tuple);
    int width = toInt(tuple[0]), height = toInt(tuple[1]);
    region->u = region->x / double(page.width);
    region->v = region->y / double(page.height);
    // A rotated region lies on its side in the page: 30 by 10 takes up 10 across and 30 down.
    region->u2 = (region->x + double(region->rotate ? height : width)) / page.width;
    region->v2 = (region->y + double(region->rotate ? width : height)) / page.height;
    // The sign is dropped only now, after the coordinates above have used it.
    region->width = std::abs(width);
    region->height = std::abs(height);
    // Four values are splits, and four more are pads. With any other count the tuple already holds
    // the original size, which is why it is read below without another readTuple.
    if (reader.readTuple(tuple) == 4) {
        region->splits = toInts(tuple);
        if (reader.readTuple(tuple) == 4) {
            region->pads = toInts(tuple);
            reader.readTuple(tuple);
        }
    }
    region->originalWidth = toInt(tuple[0]);
    region->originalHeight = toInt(tuple[1]);
    reader.readTuple(tuple);
    region->offsetX = toInt(tuple[0]);
    region->offsetY = toInt(tuple[1]);
    region->index = toInt(reader.readValue());
    // Comes last, as the loader may need the place, size and offsets set above.
    textureLoader->loadRegion(*region);
    regions.push_back(region);
}

AtlasRegion* Atlas::findRegion(std::string_view name) const {
    // Of regions with the same name, the first in the text wins.
    for (auto& region : regions)
        if (region->name == name) return region.get();
    return nullptr;
}

void Atlas::onDispose() {
    // The pages have to be unloaded before the loader is let go.
    for (auto& page : pages) textureLoader->unloadPage(*page);
    pages.clear();
    regions.clear();
    textureLoader = nullptr;
    Object::onDispose();
}
