#pragma once
#include "engine/gui/GUITextureSkin.h"

class Asset;
class BitmapAsset;

/// Shows a picture that may still have to load: until it is there a loading icon turns in its place. Elements take the
/// registered skin "asset" and give their own one an asset.
class AssetSkin : public GUITextureSkin {
public:
    explicit AssetSkin(const std::string& id = "", AssetSkin* origin = nullptr);
    Ref<GUISkin> clone() override;

    /// On an element that has such a skin. Without the element, the skin or the picture all stays as it is.
    static void show(GUIElement* element, BitmapAsset* asset, double scaledWidth = 0,
                     GUIElement* customLoadingIcon = nullptr);

    /// `scaledWidth` above 0 scales the picture to that width; `offset` moves the element down while the icon shows;
    /// `customLoadingIcon` is made visible in place of the built-in one, until the picture is there.
    void attachAsset(BitmapAsset* asset, double scaledWidth = 0, double offset = 0, bool smallLoadingIcon = false,
                     GUIElement* customLoadingIcon = nullptr);
    void removeAsset(); // the texture goes too
    void showTexture(GTexture* texture); // one that is there already, scaled alike
    void setPreferred(double width, double height); // a box to fit pictures into
    void setScale(double scale) { setScaleX(scale), setScaleY(scale); }
    BitmapAsset* getAsset() const;
    double getScaledWidth() const { return _scaledWidth; }
    double getLoadingOffset() const { return _loadingOffset; }
    bool isLoadingShown() const { return _loading; }

protected:
    void onDispose() override;

private:
    void showHourglass(const std::string& textureId);
    void assetEnded(Asset* asset);
    void update_handler(double deltaTime);
    void stopWaiting();
    WeakRef<BitmapAsset> _asset;
    WeakRef<GUIElement> _customLoadingIconGUIElement;
    double _scaledWidth = 0, _loadingOffset = 0, _preferred_width = 0, _preferred_height = 0;
    bool _loading = false;
};
