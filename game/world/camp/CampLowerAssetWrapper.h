#pragma once
#include "game/media/assets/ScreenAssetWrapper.h"

/// The lower camp's pictures. Its buildings come and go with the screen in front, so they are let go of by themselves.
class CampLowerAssetWrapper : public ScreenAssetWrapper {
public:
    explicit CampLowerAssetWrapper(Core* core);
    void disposeBuildings() { disposeAssets(); }

protected:
    void initialize_internal() override;

private:
    void initializeSkins();
};
