#pragma once
#include "engine/spine/SpineData.h"
#include <vector>

/// How one skeleton stands now: its numbers, the pictures in its slots, and where that puts every bone. The y axis
/// points upwards, as in the documents.
class SpinePose {
public:
    /// Where a bone stands: its own axes and place in the skeleton's space.
    struct Bone {
        double a = 1, b = 0, c = 0, d = 1, x = 0, y = 0; // (a, c) is its x axis, (b, d) its y axis
        GPoint at(double px, double py) const { return {a * px + b * py + x, c * px + d * py + y}; }
    };

    explicit SpinePose(const SpineData& data);
    void setToSetup();
    void setSkin(const SpineData::Skin* skin); // its pictures take the place of those shown by name
    const SpineData::Skin* getSkin() const { return _skin; }
    void setAttachment(int slot, const std::string& name);
    const SpineData::Attachment* findAttachment(int slot,
                                                const std::string& name) const; // the skin's, else the default's

    /// Sets an animation's values for a time. With a weight below 1 what stood there shows through.
    void apply(const SpineData::Animation& animation, double time, double weight);
    /// Leads back to the setup what one animation changes and the following one doesn't.
    void release(const SpineData::Animation& animation, const SpineData::Animation* next, double weight);
    void updateWorld();

    const std::vector<int>& getDrawOrder() const { return _drawOrder; }
    const SpineData::Attachment* getAttachment(int slot) const { return _slots[size_t(slot)].attachment; }
    const double* getColor(int slot) const { return &_values[size_t(_data.slotValues(slot))]; }
    void computeCorners(int slot, const SpineData::Attachment& attachment, std::vector<GPoint>& corners) const;

private:
    struct Slot {
        const SpineData::Attachment* attachment = nullptr;
        std::string name;
        std::vector<double> deform; // empty: none
    };
    double value(int index) const { return _values[size_t(index)]; }
    void place(int bone); // from its own values and its parent
    void carry(const std::vector<int>& moved); // takes along what hangs on these bones
    void keepPlace(int bone); // relative to the parent, for later constraints
    void turn(int bone, double angle);
    void solveIk(const SpineData::Constraint& constraint, bool bendPositive);
    void solveTransform(const SpineData::Constraint& constraint);
    void solvePath(const SpineData::Constraint& constraint);

    const SpineData& _data;
    const SpineData::Skin* _skin = nullptr;
    std::vector<double> _values;
    std::vector<Slot> _slots;
    std::vector<int> _drawOrder;
    std::vector<bool> _bends; // by constraint
    std::vector<Bone> _bones;
    std::vector<Bone> _kept; // places that a constraint has settled, and
    std::vector<bool> _isKept; // which bones have one
    std::vector<bool> _moved;
    mutable std::vector<GPoint> _path;
    std::vector<double> _spaces;
};
