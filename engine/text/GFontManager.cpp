#include "engine/text/GFontManager.h"
#include "engine/GDebug.h"
#include "engine/text/GTextureFont.h"
#include <algorithm>
#include <cmath>
#include <pugixml.hpp>

namespace {

constexpr double SCALE_ONE = 32; // points

std::unordered_map<std::string, Ref<GFont>>& fonts() {
    static auto* map = new std::unordered_map<std::string, Ref<GFont>>;
    return *map;
}

uint64_t pairOf(int first, int second) { return uint64_t(uint32_t(first)) << 32 | uint32_t(second); }

} // namespace

const GTextureFont::Char* GTextureFont::getChar(int code) const {
    auto found = _chars.find(code);
    return found != _chars.end() ? &found->second : nullptr;
}

double GTextureFont::getKerning(int first, int second) const {
    if (_kernings.empty()) return 0;
    auto found = _kernings.find(pairOf(first, second));
    return found != _kernings.end() ? found->second : 0;
}

GFont* GFontManager::getFont(const std::string& id) {
    auto found = fonts().find(id);
    return found != fonts().end() ? found->second.get() : nullptr;
}

GTextureFont* GFontManager::getTextureFont(const std::string& id) { return dynamic_cast<GTextureFont*>(getFont(id)); }

GTextureFont* GFontManager::createTextureFont(const std::string& id, GTexture* texture, std::string_view fntXml) {
    pugi::xml_document document;
    pugi::xml_parse_result result = document.load_buffer(fntXml.data(), fntXml.size());
    pugi::xml_node root = document.child("font");
    if (!result || !root.child("chars")) {
        ptrdiff_t offset = std::clamp<ptrdiff_t>(result.offset, 0, ptrdiff_t(fntXml.size()));
        GDebug::error("The font " + id + " is broken in line " +
                      std::to_string(1 + std::count(fntXml.begin(), fntXml.begin() + offset, '\n')) + ": " +
                      (result ? "it has no letters" : result.description()));
        return nullptr;
    }
    Ref<GTextureFont> font = make<GTextureFont>();
    font->_id = id;
    font->_texture = texture;
    double size = std::abs(root.child("info").attribute("size").as_double(SCALE_ONE));
    font->_unit = size > 0 ? SCALE_ONE / size : 1;
    font->_lineHeight = root.child("common").attribute("lineHeight").as_double(size);
    font->_base = root.child("common").attribute("base").as_double(size);
    for (const pugi::xml_node& c : root.child("chars").children("char")) {
        GTextureFont::Char letter{c.attribute("id").as_int(),         c.attribute("x").as_double(),
                                  c.attribute("y").as_double(),       c.attribute("width").as_double(),
                                  c.attribute("height").as_double(),  c.attribute("xoffset").as_double(),
                                  c.attribute("yoffset").as_double(), c.attribute("xadvance").as_double()};
        font->_chars[letter.code] = letter;
    }
    for (const pugi::xml_node& k : root.child("kernings").children("kerning"))
        font->_kernings[pairOf(k.attribute("first").as_int(), k.attribute("second").as_int())] =
            k.attribute("amount").as_double();
    fonts()[id] = font;
    return font;
}

void GFontManager::disposeAll() {
    for (const auto& [id, font] : std::exchange(fonts(), {})) font->dispose();
}
