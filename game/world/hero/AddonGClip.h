#pragma once
#include "engine/components/GComponent.h"
#include "game/world/mine/MineTile.h"
#include <string>

class ClipExtended;
class Core;
class SPINELoader;

/// Something that moves on a mine's floor: a torch, a fall of water.
class AddonGClip : public GComponent {
public:
    void init() override;
    void setup(int id, Core* core, int slot, int location, int mineIndex = -1, int x = 0, int y = 0);
    void setGrayscale(bool value) { _isGrayscale = value; } // before `load`
    void load();
    WeakRef<MineTile> mineTile;
    ClipExtended* getSpine() const { return _spine; }

private:
    void loadingEnded(SPINELoader* loader);
    WeakRef<Core> _core;
    Ref<ClipExtended> _spine;
    std::string _asset;
    bool _isGrayscale = false;
};
