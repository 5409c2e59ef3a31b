#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include <string>
#include <vector>

class DataManager;
class IBackendCore;
class IVideoRewardsManager;
class ServerApi;

/// A manager that lives with the road to the server.
class IBackendManagerInstance {
public:
    virtual ~IBackendManagerInstance() = default;
};

/// Base of such managers.
class BackendManagerInstance : public AbstractGameObject {};

/// Holds the managers of the server side: rewarded videos and the JSON API. They are made during the game's start and
/// end with it.
class BackendManagers : public AbstractGameObject {
public:
    void init(IBackendCore* core, DataManager* dataManager, IVideoRewardsManager* videos = nullptr);
    IVideoRewardsManager* getVideoRewardsManager() const { return _videoRewardsManager; } // null before init
    ServerApi* getServerApi() const { return _serverApi.get(); }
    template<class T> T* addManager(T* manager) {
        _managers.push_back(ObjectAccess::objectOf(manager));
        return manager;
    }
    void allManagersInitialized() { _onManagersInitialized.dispatch(); }
    event::Signal0& onManagersInitialized() { return _onManagersInitialized; }
    /// Shows a rewarded video. The signal tells when its state changes; null when there is none to show.
    event::Signal0* showVideo(const std::string& placement, const Dynamic& trackingData = {});

protected:
    void dispose_protected() override;

private:
    std::vector<Ref<Object>> _managers;
    IVideoRewardsManager* _videoRewardsManager = nullptr;
    Ref<ServerApi> _serverApi;
    event::Signal0 _onManagersInitialized;
};
