#pragma once
#include "engine/GCallback.h"
#include "game/world/hero/CharacterState.h"
#include "game/world/mine/Heading.h"
#include <string>

class Core;
class GNode;
class MurroSkinDef;
class SpineExtended;

/// The hero as one sees him: a skeleton in one of his skins. He moves as his state says; while he stands about he gets
/// tired, or does something of his own now and then. A skin that still has to be fetched shows the usual one until then.
class CharacterSpineAnimation : public Object {
public:
    CharacterSpineAnimation();
    ~CharacterSpineAnimation() override;
    /// For camp and city, where he looks as he did before there were skins when these are switched off.
    static Ref<CharacterSpineAnimation> createForCamp(Core* core);
    /// Without a parent the owner hangs `getNode()` into a scene, or shows it in a skin.
    void setup(Core* core, GNode* parentNode, double nodeX = 0, double nodeY = 0);
    void refresh(double nodeX = 0, double nodeY = 0); // builds him anew
    void refreshAtSamePosition();
    GCallback0 onRefreshed; // also when a costume has come over the network
    GNode* getNode() const; // changes with each refresh
    SpineExtended* getSpineExtended() const { return _spine; }
    void rescale(double scale);

    virtual void setState(CharacterState state, Heading direction = Heading::NONE, DragType type = DragType::NONE,
                          int digAnimation = 1, bool resetSkeleton = false);
    void refreshState() { setState(_state, Heading::NONE, DragType::NONE, 1, true); }
    CharacterState getState() const { return _state; }
    bool isState(CharacterState state) const { return _state == state; }
    void setAllowedSpecialAnimations(bool value) { _allowSpecial = value; }
    void setAllowedTiredAnimations(bool value) { _allowTired = value; }
    void setAllowedFastAnimations(bool value) { _allowFast = value; }

    void setForcedSkinId(int id); // 0: the player's own
    int getActiveSkinId() const; // that he shall wear, even if it isn't here yet
    void setUnderWater(bool value);
    void setInSpace(bool value);
    bool isInTowerFloor = false;
    bool isTired() const;
    bool isFast() const;

protected:
    void onDispose() override;
    virtual void chooseSkeleton();
    virtual void putOnSkin();

    Ref<SpineExtended> _spine;
    CharacterState _state = CharacterState::IDLE;
    double _scale = 1;

private:
    void useShipped(const std::string& file);
    void useLoaded();
    void build(const std::string& atlas, class GTexture* texture, const std::string& json);
    void spinesLoaded();
    void loopFinished(int track);
    void play(const std::string& animation, bool setupPose = true);

    WeakRef<Core> _core;
    WeakRef<GNode> _parentNode;
    Ref<MurroSkinDef> _skin, _fallback;
    int _idleLoops = 0, _forcedSkinId = 0;
    bool _underWater = false, _inSpace = false, _allowSpecial = true, _allowTired = true, _allowFast = true,
         _hasParent = true, _wasTired = false;
};

/// Fetches a skin before a screen needs it. It calls back once, however that ended.
class CharacterSpineAnimationLoader : public Object {
public:
    CharacterSpineAnimationLoader(int skinId, Core* core, const Callback<>& callback);

private:
    bool load(int skinId, Core& core);
    void finish();
    Callback<> _callback;
};
