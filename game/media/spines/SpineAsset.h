#pragma once
#include "engine/assets/GAsset.h"
#include "engine/textures/GTextureShare.h"
#include <vector>

class GClip;
class GNode;

/// A clip's three files as one asset. Its owner makes the parts; it has loaded when all of them have.
class SpineAsset : public GAsset {
public:
    explicit SpineAsset(GAssetManager* manager, const std::string& url = "", const std::string& id = "")
        : GAsset(manager, url, id) {}
    Ref<GTextAsset> spine_atlas, spine_json;
    Ref<GImageAsset> spine_gfx;

    bool isLoading() const override;
    bool isLoaded() const override;
    void load() override;
    /// A new clip on a new node, playing "idle"; only for a loaded asset. It lives as long as the asset.
    GClip* getComponent();

protected:
    void onDispose() override;
    void dataLoaded(std::string) override {}

private:
    void spineFileLoaded(GAsset* part);
    void spineFileFailed(GAsset* part);
    std::vector<Ref<GNode>> _clip_instances;
    GTextureShare _texture;
};
