#pragma once
#include "client/log/MurroError.h"
#include "game/backend/storage/FFileLoader.h"
#include <deque>
#include <map>
#include <unordered_map>

/// The files shipped with the game. They load in three batches at the start and stay in memory under their ids; some
/// are only known, and load when somebody asks for them.
class EmbeddedData : public Object {
public:
    static EmbeddedData* instance(); // one for the whole process
    using OnBatch = Callback<bool, const std::string&>; // success, and the first error

    // Batches. They fail when a file is missing that the next step of the start needs.
    void loadPreloaderAssets(const OnBatch& complete);
    void loadAssets(const OnBatch& complete);
    void loadTutorialAssets(const OnBatch& complete);

    void addItem(const std::string& path, const std::string& type, const std::string& customId = "",
                 bool addToWaiting = false, bool needed = false);
    void addData(const std::string& resourceId, const Resource& data);
    /// Loads a file that is only known so far. An unknown or broken one gives an empty resource.
    void loadWaitingResource(const std::string& resourceId, const Callback<const Resource&>& onComplete);

    /// The text under an id; an error and "" when there is none.
    std::string getAsString(const std::string& resourceId) const;
    Resource getResource(const std::string& resourceId) const;
    bool hasResource(const std::string& resourceId) const { return _instancesMap.contains(resourceId); }
    bool hasWaitingResource(const std::string& resourceId) const { return _waiting.contains(resourceId); }
    void forget(const std::string& resourceId) { _instancesMap.erase(resourceId); }
    void forgetBitmap(const std::string& resourceId); // it became a texture: its pixels can go

private:
    struct EmbeddedDataId {
        std::string path, type;
        bool needed = false;
    };
    EmbeddedData();
    template<class T, class... A> friend Ref<T> make(A&&...);
    using Files = std::vector<std::pair<std::string, EmbeddedDataId>>;
    void loadBatch(Files& files, const OnBatch& complete);
    void loadNext();
    void loaderComplete(FFileLoader* loader);

    Files _typed, _typedPreloader; // not loaded yet
    Files* _batch = nullptr; // the one that loads now
    std::unordered_map<std::string, EmbeddedDataId> _waiting;
    std::unordered_map<std::string, Resource> _instancesMap;
    std::map<std::string, std::vector<Callback<const Resource&>>> _waitingResourceCompleteCallbacks;
    std::deque<Ref<FFileLoader>> _loadBuffer;
    // of the batch; one that fails goes back there for the next try
    std::map<std::string, EmbeddedDataId> _needed;
    OnBatch _complete;
    std::string _error;
    int _currentlyLoading = 0;
};
