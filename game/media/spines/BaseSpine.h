#pragma once
#include "client/AbstractGameObject.h"
#include "client/signals/BaseSignal.h"
#include "engine/components/clip/GClip.h"
#include "game/media/spines/SPINELoader.h"

/// A clip that comes with its loader: screens show it in a `SpineSkin`. Subclasses make the clip from what was loaded.
/// A subclass registers itself with a constructor that takes the loader.
class BaseSpine : public AbstractGameObject {
public:
    explicit BaseSpine(SPINELoader* loader = nullptr);

    /// Null while there is none.
    virtual GClip* getClip(bool loop = false) { return _clip.get(); }
    void setLoop(bool loop); // plays it anew
    void start();
    void stop();
    void setCustomRescale(double value);
    void scale(double x, double y);
    /// Makes the clip from files at hand, for one without a loader.
    void setupEmbedded(const std::string& assetId, const std::string& atlas, const GBitmap& image,
                       const std::string& json);
    void removeFromParent() { dispose(); }

    bool isLoading() const { return false; }
    bool isLoaded() const { return _loader && _loader->isLoaded(); }
    bool isFailed() const { return _loader && _loader->isFailed(); }

    Signal1<BaseSpine*> onLoaded, onFailed;

protected:
    void loaded(SPINELoader* loader);
    void failed(SPINELoader* loader);
    /// A clip on a node of its own that plays the animation named like it.
    GClip* makeClip(const std::string& id, const std::string& atlas, GTexture* texture, const std::string& json,
                    bool loop);
    void dispose_protected() override;

    Ref<GClip> _clip;
    Ref<SPINELoader> _loader;

private:
    Ref<GNode> _clipNode;
    GTextureShare _texture; // one of its own, without a loader
};

/// Makes its clip when that is first asked for after the loading.
class ButtonSpine : public BaseSpine {
public:
    using BaseSpine::BaseSpine;
    GClip* getClip(bool loop = false) override;
};

/// The same for those that belong to a place in a list, which their users set by name.
class AutoCreationSpine : public BaseSpine {
public:
    using BaseSpine::BaseSpine;
    int index = 0, id = 0;
    GClip* getClip(bool loop = false) override;

protected:
    virtual void createClip(bool loop);
};
