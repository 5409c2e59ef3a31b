/*
 * Builds a SpineData from a skeleton document in JSON and throws where its names or numbers don't
 * fit together. The steps have a fixed order, since each looks up what earlier ones stored: bones,
 * slots, constraints, skins, links between meshes, then animations. Bones, slots and constraints
 * append their numbers to one shared setup row, and timelines of numbers become courses that drive
 * one index of that row. Pictures, bends and draw orders can't be mixed and become switches, while
 * deforms get a course that runs through a list of shapes. A picture that the atlas lacks gives
 * only a warning.
 */
#include "base/Dynamic.h"
#include "base/Numbers.h"
#include "engine/GDebug.h"
#include "engine/spine/SpineData.h"
#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

/// Reads skeleton documents of versions 3 and 4. They differ in the names of members and in how curves are written;
/// what comes out is the same.
class SpineReader {
public:
    SpineReader(const Dynamic& root, const SpineAtlas& atlas) : _root(root), _atlas(atlas) {}
    Ref<SpineData> read();

private:
    using Data = SpineData;
    using Attachment = SpineData::Attachment;
    // A mesh that takes its shape from another one. It is noted while the skins are read and
    // filled in by resolveLinks, because the other may stand in a later skin.
    struct Link {
        Attachment* mesh;
        int slot;
        std::string skin, parent, picture;
        bool deforms;
    };
    /// One value of the keys of a timeline: its name, and what counts when it is missing.
    struct Member {
        // Index in the setup row, which SpinePose uses for its own values too.
        int value;
        Data::Course::Way way;
        // Tried in this order; the first one present counts.
        std::vector<const char*> names;
        double fallback;
    };

    void readBones();
    void readSlots();
    void readConstraints();
    void readSkins();
    void readAttachment(Data::Skin& skin, int slot, const std::string& key, const Dynamic& object);
    void readRegion(Attachment& attachment, const Dynamic& object, const std::string& picture);
    void readCorners(Attachment& attachment, const Dynamic& vertices, size_t count);
    void mapPicture(Attachment& attachment, const std::string& picture);
    void resolveLinks();
    void readAnimation(const std::string& name, const Dynamic& object);
    void readBoneTimelines(Data::Animation& animation, int bone, const Dynamic& kinds);
    void readSlotTimelines(Data::Animation& animation, int slot, const Dynamic& kinds);
    void readConstraintTimelines(Data::Animation& animation, const Dynamic& object);
    void readColors(Data::Animation& animation, int first, const Dynamic& keys, const char* name, int channels);
    void readDeforms(Data::Animation& animation, const Dynamic& skins);
    void readDeform(Data::Animation& animation, int slot, const Attachment* attachment, const Dynamic& keys);
    void readDrawOrder(Data::Animation& animation, const Dynamic& keys);
    void addCourses(Data::Animation& animation, const Dynamic& keys, const std::vector<Member>& members);
    void finishCurves(Data::Course& course, const Dynamic& keys, int component);

    int boneNamed(const Dynamic& name, const char* by) const;
    int slotNamed(const Dynamic& name, const char* by) const;
    int addValues(std::initializer_list<double> values);
    static double number(const Dynamic& object, std::initializer_list<const char*> names, double fallback);
    static std::array<double, 4> color(const Dynamic& text);

    Dynamic _root;
    // Held by reference, so the atlas has to live as long as the reader.
    const SpineAtlas& _atlas;
    Ref<Data> _data;
    std::vector<Link> _links;
    int _version = 3;
};

// Ends the whole reading, so half-built data doesn't reach the caller.
[[noreturn]] static void fail(const std::string& what) { throw std::runtime_error("Skeleton: " + what); }

// The parser's own message is passed on when there is one. Valid JSON that isn't an object fails
// as well.
Ref<SpineData> SpineData::read(std::string_view json, const SpineAtlas& atlas) {
    std::string error;
    Dynamic root = Dynamic::fromJson(json, &error);
    if (!root.isObject()) fail(error.empty() ? "no JSON object" : error);
    return SpineReader(root, atlas).read();
}

Ref<SpineData> SpineReader::read() {
    _data = Ref<Data>(new Data);
    // Only the first character counts: "4.1" gives 4 and "3.8" gives 3. What can't be read as a
    // number is taken as version 3.
    _version = truncToInt(parseNumber(_root["skeleton"]["spine"].toText().substr(0, 1)).value_or(3));
    readBones();
    readSlots();
    readConstraints();
    readSkins();
    resolveLinks();
    // Comes last, since timelines need the final order of the constraints and the attachments of
    // the skins.
    Dynamic animations = _root["animations"];
    for (const std::string& name : animations.keys()) readAnimation(name, animations[name]);
    return _data;
}

// An unknown name fails instead of giving a negative number, so callers can use the result as an
// index. The second argument tells in the message who asked.
int SpineReader::boneNamed(const Dynamic& name, const char* by) const {
    int index = _data->findBone(name.toText());
    if (index < 0) fail(std::string(by) + " names an unknown bone: " + name.toText());
    return index;
}

int SpineReader::slotNamed(const Dynamic& name, const char* by) const {
    int index = _data->findSlot(name.toText());
    if (index < 0) fail(std::string(by) + " names an unknown slot: " + name.toText());
    return index;
}

// Returns the index of the first new number. The order of the calls fixes the layout of the row:
// bones, then slots, then constraints.
int SpineReader::addValues(std::initializer_list<double> values) {
    int first = int(_data->setup.size());
    _data->setup.insert(_data->setup.end(), values);
    return first;
}

// Asks for the member's presence first, so that a written 0 isn't taken for a missing one. Of
// several names the first one present wins.
double SpineReader::number(const Dynamic& object, std::initializer_list<const char*> names, double fallback) {
    for (const char* name : names)
        if (object.has(name)) return object[name].toDouble();
    return fallback;
}

// Two hex digits a channel, red first: "ff8000" gives 1, about 0.5, 0 and an alpha of 1, since a
// channel without a full pair stays at 1.
std::array<double, 4> SpineReader::color(const Dynamic& value) {
    std::array<double, 4> result{1, 1, 1, 1};
    std::string text = value.toText();
    for (size_t i = 0; i < 4 && i * 2 + 2 <= text.size(); ++i)
        result[i] = double(std::strtol(text.substr(i * 2, 2).c_str(), nullptr, 16)) / 255;
    return result;
}

// Structure

void SpineReader::readBones() {
    for (const Dynamic& object : _root["bones"].items()) {
        Data::Bone bone;
        bone.name = object["name"].toText();
        // The bone itself is added further down, so only earlier ones can be found. That puts a
        // parent's index below its child's, which updateWorld and carry in SpinePose depend on.
        if (object.has("parent")) bone.parent = boneNamed(object["parent"], "a bone");
        bone.length = object["length"].toDouble();
        // The same thing can be written in three ways: as "inherit", as "transform", or as two
        // yes-or-no members.
        std::string inherit = object["inherit"].toText(object["transform"].toText());
        bool scale = object["inheritScale"].toBool(true), rotation = object["inheritRotation"].toBool(true);
        using Inherit = Data::Inherit;
        // Both members being off has to be asked before each one alone, or such a bone would come
        // out as noRotation.
        bone.inherit = inherit == "onlyTranslation" || (!scale && !rotation) ? Inherit::onlyTranslation
                       : inherit == "noRotationOrReflection" || !rotation    ? Inherit::noRotation
                       : inherit == "noScale" || !scale                      ? Inherit::noScale
                       : inherit == "noScaleOrReflection"                    ? Inherit::noScaleOrReflection
                                                                             : Inherit::all;
        _data->bones.push_back(bone);
        // These have to stand in the order of the constants from ROTATION to SHEAR_Y and fill
        // BONE_VALUES places, since SpinePose looks for bone i at i * BONE_VALUES. A missing scale
        // counts as 1, because 0 would flatten the bone.
        addValues({object["rotation"].toDouble(), object["x"].toDouble(), object["y"].toDouble(),
                   number(object, {"scaleX"}, 1), number(object, {"scaleY"}, 1), object["shearX"].toDouble(),
                   object["shearY"].toDouble()});
    }
    if (_data->bones.empty()) fail("no bones");
}

void SpineReader::readSlots() {
    for (const Dynamic& object : _root["slots"].items()) {
        Data::Slot slot;
        slot.name = object["name"].toText();
        slot.bone = boneNamed(object["bone"], "a slot");
        slot.attachment = object["attachment"].toText();
        std::string blend = object["blend"].toText();
        // The "additive" member wins over a named blend, and an unknown name leaves the slot's
        // default.
        if (blend == "additive" || object["additive"].toBool()) slot.blend = GBlendMode::ADD;
        else if (blend == "multiply") slot.blend = GBlendMode::MULTIPLY;
        else if (blend == "screen") slot.blend = GBlendMode::SCREEN;
        _data->slots.push_back(slot);
        std::array<double, 4> c = color(object["color"]);
        // Four numbers from 0 to 1, appended after those of the bones and in the order of the
        // slots, so that a course can drive each channel.
        addValues({c[0], c[1], c[2], c[3]});
    }
}

void SpineReader::readConstraints() {
    using Constraint = Data::Constraint;
    // The part that the three types share. Bones come as a list, as a single "bone", or both, and
    // an unknown one fails.
    auto begin = [&](Constraint::Type type, const Dynamic& object) {
        Constraint c;
        c.type = type;
        c.name = object["name"].toText();
        c.order = object["order"].toInt();
        for (const Dynamic& bone : object["bones"].items()) c.bones.push_back(boneNamed(bone, "a constraint"));
        if (object.has("bone")) c.bones.push_back(boneNamed(object["bone"], "a constraint"));
        return c;
    };
    for (const Dynamic& object : _root["ik"].items()) {
        Constraint c = begin(Constraint::ik, object);
        c.target = boneNamed(object["target"], "a constraint");
        c.bendPositive = object["bendPositive"].toBool(true);
        c.compress = object["compress"].toBool();
        c.stretch = object["stretch"].toBool();
        c.uniform = object["uniform"].toBool();
        // The order has to be that of IK_MIX and IK_SOFTNESS. Without a "mix" the constraint works
        // fully.
        c.values = addValues({number(object, {"mix"}, 1), object["softness"].toDouble()});
        _data->constraints.push_back(c);
    }
    for (const Dynamic& object : _root["transform"].items()) {
        Constraint c = begin(Constraint::transform, object);
        c.target = boneNamed(object["target"], "a constraint");
        c.local = object["local"].toBool();
        c.relative = object["relative"].toBool();
        c.rotation = object["rotation"].toDouble();
        c.x = object["x"].toDouble();
        c.y = object["y"].toDouble();
        c.scaleX = object["scaleX"].toDouble();
        c.scaleY = object["scaleY"].toDouble();
        c.shearY = object["shearY"].toDouble();
        // One number may stand for both axes: with "mixX" at 0.5 and no "mixY" both get 0.5, and
        // "translateMix" works the same way.
        double x = number(object, {"mixX", "translateMix"}, 1), scale = number(object, {"mixScaleX", "scaleMix"}, 1);
        c.values = addValues({number(object, {"mixRotate", "rotateMix"}, 1), x, number(object, {"mixY"}, x), scale,
                              number(object, {"mixScaleY"}, scale), number(object, {"mixShearY", "shearMix"}, 1)});
        _data->constraints.push_back(c);
    }
    for (const Dynamic& object : _root["path"].items()) {
        Constraint c = begin(Constraint::path, object);
        // A slot and not a bone: solvePath follows the path which that slot shows.
        c.target = slotNamed(object["target"], "a path constraint");
        c.percentPosition = object["positionMode"].toText("percent") == "percent";
        std::string spacing = object["spacingMode"].toText(), rotate = object["rotateMode"].toText();
        // A missing or unknown mode becomes length here and tangent below.
        c.spacing = spacing == "fixed"          ? Constraint::fixed
                    : spacing == "percent"      ? Constraint::percent
                    : spacing == "proportional" ? Constraint::proportional
                                                : Constraint::length;
        c.rotate = rotate == "chain"        ? Constraint::chain
                   : rotate == "chainScale" ? Constraint::chainScale
                                            : Constraint::tangent;
        c.rotation = object["rotation"].toDouble();
        double x = number(object, {"mixX", "translateMix"}, 1);
        c.values = addValues({object["position"].toDouble(), object["spacing"].toDouble(),
                              number(object, {"mixRotate", "rotateMix"}, 1), x, number(object, {"mixY"}, x)});
        _data->constraints.push_back(c);
    }
    // SpinePose runs the constraints in this order, and equal ones stay as read: ik, transform,
    // path. It has to be done before the animations are read, since their bends refer to
    // constraints by index. The value indices travel with the constraints, so the setup row needs
    // no change.
    std::ranges::stable_sort(_data->constraints, {}, &Constraint::order);
}

// Pictures

void SpineReader::readSkins() {
    // A list of skins, or in older documents an object of them
    std::vector<std::pair<std::string, Dynamic>> skins;
    Dynamic all = _root["skins"];
    // In a list each skin has its slots under "attachments"; in the object form they are its
    // direct members.
    if (all.isArray())
        for (const Dynamic& skin : all.items()) skins.emplace_back(skin["name"].toText(), skin["attachments"]);
    else
        for (const std::string& name : all.keys()) skins.emplace_back(name, all[name]);

    _data->skins.reserve(skins.size()); // attachments are pointed to from here on
    for (auto& [name, slots] : skins) {
        // Filled in its final place rather than moved there when done, since links keep pointers
        // to the attachments inside.
        Data::Skin& skin = _data->skins.emplace_back();
        skin.name = name;
        for (const std::string& slotName : slots.keys()) {
            int slot = slotNamed(slotName, "a skin");
            Dynamic attachments = slots[slotName];
            for (const std::string& key : attachments.keys()) readAttachment(skin, slot, key, attachments[key]);
        }
    }
}

// The key is the name by which slots and animations ask, while "path", or else "name", tells the
// picture. Key "hand" with the path "left/hand" is found as hand and drawn from left/hand.
void SpineReader::readAttachment(Data::Skin& skin, int slot, const std::string& key, const Dynamic& object) {
    std::string type = object["type"].toText("region"), name = object["name"].toText(key);
    std::string picture = object["path"].toText(name);
    bool mesh = type == "mesh" || type == "skinnedmesh" || type == "weightedmesh";
    // A mesh that names a parent is a link too, so links have to be asked before plain meshes
    // below.
    bool link = type == "linkedmesh" || type == "weightedlinkedmesh" || (mesh && object.has("parent"));
    if (type != "region" && type != "path" && !mesh && !link) return; // boxes and points are not drawn

    // Made only after the return above, so boxes and points leave no entry in the skin and
    // findAttachment doesn't find them there.
    Attachment& attachment = skin.attachments[{slot, key}];
    attachment.name = key;
    attachment.color = color(object["color"]);
    if (link) {
        attachment.type = Attachment::mesh;
        // Without a "skin" the parent is sought in this same skin. Whether its deforms count here
        // is read from "timelines", else from "deform", else taken as yes.
        _links.push_back({&attachment, slot, object["skin"].toText(skin.name), object["parent"].toText(), picture,
                          object["timelines"].toBool(object["deform"].toBool(true))});
    } else if (mesh) {
        attachment.type = Attachment::mesh;
        std::vector<Dynamic> uvs = object["uvs"].items();
        // The numbers come in pairs, and an odd last one is dropped.
        for (size_t i = 0; i + 1 < uvs.size(); i += 2)
            attachment.pictureUvs.push_back({uvs[i].toDouble(), uvs[i + 1].toDouble()});
        // The number of corners comes from the uvs, so these have to be read first.
        readCorners(attachment, object["vertices"], attachment.pictureUvs.size());
        // Each index is checked before it is cut to 16 bits, so that a triangle can name only
        // corners that exist.
        for (const Dynamic& index : object["triangles"].items()) {
            if (index.toInt() < 0 || size_t(index.toInt()) >= attachment.pictureUvs.size())
                fail("a triangle of " + key + " has a corner too many");
            attachment.triangles.push_back(uint16_t(index.toInt()));
        }
        // Has to follow the triangles, because a missing picture clears them.
        mapPicture(attachment, picture);
    } else if (type == "path") {
        attachment.type = Attachment::path;
        attachment.closed = object["closed"].toBool();
        // A path has no uvs to count, so the document states the number; a negative one counts as
        // none.
        readCorners(attachment, object["vertices"], size_t(std::max(0, object["vertexCount"].toInt())));
    } else {
        readRegion(attachment, object, picture);
    }
}

void SpineReader::readRegion(Attachment& attachment, const Dynamic& object, const std::string& picture) {
    const SpineAtlas::Region* region = _atlas.find(picture);
    // Without its picture the attachment stays in the skin, but has no corners and no triangles.
    if (!region) {
        GDebug::warning("Skeleton: the atlas has no picture " + picture);
        return;
    }
    // A missing size means that of the whole picture, not of the part that the atlas holds.
    double width = object["width"].toDouble(region->originalWidth) * number(object, {"scaleX"}, 1);
    double height = object["height"].toDouble(region->originalHeight) * number(object, {"scaleY"}, 1);
    double angle = object["rotation"].toDouble() * std::numbers::pi / 180, c = std::cos(angle), s = std::sin(angle);
    // The region's bottom is measured from below while py runs from the top: an original height of
    // 100 with bottom 10 and height 60 leaves 30 above.
    double top = region->originalHeight - region->bottom - region->height;
    // Top left, top right, bottom right, bottom left.
    for (auto [right, down] : {std::pair{0, 0}, {1, 0}, {1, 1}, {0, 1}}) {
        double px = region->left + right * region->width, py = top + down * region->height;
        // From pixels to the skeleton's units, centred and with y upwards: px 25 of 100 at a width
        // of 200 gives x -50, and py 0 gives half the height. Being centred, the picture turns
        // around its middle before x and y move it.
        double x = (px / region->originalWidth - 0.5) * width, y = (0.5 - py / region->originalHeight) * height;
        // One full weight on bone -1, the slot's own, makes a region look like a mesh, so
        // computeCorners needs no special case for it.
        attachment.corners.push_back({int(attachment.weights.size()), 1});
        attachment.weights.push_back(
            {-1, object["x"].toDouble() + c * x - s * y, object["y"].toDouble() + s * x + c * y, 1});
        attachment.uvs.push_back(region->inPage(px, py));
    }
    // Two triangles that share the edge between corners 0 and 2.
    attachment.triangles = {0, 1, 2, 2, 3, 0};
}

void SpineReader::readCorners(Attachment& attachment, const Dynamic& vertices, size_t count) {
    std::vector<Dynamic> numbers = vertices.items();
    // Only the count tells the two forms apart. Four plain corners take 8 numbers; four corners on
    // one bone each take 20, since each has a count and then bone, x, y and weight.
    bool weighted = numbers.size() != count * 2;
    size_t at = 0;
    auto next = [&] {
        // The counts inside the list can ask for more than it holds, so each number taken checks
        // for the end.
        if (at >= numbers.size()) fail(attachment.name + " has too few vertices");
        return numbers[at++].toDouble();
    };
    for (size_t corner = 0; corner < count; ++corner) {
        int weights = weighted ? int(next()) : 1;
        attachment.corners.push_back({int(attachment.weights.size()), weights});
        for (int i = 0; i < weights; ++i) {
            // The plain form has no bones or weights, so it gets the slot's own bone at full
            // weight.
            Data::Weight weight{-1, 0, 0, 1};
            if (weighted) weight.bone = int(next());
            // computeCorners uses the number as an index without checking it again.
            if (weight.bone >= int(_data->bones.size())) fail(attachment.name + " hangs on a bone that isn't there");
            weight.x = next();
            weight.y = next();
            if (weighted) weight.weight = next();
            attachment.weights.push_back(weight);
        }
    }
}

// The document's uvs are parts of the whole picture. They are turned into pixels and then into
// places on the atlas page. The results are appended, so this may run only once for an attachment.
void SpineReader::mapPicture(Attachment& attachment, const std::string& picture) {
    const SpineAtlas::Region* region = _atlas.find(picture);
    if (!region) {
        GDebug::warning("Skeleton: the atlas has no picture " + picture);
        // No uvs are filled in here, so no triangle may refer to them. Corners and weights stay,
        // and readDeform still finds the right number of offsets.
        attachment.triangles.clear();
        return;
    }
    for (const GPoint& uv : attachment.pictureUvs)
        attachment.uvs.push_back(region->inPage(uv.x * region->originalWidth, uv.y * region->originalHeight));
}

void SpineReader::resolveLinks() {
    // All skins are read by now, so a parent may stand in any of them.
    for (const Link& link : _links) {
        const Data::Skin* skin = _data->findSkin(link.skin);
        // With an unknown skin the iterator is only a filler: the test below stops at the missing
        // skin before comparing it.
        auto found = skin ? skin->attachments.find({link.slot, link.parent}) : decltype(skin->attachments.end()){};
        if (!skin || found == skin->attachments.end())
            fail(link.mesh->name + " links to an unknown mesh: " + link.parent);
        const Attachment& parent = found->second;
        // The shape is copied, but the picture is the link's own, so the copied picture uvs are
        // mapped anew at the end.
        link.mesh->corners = parent.corners;
        link.mesh->weights = parent.weights;
        link.mesh->triangles = parent.triangles;
        link.mesh->pictureUvs = parent.pictureUvs;
        // Lets SpinePose::apply use deform keys written for the parent. They fit because the
        // weights have the same number and order.
        if (link.deforms) link.mesh->deformsAs = &parent;
        mapPicture(*link.mesh, link.picture);
    }
}

// Animations

void SpineReader::finishCurves(Data::Course& course, const Dynamic& keys, int component) {
    // Key i of the course has to come from object i. All keys must be in the course by now, since
    // curves given as parts are worked out from the next key as well. The last key has no next one
    // and is left as it was made.
    std::vector<Dynamic> objects = keys.items();
    for (size_t i = 0; i + 1 < course.keys.size(); ++i) {
        Data::Key& key = course.keys[i];
        const Data::Key& next = course.keys[i + 1];
        Dynamic curve = objects[i]["curve"];
        if (curve.isText()) key.curve = curve.toText() == "stepped" ? Data::Key::stepped : Data::Key::linear;
        // Without a list or a number the key keeps its type, be it from the text above or the one
        // it was made with.
        if (!curve.isArray() && !curve.isNumber()) continue;
        key.curve = Data::Key::bezier;
        if (_version >= 4 && curve.isArray()) { // times and values as they are, four numbers a value
            // A key for x and y has eight numbers, the first four for x and the next four for y.
            // When there are too few, the component shares the first four.
            int first = curve.size() > component * 4 ? component * 4 : 0;
            key.x1 = curve[first].toDouble();
            key.y1 = curve[first + 1].toDouble();
            key.x2 = curve[first + 2].toDouble();
            key.y2 = curve[first + 3].toDouble();
            continue;
        }
        const Dynamic& object = objects[i]; // parts of the way, the same for all values
        // Either a list of four, or the first number in "curve" and the others in "c2" to "c4",
        // where 0, 1 and 1 stand in for missing ones.
        double cx1 = curve.isArray() ? curve[0].toDouble() : curve.toDouble();
        double cy1 = curve.isArray() ? curve[1].toDouble() : object["c2"].toDouble(0);
        double cx2 = curve.isArray() ? curve[2].toDouble() : object["c3"].toDouble(1);
        double cy2 = curve.isArray() ? curve[3].toDouble() : object["c4"].toDouble(1);
        // Parts become times and values: between the times 1 and 3 and the values 10 and 30, the
        // parts 0.25 and 0.5 give the point (1.5, 20).
        key.x1 = key.time + cx1 * (next.time - key.time);
        key.y1 = key.value + cy1 * (next.value - key.value);
        key.x2 = key.time + cx2 * (next.time - key.time);
        key.y2 = key.value + cy2 * (next.value - key.value);
    }
}

// Makes one course per member from the same keys. A member's position in the list also chooses its
// four numbers in finishCurves, so the order has to be that of the document's curves.
void SpineReader::addCourses(Data::Animation& animation, const Dynamic& keys, const std::vector<Member>& members) {
    // An empty timeline makes no course; the duration below reads the last key and needs one to be
    // there.
    if (keys.size() == 0) return;
    for (size_t component = 0; component < members.size(); ++component) {
        const Member& member = members[component];
        Data::Course course;
        course.way = member.way;
        course.value = member.value;
        for (const Dynamic& object : keys.items()) {
            Data::Key key{object["time"].toDouble(), member.fallback};
            for (const char* name : member.names)
                if (object.has(name)) {
                    key.value = object[name].toDouble();
                    break;
                }
            // Older documents mean the short way round.
            if (member.way == Data::Course::turn && _version < 4 && !course.keys.empty())
                key.value = course.keys.back().value + std::remainder(key.value - course.keys.back().value, 360);
            // Stored unrolled, so that the next key is measured from here: in older documents 170
            // followed by -170 becomes 170 and 190, a turn of 20 degrees instead of 340 back.
            course.keys.push_back(key);
        }
        finishCurves(course, keys, int(component));
        // Takes the last key for the latest, so the keys have to come in order of time.
        animation.duration = std::max(animation.duration, course.keys.back().time);
        animation.courses.push_back(std::move(course));
    }
}

// Rotation, place and shear are added to the setup and scale multiplies it, so the fallbacks 0 and
// 1 leave the setup as it is. A setup scale of 2 with a key of 1.5 gives 3.
void SpineReader::readBoneTimelines(Data::Animation& animation, int bone, const Dynamic& kinds) {
    using Course = Data::Course;
    int first = bone * Data::BONE_VALUES;
    // A timeline for both axes has the members "x" and "y", one for a single axis has "value", and
    // the same list of names serves both.
    auto x = [&](int value, Course::Way way, double fallback) {
        return Member{first + value, way, {"x", "value"}, fallback};
    };
    auto y = [&](int value, Course::Way way, double fallback) {
        return Member{first + value, way, {"y", "value"}, fallback};
    };
    // Kinds not named here are passed over without an error.
    for (const std::string& kind : kinds.keys()) {
        Dynamic keys = kinds[kind];
        if (kind == "rotate")
            addCourses(animation, keys, {{first + Data::ROTATION, Course::turn, {"value", "angle"}, 0}});
        else if (kind == "translate")
            addCourses(animation, keys, {x(Data::X, Course::add, 0), y(Data::Y, Course::add, 0)});
        else if (kind == "translatex") addCourses(animation, keys, {x(Data::X, Course::add, 0)});
        else if (kind == "translatey") addCourses(animation, keys, {y(Data::Y, Course::add, 0)});
        else if (kind == "scale")
            addCourses(animation, keys, {x(Data::SCALE_X, Course::multiply, 1), y(Data::SCALE_Y, Course::multiply, 1)});
        else if (kind == "scalex") addCourses(animation, keys, {x(Data::SCALE_X, Course::multiply, 1)});
        else if (kind == "scaley") addCourses(animation, keys, {y(Data::SCALE_Y, Course::multiply, 1)});
        else if (kind == "shear")
            addCourses(animation, keys, {x(Data::SHEAR_X, Course::add, 0), y(Data::SHEAR_Y, Course::add, 0)});
        else if (kind == "shearx") addCourses(animation, keys, {x(Data::SHEAR_X, Course::add, 0)});
        else if (kind == "sheary") addCourses(animation, keys, {y(Data::SHEAR_Y, Course::add, 0)});
    }
}

// Makes one course per channel from the same colour text. With three channels alpha isn't touched
// and is left to a timeline of its own. The colours replace those of the setup.
void SpineReader::readColors(Data::Animation& animation, int first, const Dynamic& keys, const char* name,
                             int channels) {
    if (keys.size() == 0) return;
    for (int channel = 0; channel < channels; ++channel) {
        Data::Course course;
        course.way = Data::Course::set;
        course.value = first + channel;
        for (const Dynamic& key : keys.items())
            course.keys.push_back({key["time"].toDouble(), color(key[name])[size_t(channel)]});
        finishCurves(course, keys, channel);
        animation.duration = std::max(animation.duration, course.keys.back().time);
        animation.courses.push_back(std::move(course));
    }
}

void SpineReader::readSlotTimelines(Data::Animation& animation, int slot, const Dynamic& kinds) {
    int first = _data->slotValues(slot);
    // Of timelines with two colours only the light one is read.
    for (const std::string& kind : kinds.keys()) {
        Dynamic keys = kinds[kind];
        if (kind == "attachment" && keys.size() > 0) {
            // A key with an empty name is kept as well, since it is what makes setAttachment hide
            // the picture.
            Data::Switches switches{slot, {}};
            for (const Dynamic& key : keys.items())
                switches.keys.push_back({key["time"].toDouble(), key["name"].toText(), 0, {}});
            animation.duration = std::max(animation.duration, switches.keys.back().time);
            animation.attachments.push_back(std::move(switches));
        } else if (kind == "color" || kind == "rgba") readColors(animation, first, keys, "color", 4);
        else if (kind == "rgb") readColors(animation, first, keys, "color", 3);
        else if (kind == "twoColor" || kind == "rgba2") readColors(animation, first, keys, "light", 4);
        else if (kind == "rgb2") readColors(animation, first, keys, "light", 3);
        else if (kind == "alpha") addCourses(animation, keys, {{first + Data::ALPHA, Data::Course::set, {"value"}, 1}});
    }
}

void SpineReader::readConstraintTimelines(Data::Animation& animation, const Dynamic& object) {
    const Data::Course::Way set = Data::Course::set;
    // Goes through the known constraints and asks for their timelines, so a timeline for an
    // unknown one is passed over.
    for (size_t i = 0; i < _data->constraints.size(); ++i) {
        const Data::Constraint& c = _data->constraints[i];
        int v = c.values;
        if (c.type == Data::Constraint::ik) {
            Dynamic keys = object["ik"][c.name];
            if (keys.size() == 0) continue;
            addCourses(animation, keys,
                       {{v + Data::IK_MIX, set, {"mix"}, 1}, {v + Data::IK_SOFTNESS, set, {"softness"}, 0}});
            // Refers to the constraint by its sorted index, as _bends in SpinePose does. A key
            // without "bendPositive" bends positively, whatever the setup says.
            Data::Switches bends{int(i), {}};
            for (const Dynamic& key : keys.items())
                bends.keys.push_back({key["time"].toDouble(), "", key["bendPositive"].toBool(true), {}});
            animation.bends.push_back(std::move(bends));
        } else if (c.type == Data::Constraint::transform) {
            // A mix missing from a key counts as 1 and not as the setup's number. The y mixes
            // first fall back on those of x, as in readConstraints.
            addCourses(animation, object["transform"][c.name],
                       {{v + Data::MIX_ROTATE, set, {"mixRotate", "rotateMix"}, 1},
                        {v + Data::MIX_X, set, {"mixX", "translateMix"}, 1},
                        {v + Data::MIX_Y, set, {"mixY", "mixX", "translateMix"}, 1},
                        {v + Data::MIX_SCALE_X, set, {"mixScaleX", "scaleMix"}, 1},
                        {v + Data::MIX_SCALE_Y, set, {"mixScaleY", "mixScaleX", "scaleMix"}, 1},
                        {v + Data::MIX_SHEAR_Y, set, {"mixShearY", "shearMix"}, 1}});
        } else {
            // The group goes by either name; the second is asked only when the first is absent.
            Dynamic kinds = object.has("path") ? object["path"][c.name] : object["paths"][c.name];
            addCourses(animation, kinds["position"], {{v + Data::POSITION, set, {"value", "position"}, 0}});
            addCourses(animation, kinds["spacing"], {{v + Data::SPACING, set, {"value", "spacing"}, 0}});
            addCourses(animation, kinds["mix"],
                       {{v + Data::PATH_MIX_ROTATE, set, {"mixRotate", "rotateMix"}, 1},
                        {v + Data::PATH_MIX_X, set, {"mixX", "translateMix"}, 1},
                        {v + Data::PATH_MIX_Y, set, {"mixY", "mixX", "translateMix"}, 1}});
        }
    }
}

void SpineReader::readDeforms(Data::Animation& animation, const Dynamic& skins) {
    for (const std::string& skinName : skins.keys()) {
        const Data::Skin* skin = _data->findSkin(skinName);
        if (!skin) fail("an animation names an unknown skin: " + skinName);
        Dynamic slots = skins[skinName];
        for (const std::string& slotName : slots.keys()) {
            int slot = slotNamed(slotName, "an animation");
            Dynamic attachments = slots[slotName];
            for (const std::string& name : attachments.keys()) {
                // An attachment that isn't in the skin is skipped below, while an unknown skin or
                // slot fails. Boxes and points were never stored, so deform keys for them end
                // here.
                auto found = skin->attachments.find({slot, name});
                Dynamic keys = attachments[name];
                // The keys stand here directly or one level deeper, under "deform".
                if (keys.isObject()) keys = keys["deform"];
                // Empty timelines are left out, because apply needs at least one shape to choose
                // from.
                if (found != skin->attachments.end() && keys.size() > 0)
                    readDeform(animation, slot, &found->second, keys);
            }
        }
    }
}

// Stores whole shapes and one course that runs through their numbers: the first key has the value
// 0, the second 1. A value of 0.5 then makes apply mix the first two shapes half and half.
void SpineReader::readDeform(Data::Animation& animation, int slot, const Attachment* attachment, const Dynamic& keys) {
    Data::Deform deform;
    deform.slot = slot;
    deform.attachment = attachment;
    for (const Dynamic& key : keys.items()) {
        deform.part.keys.push_back({key["time"].toDouble(), double(deform.shapes.size())});
        // Two offsets for each weight, zero at first, as computeCorners reads them. A key may hold
        // only a run of them: "offset" 4 with three numbers fills the places 4, 5 and 6. Numbers
        // beyond the end are dropped.
        std::vector<double>& shape = deform.shapes.emplace_back(attachment->weights.size() * 2);
        size_t at = size_t(std::max(0, key["offset"].toInt()));
        for (const Dynamic& value : key["vertices"].items())
            if (at < shape.size()) shape[at++] = value.toDouble();
    }
    finishCurves(deform.part, keys, 0);
    if (_version >= 4) // these curves run from 0 to 1 between each two shapes
        for (Data::Key& key : deform.part.keys) {
            // Brings the curve to the numbering of the shapes: at key 2 a height of 0.25 becomes
            // 2.25. Older curves don't need this, since finishCurves has already set them between
            // the values of two keys.
            key.y1 += key.value;
            key.y2 += key.value;
        }
    animation.duration = std::max(animation.duration, deform.part.keys.back().time);
    animation.deforms.push_back(std::move(deform));
}

void SpineReader::readDrawOrder(Data::Animation& animation, const Dynamic& keys) {
    int count = int(_data->slots.size());
    for (const Dynamic& object : keys.items()) {
        // Each place holds the slot that is drawn there, and -1 marks one that is still free.
        Data::Switch key{object["time"].toDouble(), "", 0, std::vector<int>(size_t(count), -1)};
        std::vector<bool> moved(size_t(count), false);
        for (const Dynamic& offset : object["offsets"].items()) {
            // The offset counts from the slot's place in the setup: slot 1 with offset 2 goes to
            // place 3.
            int slot = slotNamed(offset["slot"], "a drawing order"), to = slot + offset["offset"].toInt();
            if (to < 0 || to >= count || key.order[size_t(to)] >= 0)
                fail("a drawing order moves two slots to one place");
            key.order[size_t(to)] = slot;
            moved[size_t(slot)] = true;
        }
        // Of four slots, slot 0 moved by 2 gives 1, 2, 0, 3, and no offsets at all give the
        // setup's order. There are at least as many unmoved slots as gaps, so the search ends
        // inside the list.
        int next = 0; // the others fill the gaps in their old order
        for (int& place : key.order) {
            if (place >= 0) continue;
            while (moved[size_t(next)]) ++next;
            place = next++;
        }
        animation.duration = std::max(animation.duration, key.time);
        animation.drawOrder.keys.push_back(std::move(key));
    }
}

void SpineReader::readAnimation(const std::string& name, const Dynamic& object) {
    Data::Animation animation;
    animation.name = name;
    Dynamic bones = object["bones"], slots = object["slots"];
    for (const std::string& bone : bones.keys())
        readBoneTimelines(animation, boneNamed(bone, "an animation"), bones[bone]);
    for (const std::string& slot : slots.keys())
        readSlotTimelines(animation, slotNamed(slot, "an animation"), slots[slot]);
    readConstraintTimelines(animation, object);
    // Deforms may stand under any of these names; one that is absent has no keys and adds nothing.
    for (const char* kind : {"attachments", "deform", "ffd"}) readDeforms(animation, object[kind]);
    for (const char* kind : {"drawOrder", "draworder"}) readDrawOrder(animation, object[kind]);
    // Events count for the duration too, so one after the last key makes the animation longer.
    for (const Dynamic& event : object["events"].items()) {
        animation.events.keys.push_back({event["time"].toDouble(), event["name"].toText(), 0, {}});
        animation.duration = std::max(animation.duration, event["time"].toDouble());
    }
    // Stable, so two courses for one value, as from "rgba" and "alpha", keep the order in which
    // they were read. In SpinePose::apply the later one decides at full weight.
    std::ranges::stable_sort(animation.courses, {}, &Data::Course::value);
    _data->animations.push_back(std::move(animation));
}
