/*
 * Shares one loader per label and limits how many fetch at once. A load starts directly while a
 * slot is free and otherwise waits in a queue common to all loaders. Success, failure and disposal
 * during a load all end in handleResult, which frees the slot, tells the listeners and starts the
 * next in line. _loading covers both waiting and fetching, whereas _loadingStarted means that the
 * loader holds a slot.
 */
#include "game/media/spines/SPINELoader.h"
#include "client/log/MurroError.h"
#include "engine/components/clip/GClip.h"
#include "game/media/assets/DownloadManager.h"
#include <algorithm>
#include <deque>
#include <map>

namespace {
struct Loaders {
    std::map<std::string, Ref<SPINELoader>> byLabel;
    std::deque<WeakRef<SPINELoader>> waiting;
    int loading = 0;
};
Loaders& loaders() {
    static auto* all = new Loaders; // never destroyed: it holds objects
    return *all;
}
} // namespace

SPINELoader::SPINELoader(const std::string& label, const std::string& url) : _label(label) {
    _loader = make<BulkAssetLoader>(label, url, bind(this, &SPINELoader::handleSuccess),
                                    bind(this, &SPINELoader::handleFail));
    if (loaders().byLabel.contains(label))
        MurroError::warning("SPINELoader.constructor already spine in map!", "label:  " + label + " url: " + url);
    // The newer loader takes over the label, so getInstance no longer finds the earlier one.
    loaders().byLabel[label] = this;
}

SPINELoader* SPINELoader::getInstance(const std::string& label, const std::string& url) {
    auto known = loaders().byLabel.find(label);
    // The raw pointer stays valid after the temporary Ref is gone, because the constructor has put
    // the loader into the map, which holds it.
    return known != loaders().byLabel.end() ? known->second.get() : make<SPINELoader>(label, url).get();
}

int SPINELoader::getLoadingCount() { return loaders().loading; }

void SPINELoader::setupFromData(const std::string& atlas, GTexture* texture, const std::string& json) {
    if (!_loader) return;
    // No listener is told, and a later load returns at once.
    _loaded = true;
    _loader->setData(atlas, texture, json);
}

void SPINELoader::load() {
    if (_loading || _loaded) return;
    _failed = _loaded = false;
    _loading = true;
    if (loaders().loading < DownloadManager::getNUM_OF_SIMULTANEOUS_DOWNLOADS()) load_internal();
    else if (std::ranges::none_of(loaders().waiting, [this](auto& other) { return other.get() == this; }))
        loaders().waiting.push_back(this);
}

/// Who asks several times is told once.
void SPINELoader::whenLoaded(const Callback<SPINELoader*>& listener) {
    _onLoaded.remove(nullptr, listener);
    _onLoaded.add(listener, true);
}

void SPINELoader::load_internal() {
    if (!_loader) return;
    // The slot is taken before the load, since files in memory may answer inside it and
    // handleResult must find a slot to give back.
    _loadingStarted = true;
    ++loaders().loading;
    _loader->load();
}

void SPINELoader::handleResult(bool success) {
    Ref<SPINELoader> alive(this);
    // The flags and the count are settled before the listeners run. A loader that a listener
    // starts can therefore take the freed slot ahead of the queue.
    _loaded = success;
    _failed = !success;
    _loading = false;
    if (std::exchange(_loadingStarted, false)) --loaders().loading; // a listener may load it again
    (success ? _onLoaded : _onFailed).dispatch(this);
    _onEnded.dispatch(this);
    loadNext();
}

void SPINELoader::loadNext() {
    // A loader disposed while it waited passes its turn on.
    std::deque<WeakRef<SPINELoader>>& waiting = loaders().waiting;
    while (!waiting.empty() && loaders().loading < DownloadManager::getNUM_OF_SIMULTANEOUS_DOWNLOADS()) {
        SPINELoader* next = waiting.front();
        waiting.pop_front();
        if (!next) continue;
        next->load_internal();
        return;
    }
}

void SPINELoader::dispose_protected() {
    // Disposal during a load counts as a failure: listeners hear of the end, and a slot that was
    // taken goes to the next in line.
    if (_loading) handleFail();
    auto known = loaders().byLabel.find(_label);
    // A later loader may have taken over the label, and its entry must stay.
    if (known != loaders().byLabel.end() && known->second == this) loaders().byLabel.erase(known);
    _loading = _loaded = _failed = _loadingStarted = false;
    if (_loader) {
        // What clips read from these files goes too, as soon as none of them shows it.
        GClip::disposeStaticResources(_loader->getId());
        GClip::disposeStaticResources(_loader->getLabel());
        _loader->dispose();
    }
    _loader = nullptr;
    AbstractGameObject::dispose_protected();
}
