#pragma once
#include "engine/components/clip/GClip.h"
#include "engine/gui/GUIAlignType.h"
#include "engine/gui/GUISkin.h"
#include "game/media/assets/IAssetSkin.h"

class ImageAssetSkin;
class SpineAsset;

/// Shows a clip inside an element, fitted into a box and standing where its alignment says. A clip may be shown by
/// several skins; the last one that lets go of it ends it.
class ClipAssetSkin : public GUISkin, public IAssetSkin {
public:
    explicit ClipAssetSkin(const std::string& id = "", ClipAssetSkin* origin = nullptr) : GUISkin(id, origin) {}
    ~ClipAssetSkin() override;
    Ref<GUISkin> clone() override;

    void attachAsset(GAsset* asset) override; // of another kind: forgets the asset, the clip stays
    void removeAsset() override;
    void setClip(GClip* clip);
    GClip* getClip() const { return _clip.get(); }
    GComponent* getComponent() override { return _clip.get(); }
    GTexture* getTexture() const; // the icon's while that shows

    void setAlign(GUIAlignType align) { _align = align; }
    void setPreferred(double width, double height) override;
    void setClipSize(double width, double height,
                     GUIAlignType align = GUIAlignType::NONE); // always aligned bottom left
    void showLoading() override;
    void hideLoading();

    // The clip's scale in the scene
    double getScaleX() const;
    double getScaleY() const;
    void setScaleX(double value);
    void setScaleY(double value);
    void setAlpha(double value);

    double getMinWidth() const override;
    double getMinHeight() const override;
    bool render(IGContext& context, double left, double top, double right, double bottom, double red, double green,
                double blue, double alpha) override;
    void captureMouseInput(GMouseInput& input);

protected:
    void onDispose() override;
    void resizeClip();

private:
    void onSpineAssetLoaded(GAsset* asset);
    GNode* node() const { return _clipNode.get(); }

    Ref<SpineAsset> _spineAsset;
    Ref<ImageAssetSkin> _loadingSkin; // there exactly while the icon shows
    Ref<GClip> _clip;
    Ref<GNode> _clipNode; // a clip that hangs nowhere lives by this
    GUIAlignType _align = GUIAlignType::TOP_LEFT;
    double _preferred_width = 0, _preferred_height = 0;
    double _original_width = 0, _original_height = 0; // 0: not measured yet
    double _final_width = 0, _final_height = 0;
};
