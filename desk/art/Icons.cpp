#include "desk/art/Icons.h"
#include <fstream>
#include <sstream>
#include <stdexcept>

Icons::Icons(const std::string& list) {
    std::ifstream file(list);
    if (!file) throw std::runtime_error("Can't read " + list);
    int number = 0;
    for (std::string line; std::getline(file, line);) {
        ++number;
        std::istringstream words(line.substr(0, line.find('#')));
        Icon icon;
        if (!(words >> icon.where)) continue;
        if (!(words >> icon.name >> icon.emoji >> icon.size) || icon.size < 1 || icon.size > 2048)
            throw std::runtime_error(list + ":" + std::to_string(number) +
                                     ": a line needs where, name, emoji and size");
        words >> icon.badge;
        _icons.push_back(icon);
    }
}

Picture Icons::draw(const Icon& icon) {
    double size = icon.size;
    Picture picture(icon.size, icon.size);
    if (icon.badge.empty()) return picture.emoji(icon.emoji, size / 2, size / 2, size * 0.94);
    return picture.emoji(icon.emoji, size * 0.44, size * 0.44, size * 0.82)
        .emoji(icon.badge, size * 0.74, size * 0.74, size * 0.5);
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
            Icon small = icon;                             // rewards fly as these
            small.size /= 2;
            draw(small).save(path + "_small.png");
        }
}
