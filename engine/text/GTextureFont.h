#pragma once
#include "engine/textures/GTexture.h"
#include <string>
#include <unordered_map>

/// A font by its id. Scale 1 is 32 points.
class GFont : public Object {
public:
    const std::string& getId() const { return _id; }

protected:
    std::string _id;
};

/// Letters cut from a texture, described by a `.fnt` file. The texture can be replaced.
class GTextureFont : public GFont {
public:
    struct Char {
        int code = 0;
        double x = 0, y = 0, width = 0, height = 0; // in the page, native pixels
        double xOffset = 0, yOffset = 0, xAdvance = 0;
    };
    GTexture* getTexture() const { return _texture.get(); }
    void setTexture(GTexture* value) { _texture = value; }
    const Char* getChar(int code) const; // null: the font lacks it
    double getKerning(int first, int second) const; // native pixels, like all measures
    double getLineHeight() const { return _lineHeight; }
    double getBase() const { return _base; }
    double getUnit() const { return _unit; } // what a native pixel is at scale 1

private:
    friend class GFontManager;
    WeakRef<GTexture> _texture;
    std::unordered_map<int, Char> _chars;
    std::unordered_map<uint64_t, double> _kernings;
    double _lineHeight = 0, _base = 0, _unit = 1;
};
