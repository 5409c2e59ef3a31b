#pragma once
#include "client/AbstractGameObject.h"
#include "game/media/spines/BulkAssetLoader.h"
#include <string>

/// Loads a skeleton once for all who show it, and only so many skeletons at a time.
class SPINELoader : public AbstractGameObject {
public:
    SPINELoader(const std::string& label, const std::string& url);
    /// The one of that label, whatever its url, else a new one.
    static SPINELoader* getInstance(const std::string& label, const std::string& url);
    static int getLoadingCount(); // that fetch their files now

    void setupFromData(const std::string& atlas, GTexture* texture, const std::string& json);
    void load(); // after a failure it tries again
    void hurry() { _loader->hurry(); }
    bool isLoading() const { return _loading; }
    bool isLoaded() const { return _loaded; }
    bool isFailed() const { return _failed; }
    event::Signal1<SPINELoader*>& onLoaded() { return _onLoaded; }
    event::Signal1<SPINELoader*>& onFailed() { return _onFailed; }
    event::Signal1<SPINELoader*>& onEnded() { return _onEnded; } // after either
    void whenLoaded(const Callback<SPINELoader*>& listener); // once, whenever that is

    // Empty before the loading and after the disposal
    std::string getLabel() const { return _loader ? _loader->getLabel() : ""; }
    std::string getId() const { return _loader ? _loader->getId() : ""; }
    std::string getAtlasData() const { return _loader ? _loader->getAtlasData() : ""; }
    std::string getJsonData() const { return _loader ? _loader->getJsonData() : ""; }
    GTexture* getTexture() const { return _loader ? _loader->getTexture() : nullptr; }

protected:
    void dispose_protected() override;

private:
    void load_internal();
    void handleSuccess() { handleResult(true); }
    void handleFail() { handleResult(false); }
    void handleResult(bool success);
    static void loadNext();

    std::string _label;
    Ref<BulkAssetLoader> _loader;
    bool _loading = false, _loaded = false, _failed = false, _loadingStarted = false;
    event::Signal1<SPINELoader*> _onLoaded, _onFailed, _onEnded;
};
