/*
 * Keeps the numbers of one skeleton, mixes animations into them and works out where its bones and
 * picture corners lie. Animations write only values, slots, bends and draw order; the bones move
 * when updateWorld runs, so it belongs after apply and release and before computeCorners. It
 * places bones from parents to children and then lets the constraints correct them one after
 * another. A constraint changes placed bones directly; carry then records the new place relative
 * to the parent and moves what hangs below, so later constraints build on it while the values stay
 * as animated.
 */
#include "engine/spine/SpinePose.h"
#include <algorithm>
#include <cmath>
#include <numbers>

using Data = SpineData;
static constexpr double TO_RADIANS = std::numbers::pi / 180;

// The data is held by reference and has to outlive the pose. setToSetup comes first because
// updateWorld reads the values it copies.
SpinePose::SpinePose(const SpineData& data) : _data(data), _bones(data.bones.size()), _kept(data.bones.size()) {
    setToSetup();
    updateWorld();
}

void SpinePose::setToSetup() {
    _values = _data.setup;
    _slots.resize(_data.slots.size());
    _drawOrder.resize(_data.slots.size());
    _bends.resize(_data.constraints.size());
    for (size_t i = 0; i < _slots.size(); ++i) {
        _drawOrder[i] = int(i);
        setAttachment(int(i), _data.slots[i].attachment);
    }
    for (size_t i = 0; i < _bends.size(); ++i) _bends[i] = _data.constraints[i].bendPositive;
}

// Pictures

void SpinePose::setSkin(const Data::Skin* skin) {
    _skin = skin;
    // The name is passed as a copy, because setAttachment takes a reference and may write to the
    // slot's own name while using it.
    for (size_t i = 0; i < _slots.size(); ++i) setAttachment(int(i), std::string(_slots[i].name));
}

void SpinePose::setAttachment(int slot, const std::string& name) {
    Slot& s = _slots[size_t(slot)];
    const Data::Attachment* attachment = name.empty() ? nullptr : findAttachment(slot, name);
    // Offsets are counted by the weights of one attachment and would not fit another. Naming the
    // same attachment again keeps them, so a deform can be mixed over several calls of apply.
    if (s.attachment != attachment) s.deform.clear();
    s.attachment = attachment;
    // Kept even when nothing was found, so that a later setSkin can still look for the picture.
    if (s.name != name) s.name = name;
}

// A picture in the chosen skin hides the default's one for the same slot and name. The result
// points into the skin's own map.
const Data::Attachment* SpinePose::findAttachment(int slot, const std::string& name) const {
    for (const Data::Skin* skin : {_skin, _data.findSkin("default")}) {
        if (!skin) continue;
        auto found = skin->attachments.find({slot, name});
        if (found != skin->attachments.end()) return &found->second;
    }
    return nullptr;
}

void SpinePose::computeCorners(int slot, const Data::Attachment& attachment, std::vector<GPoint>& corners) const {
    const std::vector<double>& deform = _slots[size_t(slot)].deform;
    const Bone& own = _bones[size_t(_data.slots[size_t(slot)].bone)];
    corners.resize(attachment.corners.size());
    for (size_t i = 0; i < corners.size(); ++i) {
        GPoint place;
        for (int w = attachment.corners[i].first, end = w + attachment.corners[i].count; w < end; ++w) {
            const Data::Weight& weight = attachment.weights[size_t(w)];
            // Offsets come in pairs counted by weight, not by corner: weight 3 takes offsets 6 and
            // 7. A missing pair, as in an empty deform, counts as zero.
            size_t at = size_t(w) * 2;
            bool deformed = at + 1 < deform.size();
            // A negative number stands for the slot's own bone.
            const Bone& bone = weight.bone < 0 ? own : _bones[size_t(weight.bone)];
            GPoint p = bone.at(weight.x + (deformed ? deform[at] : 0), weight.y + (deformed ? deform[at + 1] : 0));
            place.x += p.x * weight.weight;
            place.y += p.y * weight.weight;
        }
        corners[i] = place;
    }
}

// Animations

void SpinePose::apply(const Data::Animation& animation, double time, double weight) {
    // Goals start from the setup and not from the current value, so at full weight earlier calls
    // don't add up. With a setup of 50, an adding course keyed 10 aims at 60, a multiplying one
    // keyed 2 at 100. A course that gives no value at this time aims at the setup.
    for (const Data::Course& course : animation.courses) {
        double& current = _values[size_t(course.value)];
        double setup = _data.setup[size_t(course.value)], goal = setup, keyed = 0;
        if (course.at(time, keyed))
            goal = course.way == Data::Course::multiply ? setup * keyed
                   : course.way == Data::Course::set    ? keyed
                                                        : setup + keyed;
        double way = goal - current;
        // Mixed turns take the short way: from 350 to 10 the way is -340, which becomes 20, so
        // half the weight gives 360. At full weight the goal is taken as it is, whole turns
        // included.
        if (weight < 1 && course.way == Data::Course::turn) way = std::remainder(way, 360);
        current = weight >= 1 ? goal : current + way * weight;
    }
    bool leads = weight >= 0.5; // what can't be mixed changes half-way
    for (const Data::Switches& switches : animation.attachments) {
        if (!leads) break;
        const Data::Switch* key = switches.at(time);
        setAttachment(switches.index, key ? key->name : _data.slots[size_t(switches.index)].attachment);
    }
    for (const Data::Switches& switches : animation.bends)
        if (const Data::Switch* key = leads ? switches.at(time) : nullptr) _bends[size_t(switches.index)] = key->number;
    if (const Data::Switch* key = leads ? animation.drawOrder.at(time) : nullptr) _drawOrder = key->order;

    // Has to follow the switching of pictures above: only a slot that now shows this attachment,
    // or one that deforms as it, takes the offsets.
    for (const Data::Deform& deform : animation.deforms) {
        Slot& slot = _slots[size_t(deform.slot)];
        double shape = 0;
        if (!slot.attachment ||
            (slot.attachment != deform.attachment && slot.attachment->deformsAs != deform.attachment))
            continue;
        if (!deform.part.at(time, shape)) continue;
        // The two shapes are those of the keys around this time: a curve may swing beyond either.
        size_t from = 0, last = std::min(deform.shapes.size(), deform.part.keys.size()) - 1;
        while (from < last && deform.part.keys[from + 1].time <= time) ++from;
        size_t to = std::min(from + 1, last);
        // The course's value counts shapes: 2.25 lies a quarter of the way from shape 2 to shape
        // 3. At the last key both shapes are the same one, so the part has no effect.
        double part = shape - double(from);
        // New places are filled with zero, so a slot without a deform mixes from its plain shape.
        slot.deform.resize(deform.shapes[from].size());
        for (size_t i = 0; i < slot.deform.size(); ++i) {
            double goal = deform.shapes[from][i] + (deform.shapes[to][i] - deform.shapes[from][i]) * part;
            slot.deform[i] += (goal - slot.deform[i]) * std::min(1.0, weight);
        }
    }
}

// Each call goes the given part of the way that is left, so calls add up: at 0.5 a value 8 above
// the setup goes to 4 and then to 2.
void SpinePose::release(const Data::Animation& animation, const Data::Animation* next, double weight) {
    for (const Data::Course& course : animation.courses) {
        if (next && next->changes(course.value)) continue;
        double& current = _values[size_t(course.value)];
        double way = _data.setup[size_t(course.value)] - current;
        // This may end whole turns away from the setup: 370 with a setup of 0 goes to 360, which
        // is the same direction.
        if (course.way == Data::Course::turn) way = std::remainder(way, 360);
        current += way * weight;
    }
    if (weight < 0.5) return;
    for (const Data::Switches& switches : animation.attachments)
        if (!next || !next->changesAttachment(switches.index))
            setAttachment(switches.index, _data.slots[size_t(switches.index)].attachment);
    if (!animation.drawOrder.keys.empty() && (!next || next->drawOrder.keys.empty()))
        for (size_t i = 0; i < _drawOrder.size(); ++i) _drawOrder[i] = int(i);
    for (const Data::Deform& deform : animation.deforms)
        for (double& offset : _slots[size_t(deform.slot)].deform) offset -= offset * weight;
}

// Bones

void SpinePose::updateWorld() {
    // Places kept in the last round belong to older values and would hide the new ones from place.
    _isKept.assign(_bones.size(), false);
    // One pass is enough because a parent's index is below its child's; SpineReader refuses a
    // parent that it hasn't read yet.
    for (size_t i = 0; i < _bones.size(); ++i) place(int(i));
    for (size_t i = 0; i < _data.constraints.size(); ++i) {
        const Data::Constraint& constraint = _data.constraints[i];
        if (constraint.type == Data::Constraint::ik) solveIk(constraint, _bends[i]);
        else if (constraint.type == Data::Constraint::transform) solveTransform(constraint);
        else solvePath(constraint);
    }
}

void SpinePose::place(int index) {
    size_t i = size_t(index);
    const Data::Bone& data = _data.bones[i];
    const double* v = &_values[i * Data::BONE_VALUES];
    Bone own;
    if (_isKept[i]) {
        own = _kept[i];
    } else {
        // Each axis is a direction times a scale. Rotation 90 with scales 2 and 1 and no shear
        // gives the x axis (0, 2) and the y axis (-1, 0).
        double xAngle = (v[Data::ROTATION] + v[Data::SHEAR_X]) * TO_RADIANS;
        double yAngle = (v[Data::ROTATION] + 90 + v[Data::SHEAR_Y]) * TO_RADIANS;
        own = {std::cos(xAngle) * v[Data::SCALE_X],
               std::cos(yAngle) * v[Data::SCALE_Y],
               std::sin(xAngle) * v[Data::SCALE_X],
               std::sin(yAngle) * v[Data::SCALE_Y],
               v[Data::X],
               v[Data::Y]};
    }
    Bone& bone = _bones[i];
    if (data.parent < 0) {
        bone = own;
        return;
    }
    Bone parent = _bones[size_t(data.parent)];
    // Taken with the full parent, before it is reduced below: a bone that doesn't inherit rotation
    // or scale still has its origin moved by them.
    GPoint at = parent.at(own.x, own.y);
    // A kept place was divided by the full parent in keepPlace, so only the full product gives it
    // back.
    if (!_isKept[i] && data.inherit != Data::Inherit::all) {
        // The area is negative when the parent is mirrored. For noRotation it gives the height
        // over the x axis: a parent with the axes (0, 2) and (-3, 0) has the area 6 and becomes
        // (2, 0) and (0, 3).
        double across = std::hypot(parent.a, parent.c), area = parent.a * parent.d - parent.b * parent.c;
        double c = across > 0 ? parent.a / across : 1, s = across > 0 ? parent.c / across : 0;
        if (data.inherit == Data::Inherit::onlyTranslation) parent = {};
        else if (data.inherit == Data::Inherit::noRotation)
            parent = {across, 0, 0, across > 0 ? std::abs(area) / across : 0, 0, 0};
        else {
            // Both remaining kinds drop the parent's size. noScale keeps its mirroring by turning
            // the y axis over; noScaleOrReflection drops that too.
            double side = area < 0 && data.inherit == Data::Inherit::noScale ? -1 : 1;
            parent = {c, -s * side, s, c * side, 0, 0};
        }
    }
    bone = {parent.a * own.a + parent.b * own.c,
            parent.a * own.b + parent.b * own.d,
            parent.c * own.a + parent.d * own.c,
            parent.c * own.b + parent.d * own.d,
            at.x,
            at.y};
}

// Has to follow each direct change to a bone. The moved bones are kept as they stand; their
// descendants are placed again, and one with a kept place of its own holds it relative to the
// parent.
void SpinePose::carry(const std::vector<int>& moved) {
    _moved.assign(_bones.size(), false);
    for (int bone : moved) {
        keepPlace(bone);
        _moved[size_t(bone)] = true;
    }
    // Parents come first, so one pass reaches every depth.
    for (size_t i = 0; i < _bones.size(); ++i) {
        int parent = _data.bones[i].parent;
        if (_moved[i] || parent < 0 || !_moved[size_t(parent)]) continue;
        _moved[i] = true;
        place(int(i));
    }
}

// Uses the inverse of the parent to find the own axes and position from which place gets the
// present result again. A parent scaled by 2 at x 10 and a bone at x 16 give an own x of 3, and 2
// * 3 + 10 is 16.
void SpinePose::keepPlace(int index) {
    size_t i = size_t(index);
    const Bone& bone = _bones[i];
    _isKept[i] = true;
    _kept[i] = bone;
    if (_data.bones[i].parent < 0) return;
    const Bone& p = _bones[size_t(_data.bones[i].parent)];
    double area = p.a * p.d - p.b * p.c;
    // A parent squeezed flat has no inverse, so the bone falls back to its values when it is
    // placed again.
    if (std::abs(area) < 1e-12) {
        _isKept[i] = false;
        return;
    }
    double x = bone.x - p.x, y = bone.y - p.y;
    _kept[i] = {(p.d * bone.a - p.b * bone.c) / area, (p.d * bone.b - p.b * bone.d) / area,
                (p.a * bone.c - p.c * bone.a) / area, (p.a * bone.d - p.c * bone.b) / area,
                (p.d * x - p.b * y) / area,           (p.a * y - p.c * x) / area};
}

// Turns both axes by radians around the bone's own origin. Children follow only when the caller
// runs carry.
void SpinePose::turn(int index, double angle) {
    Bone& bone = _bones[size_t(index)];
    double c = std::cos(angle), s = std::sin(angle);
    bone = {c * bone.a - s * bone.c,
            c * bone.b - s * bone.d,
            s * bone.a + c * bone.c,
            s * bone.b + c * bone.d,
            bone.x,
            bone.y};
}

// Constraints

static double shortWay(double radians) { return std::remainder(radians, 2 * std::numbers::pi); }

static void stretchAlong(SpinePose::Bone& bone, double factor, bool uniform) {
    bone.a *= factor;
    bone.c *= factor;
    if (!uniform) return;
    bone.b *= factor;
    bone.d *= factor;
}

// Turns one bone, or two like an arm, so that the tip comes towards the target. Angles are
// measured in the skeleton's space and multiplied by the mix.
void SpinePose::solveIk(const Data::Constraint& constraint, bool bendPositive) {
    double mix = value(constraint.values + Data::IK_MIX), softness = value(constraint.values + Data::IK_SOFTNESS);
    if (mix == 0 || constraint.bones.empty()) return;
    int first = constraint.bones[0], second = constraint.bones.size() > 1 ? constraint.bones[1] : -1;
    GPoint target{_bones[size_t(constraint.target)].x, _bones[size_t(constraint.target)].y};
    Bone& upper = _bones[size_t(first)];
    double dx = target.x - upper.x, dy = target.y - upper.y, distance = std::hypot(dx, dy);
    if (distance < 1e-9) return;

    if (second < 0) {
        turn(first, shortWay(std::atan2(dy, dx) - std::atan2(upper.c, upper.a)) * mix);
        // The length with all scaling included. At length 100, distance 150 and mix 0.5 the factor
        // is 1.25.
        double length = _data.bones[size_t(first)].length * std::hypot(upper.a, upper.c);
        if (length > 0 && ((constraint.compress && distance < length) || (constraint.stretch && distance > length)))
            stretchAlong(upper, 1 + (distance / length - 1) * mix, constraint.uniform);
        carry({first});
        return;
    }

    // Two bones and the way to the target make a triangle whose sides are known.
    Bone& lower = _bones[size_t(second)];
    double tipX = lower.a * _data.bones[size_t(second)].length, tipY = lower.c * _data.bones[size_t(second)].length;
    double l1 = std::hypot(lower.x - upper.x, lower.y - upper.y), l2 = std::hypot(tipX, tipY), reach = l1 + l2;
    if (l1 < 1e-9 || l2 < 1e-9) return;
    // With reach 100 and softness 20 the slowing starts at 80: a distance of 100 counts as about
    // 92.6.
    if (softness > 0 && distance > reach - softness) // slows down before the arm is straight
        distance = reach - softness * std::exp(-(distance - (reach - softness)) / softness);
    double stretched = distance > reach && constraint.stretch ? distance / reach : 1;
    // Outside this range there is no triangle: with sides 30 and 40 the third lies between 10 and
    // 70.
    double near = std::clamp(distance / stretched, std::abs(l1 - l2), reach);
    // Law of cosines: sides 3 and 4 at a distance of 5 give an inner angle of about 53.1 degrees
    // and an outer bend of 90, which would be 0 for a straight arm. Rounding can push a cosine
    // just past 1, where acos has no result, hence the clamps.
    double inner = near > 0 ? std::acos(std::clamp((l1 * l1 + near * near - l2 * l2) / (2 * l1 * near), -1.0, 1.0)) : 0;
    double outer =
        std::numbers::pi - std::acos(std::clamp((l1 * l1 + l2 * l2 - near * near) / (2 * l1 * l2), -1.0, 1.0));
    // Mirroring flips the side. With the target at 0 degrees, side 1 and the sides 3, 4 and 5, the
    // upper bone points to -53.1 and the lower to 36.9 degrees.
    double side = bendPositive == (upper.a * upper.d - upper.b * upper.c >= 0) ? 1 : -1;
    double goal1 = std::atan2(dy, dx) - side * inner, goal2 = goal1 + side * outer;
    // Measured between the two origins, since the lower bone need not sit on the upper one's x
    // axis.
    double turn1 = shortWay(goal1 - std::atan2(lower.y - upper.y, lower.x - upper.x));
    // The lower bone already gets turn1 through its parent, so only the rest is left.
    double turn2 = shortWay(goal2 - std::atan2(tipY, tipX) - turn1);
    turn(first, turn1 * mix);
    if (stretched != 1) stretchAlong(upper, 1 + (stretched - 1) * mix, constraint.uniform);
    // Has to come before the second turn, which would be lost if the lower bone were placed again
    // after it.
    carry({first});
    turn(second, turn2 * mix);
    carry({second});
}

// Local mode compares the values before placing, the other mode the finished axes in the
// skeleton's space. When relative, the target's numbers are added instead of approached.
void SpinePose::solveTransform(const Data::Constraint& constraint) {
    const double* mix = &_values[size_t(constraint.values)];
    // A copy, so the goal stays fixed even if a constrained bone carries the target along.
    const Bone target = _bones[size_t(constraint.target)];
    if (constraint.local) {
        const double* t = &_values[size_t(constraint.target) * Data::BONE_VALUES];
        for (int index : constraint.bones) {
            // The document's own values count here, so they are changed for one placing only.
            double* v = &_values[size_t(index) * Data::BONE_VALUES];
            double old[Data::BONE_VALUES];
            std::copy(v, v + Data::BONE_VALUES, old);
            auto lead = [&](int which, double goal, double part) {
                if (constraint.relative) v[which] += goal * part;
                else if (which == Data::ROTATION) v[which] += std::remainder(goal - v[which], 360) * part;
                else v[which] += (goal - v[which]) * part;
            };
            // An unscaled bone has 1 and not 0, so when relative a target scale of 1.5 adds 0.5.
            double one = constraint.relative ? 1 : 0;
            lead(Data::ROTATION, t[Data::ROTATION] + constraint.rotation, mix[Data::MIX_ROTATE]);
            lead(Data::X, t[Data::X] + constraint.x, mix[Data::MIX_X]);
            lead(Data::Y, t[Data::Y] + constraint.y, mix[Data::MIX_Y]);
            lead(Data::SCALE_X, t[Data::SCALE_X] - one + constraint.scaleX, mix[Data::MIX_SCALE_X]);
            lead(Data::SCALE_Y, t[Data::SCALE_Y] - one + constraint.scaleY, mix[Data::MIX_SCALE_Y]);
            lead(Data::SHEAR_Y, t[Data::SHEAR_Y] + constraint.shearY, mix[Data::MIX_SHEAR_Y]);
            // Otherwise place would take the kept place and pass over the changed values.
            _isKept[size_t(index)] = false;
            place(index);
            // Restored only after placing. carry then keeps what stands in _bones, so the result
            // doesn't need the changed values any more.
            std::copy(old, old + Data::BONE_VALUES, v);
            carry({index});
        }
        return;
    }
    double side = target.a * target.d - target.b * target.c >= 0 ? 1 : -1;
    double targetAngle = std::atan2(target.c, target.a), offset = constraint.rotation * TO_RADIANS * side;
    double targetShear = std::atan2(target.d, target.b) - targetAngle;
    for (int index : constraint.bones) {
        Bone& bone = _bones[size_t(index)];
        double angle = std::atan2(bone.c, bone.a);
        if (mix[Data::MIX_ROTATE] != 0)
            turn(index, shortWay(targetAngle + offset - (constraint.relative ? 0 : angle)) * mix[Data::MIX_ROTATE]);
        GPoint goal = target.at(constraint.x, constraint.y);
        bone.x += (goal.x - (constraint.relative ? 0 : bone.x)) * mix[Data::MIX_X];
        bone.y += (goal.y - (constraint.relative ? 0 : bone.y)) * mix[Data::MIX_Y];
        // Size 2, target 3, nothing added and part 0.5 give 2.5, a factor of 1.25; when relative
        // the factor is 1 + (3 - 1) * 0.5 = 2. An axis without length has no direction to grow in.
        auto scale = [&](double& x, double& y, double targetSize, double add, double part) {
            double size = std::hypot(x, y);
            if (part == 0 || size < 1e-9) return;
            double factor = constraint.relative ? 1 + (targetSize - 1 + add) * part
                                                : (size + (targetSize - size + add) * part) / size;
            x *= factor;
            y *= factor;
        };
        scale(bone.a, bone.c, std::hypot(target.a, target.c), constraint.scaleX, mix[Data::MIX_SCALE_X]);
        scale(bone.b, bone.d, std::hypot(target.b, target.d), constraint.scaleY, mix[Data::MIX_SCALE_Y]);
        // Comes after turning and scaling, because it measures from the x axis as it now lies and
        // keeps the y axis's new length.
        if (mix[Data::MIX_SHEAR_Y] != 0) {
            double up = std::atan2(bone.d, bone.b), size = std::hypot(bone.b, bone.d);
            double lean = constraint.relative ? targetShear - std::numbers::pi / 2
                                              : targetShear - (up - std::atan2(bone.c, bone.a));
            up += shortWay(lean + constraint.shearY * TO_RADIANS) * mix[Data::MIX_SHEAR_Y];
            bone.b = std::cos(up) * size;
            bone.d = std::sin(up) * size;
        }
        // Inside the loop, so that a listed bone hanging on this one starts from where it was
        // carried.
        carry({index});
    }
}

namespace {
/// A path as a row of short straight pieces, asked for places by their distance from its start.
class Way {
public:
    // Corners come in threes: incoming handle, anchor, outgoing handle. Four anchors make three
    // bends when open and four when closed, the last one leading back to the first anchor.
    Way(const std::vector<GPoint>& corners, bool closed) : _closed(closed) {
        // Each bend runs from an anchor over its outgoing and the next one's incoming handle to that next anchor.
        size_t anchors = corners.size() / 3, bends = closed ? anchors : anchors ? anchors - 1 : 0;
        for (size_t i = 0; i < bends; ++i) {
            size_t next = (i + 1) % anchors;
            const GPoint &p0 = corners[i * 3 + 1], &p1 = corners[i * 3 + 2], &p2 = corners[next * 3],
                         &p3 = corners[next * 3 + 1];
            // A later bend begins on the last point of the one before, so its piece 0 is left out.
            for (int piece = i ? 1 : 0; piece <= PIECES; ++piece) {
                double t = double(piece) / PIECES, r = 1 - t;
                double w0 = r * r * r, w1 = 3 * r * r * t, w2 = 3 * r * t * t, w3 = t * t * t;
                add({w0 * p0.x + w1 * p1.x + w2 * p2.x + w3 * p3.x, w0 * p0.y + w1 * p1.y + w2 * p2.y + w3 * p3.y});
            }
        }
    }
    double getLength() const { return _lengths.empty() ? 0 : _lengths.back(); }
    /// Beyond the ends an open path goes straight on.
    GPoint at(double distance, double& angle) const {
        // A closed path of length 100 takes -30 as 70.
        if (_closed && getLength() > 0) distance -= std::floor(distance / getLength()) * getLength();
        size_t end = size_t(std::ranges::upper_bound(_lengths, distance) - _lengths.begin());
        // Beyond the ends the first or last piece is used with a part below 0 or above 1: lengths
        // 0, 10 and 20 with a distance of 25 give 1.5 of the last piece. Needs two points, which
        // the checks in solvePath ensure.
        end = std::clamp<size_t>(end, 1, _points.size() - 1);
        const GPoint &from = _points[end - 1], &to = _points[end];
        double piece = _lengths[end] - _lengths[end - 1], part = piece > 0 ? (distance - _lengths[end - 1]) / piece : 0;
        angle = std::atan2(to.y - from.y, to.x - from.x);
        return {from.x + (to.x - from.x) * part, from.y + (to.y - from.y) * part};
    }

private:
    static constexpr int PIECES = 16;
    // The length goes in first, since it is measured from the last point before this one is added.
    void add(const GPoint& point) {
        _lengths.push_back(
            _points.empty() ? 0 : _lengths.back() + std::hypot(point.x - _points.back().x, point.y - _points.back().y));
        _points.push_back(point);
    }
    std::vector<GPoint> _points;
    std::vector<double> _lengths;
    bool _closed;
};
} // namespace

// Threads the bones along a path. The target is a slot here, and nothing happens while that slot
// shows no path.
void SpinePose::solvePath(const Data::Constraint& constraint) {
    const Data::Attachment* path = getAttachment(constraint.target);
    const double* v = &_values[size_t(constraint.values)];
    if (!path || path->type != Data::Attachment::path || path->corners.size() < 6) return;
    computeCorners(constraint.target, *path, _path);
    Way way(_path, path->closed);
    if (way.getLength() <= 0) return;

    using Constraint = Data::Constraint;
    size_t count = constraint.bones.size();
    bool chained = constraint.rotate != Constraint::tangent;
    auto boneLength = [&](size_t i) {
        const Bone& bone = _bones[size_t(constraint.bones[i])];
        return _data.bones[size_t(constraint.bones[i])].length * std::hypot(bone.a, bone.c);
    };
    // How far each bone lies from the one before it
    double all = 0, spacing = v[Data::SPACING];
    // One more than there are bones: _spaces[i + 1] leads from bone i to the next point, so the
    // last bone has one to aim at too.
    _spaces.assign(count + 1, 0);
    for (size_t i = 1; i <= count; ++i) {
        double length = boneLength(i - 1);
        _spaces[i] = constraint.spacing == Constraint::percent  ? spacing * way.getLength()
                     : constraint.spacing == Constraint::fixed  ? spacing
                     : constraint.spacing == Constraint::length ? std::max(0.0, length + spacing)
                                                                : length;
        all += _spaces[i];
    }
    // Shares out the spacing by length: bones of 30 and 50 with a spacing of 60 get 45 and 75.
    if (constraint.spacing == Constraint::proportional && all > 0)
        for (double& space : _spaces) space *= spacing * double(count) / all;

    double distance = v[Data::POSITION] * (constraint.percentPosition ? way.getLength() : 1), angle = 0;
    GPoint here = way.at(distance, angle);
    for (size_t i = 0; i < count; ++i) {
        int index = constraint.bones[i];
        Bone& bone = _bones[size_t(index)];
        bone.x += (here.x - bone.x) * v[Data::PATH_MIX_X];
        bone.y += (here.y - bone.y) * v[Data::PATH_MIX_Y];
        double nextAngle = 0, goal = angle;
        distance += _spaces[i + 1];
        GPoint next = way.at(distance, nextAngle);
        double dx = next.x - here.x, dy = next.y - here.y;
        // Chained bones aim at the next point, tangent ones along the path. If both points fall
        // together, the path's angle stays the goal.
        if (chained && std::hypot(dx, dy) > 1e-9) {
            goal = std::atan2(dy, dx);
            double length = boneLength(i);
            if (constraint.rotate == Constraint::chainScale && length > 0)
                stretchAlong(bone, 1 + (std::hypot(dx, dy) / length - 1) * v[Data::PATH_MIX_ROTATE], false);
        }
        goal += constraint.rotation * TO_RADIANS;
        turn(index, shortWay(goal - std::atan2(bone.c, bone.a)) * v[Data::PATH_MIX_ROTATE]);
        carry({index});
        here = next;
        angle = nextAngle;
    }
}
