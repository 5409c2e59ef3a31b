#pragma once

class GAsset;
class GComponent;

/// A skin that shows an asset, and a spinning icon until that has loaded.
class IAssetSkin {
public:
    virtual ~IAssetSkin() = default;
    virtual void attachAsset(GAsset* asset) = 0;
    virtual void removeAsset() = 0;
    /// The box that the asset is fitted into; 0: its natural size.
    virtual void setPreferred(double width, double height) = 0;
    virtual void showLoading() = 0;
    /// What can be put on a node of the scene. The caller adds the component's node somewhere in this frame.
    virtual GComponent* getComponent() = 0;
};
