#pragma once
#include "base/Object.h"
#include <cstdint>
#include <map>

/// Colours by the index of the character from which on they hold, 0xAARRGGBB.
class GTextFormat : public Object {
public:
    void setIndexColor(int fromIndex, uint32_t argb) {
        _colors[fromIndex] = argb;
        ++_version;
    }
    const std::map<int, uint32_t>& getColors() const { return _colors; }
    int getVersion() const { return _version; }

private:
    std::map<int, uint32_t> _colors;
    int _version = 0;
};
