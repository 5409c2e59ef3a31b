#pragma once
#include "game/world/hero/CharacterSpineAnimation.h"

/// The hero as he looked before there were skins: a skeleton for each movement, all shipped with the game.
class OldCharacterSpineAnimation : public CharacterSpineAnimation {
public:
    explicit OldCharacterSpineAnimation(const std::string& skin = "helma") : _skinName(skin) {}
    void setState(CharacterState state, Heading direction = Heading::NONE, DragType type = DragType::NONE,
                  int digAnimation = 1, bool resetSkeleton = false) override;

protected:
    void chooseSkeleton() override;
    void putOnSkin() override {} // each skeleton has put it on when it was made

private:
    std::string _skinName;
};

/// At home he takes his helmet off.
class OldCharacterCampSpineAnimation : public OldCharacterSpineAnimation {
public:
    OldCharacterCampSpineAnimation() : OldCharacterSpineAnimation("vlasy") {}
};
