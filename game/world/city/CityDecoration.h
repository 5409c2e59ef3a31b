#pragma once
#include "engine/components/GComponent.h"

class Asset;
class Core;

/// Something that adorns a city. Its node is the picture's lower left corner.
class CityDecoration : public GComponent {
public:
    void setup(Core* core, int id, int slot);
    int getId() const { return _id; }
    int getSlot() const { return _slot; }

protected:
    void onDispose() override;

private:
    void loaded(Asset* asset);
    int _id = 0, _slot = 0;
    WeakRef<Core> _core;
    Ref<Asset> _asset;
};
