#pragma once
#include "desk/art/Sheet.h"
#include <map>
#include <string>

/// The emoji and drawings that `icons.txt` lists, as textures.
class Icons {
public:
    explicit Icons(const std::string& list); // throws with file and line where it is broken
    void addTo(Sheet& sheet, const std::string& where) const;
    /// Those of the delivery network, each in its own file below `content`.
    void saveLoose(const std::string& content) const;

private:
    struct Icon {
        std::string where, name, emoji, badge;
        int size;
    };
    static Picture draw(const Icon& icon);
    static Picture drawCorner(const Icon& icon);
    std::vector<Icon> _icons;
};
