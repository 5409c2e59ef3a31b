#pragma once
#include "client/signals/EventSignal.h"
#include "game/media/spines/BaseSpine.h"
#include "game/media/spines/ClipAssetSkin.h"

/// Shows a spine object in an element: the loading animation first, then its clip, or a sign that it failed.
class SpineSkin : public ClipAssetSkin {
public:
    explicit SpineSkin(const std::string& id = "", SpineSkin* origin = nullptr) : ClipAssetSkin(id, origin) {}
    Ref<GUISkin> clone() override; // empty: its user attaches a spine
    void attachSpine(BaseSpine* spine);
    BaseSpine* getSpine() const { return _spine.get(); }
    /// Told with the skin when the spine's own clip shows.
    event::Signal1<SpineSkin*>& getOnSetClip() { return _onSetClip; }

protected:
    void onDispose() override;

private:
    void showOwnClip();
    void spineLoaded_handler(BaseSpine* spine);
    void spineFailed_handler(BaseSpine* spine);
    Ref<BaseSpine> _spine;
    event::Signal1<SpineSkin*> _onSetClip;
};
