#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/IVideoRewardsManager.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/http/ServerApiCall.h"

void BackendManagers::init(IBackendCore* core, DataManager* dataManager, IVideoRewardsManager* videos) {
    if (videos) {
        _videoRewardsManager = addManager(videos);
        videos->init(core);
        if (dataManager) dataManager->setVideoRewardsManager(videos);
    }
    _serverApi = make<ServerApi>();
    addManager(_serverApi.get());
    allManagersInitialized();
}

event::Signal0* BackendManagers::showVideo(const std::string& placement, const Dynamic& trackingData) {
    if (isDisposed() || !_videoRewardsManager || !_videoRewardsManager->showVideo(placement, trackingData))
        return nullptr;
    return &_videoRewardsManager->getVideoStateChangeSignal();
}

void BackendManagers::dispose_protected() {
    ServerApiCall::endQuestions();
    std::vector<Ref<Object>> managers = std::move(_managers);
    for (const Ref<Object>& manager : managers) manager->dispose();
    _managers.clear();
    _videoRewardsManager = nullptr;
    AbstractGameObject::dispose_protected();
}
