#pragma once
#include "game/media/assets/ScreenAssetWrapper.h"
#include <vector>

class Class;
class GNode;
class Npc;

/// The looks of the upper camp: each region has its own, and so has the tutorial. It makes the people who stand there too.
class CampUpperAssetWrapper : public ScreenAssetWrapper {
public:
    explicit CampUpperAssetWrapper(Core* core);
    void initialize(const Callback<>& callback) override; // of the region that the player is in now

    // the camp's prototype; "" for an unknown region
    std::string getCurrentCampResourceId() const;
    const PackageDescriptor* getAtlasByRegion() const;
    const PackageDescriptor* getTexturesByRegion() const; // null: the tutorial's camp has none
    bool needChangeAtlas() const;

    // People; they go with the wrapper
    Npc* createNpc(int npcId, int place, bool load, const Class& npcClass);
    void loadNpcs();
    void disposeNpcs();

protected:
    void initialize_internal() override;
    void dispose_protected() override;

private:
    struct Look;
    const Look* getLook() const;
    void initializeTextures();
    static void rescaleTexture(const std::string& textureId, double factor);
    void initializeSkins();
    std::vector<WeakRef<Npc>> _npcs;
};
