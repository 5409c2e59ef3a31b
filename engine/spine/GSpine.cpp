/*
 * Plays skeleton animations over one atlas and draws the resulting triangles. Each skeleton has
 * its own pose and tracks, and one at a time is active. `update` lets `advance` run the tracks'
 * clocks, which dispatches events and completions and starts waiting animations; then `pose` lays
 * the tracks over each other in order, and `render` and `getBounds` read the result. Listeners run
 * in the middle of `advance` and may start, clear or dispose things, so the running step holds
 * references and checks after each dispatch whether it may go on.
 */
#include "engine/spine/GSpine.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/spine/SpinePose.h"
#include "engine/textures/GTexture.h"
#include "engine/textures/GTextureManager.h"
#include <algorithm>
#include <cmath>
#include <stdexcept>

static const Register<GSpine, Object> registered("GSpine");

struct GSpine::Entry {
    const SpineData::Animation* animation = nullptr;
    bool loop = false;
    double time = 0, delay = 0;
    bool ended = false;
    // `time` runs on without wrapping; only the pose time wraps. At 5 s into an animation of 2 s a
    // loop shows second 1, while one that does not loop holds its end at 2.
    double getPoseTime() const {
        double duration = animation->duration;
        if (!loop) return std::min(time, duration);
        return duration > 0 ? std::fmod(time, duration) : 0;
    }
};

struct GSpine::Track {
    Entry current, previous; // without an animation: none
    double mixed = 0; // seconds since the current one took over
    std::deque<Entry> waiting;
    uint32_t changes = 0; // a listener that starts something ends the running advance

    void start(const Entry& entry) {
        // Only one predecessor is kept: a change in the middle of a mix drops the older animation
        // at once.
        previous = current;
        current = entry;
        mixed = 0;
        ++changes;
    }
};

struct GSpine::Skeleton : Object {
    Skeleton(std::string id, Ref<SpineData> data) : id(std::move(id)), data(data), pose(*data) {}
    std::string id;
    // Entries point straight into this data, so it must live as long as the tracks.
    Ref<SpineData> data;
    SpinePose pose;
    std::deque<Track> tracks; // their places stay while listeners start others
};

static double widthOf(const GTexture* texture) { return texture ? std::max(1.0, texture->getNativeWidth()) : 1; }
static double heightOf(const GTexture* texture) { return texture ? std::max(1.0, texture->getNativeHeight()) : 1; }

GSpine::GSpine(std::string_view atlas, GTexture* texture, const std::string& defaultAnimation)
    : _atlas(atlas, widthOf(texture), heightOf(texture)), _texture(texture),
      _textureId(texture ? texture->getId() : ""), _defaultAnimation(defaultAnimation) {}

GSpine::~GSpine() = default;

void GSpine::onDispose() {
    onAnimationComplete.removeAll();
    onEvent.removeAll();
    Object::onDispose();
}

// Skeletons

void GSpine::addSkeleton(const std::string& id, std::string_view json) {
    Ref<Skeleton> skeleton = make<Skeleton>(id, SpineData::read(json, _atlas));
    auto old = std::ranges::find_if(_skeletons, [&](auto& known) { return known->id == id; });
    if (old == _skeletons.end()) {
        _skeletons.push_back(skeleton);
        return;
    }
    bool wasActive = *old == _active;
    *old = skeleton;
    if (!wasActive) return;
    // The replacement has no tracks yet, so `setActiveSkeleton` starts the default animation on
    // it, if it has that, and not what played before.
    _active = nullptr;
    setActiveSkeleton(id);
}

void GSpine::setActiveSkeleton(const std::string& id) {
    auto found = std::ranges::find_if(_skeletons, [&](auto& known) { return known->id == id; });
    // Many chests ask for a skeleton named like their animation and have only one, the default.
    if (found == _skeletons.end() || *found == _active) return;
    _active = *found;
    _activeId = id;
    // A skeleton that was active earlier still has its tracks and goes on with them; the default
    // is for an idle one.
    if (getAnimation().empty() && hasAnimation(_defaultAnimation)) setAnimation(0, _defaultAnimation);
}

GSpine::Skeleton& GSpine::active() const {
    if (!_active) throw std::runtime_error("No skeleton is active");
    return *_active;
}

void GSpine::setSkin(const std::string& name) {
    const SpineData::Skin* skin = active().data->findSkin(name);
    if (!skin) throw std::runtime_error("Skin not found: " + name);
    _active->pose.setSkin(skin);
}

void GSpine::setAttachment(const std::string& slotName, const std::string& attachment) {
    int slot = active().data->findSlot(slotName);
    if (slot < 0) throw std::runtime_error("Slot not found: " + slotName);
    if (!attachment.empty() && !_active->pose.findAttachment(slot, attachment))
        throw std::runtime_error("Attachment not found: " + attachment);
    _active->pose.setAttachment(slot, attachment);
}

void GSpine::setToSetupPose() {
    if (!_active) return;
    _active->pose.setToSetup();
    _active->pose.updateWorld();
}

// Animations

bool GSpine::hasAnimation(const std::string& name) const { return _active && _active->data->findAnimation(name); }

double GSpine::getAnimationDuration(const std::string& name) const {
    const SpineData::Animation* animation = _active ? _active->data->findAnimation(name) : nullptr;
    return animation ? animation->duration : 0;
}

std::string GSpine::getAnimation(int track) const {
    if (!_active || track < 0 || size_t(track) >= _active->tracks.size()) return "";
    const Entry& entry = _active->tracks[size_t(track)].current;
    return entry.animation ? entry.animation->name : "";
}

void GSpine::setAnimation(int track, const std::string& name, bool loop) {
    const SpineData::Animation* animation = active().data->findAnimation(name);
    if (!animation) throw std::runtime_error("Animation not found: " + name);
    if (track < 0) throw std::runtime_error("There is no track " + std::to_string(track));
    while (_active->tracks.size() <= size_t(track)) _active->tracks.emplace_back();
    Track& t = _active->tracks[size_t(track)];
    t.waiting.clear();
    t.start({animation, loop});
    // Poses at once, so a drawing before the next update shows the change. If there is something
    // to mix with, the new animation starts at weight 0.
    pose();
}

void GSpine::addAnimation(int track, const std::string& name, bool loop, double delaySeconds) {
    // An idle track starts at once, whatever the delay. Otherwise a positive delay counts from the
    // start of the running animation: with 0.5, a call at 0.3 s leads to a change at 0.5 s.
    // Without one the entry waits for the end or the loop's seam.
    if (getAnimation(track).empty()) {
        setAnimation(track, name, loop);
        return;
    }
    const SpineData::Animation* animation = active().data->findAnimation(name);
    if (!animation) throw std::runtime_error("Animation not found: " + name);
    _active->tracks[size_t(track)].waiting.push_back({animation, loop, 0, delaySeconds});
}

void GSpine::clearTrack(int track) {
    if (!_active || track < 0 || size_t(track) >= _active->tracks.size()) return;
    Track& t = _active->tracks[size_t(track)];
    t.waiting.clear();
    t.current = t.previous = {}; // the pose stays as it is
    ++t.changes;
}

void GSpine::update(double deltaMilliseconds) {
    if (!_active) return;
    // A listener may let go of this object or replace the skeleton; both have to outlive the loop
    // over the tracks.
    Ref<GSpine> alive(this);
    Ref<Skeleton> skeleton = _active;
    for (size_t track = 0; track < skeleton->tracks.size() && _active == skeleton; ++track)
        advance(track, deltaMilliseconds / 1000 * timeScale);
    if (!isDisposed()) pose();
}

void GSpine::updateInFrame(double deltaMilliseconds) {
    int frame = Engine::instance().getCurrentFrameId();
    // However often this is called within one frame, only the first call moves the animation on.
    if (std::exchange(_lastFrame, frame) != frame) update(deltaMilliseconds);
}

void GSpine::advance(size_t index, double seconds) {
    Ref<Skeleton> skeleton = _active;
    Track& track = skeleton->tracks[index];
    Entry& entry = track.current;
    if (!entry.animation) return;
    double before = entry.time, duration = entry.animation->duration;
    entry.time += seconds;
    track.mixed += seconds;
    uint32_t changes = track.changes;
    // `entry` refers to the track's current one, so after a change it would speak of another
    // animation; hence this check after every dispatch.
    auto isOver = [&] { return isDisposed() || _active != skeleton || track.changes != changes; };

    // Events between the last pose and this one, in a loop also those behind its seam
    double from = entry.loop && duration > 0 ? std::fmod(before, duration) : before, to = from + seconds;
    const SpineData::Animation& animation = *entry.animation;
    // Each round shifts the keys by one duration. With a duration of 1 and a step from 0.9 to 1.2,
    // round 0 takes the keys after 0.9 and round 1 those up to 0.2.
    for (double round = 0; round <= to; round += duration) {
        for (const SpineData::Switch& event : animation.events.keys) {
            double time = event.time + round;
            // A key exactly at the start went out with the step that ended there; only at time 0
            // was there no such step.
            if (time > to || time < from || (time == from && before > 0)) continue;
            onEvent.dispatch(int(index), event.name);
            if (isOver()) return;
        }
        if (!entry.loop || duration <= 0) break;
    }

    // A loop completes when the step crosses a multiple of the duration, as from 0.9 to 1.2 with a
    // duration of 1; without a loop `ended` lets it happen once.
    bool completed = entry.loop ? duration > 0 && std::floor(entry.time / duration) > std::floor(before / duration)
                                : !entry.ended && entry.time >= duration;
    if (completed) {
        entry.ended = true;
        onAnimationComplete.dispatch(int(index));
        if (isOver()) return;
    }
    if (track.waiting.empty()) return;
    Entry next = track.waiting.front();
    // With a delay the clock decides, even in the middle of an animation. Without one it takes a
    // completion in this step, or an earlier one if the animation does not loop, as when the entry
    // was added after the end.
    if (next.delay > 0 ? entry.time < next.delay : !completed && !(entry.ended && !entry.loop)) return;
    track.waiting.pop_front();
    track.start(next);
}

void GSpine::pose() {
    for (Track& track : _active->tracks) {
        if (!track.current.animation) continue;
        // With a mix of 0.2 s, 0.05 s after the change gives 0.25; the old animation is applied in
        // full first and the new one over it with this weight.
        double weight = mixDuration > 0 && track.previous.animation ? std::min(1.0, track.mixed / mixDuration) : 1;
        if (track.previous.animation) {
            if (weight < 1) _active->pose.apply(*track.previous.animation, track.previous.getPoseTime(), 1);
            _active->pose.release(*track.previous.animation, track.current.animation, weight);
            if (weight >= 1) track.previous = {};
        }
        _active->pose.apply(*track.current.animation, track.current.getPoseTime(), weight);
    }
    _active->pose.updateWorld();
}

// Drawing

void GSpine::render(IGContext& context, double x, double y, double scaleX, double scaleY, double rotation,
                    const GColor& color, GBlendMode blend) {
    if (!_texture && !_textureId.empty()) _texture = GTextureManager::getTexture(_textureId);
    if (!_active || !_texture) return;
    double c = std::cos(rotation), s = std::sin(rotation);
    const SpinePose& pose = _active->pose;
    for (int slot : pose.getDrawOrder()) {
        const SpineData::Attachment* attachment = pose.getAttachment(slot);
        if (!attachment || attachment->triangles.empty()) continue;
        const double* own = pose.getColor(slot);
        const auto& theirs = attachment->color;
        if (own[3] * theirs[3] <= 0) continue;
        pose.computeCorners(slot, *attachment, _corners);
        _vertices.resize(_corners.size());
        for (size_t i = 0; i < _corners.size(); ++i) {
            // Skeletons count y upwards, the screen downwards. Scaled, then turned, then moved:
            // corner (10, 20), unturned at scale 1 and drawn at (100, 100), lands on (110, 80).
            double px = _corners[i].x * scaleX, py = -_corners[i].y * scaleY;
            _vertices[i] = {float(x + c * px - s * py), float(y + s * px + c * py), float(attachment->uvs[i].x),
                            float(attachment->uvs[i].y)};
        }
        // The slot's own mode counts only while the caller asks for NORMAL; another mode wins over
        // that of every slot.
        GBlendMode mode = blend == GBlendMode::NORMAL ? _active->data->slots[size_t(slot)].blend : blend;
        context.drawTriangles(
            *_texture, _vertices, attachment->triangles,
            color * GColor{own[0] * theirs[0], own[1] * theirs[1], own[2] * theirs[2], own[3] * theirs[3]}, mode);
    }
}

GRectangle GSpine::getBounds() const {
    double left = 0, top = 0, right = 0, bottom = 0;
    bool any = false;
    std::vector<GPoint> corners;
    if (!_active) return {};
    for (int slot : _active->pose.getDrawOrder()) {
        const SpineData::Attachment* attachment = _active->pose.getAttachment(slot);
        if (!attachment || attachment->triangles.empty()) continue;
        _active->pose.computeCorners(slot, *attachment, corners);
        for (const GPoint& corner : corners) {
            // The first corner sets all four sides; starting from 0 would always pull the origin
            // into the box.
            left = any ? std::min(left, corner.x) : corner.x;
            right = any ? std::max(right, corner.x) : corner.x;
            top = any ? std::min(top, -corner.y) : -corner.y;
            bottom = any ? std::max(bottom, -corner.y) : -corner.y;
            any = true;
        }
    }
    return {left, top, right - left, bottom - top};
}
