/*
 * Plays and draws clips whose atlases, structures and animation states are kept in one store for
 * the whole program. A clip goes through `init`, `setup`, `addStructureLoaded` and
 * `setActiveStructure`, in this order; from then on each engine update poses the active structure
 * and `render` draws its symbols in one of two ways. Clips that activate the same stored entry
 * share its structure and state, so a change made through one shows in the others. An entry
 * released while a living clip uses its id stays until the last such clip leaves.
 */
#include "engine/components/clip/GClip.h"
#include "base/Random.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/components/clip/ClipReport.h"
#include "engine/components/clip/ClipStructureParser.h"
#include "engine/components/clip/Exception.h"
#include "engine/components/clip/GClipConfig.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>

static const Register<GClip, GRenderable> registered("GClip", [](auto&) {});

namespace {
/// What all clips share, by clip id or by atlas id.
struct Shared {
    // Loading a document again for an id puts a new structure in the place of the old one. Clips
    // that already play the old one keep it through their own Ref.
    std::map<std::string, Ref<ClipStructure>> structures;
    std::map<std::string, Ref<AnimationState>> states;
    std::map<std::string, std::string> atlases; // the atlas id of a clip id
    std::map<std::string, Ref<GAtlasTextureLoader>> atlasLoaders;
    // Has the same keys as `atlasLoaders`; `setup` reuses the pair only when both are there.
    std::map<std::string, Ref<GAtlasAttachmentLoader>> attachmentLoaders;
    // Plain pointers that keep nothing alive, so a clip must take itself out before it goes, which
    // `leaveShared` does.
    std::vector<GClip*> users; // living clips that are set up
    std::set<std::string> unwanted; // released while others still used them
    // Set by the first `init` and not reset here. Until then `addStructureLoaded` refuses to work.
    bool initialized = false;
};

// Never destroyed: what it holds must not go after the objects' own machinery.
Shared& shared() {
    static Shared* all = new Shared;
    return *all;
}

bool isUsed(const std::string& id) {
    return std::ranges::any_of(shared().users, [&](GClip* clip) { return clip->getId() == id; });
}

// Goes from each clip's id to its atlas id, so clips with different ids can hold the same atlas.
// If "a" and "b" both come from "page", releasing "a" leaves the loaders of "page" in place as
// long as a clip "b" is living.
bool isAtlasUsed(const std::string& atlasId) {
    return std::ranges::any_of(shared().users, [&](GClip* clip) { return shared().atlases[clip->getId()] == atlasId; });
}

/// Forgets what is kept for a clip id, unless a living clip uses it. What was handed out lives on with its users.
void release(const std::string& id) {
    Shared& all = shared();
    // Only notes the wish while the id is in use; `leaveShared` calls again whenever a clip with
    // this id goes, and the last one gets past this check.
    if (isUsed(id)) {
        all.unwanted.insert(id);
        return;
    }
    all.unwanted.erase(id);
    ClipStructureParser::getKnownStructures().erase(id);
    all.structures.erase(id);
    all.states.erase(id);
    auto atlas = all.atlases.find(id);
    // `isAtlasUsed` may add entries to the very map that `atlas` points into. That is allowed, as
    // inserting into a std::map leaves its iterators valid.
    if (atlas == all.atlases.end() || isAtlasUsed(atlas->second)) return;
    all.attachmentLoaders.erase(atlas->second);
    all.atlasLoaders.erase(atlas->second);
}

/// The atlas's first line without its ending, which names the image; the clip's id when there is none.
std::string atlasIdOf(std::string_view atlasText, const std::string& clipId) {
    std::string id(atlasText.substr(0, atlasText.find(".png")));
    // An atlas text may begin with an empty line: "\npage.png" is cut to "\npage" and becomes
    // "page" here.
    std::erase(id, '\n');
    return id.empty() ? clipId : id;
}
} // namespace

std::map<std::string, Ref<ClipStructure>>& GClip::getStructures() { return shared().structures; }

// Life

void GClip::init() {
    if (isDisposed()) {
        ClipReport::warning("GClip.init", "Already disposed! " + _id);
        return;
    }
    // The flag is for the whole program, the rest of this method resets this one clip.
    shared().initialized = true;
    const GRectangle& bounds = GClipConfig::defaultBoundsRect;
    _paused = bounds_overriden = false;
    _selectedAnimation.clear();
    _id.clear();
    visible = true;
    pivots.clear();
    bounds_x = bounds.x;
    bounds_y = bounds.y;
    bounds_w = bounds.width;
    bounds_h = bounds.height;
    // Goes together with `_paused = false` above: the flag must tell whether `update` is hooked
    // in, since `play` and `pause` rely on it alone.
    Engine::instance().onUpdate.add(bind(this, &GClip::update));
}

// Unhooks the update first, then leaves the store while `_id` still tells which entry may be
// waiting for release. The Refs dropped here are the clip's own; stored entries stay for the next
// clip of that id unless they were marked unwanted.
void GClip::onDispose() {
    Engine::instance().onUpdate.remove(bind(this, &GClip::update));
    leaveShared();
    pivots.clear();
    for (auto& state : _renderStates) state->dispose();
    _renderStates.clear();
    _activeState = nullptr;
    _activeStructure = nullptr;
    _animationStates.clear();
    _attachmentLoader = nullptr;
    _atlasLoader = nullptr;
    GRenderable::onDispose();
}

void GClip::leaveShared() {
    // Must come before `release`, which would otherwise count this clip as a user and put the
    // release off again.
    std::erase(shared().users, this);
    if (shared().unwanted.contains(_id)) release(_id);
}

// Gives up the stored entries while the clip itself lives on. If no other clip holds the id, the
// structure's entry goes too, and `render` throws until one is loaded again.
void GClip::disposeResources() {
    _attachmentLoader = nullptr;
    _atlasLoader = nullptr;
    std::erase(shared().users, this);
    if (!_id.empty()) release(_id);
}

// Frees what was needed for loading and animating, but leaves the entry in `structures`, so that
// `render` can go on drawing the last pose. When another clip uses the id, the store stays
// untouched and just this clip's loaders are let go.
void GClip::disposeStructures() {
    Shared& all = shared();
    _attachmentLoader = nullptr;
    _atlasLoader = nullptr;
    auto others = [&](GClip* clip) { return clip != this && clip->getId() == _id; };
    if (_id.empty() || std::ranges::any_of(all.users, others)) return;
    ClipStructureParser::getKnownStructures().erase(_id);
    all.states.erase(_id);
    // Taken out before the atlas is checked, because this clip would otherwise count as a user of
    // it.
    std::erase(all.users, this);
    if (!isAtlasUsed(all.atlases[_id])) {
        all.attachmentLoaders.erase(all.atlases[_id]);
        all.atlasLoaders.erase(all.atlases[_id]);
    }
}

// Needs no clip at hand. With living users it takes effect when the last of them leaves.
void GClip::disposeStaticResources(const std::string& id) { release(id); }

// Parsed documents and loaders go for all ids, so later loading starts afresh. Structures and
// states of living clips must stay, because `render` throws when the structure of its id is not in
// the store.
void GClip::disposeAll() {
    Shared& all = shared();
    ClipStructureParser::getKnownStructures().clear();
    all.atlasLoaders.clear();
    all.attachmentLoaders.clear();
    all.unwanted.clear();
    // Clips that outlive a session, such as the shared loading animation, go on.
    std::erase_if(all.structures, [](auto& entry) { return !isUsed(entry.first); });
    std::erase_if(all.states, [](auto& entry) { return !isUsed(entry.first); });
}

// Set-up

void GClip::setup(const std::string& id, std::string_view atlasText, GTexture* texture, const std::string&) {
    // An empty `_id` means that the clip was not set up: `render` and the dispose methods test for
    // it, so it can't serve as a real id.
    if (id.empty()) throw Exception("cannot setup gclip with empty ID");
    Shared& all = shared();
    _id = id;
    // Setting up a clip twice must not list it twice.
    if (std::ranges::find(all.users, this) == all.users.end()) all.users.push_back(this);
    // The id is wanted again, so a release still waiting for it is called off.
    all.unwanted.erase(id);
    std::string atlasId = atlasIdOf(atlasText, id);
    all.atlases[id] = atlasId;

    auto atlasLoader = all.atlasLoaders.find(atlasId);
    auto attachmentLoader = all.attachmentLoaders.find(atlasId);
    if (atlasLoader != all.atlasLoaders.end() && attachmentLoader != all.attachmentLoaders.end()) {
        // A loader without a texture is still good enough when the caller brings none either. It
        // is replaced only when there is a texture to put in its place.
        if (atlasLoader->second->getTexture() || !texture) {
            _atlasLoader = atlasLoader->second;
            _attachmentLoader = attachmentLoader->second;
            return;
        }
        // Its texture is gone: whatever was read with it has no pictures any more.
        all.atlasLoaders.erase(atlasLoader);
        all.attachmentLoaders.erase(attachmentLoader);
        // The parser answers a known id with the earlier result, whose pictures belong to the old
        // loader. Forgetting it makes the next `addStructureLoaded` read the document again with
        // the new one.
        ClipStructureParser::getKnownStructures().erase(id);
    }
    // Cleared first because reading the atlas may throw. The clip then has no attachment loader,
    // and `addStructureLoaded` warns and stops instead of using the loader of an earlier set-up.
    _attachmentLoader = nullptr;
    _atlasLoader = make<GAtlasTextureLoader>(atlasId, nullptr, texture);
    Ref<Atlas> atlas = make<Atlas>(atlasText, _atlasLoader.get());
    _attachmentLoader = make<GAtlasAttachmentLoader>(atlas.get());
    // Stored only now, after the whole atlas was read, so a broken text leaves no half-made pair
    // for other clips.
    all.atlasLoaders.try_emplace(atlasId, _atlasLoader);
    all.attachmentLoaders.try_emplace(atlasId, _attachmentLoader);
}

// For clips without an atlas. It sets no id and doesn't join the users; while `_id` is empty,
// `render` skips its check of the store.
void GClip::setupCustom() { _attachmentLoader = make<GAtlasAttachmentLoader>(nullptr); }

void GClip::addStructureLoaded(const std::string& id, std::string_view json) {
    Shared& all = shared();
    if (!_attachmentLoader) ClipReport::warning("GClip.addStructureLoadede", "attachment loader is null " + id);
    if (!all.initialized) ClipReport::warning("GClip.addStructureLoadede", "_structures is null " + id);
    if (!_attachmentLoader || !all.initialized) return;

    // For an id that is already known the parser returns the earlier data and `json` has no
    // effect. The structure and the state below are new in any case.
    Ref<ClipStructureData> data = ClipStructureParser(_attachmentLoader.get()).readStructureData(json, id);
    Ref<ClipStructure> structure = make<ClipStructure>(data.get());
    // Gives the symbols their world positions at once, as the clip may be drawn before its first
    // update.
    structure->updateWorldTransform();
    all.structures[id] = structure;
    // Bounds given through `setBounds` win over those of the document, whichever comes first.
    if (!bounds_overriden) {
        bounds_x = data->boundsX;
        bounds_y = data->boundsY;
        bounds_w = data->boundsW;
        bounds_h = data->boundsH;
    }
    // Replaces the whole list, so pivots from `addPivot` last only if they are added after
    // loading.
    pivots = data->pivots;
    Ref<AnimationState> state = make<AnimationState>(make<AnimationStateData>(data.get()).get());
    all.states[id] = state;
    _animationStates.push_back(state);
}

// Returns null for an unknown id and also when the structure is already active, in which case the
// running animation is left alone. A null result is therefore not always a failure.
ClipStructure* GClip::setActiveStructure(const std::string& id, const std::string& animation, bool loop, int clipType) {
    Shared& all = shared();
    auto structure = all.structures.find(id);
    auto state = all.states.find(id);
    if (structure == all.structures.end() || state == all.states.end()) return nullptr;
    if (structure->second == _activeStructure) return nullptr;
    _activeStructure = structure->second;
    _activeState = state->second;
    _clipType = clipType;

    const ClipStructureData& data = *_activeStructure->getData();
    std::string name = animation;
    // An unknown name falls back to the first animation of the document. With no animations at all
    // the structure becomes active but stands still.
    if (!data.getAnimation(name)) name = data.animations.empty() ? "" : data.animations[0]->getName();
    if (name.empty()) return _activeStructure.get();
    _selectedAnimation = name;
    _activeState->setAnimationByName(name, loop);
    // Starts at a random time, so that clips begun together don't move in step.
    _activeState->update(Random::next());
    return _activeStructure.get();
}

// Asks the store and not the active structure, so it works before the clip is activated. Whatever
// can't be found counts as "loop".
std::string GClip::getAnimationType(const std::string& id, const std::string& animation) const {
    auto structure = shared().structures.find(id);
    if (structure == shared().structures.end() || !structure->second->getData()) return "loop";
    const Animation* found = structure->second->getData()->getAnimation(animation);
    return found ? found->getType() : "loop";
}

// Animation

void GClip::setAnimation(const std::string& name, bool loop) {
    if (!_activeState) throw Exception("No structure is active: " + _id);
    // Remembered so that `resetAnimation` can start the same animation again.
    _selectedAnimation = name;
    _activeState->setAnimationByName(name, loop);
}

void GClip::resetAnimation(bool loop) {
    if (!_activeState) throw Exception("No structure is active: " + _id);
    _activeState->clearTrack();
    if (!_selectedAnimation.empty()) _activeState->setAnimationByName(_selectedAnimation, loop);
}

void GClip::play() {
    if (isDisposed()) {
        ClipReport::warning("GClip.play", "Already disposed! " + _id);
        return;
    }
    // `update` is already hooked in while the clip isn't paused; adding it again could run it
    // twice per frame.
    if (!_paused) return;
    _paused = false;
    Engine::instance().onUpdate.add(bind(this, &GClip::update));
}

void GClip::pause() {
    if (_paused) return;
    _paused = true;
    Engine::instance().onUpdate.remove(bind(this, &GClip::update));
}

void GClip::update(double deltaMilliseconds) {
    if (isDisposed()) {
        ClipReport::warning("GClip.update", "Already disposed! " + _id);
        return;
    }
    if (!_activeState || !visible) return;
    // A listener may dispose this clip or give it another structure.
    Ref<AnimationState> state = _activeState;
    Ref<ClipStructure> structure = _activeStructure;
    // The pose is taken before the time moves on, so the first update shows the very time at which
    // the animation was started.
    state->apply(*structure);
    // The state counts in seconds: 16 milliseconds become 0.016. Without exact time each call adds
    // 0.02 whatever has really passed, so 50 calls make one second and the speed follows the frame
    // rate.
    state->update(GClipConfig::useExactTime ? deltaMilliseconds / 1000 : 0.02);
    // Comes after `apply`, as drawing reads the world values and would otherwise lag behind the
    // new pose.
    structure->updateWorldTransform();
}

// The listeners belong to the state and not to the clip. Clips on the same state share them, and
// after a switch to another structure they have to be added to the new state.
Listeners* GClip::OnStart() const { return _activeState ? &_activeState->onStart : nullptr; }
Listeners* GClip::OnComplete() const { return _activeState ? &_activeState->onComplete : nullptr; }
Listeners* GClip::OnEnd() const { return _activeState ? &_activeState->onEnd : nullptr; }

void GClip::clearAnimationStates() {
    while (!_animationStates.empty()) {
        // Holds the state while it is cleared, since the list may have had the last Ref to it.
        Ref<AnimationState> state = _animationStates.back();
        _animationStates.pop_back();
        state->clear();
    }
}

// Symbols

Symbol* GClip::getSymbolByName(const std::string& name) const {
    return _activeStructure ? _activeStructure->getSymbol(name) : nullptr;
}

const std::vector<Ref<Symbol>>* GClip::getAllSymbols() const {
    return _activeStructure ? &_activeStructure->getSymbols() : nullptr;
}

void GClip::removeSymbolByName(const std::string& name) {
    if (_activeStructure) _activeStructure->removeSymbolByName(name);
}

void GClip::updateWorldTransform() {
    if (_activeStructure) _activeStructure->updateWorldTransform();
}

// Reaches every structure in the store, not only the one this clip shows.
void GClip::setAttachment(const std::string& slotName, const std::string& attachmentName) {
    for (auto& [id, structure] : shared().structures) structure->setAttachment(slotName, attachmentName);
}

void GClip::setSkin(const std::string& name) {
    for (auto& [id, structure] : shared().structures) structure->setSkinName(name);
}

// Bounds

void GClip::setBounds(int x, int y, int width, int height) {
    bounds_x = x;
    bounds_y = y;
    bounds_w = width;
    bounds_h = height;
    bounds_overriden = true;
}

bool GClip::getBounds(GRectangle& bounds) const {
    bounds = getBounds();
    return true;
}

// Turns the point into a share of the bounds and accepts 0 to 1, edges included. With `bounds_x`
// -100 and a width of 200, x = 50 gives 0.75 and hits, while x = 150 gives 1.25 and misses. A side
// of length 0 is not divided by; there the plain coordinate must lie between 0 and 1.
bool GClip::hitTest(double x, double y) const {
    if (bounds_w != 0) x = (x - bounds_x) / bounds_w;
    if (bounds_h != 0) y = (y - bounds_y) / bounds_h;
    return x >= 0 && x <= 1 && y >= 0 && y <= 1;
}

void GClip::captureMouseInput(GMouseInput& input) {
    // Input that something else has captured stays captured, even if it misses this clip.
    if (!input.captured) input.captured = hitTest(input.localX, input.localY);
}

// The reference points into a vector, so it is good only until the next pivot is added or the list
// is replaced.
GPoint& GClip::addPivot(int x, int y) { return pivots.emplace_back(GPoint{double(x), double(y)}); }

const GPoint* GClip::getPivot(int index) const {
    return index >= 0 && size_t(index) < pivots.size() ? &pivots[size_t(index)] : nullptr;
}

// Drawing

GTexture* GClip::getTexture() const { return _atlasLoader ? _atlasLoader->getTexture() : nullptr; }

void GClip::addRenderState(GClipRenderState* state) { _renderStates.push_back(state); }

GClipRenderState* GClip::getRenderState(const std::string& id) const {
    for (auto& state : _renderStates)
        if (state->getId() == id) return state.get();
    return nullptr;
}

// Removes the first state with this id and doesn't dispose it, unlike `onDispose`, which disposes
// those still in the list.
void GClip::removeRenderState(const std::string& id) {
    auto found = std::ranges::find_if(_renderStates, [&](auto& state) { return state->getId() == id; });
    if (found != _renderStates.end()) _renderStates.erase(found);
}

// Keeps the old value when the new one is refused. Zero must never get in, because `renderFlash`
// divides by the scale.
void GClip::setCustomRescale(double value) {
    if (std::isnan(value)) ClipReport::warning("GClip.setCustomRescale", "p_value is NaN!");
    else if (value <= 0)
        ClipReport::warning("GClip.setCustomRescale", "p_value is zero or negative: " + Dynamic(value).toText() + " !");
    else _customScale = value;
}

void GClip::render(GCamera&, bool) { render(); }

void GClip::render() {
    // Comes before the test for `visible`, so even a hidden clip throws between `setup` and the
    // loading of its structure.
    if (!_id.empty() && !shared().structures.contains(_id))
        throw Exception("Structures for gclip id: " + _id + " already disposed or not created well");
    if (isDisposed()) throw Exception("Gclip id: " + _id + " already disposed but still rendering on update");
    const GNode* node = getNode();
    IGContext* context = Engine::instance().getContext();
    if (!visible || !_activeStructure || !node || !context) return;

    GColor color{node->getWorldRed(), node->getWorldGreen(), node->getWorldBlue(), node->getWorldAlpha()};
    auto draw = [&](const Pass& pass) {
        if (_clipType == GClipType::SPINE) renderSpine(*context);
        else renderFlash(*context, pass);
    };
    // Tests the node's own alpha. At 0 just the node's pass is skipped, and the render states
    // below are still drawn.
    if (node->getAlpha() != 0) {
        double rotation = node->getWorldRotation();
        draw({rotation, rotation != 0, node->getWorldScaleX() * _customScale, node->getWorldScaleY() * _customScale,
              node->getWorldX(), node->getWorldY(), color});
    }
    for (auto& state : _renderStates) {
        if (state->alpha == 0) continue;
        // A render state brings its own alpha but keeps the node's red, green and blue.
        color.alpha = state->alpha;
        draw({state->rotation, state->rotation > 0, state->scaleX * _customScale, state->scaleY * _customScale,
              state->x, state->y, color});
    }
}

void GClip::renderFlash(IGContext& context, const Pass& pass) const {
    const double toRadians = std::numbers::pi / 180;
    double c = std::cos(pass.rotation), s = std::sin(pass.rotation);
    // A clip's degrees turn against the engine's radians, unless the pass is mirrored.
    double sense = pass.scaleX * pass.scaleY < 0 ? 1 : -1;
    for (auto& symbol : _activeStructure->drawOrder2) {
        const RegionAttachment* picture = symbol ? symbol->attachment.get() : nullptr;
        if (!picture || symbol->hidden) continue;
        const GTexture* texture = picture->getTexture();
        if (!texture) continue;
        // The pass's scale already contains `_customScale`, so dividing here cancels it for
        // positions: at a custom scale of 2, x = 10 becomes 5 and is multiplied back to 10. Only
        // the pictures themselves grow.
        double x = (symbol->getWorldX() + picture->x * symbol->getM00() + picture->y * symbol->getM01()) / _customScale;
        double y = (symbol->getWorldY() + picture->x * symbol->getM10() + picture->y * symbol->getM11()) / _customScale;
        if (pass.turns) {
            // Kept apart because the next line still needs the old x. A quarter turn takes (10, 0)
            // to (0, 10).
            double turnedX = c * x - s * y;
            y = s * x + c * y;
            x = turnedX;
        }
        GColor color = pass.color;
        color.alpha *= symbol->world_alpha;
        // The scales of symbol and picture are added, less 1, and not multiplied: 0.5 and 2 give
        // 1.5. For the angle, a symbol at 30 degrees in an unmirrored pass turned by r is drawn at
        // r minus 30 degrees; mirrored, it is 30 degrees minus r.
        context.draw(*texture, pass.scaleX * x + pass.x, pass.scaleY * y + pass.y,
                     pass.scaleX * (symbol->getWorldScaleX() + picture->scaleX - 1),
                     pass.scaleY * (symbol->getWorldScaleY() + picture->scaleY - 1),
                     sense * (symbol->getWorldRotation() + picture->rotation) * toRadians - sense * pass.rotation,
                     color, GBlendMode::NORMAL, symbol->getFilter());
    }
}

void GClip::renderSpine(IGContext& context) const {
    const double toRadians = std::numbers::pi / 180, k = _customScale;
    auto scaled = [](double x, double y) { return GMatrix{x, 0, 0, y, 0, 0}; };
    auto turned = [](double angle) {
        return GMatrix{std::cos(angle), std::sin(angle), -std::sin(angle), std::cos(angle), 0, 0};
    };
    const GNode& node = *getNode();
    for (auto& symbol : _activeStructure->drawOrder2) {
        const RegionAttachment* picture = symbol ? symbol->attachment.get() : nullptr;
        if (!picture || symbol->hidden) continue;
        const GTexture* texture = picture->getTexture();
        if (!texture) continue;
        double x =
            node.getWorldX() + symbol->getWorldX() + picture->x * symbol->getM00() + picture->y * symbol->getM01();
        double y =
            node.getWorldY() + symbol->getWorldY() + picture->x * symbol->getM10() + picture->y * symbol->getM11();
        // The atlas may hold the picture on its side, and a quarter turn sets it upright again.
        double upright = texture->isRotated() ? std::numbers::pi / 2 : 0;
        // The order of the factors matters. The symbol's scale stands between the two turns, so an
        // uneven scale slants a picture that is turned within its symbol; one angle and one scale
        // could not express that, hence the full matrix.
        GMatrix matrix = GMatrix{1, 0, 0, 1, x * k, y * k} * turned(symbol->getWorldRotation() * toRadians) *
                         scaled(symbol->getWorldScaleX(), symbol->getWorldScaleY()) *
                         turned(-picture->rotation * toRadians + upright) *
                         scaled(picture->scaleX * k, picture->scaleY * k);
        context.drawMatrix(*texture, matrix);
    }
}
