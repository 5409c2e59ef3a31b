#pragma once
#include "client/utils/StateMachine.h"
#include "game/world/hero/Npc.h"

class CharacterSpineAnimation;
class SpineExtended;

/// The hero's dog. It lies about in the camp, and gets up to follow him when he walks away.
class CompanionNpc : public Npc {
public:
    static constexpr double speed = 450, nearDistance = 100; // units a second; it rests within that distance

    void setup(int id, Core* core, int slot, int location, int mineIndex = -1, int x = 0, int y = 0) override;
    void load() override {} // `setup` has done it
    bool canTalk() const override { return false; }
    void setCharacter(CharacterSpineAnimation* hero);
    void update(double deltaMs);
    const std::string& getState() const { return _stateMachine->GetState(); }

protected:
    void onDispose() override;

private:
    void onStateChangedCallback();
    Ref<SpineExtended> spineExtended;
    Ref<StateMachine> _stateMachine;
    WeakRef<CharacterSpineAnimation> _characterSpineAnimation;
};
