#pragma once
#include "base/Object.h"
#include <string>

class GBitmap;

/// A picture that is drawn while the project is built: plain shapes, emoji and letters, one over the other.
class Picture {
public:
    Picture(int width, int height);
    Picture(const Picture& other);
    Picture& operator=(const Picture&) = delete;
    ~Picture();
    int getWidth() const { return _width; }
    int getHeight() const { return _height; }

    /// Shapes as SVG, y downwards, one unit a pixel unless scaled. They know the colours of `definitions`.
    Picture& svg(const std::string& shapes, double scale = 1, double x = 0, double y = 0);
    /// One colour emoji around a middle, or one of `Drawings`: "planks", "ore:#c8733a".
    Picture& emoji(const std::string& character, double x, double y, double size);
    /// A line of letters around a middle, with an outline when it has a width.
    Picture& text(const std::string& text, double x, double y, double size, const std::string& fill,
                  const std::string& edge = "", double width = 0);
    Picture& picture(const Picture& other, double x, double y, double width, double height);
    Picture& fade(double alpha);
    /// A line around all that is drawn so far.
    Picture& outline(const std::string& color, double width);

    Ref<GBitmap> toBitmap() const;
    void save(const std::string& path) const; // creates the folder
    static std::string definitions(); // url(#wood), url(#paper), url(#green) ..
    static std::string fontFile(const std::string& name); // throws when it isn't installed

private:
    int _width, _height;
    void* _surface;
};
