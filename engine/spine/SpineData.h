#pragma once
#include "base/Object.h"
#include "engine/context/GBlendMode.h"
#include "engine/spine/SpineAtlas.h"
#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

/// What a skeleton's document says: bones, slots, pictures, constraints and animations. Read once, then shared.
///
/// All numbers that an animation can change stand in one row, `setup`: seven for each bone, then four for each slot,
/// then those of the constraints. A pose is a copy of that row, and an animation a list of courses over it.
class SpineData : public Object {
public:
    /// Throws std::runtime_error that says what is wrong.
    static Ref<SpineData> read(std::string_view json, const SpineAtlas& atlas);

    // How a bone takes part in its parent's turn and scale
    enum class Inherit { all, onlyTranslation, noRotation, noScale, noScaleOrReflection };
    enum BoneValue { ROTATION, X, Y, SCALE_X, SCALE_Y, SHEAR_X, SHEAR_Y, BONE_VALUES };
    enum SlotValue { RED, GREEN, BLUE, ALPHA, SLOT_VALUES };
    enum IkValue { IK_MIX, IK_SOFTNESS, IK_VALUES };
    enum TransformValue { MIX_ROTATE, MIX_X, MIX_Y, MIX_SCALE_X, MIX_SCALE_Y, MIX_SHEAR_Y, TRANSFORM_VALUES };
    enum PathValue { POSITION, SPACING, PATH_MIX_ROTATE, PATH_MIX_X, PATH_MIX_Y, PATH_VALUES };

    struct Bone {
        std::string name;
        int parent = -1;
        double length = 0;
        Inherit inherit = Inherit::all;
    };

    /// A corner of a mesh or path: a place relative to each bone that moves it.
    struct Corner {
        int first = 0, count = 1; // in `weights`
    };
    struct Weight {
        int bone; // -1: the slot's own
        double x, y, weight;
    };
    struct Attachment {
        enum Type { region, mesh, path } type = region;
        std::string name;
        std::vector<Corner> corners;
        std::vector<Weight> weights;
        std::vector<GPoint> uvs; // in the page
        std::vector<GPoint> pictureUvs; // in the whole picture, for meshes that link to this one
        std::vector<uint16_t> triangles;
        std::array<double, 4> color{1, 1, 1, 1};
        bool closed = false; // a path
        const Attachment* deformsAs = nullptr; // a linked mesh that follows another one's deformation
    };

    struct Slot {
        std::string name, attachment;
        int bone = 0;
        GBlendMode blend = GBlendMode::NORMAL;
    };
    struct Skin {
        std::string name;
        std::map<std::pair<int, std::string>, Attachment> attachments; // by slot and name
    };

    struct Constraint {
        enum Type { ik, transform, path } type = ik;
        std::string name;
        int order = 0, values = 0; // where its numbers begin
        std::vector<int> bones;
        int target = 0; // a bone; a slot for a path
        bool bendPositive = true, compress = false, stretch = false, uniform = false;
        bool local = false, relative = false;
        double rotation = 0, x = 0, y = 0, scaleX = 0, scaleY = 0, shearY = 0;
        enum Spacing { length, fixed, percent, proportional } spacing = length;
        enum Rotate { tangent, chain, chainScale } rotate = tangent;
        bool percentPosition = true;
    };

    // Animations
    struct Key {
        double time, value;
        enum Curve : uint8_t { linear, stepped, bezier } curve = linear;
        double x1 = 0, y1 = 0, x2 = 0, y2 = 0; // control points, as times and values
    };
    struct Course {
        enum Way { add, turn, multiply, set } way = add; // how its value meets the setup's
        int value = 0;
        std::vector<Key> keys;
        bool at(double time, double& result) const; // false before the first key
    };
    struct Switch { // pictures, constraint directions, drawing orders
        double time;
        std::string name;
        int number = 0;
        std::vector<int> order;
    };
    struct Switches {
        int index = 0;
        std::vector<Switch> keys;
        const Switch* at(double time) const; // null before the first
    };
    struct Deform {
        int slot = 0;
        const Attachment* attachment = nullptr;
        Course part; // from one shape to the next: its values are the keys' numbers
        std::vector<std::vector<double>> shapes;
    };
    struct Animation {
        std::string name;
        double duration = 0;
        std::vector<Course> courses; // ordered by their value
        std::vector<Switches> attachments, bends;
        std::vector<Deform> deforms;
        Switches drawOrder, events;
        bool changes(int value) const;
        bool changesAttachment(int slot) const;
    };

    int findBone(const std::string& name) const; // -1: none
    int findSlot(const std::string& name) const;
    const Skin* findSkin(const std::string& name) const;
    const Animation* findAnimation(const std::string& name) const;
    int slotValues(int slot) const { return int(bones.size()) * BONE_VALUES + slot * SLOT_VALUES; }

    std::vector<Bone> bones; // parents first
    std::vector<Slot> slots; // in drawing order
    std::vector<Skin> skins;
    std::vector<Constraint> constraints; // in the order in which they act
    std::vector<Animation> animations;
    std::vector<double> setup;

private:
    friend class SpineReader;
    SpineData() = default;
};
