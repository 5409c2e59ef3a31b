#pragma once
#include "desk/art/Picture.h"
#include <functional>
#include <map>
#include <string>
#include <vector>

/// Pictures that lie together on one page, with the description that the game cuts them out by.
class Sheet {
public:
    Sheet& add(const std::string& name, const Picture& picture);
    bool has(const std::string& name) const { return _pictures.contains(name); }
    std::vector<std::string> getNames() const;
    /// Writes PATH.png and PATH.xml; throws when the page would be larger than phones can take.
    void save(const std::string& path) const;

private:
    std::map<std::string, Ref<GBitmap>> _pictures;
};
