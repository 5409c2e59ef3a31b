#pragma once
#include "game/screens/AbstractScreen.h"

/// Stands in for a screen that isn't built yet, and says so. A tap leads back.
class NoticeScreen : public AbstractScreen {
protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void showStart() override;
    bool handleSystemBackButton() override;
};
