#pragma once
#include "base/Object.h"
#include "engine/textures/GTexture.h"
#include <string>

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
        double x = 0, y = 0, width = 0, height = 0;   // in the page, native pixels
        double xOffset = 0, yOffset = 0, xAdvance = 0;
    };
    GTexture* getTexture() const { return _texture.get(); }
    void setTexture(GTexture* value) { _texture = value; }
    const Char* getChar(int code) const;              // null: the font lacks it
    double getKerning(int first, int second) const;
    double getLineHeight() const;
    double getBase() const;

private:
    friend class GFontManager;
    WeakRef<GTexture> _texture;
};
