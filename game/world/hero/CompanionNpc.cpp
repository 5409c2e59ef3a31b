/*
 * Moves a dog after the hero in a circle of four states, whose names are also the names of the
 * animations played. `setup` builds the skeleton from embedded files and then the state machine.
 * On each call, `update` measures the way to the hero and triggers `FOLLOW` or `STOP`, and every
 * change of state comes back through `onStateChangedCallback` to switch the animation. Without a
 * hero from `setCharacter`, or before `setup`, `update` does nothing.
 */
#include "game/world/hero/CompanionNpc.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/media/assets/QVTextureHelper.h"
#include "game/media/spines/SpineExtended.h"
#include "game/screens/ScreenShape.h"
#include "game/world/hero/CharacterSpineAnimation.h"
#include <cmath>

static const Register<CompanionNpc, Npc> registered("CompanionNpc");

static constexpr const char *IDLE = "Idle", *GETUP = "Getup", *MOVE = "Move", *SITDOWN = "Sitdown", *FOLLOW = "Follow",
                            *STOP = "Stop";

// `Npc::setup` isn't called, so id and location keep their defaults and no dialog bubble is made;
// `canTalk` is false to match.
void CompanionNpc::setup(int, Core* core, int, int, int, int, int) {
    const std::string path = "assets/companion/Companion_camp", skeleton = "default";
    _core = core;
    spineExtended = make<SpineExtended>();
    spineExtended->init();
    spineExtended->setId(path);
    getNode()->addChild(spineExtended->getNode());
    try {
        GSpineComponent& spine = *spineExtended->getSpine();
        spine.setup(EmbeddedData::instance()->getAsString(path + ".atlas"), QVTextureHelper::getTexture(path + ".png"),
                    IDLE);
        spine.addSkeleton(skeleton, EmbeddedData::instance()->getAsString(path + ".json"));
        spine.setActiveSkeleton(skeleton);
    } catch (const std::exception& error) {
        MurroError::warning("CompanionNpc.setup", error.what());
    }
    double scale = ScreenShape::MOBILE_SCREEN ? 2.31 : 1.4;
    spineExtended->getNode()->setScale(scale, scale);
    spineExtended->playAnimation(IDLE);

    _stateMachine = make<StateMachine>();
    _stateMachine->OnStateChanged.add(bind(this, &CompanionNpc::onStateChangedCallback));
    // `update` triggers only out of `IDLE` and `MOVE`; `GETUP` and `SITDOWN` have no trigger and
    // are left to the machine's own `update`.
    _stateMachine->AddTransition(IDLE, GETUP, 0, FOLLOW);
    _stateMachine->AddTransition(GETUP, MOVE, 0.3);
    _stateMachine->AddTransition(MOVE, SITDOWN, 0, STOP);
    _stateMachine->AddTransition(SITDOWN, IDLE, 0.3);
    _stateMachine->Reset(IDLE);
}

void CompanionNpc::setCharacter(CharacterSpineAnimation* hero) { _characterSpineAnimation = hero; }
void CompanionNpc::onStateChangedCallback() { spineExtended->playAnimation(_stateMachine->GetState()); }

void CompanionNpc::update(double deltaMs) {
    // Asked for anew on each call, since the hero's node changes with each refresh.
    GNode* hero = _characterSpineAnimation ? _characterSpineAnimation->getNode() : nullptr;
    if (!hero || !_stateMachine) return;
    _stateMachine->update(deltaMs);
    double way = hero->getX() - getNode()->getX();
    const std::string& state = _stateMachine->GetState();
    if (state == IDLE) {
        if (std::abs(way) <= nearDistance) return;
        _stateMachine->Trigger(FOLLOW);
    } else if (state == MOVE) {
        if (std::abs(way) <= nearDistance) return _stateMachine->Trigger(STOP);
        // At 450 units a second a step of 20 ms is 9 units. The cap at the remaining way keeps it
        // from running past him.
        double step = std::min(deltaMs / 1000 * speed, std::abs(way));
        getNode()->setX(getNode()->getX() + std::copysign(step, way));
    } else {
        return;
    }
    // Only the sign changes, so the size from `setup` stays. It is reached only while the dog sets
    // off or walks.
    getNode()->setScaleX(std::copysign(getNode()->getScaleX(), way));
}

void CompanionNpc::onDispose() {
    if (spineExtended) spineExtended->dispose();
    Npc::onDispose();
}
