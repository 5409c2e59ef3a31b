#pragma once
#include "desk/art/Picture.h"
#include <string>
#include <utility>
#include <vector>

/// Pictures of puppet parts that lie together in one image, with the text atlas that names them. Sizes are in units of
/// the scene.
class PartSheet {
public:
    /// Figures that are shown larger than the scene's units need more pixels. `size` draws all larger or smaller.
    explicit PartSheet(double pixelsPerUnit = 2, double size = 1) : density(pixelsPerUnit), size(size) {}
    /// `svg` is drawn around its own middle, y downwards, within width x height.
    PartSheet& picture(const std::string& name, double width, double height, const std::string& svg);
    bool has(const std::string& name) const;
    /// Writes PATH.png and PATH.atlas.
    void save(const std::string& path) const;
    /// Colours and gradients that every sheet knows: url(#gold), url(#wood), url(#lit) and so on.
    static std::string definitions();
    std::pair<double, double> sizeOf(const std::string& name) const;
    std::string svgOf(const std::string& name) const;
    const double density, size;

private:
    struct Picture {
        std::string name, svg;
        double width, height;
    };
    std::vector<Picture> _pictures;
};

/// A figure of parts that hang on joints, with its movements. It is written as a skeleton or as a clip: the same
/// figure serves both players. Places are relative to the parent, y upwards, angles in degrees against the clock.
class Puppet {
public:
    struct Key {
        double time, value;
    };
    struct Place {
        double time, x, y;
    };
    struct Change {
        double time;
        std::string picture;
    }; // "": nothing

    /// One movement. What it doesn't name stays as it was set up.
    class Movement {
    public:
        Movement& turn(const std::string& part, std::vector<Key> keys);
        Movement& shift(const std::string& part, std::vector<Place> keys);
        Movement& scale(const std::string& part, std::vector<Place> keys);
        Movement& fade(const std::string& part, std::vector<Key> percent);
        Movement& show(const std::string& part, std::vector<Change> keys);
        /// Mirrored, or not to be seen, from one moment on until another. Only clips do that.
        Movement& mirror(const std::string& part, double from, double until);
        Movement& hide(const std::string& part, double from, double until);
        /// There and back within the duration.
        Movement& swing(const std::string& part, double from, double to, int times = 1);

    private:
        friend class Puppet;
        struct Track {
            std::string part;
            std::vector<Key> keys;
        };
        struct Path {
            std::string part;
            std::vector<Place> keys;
        };
        struct Row {
            std::string part;
            std::vector<Change> keys;
        };
        std::string name;
        double duration = 1;
        bool loops = true;
        std::vector<Track> turns, fades, mirrors, hides; // of the last two 1: yes
        std::vector<Path> shifts, scales;
        std::vector<Row> shows;
    };

    /// A joint, with a picture if it has one. Parts are drawn in the order of their adding.
    Puppet& part(const std::string& name, const std::string& parent, double x, double y,
                 const std::string& picture = "", double pictureX = 0, double pictureY = 0, double angle = 0);
    /// A skeleton's part turns to another one wherever both are, as a leg does to its foot. At rest it points right.
    Puppet& aim(const std::string& part, const std::string& target);
    /// Puts a part before those drawn so far.
    Puppet& behind(const std::string& name);
    Movement& movement(const std::string& name, double seconds, bool loops = true);
    /// In this skin the pictures are taken that begin with `prefix`, where the sheet has them.
    Puppet& skin(const std::string& name, const std::string& prefix = "");
    void bounds(double x, double y, double width, double height);

    void saveSkeleton(const std::string& path, const PartSheet& sheet) const;
    void saveClip(const std::string& path, const PartSheet& sheet) const;
    /// A square of the figure at rest: its middle, half its side, and the pixels of the picture's side. Of pictures
    /// that come in skins it takes those with the prefix.
    ::Picture drawPortrait(const PartSheet& sheet, double x, double y, double half, int pixels,
                           const std::string& prefix = "") const;
    void savePortrait(const std::string& path, const PartSheet& sheet, double x, double y, double half,
                      int pixels) const;

private:
    struct Part {
        std::string name, parent, picture;
        double x, y, pictureX, pictureY, angle;
    };
    std::vector<std::string> picturesOf(const std::string& part) const;
    std::vector<Part> _parts;
    std::vector<std::string> _order;
    std::vector<Movement> _movements;
    std::vector<std::pair<std::string, std::string>> _skins, _aims;
    double _bounds[4] = {-40, -90, 80, 90};
};
