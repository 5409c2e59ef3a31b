#include "game/world/hero/CharacterSpineAnimation.h"
#include "client/log/MurroError.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/MurroSkinsLoaderCSV.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/backend/storage/LocalStorageService.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/QVTextureHelper.h"
#include "game/media/spines/SpineExtended.h"
#include "game/media/spines/SpineManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/world/hero/OldCharacterSpineAnimation.h"
#include <cmath>

namespace {

constexpr const char *SUFFIX = "_skin", *SHIPPED = "assets/murro2/", *REMOTE = "gui/murro_skin/", *SKELETON = "default";
constexpr double TIRED = 0.1; // of the energy that there could be

MurroSkinManager* skins(Core* core) {
    return core && core->getGameManagers() ? core->getGameManagers()->getMurroSkinManager() : nullptr;
}
bool isIdle(CharacterState state) {
    return state == CharacterState::IDLE || state == CharacterState::IDLE_RANDOM_SPECIAL;
}

/// The animations are named after the side that one sees of him, which for tools is the side he turns to the tile.
struct View {
    std::string side;
    bool mirrored;
};
View viewOf(Heading direction, const char* up, const char* down, bool leftIsMirrored) {
    if (direction == Heading::NONE) return {"", false};
    if (isUpright(direction)) return {direction == Heading::UP ? up : down, false};
    return {"_side", (direction == Heading::LEFT) == leftIsMirrored};
}

} // namespace

CharacterSpineAnimation::CharacterSpineAnimation() = default;
CharacterSpineAnimation::~CharacterSpineAnimation() = default;

Ref<CharacterSpineAnimation> CharacterSpineAnimation::createForCamp(Core* core) {
    if (skins(core)->areSkinsEnabled()) return make<CharacterSpineAnimation>();
    return make<OldCharacterCampSpineAnimation>();
}

// Building

void CharacterSpineAnimation::setup(Core* core, GNode* parentNode, double nodeX, double nodeY) {
    _core = core;
    _parentNode = parentNode;
    _hasParent = parentNode != nullptr;
    refresh(nodeX, nodeY);
}

GNode* CharacterSpineAnimation::getNode() const { return _spine ? _spine->getNode() : nullptr; }

void CharacterSpineAnimation::refresh(double nodeX, double nodeY) {
    if (_hasParent && !_parentNode) return;
    if (_spine) _spine->dispose();
    _spine = make<SpineExtended>();
    _spine->init();
    getNode()->setName("hero");
    getNode()->setPosition(nodeX, nodeY);
    MurroSkinManager* manager = skins(_core);
    _skin = manager ? _forcedSkinId > 0 ? manager->getSkinDataForId(_forcedSkinId) : manager->getActiveSkinData()
                    : make<MurroSkinDef>();
    _fallback = nullptr;
    chooseSkeleton();
    if (_spine->getSpine()->getSpine())
        _spine->getSpine()->getSpine()->onAnimationComplete.add(bind(this, &CharacterSpineAnimation::loopFinished));
    setState(CharacterState::IDLE);
    putOnSkin();
    rescale(_scale);
    if (_parentNode) _parentNode->addChild(getNode());
    onRefreshed.dispatch();
}

void CharacterSpineAnimation::refreshAtSamePosition() {
    GNode* node = getNode();
    refresh(node ? std::round(node->getX()) : 0, node ? std::round(node->getY()) : 0);
}

void CharacterSpineAnimation::chooseSkeleton() {
    if (EmbeddedData::instance()->hasResource(SHIPPED + _skin->spineAsset + ".json"))
        return useShipped(_skin->spineAsset);
    SpineManager* manager = _core ? _core->getSpineManager() : nullptr;
    std::string id = _skin->spineAsset + SUFFIX;
    if (manager && manager->isSpineLoaded(id)) return useLoaded();
    if (manager) {
        manager->batchAddSpine(id, REMOTE + _skin->spineAsset)
            ->whenLoaded(bind(this, &CharacterSpineAnimation::spinesLoaded));
        manager->batchLoad();
    }
    _fallback = skins(_core) ? skins(_core)->getDefaultSkinData() : make<MurroSkinDef>();
    useShipped(make<MurroSkinDef>()->spineAsset);
}

void CharacterSpineAnimation::useShipped(const std::string& file) {
    std::string path = SHIPPED + file;
    build(EmbeddedData::instance()->getAsString(path + ".atlas"), QVTextureHelper::getTexture(path + ".png"),
          EmbeddedData::instance()->getAsString(path + ".json"));
}

void CharacterSpineAnimation::useLoaded() {
    SPINELoader* loader = _core->getSpineManager()->getSpineLoader(_skin->spineAsset + SUFFIX);
    try {
        build(loader->getAtlasData(), loader->getTexture(), loader->getJsonData());
    } catch (const std::exception& error) {
        MurroError::warning("CharacterSpineAnimation.setupLoadedSpine",
                            "setupLoadedSpine. Skin: " + _skin->spineAsset + " " + error.what());
        for (const char* ending : {".atlas", ".png", ".json"}) // the next start fetches them anew
            LocalStorageService::assets()->deleteFile(std::string("mobile/graphics/") + REMOTE + _skin->spineAsset +
                                                      ending);
        _fallback = skins(_core) ? skins(_core)->getDefaultSkinData() : make<MurroSkinDef>();
        useShipped(make<MurroSkinDef>()->spineAsset);
    }
}

void CharacterSpineAnimation::build(const std::string& atlas, GTexture* texture, const std::string& json) {
    const MurroSkinDef& shown = _fallback ? *_fallback : *_skin;
    _spine->setId(shown.spineAsset + SUFFIX);
    GSpineComponent& component = *_spine->getSpine();
    component.setup(atlas, texture, shown.getDefaultIdleAnimation());
    component.addSkeleton(SKELETON, json);
    component.setActiveSkeleton(SKELETON);
}

void CharacterSpineAnimation::putOnSkin() {
    GSpine* skeleton = _spine->getSpine()->getSpine();
    if (!skeleton) return;
    std::string name = (_fallback ? _fallback : _skin)->spineSkin + (_inSpace      ? "_space"
                                                                     : _underWater ? "_atlantida"
                                                                                   : "");
    try {
        skeleton->setSkin(name);
    } catch (const std::exception&) {
        MurroError::warning("CharacterSpineAnimation.setSkin", "Skin " + name + " not found");
        try {
            skeleton->setSkin("Default_helmet");
        } catch (const std::exception&) {
        }
    }
}

/// A costume has come; maybe he wears another one by now.
void CharacterSpineAnimation::spinesLoaded() {
    SpineManager* manager = _core ? _core->getSpineManager() : nullptr;
    if (!manager || !_skin || !manager->isSpineLoaded(_skin->spineAsset + SUFFIX)) return;
    refreshAtSamePosition();
}

// How he looks

void CharacterSpineAnimation::setForcedSkinId(int id) {
    if (id == _forcedSkinId) return;
    _forcedSkinId = id;
    if (_spine) refreshAtSamePosition();
}

int CharacterSpineAnimation::getActiveSkinId() const { return _skin ? _skin->id : 0; }

void CharacterSpineAnimation::setUnderWater(bool value) {
    if (std::exchange(_underWater, value) != value && _spine) refreshAtSamePosition();
}

void CharacterSpineAnimation::setInSpace(bool value) {
    if (std::exchange(_inSpace, value) != value && _spine) refreshAtSamePosition();
}

void CharacterSpineAnimation::rescale(double scale) {
    _scale = scale;
    if (GNode* node = getNode()) {
        node->setScaleX(scale);
        node->setScaleY(scale);
    }
}

bool CharacterSpineAnimation::isTired() const {
    EnergyManagers* energy = _core ? _core->getEnergyManager() : nullptr;
    int kind = isInTowerFloor ? EnergyManagers::TOWER_ENERGY : EnergyManagers::STAMINA;
    return energy && energy->getMaxEnergy(kind) > 0 &&
           energy->getCurrentEnergy(kind) / energy->getMaxEnergy(kind) <= TIRED;
}

bool CharacterSpineAnimation::isFast() const {
    return _core && _core->getInventoryManager() && _core->getInventoryManager()->getSpeedupCtrlRemainingTime() > 0;
}

// What he does

void CharacterSpineAnimation::play(const std::string& animation, bool setupPose) {
    _spine->playAnimation(animation, {.setToSetupPose = setupPose});
}

void CharacterSpineAnimation::setState(CharacterState state, Heading direction, DragType type, int digAnimation,
                                       bool resetSkeleton) {
    GNode* node = getNode();
    if (!node || !_spine->getSpine()->getSpine()) return;
    bool changed = state != _state && !(isIdle(state) && isIdle(_state));
    _state = state;
    node->setScaleX(_scale);

    if (state == CharacterState::IDLE || state == CharacterState::START_DRAG ||
        state == CharacterState::IDLE_RANDOM_SPECIAL) {
        const MurroSkinDef& skin = _fallback ? *_fallback : *_skin;
        bool special = state == CharacterState::IDLE_RANDOM_SPECIAL, tired = _allowTired && isTired(),
             wasTired = std::exchange(_wasTired, tired);
        _idleLoops = 0;
        if (tired)
            play(special ? skin.getRandomSpecialTiredAnimation() : skin.getDefaultTiredAnimation(),
                 changed || !wasTired);
        else
            play(special ? skin.getRandomSpecialIdleAnimation() : skin.getDefaultIdleAnimation(),
                 changed || wasTired || resetSkeleton);
        return;
    }

    if (state == CharacterState::CLIMBING) return play("Ladder");
    View view;
    std::string animation;
    if (state == CharacterState::MOVING) {
        view = viewOf(direction, "_back", "_front", false);
        animation = "Walk" + view.side + (_allowFast && isFast() ? "_fast" : "_normal");
    } else if (state == CharacterState::DIGGING || state == CharacterState::USING) {
        static constexpr const char* TOOLS[] = {"Pickaxe", "Pickaxe", "Shovel", "Drill", "Use"};
        view = viewOf(direction, "_front", "_back", true);
        animation =
            (state == CharacterState::USING ? "Use" : TOOLS[digAnimation >= 0 && digAnimation < 5 ? digAnimation : 1]) +
            view.side;
    } else if (state == CharacterState::DRAGGING) {
        bool push = type == DragType::PUSH;
        view = viewOf(direction, push ? "_back" : "_front", push ? "_front" : "_back", !push);
        animation =
            (direction == Heading::DOWN || (push && direction != Heading::UP) ? "Pushing" : "Dragging") + view.side;
    }
    if (view.side.empty()) return;
    if (view.mirrored) node->setScaleX(-_scale);
    play(animation);
}

/// Having stood about for some loops he does something of his own, once.
void CharacterSpineAnimation::loopFinished(int) {
    if (_state == CharacterState::IDLE_RANDOM_SPECIAL) return setState(CharacterState::IDLE);
    ++_idleLoops;
    if (_state != CharacterState::IDLE || !_allowSpecial) return;
    const MurroSkinDef& skin = _fallback ? *_fallback : *_skin;
    bool tired = _allowTired && isTired(),
         hasSpecial = tired ? skin.hasSpecialTiredAnimation() : skin.hasSpecialIdleAnimation();
    if (hasSpecial && _idleLoops >= (tired ? skin.tiredAnimationDelay : skin.idleAnimationDelay))
        setState(CharacterState::IDLE_RANDOM_SPECIAL);
}

void CharacterSpineAnimation::onDispose() {
    if (_spine) _spine->dispose();
    Object::onDispose();
}

// Fetching a costume

CharacterSpineAnimationLoader::CharacterSpineAnimationLoader(int skinId, Core* core, const Callback<>& callback)
    : _callback(callback) {
    if (!load(skinId, *core)) finish();
}

/// False: there is nothing to wait for.
bool CharacterSpineAnimationLoader::load(int skinId, Core& core) {
    if (skinId <= 0) {
        MurroError::warning("CharacterSpineAnimationLoader.new", "invalid p_skinId " + std::to_string(skinId));
        return false;
    }
    std::string asset = core.getLoadersManager()->getMurroSkinsLoader()->getSpineAsset(skinId), id = asset + SUFFIX;
    SpineManager* manager = core.getSpineManager();
    if (EmbeddedData::instance()->hasResource(SHIPPED + asset + ".json") || manager->isSpineLoaded(id)) return false;
    if (manager->isSpineFailed(id)) {
        MurroError::warning("CharacterSpineAnimationLoader.load", "Load already failed for: " + asset);
        return false;
    }
    manager->batchAddSpine(id, REMOTE + asset)
        ->onEnded()
        .add(bind(this, [this] { GTween::delay(0, bind(this, &CharacterSpineAnimationLoader::finish)); }), true);
    manager->batchLoad();
    return true;
}

void CharacterSpineAnimationLoader::finish() { std::exchange(_callback, {})(); }
