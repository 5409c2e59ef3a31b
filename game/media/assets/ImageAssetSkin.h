/*
 * Declares a skin whose picture comes from an asset that may still be loading; its fields remember
 * the asset, the box and the rotation until the texture can be shown.
 */
#pragma once
#include "engine/gui/GUITextureSkin.h"
#include "game/media/assets/IAssetSkin.h"

/// Shows an image asset, fitted into a box.
class ImageAssetSkin : public GUITextureSkin, public IAssetSkin {
public:
    explicit ImageAssetSkin(const std::string& id = "", ImageAssetSkin* origin = nullptr)
        : GUITextureSkin(id, nullptr, true, origin) {}
    Ref<GUISkin> clone() override;

    void attachAsset(GAsset* asset) override;
    void removeAsset() override;
    void setPreferred(double width, double height) override;
    void showLoading() override;
    void hideLoading();
    GComponent* getComponent() override;
    void setTexture(GTexture* texture);
    void setRotation(double rotation); // counts once the asset's texture shows

protected:
    void onDispose() override;

private:
    void assetLoaded_handler(GAsset* asset);
    void update_handler(double deltaMilliseconds);

    Ref<GAsset> _asset;
    bool _loading = false;
    // The rotation is kept apart from the base class's own, which the loading icon keeps changing;
    // 0 in either side of the box means no fitting.
    double _asset_rotation = 0, _preferred_width = 0, _preferred_height = 0;
};
