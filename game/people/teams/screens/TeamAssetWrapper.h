#pragma once
#include "game/media/assets/ScreenAssetWrapper.h"

/// The pictures of the team screen, with the skins that its pages and the team popups share.
class TeamAssetWrapper : public ScreenAssetWrapper {
public:
    explicit TeamAssetWrapper(Core* core) : ScreenAssetWrapper(core, "TeamAssetWrapper") {}

protected:
    void initialize_internal() override {
        ScreenAssetWrapper::initialize_internal();
        createSkins("assets/team/team_skins.xml");
    }
};
