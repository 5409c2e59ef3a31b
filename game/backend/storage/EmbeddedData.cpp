#include "game/backend/storage/EmbeddedData.h"
#include "client/SystemUtil.h"
#include "engine/files/GFileSystem.h"
#include "game/backend/storage/ResourceId.h"
#include "game/backend/storage/TutorialResourceId.h"

namespace {
constexpr int SIMULTANEOUS_MAX_LOADS = 10;
}

EmbeddedData* EmbeddedData::instance() {
    static auto* held = new Ref<EmbeddedData>(make<EmbeddedData>());
    return *held;
}

EmbeddedData::EmbeddedData() {
    for (const std::string& path : ResourceId::preloader(SystemUtil::instance().isWeakDevice()))
        _typedPreloader.push_back({path, {path, FFileLoader::typeOf(path), true}});
    // Of these pictures few are seen in a session: they stay packed until somebody shows them.
    for (const std::string& path : ResourceId::catalogue())
        addItem(path, path.ends_with(".png") ? FFileLoader::TYPE_BYTES : FFileLoader::TYPE_STRING, "", false,
                path == ResourceId::SkinsXML);
    for (const std::string& file :
         GFileSystem::getDirectoryListing(GFileSystem::applicationDirectory + "/assets/prefabs"))
        if (file.ends_with(".txt")) addItem("assets/prefabs/" + file, FFileLoader::TYPE_STRING);
}

void EmbeddedData::addItem(const std::string& path, const std::string& type, const std::string& customId,
                           bool addToWaiting, bool needed) {
    const std::string& id = customId.empty() ? path : customId;
    if (addToWaiting) _waiting[id] = {path, type, needed};
    else _typed.push_back({id, {path, type, needed}});
}

void EmbeddedData::addData(const std::string& resourceId, const Resource& data) { _instancesMap[resourceId] = data; }

void EmbeddedData::loadPreloaderAssets(const OnBatch& complete) { loadBatch(_typedPreloader, complete); }
void EmbeddedData::loadAssets(const OnBatch& complete) { loadBatch(_typed, complete); }

void EmbeddedData::loadTutorialAssets(const OnBatch& complete) {
    for (const std::string& name : TutorialResourceId::EMBEDDED_SPINES())
        for (const char* ending : {".atlas", ".png", ".json"})
            if (!hasResource(name + ending))
                addItem(TutorialResourceId::EMBEDDED_SPINES_LOCATION + name + ending, FFileLoader::typeOf(ending),
                        name + ending);
    if (SystemUtil::instance().isSessionFirst()) {
        // Under the ids by which the same files come from the network, so that the first steps need none.
        using T = TutorialResourceId;
        for (const std::string& name : T::EMBEDDED_ALL())
            addItem(T::EMBEDDED_ALL_LOCATION + name + ".png", FFileLoader::TYPE_BYTES,
                    "mobile/graphics/all/" + name + ".png", true);
        for (const std::string& name : T::EMBEDDED_CITIES())
            addItem(T::EMBEDDED_CITIES_LOCATION + name + ".png", FFileLoader::TYPE_BYTES,
                    "mobile/graphics/cities/" + name + ".png", true);
        for (const std::string& name : T::EMBEDDED_OTHER())
            addItem(T::EMBEDDED_OTHER_LOCATION + name + ".png", FFileLoader::TYPE_BYTES,
                    "mobile/graphics/" + name + ".png", true);
        for (const std::string& name : T::EMBEDDED_TUTORIAL_FLOORS())
            addItem(T::EMBEDDED_FLOORS_LOCATION + name + ".json", FFileLoader::TYPE_STRING,
                    "json/floors/" + name + ".json", true);
        for (const std::string& name : T::EMBEDDED_SOUNDS())
            addItem(T::EMBEDDED_SOUNDS_LOCATION + name + ".ogg", FFileLoader::TYPE_BYTES, "", true);
    }
    loadAssets(complete);
}

void EmbeddedData::loadBatch(Files& files, const OnBatch& complete) {
    _complete = complete;
    _batch = &files;
    for (const auto& [id, file] : std::exchange(files, {})) {
        _loadBuffer.push_back(make<FFileLoader>(file.path, file.type, id));
        if (file.needed) _needed[id] = file;
    }
    loadNext();
}

void EmbeddedData::loadNext() {
    int most = SystemUtil::instance().isWeakDevice() ? 1 : SIMULTANEOUS_MAX_LOADS;
    while (!_loadBuffer.empty() && _currentlyLoading < most) {
        ++_currentlyLoading;
        Ref<FFileLoader> loader = _loadBuffer.front();
        _loadBuffer.pop_front();
        loader->load(bind(this, &EmbeddedData::loaderComplete));
    }
    if (_currentlyLoading || !_loadBuffer.empty()) return;
    _needed.clear();
    std::string error = std::exchange(_error, "");
    std::exchange(_complete, {})(error.empty(), error);
}

void EmbeddedData::loaderComplete(FFileLoader* loader) {
    --_currentlyLoading;
    if (loader->success) {
        _instancesMap[loader->getResourceId()] = loader->getResult();
    } else {
        std::string text = "Resource load failed " + loader->getResourceId() + " error: " + loader->error;
        MurroError::warning("EmbeddedData.onLoaderComplete", text, false);
        if (auto needed = _needed.find(loader->getResourceId()); needed != _needed.end()) {
            _batch->push_back(*needed);
            if (_error.empty()) _error = text;
        }
    }
    loadNext();
}

void EmbeddedData::loadWaitingResource(const std::string& resourceId, const Callback<const Resource&>& onComplete) {
    auto known = _waiting.find(resourceId);
    if (known == _waiting.end()) {
        MurroError::warning("EmbeddadData.loadWaitingResource", resourceId + " not in waiting resource!");
        return onComplete({});
    }
    auto& callbacks = _waitingResourceCompleteCallbacks[resourceId];
    callbacks.push_back(onComplete);
    if (callbacks.size() > 1) return; // it is being read already
    make<FFileLoader>(known->second.path, known->second.type, resourceId)->load(bind(this, [this](FFileLoader* loader) {
        Resource result = loader->getResult();
        if (loader->success) _instancesMap[loader->getResourceId()] = result;
        auto waiting = _waitingResourceCompleteCallbacks.extract(loader->getResourceId());
        if (!waiting.empty())
            for (const auto& callback : waiting.mapped()) callback(result);
    }));
}

std::string EmbeddedData::getAsString(const std::string& resourceId) const {
    return getResource(resourceId).getAsString();
}

Resource EmbeddedData::getResource(const std::string& resourceId) const {
    auto found = _instancesMap.find(resourceId);
    if (found != _instancesMap.end()) return found->second;
    MurroError::error("EmbeddedData.getResource", "Key '" + resourceId + "' not exist in map!");
    return {};
}

void EmbeddedData::forgetBitmap(const std::string& resourceId) {
    auto found = _instancesMap.find(resourceId);
    if (found != _instancesMap.end()) found->second.bitmap = nullptr;
}
