#include "desk/art/Icons.h"
#include "desk/art/Ground.h"
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

constexpr const char* INK = "#2b2030";
constexpr double LINE = 0.022; // of the picture's side
} // namespace

Icons::Icons(const std::string& list) {
    std::ifstream file(list);
    if (!file) throw std::runtime_error("Can't read " + list);
    int number = 0;
    for (std::string line; std::getline(file, line);) {
        ++number;
        std::istringstream words(line.starts_with('#') ? "" : line);
        Icon icon;
        if (!(words >> icon.where)) continue;
        if (!(words >> icon.name >> icon.emoji >> icon.size) || icon.size < 1 || icon.size > 2048)
            throw std::runtime_error(list + ":" + std::to_string(number) +
                                     ": a line needs where, name, emoji or drawing, and size");
        words >> icon.badge;
        _icons.push_back(icon);
    }
}

Picture Icons::draw(const Icon& icon) {
    double size = icon.size;
    Picture picture(icon.size, icon.size);
    bool badge = !icon.badge.empty();
    double middle = size * (badge ? 0.45 : 0.5);
    picture.emoji(icon.emoji, middle, middle, size * (badge ? 0.77 : 0.88));
    picture.outline(INK, size * LINE);
    if (!badge) return picture;
    Picture corner(icon.size, icon.size);
    corner.emoji(icon.badge, size * 0.73, size * 0.73, size * 0.46);
    return picture.picture(corner.outline(INK, size * LINE), 0, 0, size, size);
}

/// A find that still lies in the ground: its upper half looks out.
Picture Icons::drawCorner(const Icon& icon) {
    constexpr int FRAME = 62; // 60 and the margin that belongs to each frame
    Picture thing(FRAME, FRAME);
    thing.emoji(icon.emoji, 41, 21, 40).outline("#2b1a1e", 2);
    return thing.svg(Ground::getMound(), FRAME / 120.0);
}

void Icons::addTo(Sheet& sheet, const std::string& where) const {
    for (const Icon& icon : _icons)
        if (icon.where == where) sheet.add(icon.name, draw(icon));
}

void Icons::saveLoose(const std::string& content) const {
    for (const Icon& icon : _icons)
        if (icon.where.find('/') != std::string::npos) {
            std::string path = content + "/" + icon.where + "/" + icon.name;
            draw(icon).save(path + ".png");
            Icon small = icon; // rewards fly as these
            if (!icon.name.starts_with("artifact_")) small.size /= 2; // a find is the event of a mine
            draw(small).save(path + "_small.png");
            if (icon.name.starts_with("artifact_"))
                drawCorner(icon).save(content + "/" + icon.where + "/mine_find_" + icon.name.substr(9) + ".png");
        }
}
