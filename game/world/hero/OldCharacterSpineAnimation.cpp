#include "game/world/hero/OldCharacterSpineAnimation.h"
#include "engine/node/GNode.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/media/assets/QVTextureHelper.h"
#include "game/media/spines/SpineExtended.h"

static const std::string FOLDER = "assets/murro/old/", STANDING = "statie";

/// Skeletons are named like the one animation that each of them has.
static constexpr const char* SKELETONS[] = {"statie",           "chodza_bok",      "chodza_vpred", "chodza_vzad",
                                            "krompac_bok",      "krompac_vpred",   "krompac_vzad", "odomykanie_bok",
                                            "odomykanie_vpred", "odomykanie_vzad", "tahanie",      "tlacenie",
                                            "tahanie_bok",      "tlacenie_bok"};

void OldCharacterSpineAnimation::chooseSkeleton() {
    EmbeddedData& files = *EmbeddedData::instance();
    _spine->setId("murro_spine_skin_old");
    GSpineComponent& component = *_spine->getSpine();
    component.setup(files.getAsString(FOLDER + "murro.atlas"), QVTextureHelper::getTexture(FOLDER + "murro.png"),
                    STANDING);
    for (const std::string name : SKELETONS) {
        component.addSkeleton(name, files.getAsString(FOLDER + name + ".json"));
        component.setActiveSkeleton(name);
        component.getSpine()->setSkin(_skinName);
    }
    _spine->playAnimation(STANDING, {.setToSetupPose = false, .changeSkeleton = true});
}

void OldCharacterSpineAnimation::setState(CharacterState state, Heading direction, DragType type, int, bool) {
    GNode* node = getNode();
    if (!node || !_spine->getSpine()->getSpine()) return;
    _state = state;
    node->setScaleX(_scale);
    bool up = direction == Heading::UP, down = direction == Heading::DOWN, left = direction == Heading::LEFT,
         right = direction == Heading::RIGHT, mirrored = false;
    std::string animation;
    if (state == CharacterState::IDLE || state == CharacterState::START_DRAG) animation = STANDING;
    else if (!up && !down && !left && !right) return;
    else if (state == CharacterState::MOVING) {
        animation = down ? "chodza_vpred" : up ? "chodza_vzad" : "chodza_bok";
        mirrored = right;
    } else if (state == CharacterState::DIGGING || state == CharacterState::USING) {
        animation = state == CharacterState::DIGGING ? "krompac" : "odomykanie"; // seen from the tile
        animation += up ? "_vpred" : down ? "_vzad" : "_bok";
        mirrored = left;
    } else if (state == CharacterState::DRAGGING) {
        bool pull = type == DragType::PULL;
        if (up || down) animation = pull == up ? "tahanie" : "tlacenie";
        else animation = pull ? "tahanie_bok" : "tlacenie_bok";
        mirrored = right;
    } else return;
    if (mirrored) node->setScaleX(-_scale);
    _spine->playAnimation(animation, {.setToSetupPose = false, .changeSkeleton = true});
}
