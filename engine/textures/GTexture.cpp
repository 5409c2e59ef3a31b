/*
 * Keeps the registry from ids to textures and fills it from bitmaps, encoded bytes, blank render
 * pages or parts of other textures. Each way of making one ends in put, which disposes a former
 * holder of the id and stores the new texture. A texture is a region of a page: a part shares its
 * parent's page, while the texture created together with the page disposes it. Disposal goes
 * through onDispose, which clears the registry entry and takes the parts along.
 */
#include "engine/textures/GTexture.h"
#include "engine/GDebug.h"
#include "engine/files/BackgroundWork.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include <algorithm>
#include <memory>
#include <pugixml.hpp>
#include <unordered_map>

namespace {

std::unordered_map<std::string, Ref<GTexture>>& textures() {
    // Never deleted, so textures left at exit aren't released during static destruction.
    static auto* map = new std::unordered_map<std::string, Ref<GTexture>>;
    return *map;
}

} // namespace

// After disposal there is no page, and both this and isEmpty answer false.
bool GTexture::isOpaque() const {
    return _page && _page->isOpaque(_region.x, _region.y, _region.width, _region.height);
}
bool GTexture::isEmpty() const { return _page && _page->isEmpty(_region.x, _region.y, _region.width, _region.height); }

void GTexture::onDispose() {
    auto found = textures().find(_id);
    // Erases the entry only if it is this texture's own; another holder of the id keeps its place.
    if (found != textures().end() && found->second == this) textures().erase(found);
    // The list is taken out before the walk, so disposing a part can't change the vector being
    // walked.
    for (const WeakRef<GTexture>& part : std::exchange(_parts, {}))
        if (part) part->dispose();
    if (_ownsPage && _page) _page->dispose();
    _page = nullptr;
    Object::onDispose();
}

GTexture* GTextureManager::getTexture(const std::string& id) {
    auto found = textures().find(id);
    if (found != textures().end()) return found->second;
    // The white texture is made on first request, and again after a disposal; other unknown ids
    // give null.
    if (id != "g2d_white") return nullptr;
    Ref<GBitmap> white = make<GBitmap>(4, 4);
    white->fill(0, 0, 4, 4, 0xFFFFFFFF);
    return createTexture(id, *white);
}

std::vector<GTexture*> GTextureManager::getTextures() {
    std::vector<GTexture*> all;
    for (const auto& [id, texture] : textures()) all.push_back(texture);
    std::sort(all.begin(), all.end(), [](GTexture* a, GTexture* b) { return a->getId() < b->getId(); });
    return all;
}

GTexture* GTextureManager::put(const std::string& id, Ref<GTexturePage> page, const GRectangle& region,
                               double scaleFactor) {
    Ref<GTexture> texture = make<GTexture>();
    texture->_id = id;
    texture->_page = page;
    texture->_region = region;
    texture->_scaleFactor = scaleFactor;
    auto old = textures().find(id);
    // The temporary Ref keeps the old texture alive while its onDispose erases the map entry. That
    // erasure also invalidates `old`, so the next line looks the id up afresh.
    if (old != textures().end()) Ref<GTexture>(old->second)->dispose(); // a later one takes the id over
    textures()[id] = texture;
    return texture;
}

GTexture* GTextureManager::createTexture(const std::string& id, const GBitmap& bitmap, double scaleFactor) {
    // Refused before put, so a texture already under this id stays.
    if (bitmap.getWidth() < 1 || bitmap.getHeight() < 1) {
        GDebug::error("The picture of the texture " + id + " is empty");
        return nullptr;
    }
    // The page is handed a Ref to the caller's own bitmap, so that bitmap must be one whose
    // lifetime Refs manage, as with those from make.
    Ref<GTexturePage> page = make<GTexturePage>(Ref<GBitmap>(const_cast<GBitmap*>(&bitmap)));
    GTexture* texture = put(id, page, {0, 0, double(bitmap.getWidth()), double(bitmap.getHeight())}, scaleFactor);
    texture->_ownsPage = true;
    return texture;
}

GTexture* GTextureManager::createTexture(const std::string& id, std::string_view bytes, double scaleFactor) {
    std::string error;
    Ref<GBitmap> bitmap = GBitmap::decode(bytes, &error);
    if (bitmap) return createTexture(id, *bitmap, scaleFactor);
    GDebug::error("The picture of the texture " + id + " can't be read: " + error);
    return nullptr;
}

void GTextureManager::createTextureLater(const std::string& id, std::string bytes, double scaleFactor,
                                         Callback<GTexture*> done) {
    auto pixels = std::make_shared<GBitmap::Pixels>();
    // Preset so that, if the background step ends without assigning a result, the second step
    // reports a failure instead of using an empty picture.
    pixels->error = "no memory";
    auto source = std::make_shared<std::string>(std::move(bytes));
    BackgroundWork::run([pixels, source] { *pixels = GBitmap::decodePixels(*source); },
                        bind([id, pixels, scaleFactor, done] {
                            // The registry is touched only in this second step. `done` is called
                            // on failure too, with null.
                            GTexture* made = nullptr;
                            if (pixels->error.empty())
                                made = createTexture(id, *make<GBitmap>(std::move(*pixels)), scaleFactor);
                            else GDebug::error("The picture of the texture " + id + " can't be read: " + pixels->error);
                            done(made);
                        }));
}

GTexture* GTextureManager::createRenderTexture(const std::string& id, int width, int height, double scaleFactor) {
    GTexture* texture = put(id, make<GTexturePage>(std::max(1, width), std::max(1, height)),
                            {0, 0, double(width), double(height)}, scaleFactor);
    texture->_ownsPage = true;
    return texture;
}

GTexture* GTextureManager::createSubTexture(GTexture& parent, const std::string& name, const GRectangle& region,
                                            const GRectangle* frame, bool rotated, bool prefixId) {
    if (parent.isDisposed()) return nullptr;
    // Regions count from the parent's own corner, so parts of parts work: a parent at (100, 50)
    // and a region at (10, 20) give (110, 70) in the page.
    GRectangle inPage{parent._region.x + region.x, parent._region.y + region.y, region.width, region.height};
    GTexture* texture = put(prefixId ? parent.getId() + "_" + name : name, parent._page, inPage, parent._scaleFactor);
    texture->_parent = &parent;
    texture->_rotated = rotated;
    parent._parts.push_back(texture);
    if (frame) {
        // The pivot is the offset from the picture's middle to the frame's, divided by the scale
        // factor. Frame x 0, frame width 40, native width 30 and factor 2 give (0 + 5) / 2 = 2.5.
        texture->_pivotX = (frame->x + (frame->width - texture->getNativeWidth()) / 2) / texture->_scaleFactor;
        texture->_pivotY = (frame->y + (frame->height - texture->getNativeHeight()) / 2) / texture->_scaleFactor;
    }
    return texture;
}

std::vector<GTexture*> GTextureManager::createSubTextures(GTexture& texture, std::string_view atlasXml,
                                                          bool prefixIds) {
    std::vector<GTexture*> made;
    pugi::xml_document document;
    pugi::xml_parse_result result = document.load_buffer(atlasXml.data(), atlasXml.size());
    if (!result) {
        int line =
            1 + int(std::count(atlasXml.begin(),
                               atlasXml.begin() + std::clamp<ptrdiff_t>(result.offset, 0, ptrdiff_t(atlasXml.size())),
                               '\n'));
        GDebug::error("The atlas of " + texture.getId() + " is broken in line " + std::to_string(line) + ": " +
                      result.description());
        return made;
    }
    for (const pugi::xml_node& node : document.document_element().children()) {
        const char* name = node.attribute("name").value();
        if (!*name) {
            // Comments and text between the parts have no name either, and are passed over without
            // a warning.
            if (node.type() == pugi::node_element)
                GDebug::warning("The atlas of " + texture.getId() + " has a part without a name");
            continue;
        }
        GRectangle region{node.attribute("x").as_double(), node.attribute("y").as_double(),
                          node.attribute("width").as_double(), node.attribute("height").as_double()};
        GRectangle frame{node.attribute("frameX").as_double(), node.attribute("frameY").as_double(),
                         node.attribute("frameWidth").as_double(), node.attribute("frameHeight").as_double()};
        // Missing attributes read as 0, so a part without frame sizes gets no frame and its pivot
        // isn't set.
        bool framed = frame.width > 0 && frame.height > 0;
        if (GTexture* part = createSubTexture(texture, name, region, framed ? &frame : nullptr,
                                              node.attribute("rotated").as_bool(), prefixIds))
            made.push_back(part);
    }
    return made;
}

void GTextureManager::disposeTexture(const std::string& id) {
    auto found = textures().find(id);
    // Needs its own Ref for the same reason as in put: disposal erases the map's. An unknown id
    // does nothing.
    if (found != textures().end()) Ref<GTexture>(found->second)->dispose();
}

void GTextureManager::disposeAll(bool) {
    for (GTexture* texture : getTextures())
        if (texture->getId() != "g2d_white") texture->dispose();
}

size_t GTextureManager::getTextureBytes() { return GTexturePage::getAllBytes(); }
