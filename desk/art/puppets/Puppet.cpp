/*
 * Gathers SVG fragments, joints and keyed movements in memory and turns them into files for two
 * kinds of player, or into a still picture. A sheet packs its fragments into one PNG with a text
 * atlas; a figure writes its joints, draw order and movements as hand-built JSON. The figure knows
 * pictures only by name and asks the sheet for their sizes while it writes, so the sheet must be
 * filled first; a picture it lacks gets no attachment. Scaling by the sheet's size is shared:
 * fragments get it on being added, places and offsets on being written.
 */
#include "desk/art/puppets/Puppet.h"
#include "desk/art/Picture.h"
#include <algorithm>
#include <cairo.h>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <librsvg/rsvg.h>
#include <set>
#include <stdexcept>

// Six significant digits keep the output short: 0.1 + 0.2 comes out as 0.3. Negative zero also
// equals 0, so it is written as "0" and not "-0"; the negated coordinates of drawPortrait()
// produce it.
static std::string number(double value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.6g", value == 0 ? 0.0 : value);
    return text;
}

// Binary mode keeps the line ends as "\n" on every platform. A failed opening leaves the stream in
// a failed state, so the one check after writing catches that too.
static void write(const std::string& path, const std::string& text) {
    std::ofstream file(path, std::ios::binary);
    file << text;
    if (!file) throw std::runtime_error("can't write " + path);
}

// Sheets

std::string PartSheet::definitions() {
    // With x2 at 0 and y2 at 1 the colours run straight down, `from` at the top. The first stop
    // needs no offset, since SVG takes a missing one as 0.
    auto gradient = [](const char* id, const char* from, const char* to) {
        return std::string("<linearGradient id=\"") + id + "\" x2=\"0\" y2=\"1\"><stop stop-color=\"" + from +
               "\"/><stop offset=\"1\" stop-color=\"" + to + "\"/></linearGradient>";
    };
    return "<defs>" + gradient("gold", "#ffe27a", "#f7a521") + gradient("wood", "#b8773f", "#7a4524") +
           gradient("red", "#f2644b", "#c93a2e") + gradient("green", "#9ee34f", "#4ba31f") +
           gradient("blue", "#6cb6f5", "#3572c0") + gradient("steel", "#dfe8f2", "#8fa0b8") +
           gradient("paper", "#fff4dc", "#f0d5a0") + gradient("purple", "#b58cf0", "#7440b8") +
           "<radialGradient id=\"lit\"><stop stop-color=\"#fffbe0\"/><stop offset=\".5\" stop-color=\"#ffe27a\" "
           "stop-opacity=\".6\"/><stop offset=\"1\" stop-color=\"#ffb52a\" "
           "stop-opacity=\"0\"/></radialGradient></defs>";
}

// The stored width and height already include `size`, as the fragment does. What sizeOf() and
// svgOf() return must therefore not be multiplied again, unlike the places of a figure. Names
// aren't checked for duplicates: a lookup finds the one added first.
PartSheet& PartSheet::picture(const std::string& name, double width, double height, const std::string& svg) {
    std::string sized = size == 1 ? svg : "<g transform=\"scale(" + number(size) + ")\">" + svg + "</g>";
    _pictures.push_back({name, sized, width * size, height * size});
    return *this;
}

bool PartSheet::has(const std::string& name) const {
    return std::ranges::find(_pictures, name, &Picture::name) != _pictures.end();
}

// An unknown name throws here, while svgOf() answers it with an empty text. The writers ask has()
// before they call this, so a picture that is missing from a sheet doesn't stop them.
std::pair<double, double> PartSheet::sizeOf(const std::string& name) const {
    auto found = std::ranges::find(_pictures, name, &Picture::name);
    if (found == _pictures.end()) throw std::runtime_error("no puppet part is named " + name);
    return {found->width, found->height};
}

std::string PartSheet::svgOf(const std::string& name) const {
    auto found = std::ranges::find(_pictures, name, &Picture::name);
    return found == _pictures.end() ? "" : found->svg;
}

void PartSheet::save(const std::string& path) const {
    // Rows of falling height, which wastes little with parts of a few sizes
    std::vector<const Picture*> pictures;
    // Each picture is counted in whole with 4 pixels more each way, the gap that the rows below
    // leave between neighbours.
    double area = 0;
    for (const Picture& picture : _pictures) {
        pictures.push_back(&picture);
        area += (picture.width * density + 4) * (picture.height * density + 4);
    }
    // A stable sort keeps pictures of equal height in the order of their adding, so the same sheet
    // is laid out the same way each time. The pointers stay valid because nothing is added to
    // _pictures meanwhile.
    std::ranges::stable_sort(pictures, std::greater(), [](auto* picture) { return picture->height; });
    // The side is a power of two from 64 up, with 5% to spare for what the rows waste. An area of
    // 10000 has the root 100, needs 105 and gets 128.
    int side = 64;
    while (side < std::sqrt(area) * 1.05) side *= 2;
    std::string svg, atlas;
    // x and y are the upper left corner of the next picture, 2 pixels away from the edges; `row`
    // is the height of the tallest picture in the current row.
    double x = 2, y = 2, row = 0;
    for (const Picture* picture : pictures) {
        // Rounding up to whole pixels keeps the atlas free of fractions and never cuts a picture
        // short.
        int width = int(std::ceil(picture->width * density)), height = int(std::ceil(picture->height * density));
        // The picture must leave 2 pixels free at the right edge, or it opens a new row below the
        // tallest one of this row.
        if (x + width + 2 > side) {
            x = 2;
            y += row + 4;
            row = 0;
        }
        row = std::max(row, double(height));
        // A fragment is drawn around its own middle, so it is moved to the middle of its cell and
        // then enlarged to pixels. At density 2, a picture of 30 x 20 units in the first cell
        // takes 60 x 40 pixels, and its middle lies at 32, 22.
        svg += "<g transform=\"translate(" + number(x + width / 2.0) + " " + number(y + height / 2.0) + ") scale(" +
               number(density) + ")\">" + picture->svg + "</g>";
        // Nothing is trimmed or rotated, so the original size equals the packed one and the offset
        // is zero.
        std::string size = number(width) + ", " + number(height);
        atlas += picture->name + "\n  rotate: false\n  xy: " + number(x) + ", " + number(y) + "\n  size: " + size +
                 "\n  orig: " + size + "\n  offset: 0, 0\n  index: -1\n";
        x += width + 4;
    }
    // The height is found apart from the side, once the rows are known, so the image can be
    // flatter or taller than a square. It includes the last row and the 2 pixels below it.
    int height = 64;
    while (height < y + row + 2) height *= 2;

    std::string document = "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" + number(side) + "\" height=\"" +
                           number(height) + "\">" + definitions() + svg + "</svg>";
    GError* error = nullptr;
    RsvgHandle* handle =
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(document.data()), document.size(), &error);
    // The library sets `error` when it returns no handle, so the message can be read here.
    if (!handle) throw std::runtime_error(path + ": " + error->message);
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, side, height);
    cairo_t* cairo = cairo_create(surface);
    RsvgRectangle area_{0, 0, double(side), double(height)};
    bool drawn = rsvg_handle_render_document(handle, cairo, &area_, &error);
    cairo_destroy(cairo);
    g_object_unref(handle);
    // The PNG is written only if the drawing succeeded. The surface outlives the drawing context
    // because it holds a reference of its own; it is released after this on success and failure
    // alike, before the exception is thrown.
    bool saved = drawn && cairo_surface_write_to_png(surface, (path + ".png").c_str()) == CAIRO_STATUS_SUCCESS;
    cairo_surface_destroy(surface);
    if (!saved) throw std::runtime_error("can't draw " + path + ".png");

    // Without a slash rfind() gives npos, and adding 1 wraps round to 0, so the whole path is the
    // name. "out/hero" gives "hero".
    std::string name = path.substr(path.rfind('/') + 1);
    // The atlas names the image without its directory, so the two files have to stay side by side.
    // It is written last, when the image is already there.
    write(path + ".atlas", "\n" + name + ".png\nsize: " + number(side) + "," + number(height) +
                               "\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n" + atlas);
}

// Movements

/// What is said of a part last counts.
template<class Row> static void put(std::vector<Row>& rows, Row row) {
    // Only rows of the same kind are compared, so a part can have a turn and a shift at once. A
    // second turn replaces the first one whole; their keys aren't merged.
    std::erase_if(rows, [&](const Row& other) { return other.part == row.part; });
    rows.push_back(std::move(row));
}

// The keys must not be empty and must come in rising time, here as in shift(), scale() and fade():
// timeline() looks at the last one to see whether the movement's end is covered.
Puppet::Movement& Puppet::Movement::turn(const std::string& part, std::vector<Key> keys) {
    put(turns, {part, std::move(keys)});
    return *this;
}
Puppet::Movement& Puppet::Movement::shift(const std::string& part, std::vector<Place> keys) {
    put(shifts, {part, std::move(keys)});
    return *this;
}
Puppet::Movement& Puppet::Movement::scale(const std::string& part, std::vector<Place> keys) {
    put(scales, {part, std::move(keys)});
    return *this;
}
// 0 is invisible and 100 opaque. The skeleton turns this into the alpha of a slot's colour, the
// clip writes the percentage as it is.
Puppet::Movement& Puppet::Movement::fade(const std::string& part, std::vector<Key> percent) {
    put(fades, {part, std::move(percent)});
    return *this;
}
Puppet::Movement& Puppet::Movement::show(const std::string& part, std::vector<Change> keys) {
    put(shows, {part, std::move(keys)});
    return *this;
}
// The flag is off at the start, on at `from`, off again at `until` and still off at the end, so
// the times should rise in that order. A part has one such span in a movement, since a second call
// replaces the first. saveSkeleton() doesn't read these rows, nor those of hide().
Puppet::Movement& Puppet::Movement::mirror(const std::string& part, double from, double until) {
    put(mirrors, {part, {{0, 0}, {from, 1}, {until, 0}, {duration, 0}}});
    return *this;
}
Puppet::Movement& Puppet::Movement::hide(const std::string& part, double from, double until) {
    put(hides, {part, {{0, 0}, {from, 1}, {until, 0}, {duration, 0}}});
    return *this;
}
// Makes 2 * times + 1 evenly spaced keys, the even ones at `from` and the odd ones at `to`. It
// ends where it began, so a loop has no jump: with a duration of 2 and one swing the keys lie at
// 0, 1 and 2. `times` must be at least 1, as it divides. The result replaces an earlier turn() of
// the part.
Puppet::Movement& Puppet::Movement::swing(const std::string& part, double from, double to, int times) {
    std::vector<Key> keys;
    for (int i = 0; i <= times * 2; ++i) keys.push_back({duration * i / (times * 2), i % 2 ? to : from});
    return turn(part, keys);
}

// Figures

Puppet& Puppet::part(const std::string& name, const std::string& parent, double x, double y, const std::string& picture,
                     double pictureX, double pictureY, double angle) {
    // Names must be unique, because joints, slots and movements are matched by name and a search
    // stops at the first. A parent should be added before its children, since bones are written in
    // this order; "root" is the one parent that the writers supply themselves.
    _parts.push_back({name, parent, picture, x, y, pictureX, pictureY, angle});
    _order.push_back(name);
    return *this;
}

// Only saveSkeleton() writes these pairs. Clips and portraits show the part at the angle it was
// given.
Puppet& Puppet::aim(const std::string& part, const std::string& target) {
    _aims.emplace_back(part, target);
    return *this;
}

// Changes the drawing order alone; _parts keeps parents before children. The name must belong to a
// part already added, since the writers look it up there without a check. After several calls the
// part named last lies furthest back.
Puppet& Puppet::behind(const std::string& name) {
    std::erase(_order, name);
    _order.insert(_order.begin(), name);
    return *this;
}

// The duration is set before the reference is returned, because mirror(), hide() and swing()
// compute their keys from it at once. References stay valid for up to 200 movements in a figure;
// the reserve has to grow before a figure gets more.
Puppet::Movement& Puppet::movement(const std::string& name, double seconds, bool loops) {
    _movements.reserve(200); // what was handed out stays where it is
    Movement& movement = _movements.emplace_back();
    movement.name = name;
    movement.duration = seconds;
    movement.loops = loops;
    return movement;
}

// The prefix is resolved against the sheet when the skeleton is written. The default skin is added
// there and needs no call.
Puppet& Puppet::skin(const std::string& name, const std::string& prefix) {
    _skins.emplace_back(name, prefix);
    return *this;
}

// Only saveClip() writes these, and as they are given, without the sheet's size.
void Puppet::bounds(double x, double y, double width, double height) {
    double all[] = {x, y, width, height};
    std::copy(all, all + 4, _bounds);
}

// Collects the picture at rest and those that any movement shows on the part, since each needs an
// attachment before a key can name it. The set removes repeats and sorts, which keeps the output
// steady. The names are those without a skin's prefix.
std::vector<std::string> Puppet::picturesOf(const std::string& part) const {
    std::set<std::string> names;
    for (const Part& p : _parts)
        if (p.name == part && !p.picture.empty()) names.insert(p.picture);
    for (const Movement& movement : _movements)
        for (auto& row : movement.shows)
            for (const Change& change : row.keys)
                if (row.part == part && !change.picture.empty()) names.insert(change.picture);
    return {names.begin(), names.end()};
}

// Writing

namespace {
/// JSON put together by hand: lists and objects of finished texts.
std::string quoted(const std::string& text) { return '"' + text + '"'; }
// No parts give an empty text, so list() and object() then write [] and {}.
std::string joined(const std::vector<std::string>& parts) {
    std::string text;
    for (const std::string& part : parts) text += (text.empty() ? "" : ",") + part;
    return text;
}
std::string list(const std::vector<std::string>& parts) { return "[" + joined(parts) + "]"; }
std::string object(const std::vector<std::string>& parts) { return "{" + joined(parts) + "}"; }
// The value goes in unchanged and must be finished JSON: a text has to pass through quoted()
// first, a number takes the overload below. Nothing is escaped, so names must do without quotes
// and backslashes.
std::string field(const std::string& name, const std::string& value) { return quoted(name) + ":" + value; }
std::string field(const std::string& name, double value) { return field(name, number(value)); }

// The two control points of a Bézier curve, (0.35, 0) and (0.65, 1): a movement starts and ends
// gently between two keys. Changes of picture and flags don't get it, as they switch at once.
const std::string SOFT = "\"curve\":[0.35,0,0.65,1]";

/// The keys, with one more at the end where a movement stops earlier: every part then repeats in the same time.
template<class K, class F> std::string timeline(std::vector<K> keys, double duration, F values) {
    // The keys were passed by value, so the caller's stay untouched. With a duration of 1 and keys
    // at 0 and 0.5, a third at 1 repeats the value of the second, and the part rests for the
    // second half.
    if (keys.back().time < duration) {
        keys.push_back(keys.back());
        keys.back().time = duration;
    }
    std::vector<std::string> all;
    // `values` returns one or more finished fields joined by commas but without braces, so that a
    // place can give both x and y.
    for (const K& key : keys) all.push_back(object({field("time", key.time), values(key), SOFT}));
    return list(all);
}

/// Timelines by part, each part named once.
std::string byPart(const std::vector<std::pair<std::string, std::string>>& timelines) {
    // The timelines arrive sorted by kind, turns before shifts, but a JSON object should name each
    // part once. An arm that turns and shifts becomes "arm":{"rotate":[...],"translate":[...]}.
    // Parts keep the order of their first appearance.
    std::vector<std::string> names, all;
    for (auto& [part, timeline] : timelines)
        if (std::ranges::find(names, part) == names.end()) names.push_back(part);
    for (const std::string& name : names) {
        std::vector<std::string> own;
        for (auto& [part, timeline] : timelines)
            if (part == name) own.push_back(timeline);
        all.push_back(field(name, object(own)));
    }
    return object(all);
}
} // namespace

// Every part becomes a bone, but only one that has a picture at some time gets a slot. Places are
// multiplied by the sheet's size, angles and scale factors are not.
void Puppet::saveSkeleton(const std::string& path, const PartSheet& sheet) const {
    std::vector<std::string> bones{object({field("name", quoted("root"))})}, slots, skins, animations, aims;
    for (const Part& part : _parts)
        bones.push_back(
            object({field("name", quoted(part.name)), field("parent", quoted(part.parent)),
                    field("x", part.x * sheet.size), field("y", part.y * sheet.size), field("rotation", part.angle)}));
    for (auto& [part, target] : _aims)
        aims.push_back(object(
            {field("name", quoted(part)), field("bones", list({quoted(part)})), field("target", quoted(target))}));
    // Slots follow the drawing order, bones the order of adding; that is why behind() can move a
    // part without touching the joints. A part with no picture at rest still gets a slot if a
    // movement shows one, and starts empty.
    for (const std::string& name : _order) {
        const Part& part = *std::ranges::find(_parts, name, &Part::name);
        std::vector<std::string> slot{field("name", quoted(name)), field("bone", quoted(name))};
        if (!part.picture.empty()) slot.push_back(field("attachment", quoted(part.picture)));
        if (!picturesOf(name).empty()) slots.push_back(object(slot));
    }
    std::vector<std::pair<std::string, std::string>> all{{"default", ""}};
    all.insert(all.end(), _skins.begin(), _skins.end());
    for (auto& [skin, prefix] : all) {
        std::vector<std::string> bySlot;
        for (const Part& part : _parts) {
            std::vector<std::string> attachments;
            for (const std::string& picture : picturesOf(part.name)) {
                // The attachment keeps the plain name and only its path differs, so one movement
                // serves all skins. With the prefix "old_", "head" gets the path "old_head" if the
                // sheet has it.
                std::string path = sheet.has(prefix + picture) ? prefix + picture : picture;
                // A skin other than the default lists only the pictures it has of its own; for the
                // rest the player falls back to the default skin.
                if (!sheet.has(path) || (skin != "default" && path == picture)) continue;
                auto [width, height] = sheet.sizeOf(path);
                attachments.push_back(field(
                    picture,
                    object({field("path", quoted(path)), field("x", part.pictureX * sheet.size),
                            field("y", part.pictureY * sheet.size), field("width", width), field("height", height)})));
            }
            if (!attachments.empty()) bySlot.push_back(field(part.name, object(attachments)));
        }
        skins.push_back(field(skin, object(bySlot)));
    }
    for (const Movement& m : _movements) {
        std::vector<std::pair<std::string, std::string>> ofBones, ofSlots;
        auto place = [&](const Place& key) {
            return field("x", key.x * sheet.size) + "," + field("y", key.y * sheet.size);
        };
        auto factor = [](const Place& key) { return field("x", key.x) + "," + field("y", key.y); };
        for (auto& t : m.turns)
            ofBones.emplace_back(t.part, field("rotate", timeline(t.keys, m.duration, [](const Key& key) {
                                                   return field("angle", key.value);
                                               })));
        for (auto& t : m.shifts) ofBones.emplace_back(t.part, field("translate", timeline(t.keys, m.duration, place)));
        for (auto& t : m.scales) ofBones.emplace_back(t.part, field("scale", timeline(t.keys, m.duration, factor)));
        for (auto& t : m.fades)
            ofSlots.emplace_back(t.part, field("color", timeline(t.keys, m.duration, [](const Key& key) {
                                                   // Eight hex digits and the closing zero. Clamping
                                                   // keeps the alpha within two digits, and the
                                                   // fraction is cut off: 50 percent gives 127 and so
                                                   // "ffffff7f".
                                                   char color[9];
                                                   std::snprintf(color, sizeof color, "ffffff%02x",
                                                                 int(std::clamp(key.value, 0.0, 100.0) * 2.55));
                                                   return field("color", quoted(color));
                                               })));
        // No key is added at the end here, as a picture stays until the next change. "null"
        // without quotes empties the slot.
        for (auto& t : m.shows) {
            std::vector<std::string> keys;
            for (const Change& key : t.keys)
                keys.push_back(object(
                    {field("time", key.time), field("name", key.picture.empty() ? "null" : quoted(key.picture))}));
            ofSlots.emplace_back(t.part, field("attachment", list(keys)));
        }
        // An event at the end gives it its whole length, however little moves.
        animations.push_back(field(
            m.name,
            object({field("bones", byPart(ofBones)), field("slots", byPart(ofSlots)),
                    field("events", list({object({field("time", m.duration), field("name", quoted("end"))})}))})));
    }
    // The version stands for the shape of what follows: skins as an object by name and curves as a
    // list of four numbers. They have to change together.
    write(path, object({field("skeleton", object({field("spine", quoted("3.7"))})), field("bones", list(bones)),
                        field("ik", list(aims)), field("slots", list(slots)), field("skins", object(skins)),
                        field("animations", object(animations))}));
}

// Writes the same joints as saveSkeleton(), but with a single skin and without aims, and it adds
// what only clips know: mirroring, hiding, bounds and whether a movement loops.
void Puppet::saveClip(const std::string& path, const PartSheet& sheet) const {
    std::vector<std::string> bones{object({field("name", quoted("root"))})}, slots, skin, animations;
    for (const Part& part : _parts)
        bones.push_back(
            object({field("name", quoted(part.name)), field("parent", quoted(part.parent)),
                    field("x", part.x * sheet.size), field("y", part.y * sheet.size), field("rotation", part.angle)}));
    for (const std::string& name : _order) {
        const Part& part = *std::ranges::find(_parts, name, &Part::name);
        std::vector<std::string> attachments;
        for (const std::string& picture : picturesOf(name)) {
            if (!sheet.has(picture)) continue; // only some skins have it, and clips have none
            auto [width, height] = sheet.sizeOf(picture);
            // The image has `density` pixels to a unit, so the inverse brings it back to its size
            // in the scene: at density 2, 60 pixels are shown at 0.5 and cover 30 units.
            attachments.push_back(
                field(picture, object({field("x", part.pictureX * sheet.size), field("y", part.pictureY * sheet.size),
                                       field("scaleX", 1 / sheet.density), field("scaleY", 1 / sheet.density),
                                       field("width", width), field("height", height)})));
        }
        // A part whose pictures are all missing from the sheet stays a joint, so its children
        // still hang right, but it gets no slot.
        if (attachments.empty()) continue;
        std::vector<std::string> slot{field("name", quoted(name)), field("bone", quoted(name))};
        if (!part.picture.empty()) slot.push_back(field("attachment", quoted(part.picture)));
        slots.push_back(object(slot));
        skin.push_back(field(name, object(attachments)));
    }
    for (const Movement& m : _movements) {
        std::vector<std::pair<std::string, std::string>> ofBones, ofSlots;
        auto place = [&](const Place& key) {
            return field("x", key.x * sheet.size) + "," + field("y", key.y * sheet.size);
        };
        // A clip adds the scales of symbol and picture, less one, where others multiply them.
        auto factor = [&](const Place& key) {
            // For a factor of 1.5 at density 2 this gives 1.25. Together with the picture's own
            // 0.5, less one, that is 0.75, which is 1.5 times 0.5 as wanted. A factor of 1 stays
            // 1.
            return field("x", 1 + (key.x - 1) / sheet.density) + "," + field("y", 1 + (key.y - 1) / sheet.density);
        };
        for (auto& t : m.turns)
            ofBones.emplace_back(t.part, field("rotate", timeline(t.keys, m.duration, [](const Key& key) {
                                                   return field("angle", key.value);
                                               })));
        for (auto& t : m.shifts) ofBones.emplace_back(t.part, field("translate", timeline(t.keys, m.duration, place)));
        for (auto& t : m.scales) ofBones.emplace_back(t.part, field("scale", timeline(t.keys, m.duration, factor)));
        // Fading belongs to the bone in a clip, where a skeleton has it on the slot.
        for (auto& t : m.fades)
            ofBones.emplace_back(t.part, field("alpha", timeline(t.keys, m.duration, [](const Key& key) {
                                                   return field("value", key.value);
                                               })));
        // Any value but 0 counts as true. The keys from mirror() and hide() already reach to the
        // movement's end, so none is added.
        auto flags = [](const std::vector<Key>& keys, const char* name) {
            std::vector<std::string> all;
            for (const Key& key : keys)
                all.push_back(object({field("time", key.time), field(name, key.value ? "true" : "false")}));
            return list(all);
        };
        for (auto& t : m.mirrors) ofBones.emplace_back(t.part, field("flipX", flags(t.keys, "x")));
        for (auto& t : m.hides) ofBones.emplace_back(t.part, field("hide", flags(t.keys, "hidden")));
        for (auto& t : m.shows) {
            std::vector<std::string> keys;
            for (const Change& key : t.keys)
                keys.push_back(object(
                    {field("time", key.time), field("name", key.picture.empty() ? "null" : quoted(key.picture))}));
            if (t.keys.back().time < m.duration)
                keys.push_back(object({field("time", m.duration), field("name", quoted(t.keys.back().picture))}));
            ofSlots.emplace_back(t.part, field("attachment", list(keys)));
        }
        // The duration is written outright, so no closing event is needed as in a skeleton.
        animations.push_back(field(m.name, object({field("map", "{}"), field("type", quoted(m.loops ? "loop" : "once")),
                                                   field("duration", m.duration), field("slots", byPart(ofSlots)),
                                                   field("bones", byPart(ofBones))})));
    }
    write(path,
          object({field("bounds", object({field("x", _bounds[0]), field("y", _bounds[1]), field("width", _bounds[2]),
                                          field("height", _bounds[3])})),
                  field("bones", list(bones)), field("slots", list(slots)),
                  field("skins", object({field("default", object(skin))})), field("animations", object(animations))}));
}

void Puppet::savePortrait(const std::string& path, const PartSheet& sheet, double x, double y, double half,
                          int pixels) const {
    drawPortrait(sheet, x, y, half, pixels).save(path);
}

// Draws the figure at rest, so movements and aims have no effect. The middle and `half` are
// measured in units after the sheet's size has been applied.
Picture Puppet::drawPortrait(const PartSheet& sheet, double x, double y, double half, int pixels,
                             const std::string& prefix) const {
    // Walks from the part up to its outermost parent and puts each parent's transform in front,
    // because SVG applies the leftmost last. The walk ends at a name that is no part, such as
    // "root", so parents must not form a circle. y and angle change sign because SVG counts y
    // downwards. A hand at (10, 0) on an arm at (0, 50) gives translate(0 -50), then translate(10
    // 0), each with its rotation.
    auto place = [this, size = sheet.size](std::string name) {
        std::string transform;
        for (auto part = std::ranges::find(_parts, name, &Part::name); part != _parts.end();
             part = std::ranges::find(_parts, part->parent, &Part::name))
            transform = "translate(" + number(part->x * size) + " " + number(-part->y * size) + ") rotate(" +
                        number(-part->angle) + ") " + transform;
        return transform;
    };
    std::string svg = PartSheet::definitions();
    for (const std::string& name : _order) {
        auto part = std::ranges::find(_parts, name, &Part::name);
        if (part == _parts.end() || part->picture.empty()) continue;
        std::string picture = sheet.has(prefix + part->picture) ? prefix + part->picture : part->picture;
        if (!sheet.has(picture)) continue;
        // The picture's offset comes after the joint's transform and so turns with the joint. It
        // still needs the size, which the fragment already has.
        svg += "<g transform=\"" + place(name) + "translate(" + number(part->pictureX * sheet.size) + " " +
               number(-part->pictureY * sheet.size) + ")\">" + sheet.svgOf(picture) + "</g>";
    }
    // The square is 2 * half units wide, so a `half` of 40 in 160 pixels gives 2 pixels to a unit.
    // `half` must be above zero.
    double scale = pixels / (2 * half);
    // Moves the chosen middle to the centre of the square. With y at 60 and `half` at 20 the shift
    // is 80 downwards, and the point, at -60 in SVG, lands at 20.
    return ::Picture(pixels, pixels)
        .svg("<g transform=\"translate(" + number(half - x) + " " + number(half + y) + ")\">" + svg + "</g>", scale);
}
