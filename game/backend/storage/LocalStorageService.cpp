/*
 * Finds a file by its id in the cache folder, among the shipped data or on the network, and keeps
 * what it downloads. `load` chooses the source, and a source that disappoints hands over to the
 * next: shipped data to the cache or the network, the cache to the network. Downloads are shared
 * through `_reqs`, so those who ask for the same id while it is under way listen to one responder.
 * That responder retries by itself, has the bytes judged and written, and then answers all its
 * listeners. `_cache` remembers which ids have a file and has to follow each deletion.
 */
#include "game/backend/storage/LocalStorageService.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/IGameFacts.h"
#include "client/capabilities/ICapabilities.h"
#include "client/log/LogStorage.h"
#include "client/log/Logstash.h"
#include "client/log/MurroError.h"
#include "client/timers/TimeUtils.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileOutput.h"
#include "engine/files/GFileSystem.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/backend/storage/FileLook.h"
#include <algorithm>
#include <cmath>

// Asked anew for each URL, so a root or version set later holds for the downloads that start after
// it.
std::function<std::string()> LocalStorageService::cdnRoot = [] { return std::string(); };
std::function<std::string()> LocalStorageService::cdnVersion = [] { return std::string("0"); };

namespace {
constexpr double TIMEOUT = 30; // seconds; then a record is written, and nothing else happens
constexpr double FIRST_SILENCE = 5, LONGEST_SILENCE = 30; // without a byte; each attempt has more patience
} // namespace

// One download

void RemoteResponder::open() {
    _timeoutTween.stop();
    // -1 means that no pause is running; `hurry` tells a pause from an open connection by it.
    _rto = -1;
    _timeoutTween = GTween::delay(TIMEOUT, bind(this, &RemoteResponder::timeoutOccurred));
    _requestTimeStarted = Clock::sinceStart() * 1000;
    _req = IHttpRequest::createHttpRequest();
    // The limit doubles with each attempt up to the cap: 5, 10, 20, 30 and 30 seconds for `_retry`
    // 0 to 4.
    _req->setSilenceLimit(std::min(LONGEST_SILENCE, FIRST_SILENCE * std::pow(2, _retry)));
    _req->open("GET", url, "bytes", bind(this, &RemoteResponder::complete), bind(this, &RemoteResponder::failed));
}

void RemoteResponder::complete(const std::string& bytes) {
    // An empty answer counts as a failed attempt and is retried, but not as a broken file, so
    // `_wasBroken` stays as it was.
    if (bytes.empty()) {
        MurroError::warning("RemoteResponder.complete",
                            "Load is empty/null. resNull: false resBytesNull: false bytesEmpty: true", false);
        return failed("Load " + url + " empty.");
    }
    _timeoutTween.stop();
    if (std::string fault = FileLook::fault(id, bytes); !fault.empty()) {
        MurroError::warning("RemoteResponder.complete", url + ": " + fault, false);
        // The first broken file sets the flag and is retried like any failure; the second gives up
        // even with attempts left. A failed connection in between doesn't clear the flag.
        return std::exchange(_wasBroken, true) ? giveUp(fault, true) : failed(fault);
    }
    logRequest("request successful");
    LocalStorageService::onArrival().dispatch();
    // The listeners hear of the file after the write has ended, well or badly. Until then the
    // request stays in `_reqs`, and whoever loads the id from the network joins it.
    Resource resource{bytes, nullptr};
    // Without a place to keep it the file still serves those who wait.
    LocalStorageService::assets()->writeBytes(_path, bytes,
                                              bind(this, [this, resource](bool) { onComplete.dispatch(resource); }));
}

void RemoteResponder::failed(const std::string& message) {
    _timeoutTween.stop();
    // `_retry` counts the failed attempts, so the fifth one gives up. Before that the pauses are
    // 2000, 4000, 8000 and 16000 ms, as the count is raised before the delay is worked out.
    if (++_retry >= RETRY_CNT) return giveUp(message);
    int delay = int(std::pow(2, _retry) * 1000);
    MurroError::info("Retrying " + url + " Total tries: " + formatNumber(_retry) + " Delay: " + formatNumber(delay) +
                     " ms");
    _rto = TimeUtils::setTimeout(bind(this, &RemoteResponder::open), delay);
}

void RemoteResponder::giveUp(const std::string& message, bool isBroken) {
    _timeoutTween.stop();
    logRequest(message);
    MurroError::info("Load failed for " + url);
    // This stays last: the first listener takes the request out of `_reqs`, and the map's
    // reference to it goes with that.
    onFailed.dispatch({id, "Cant load:" + url + " " + message, isBroken});
}

void RemoteResponder::timeoutOccurred() { logRequest("request timeouted"); }

/// Somebody asks again: he doesn't wait for the end of a pause, nor for a connection that has fallen silent.
void RemoteResponder::hurry() {
    constexpr double SILENCE = 3; // seconds
    // A silent connection is dropped only if another attempt is left; with `_retry` at 4 the last
    // one runs on to its own end.
    bool isSilent = _req && _req->getSilence() >= SILENCE && _retry + 1 < RETRY_CNT;
    if (_rto == -1 && !isSilent) return;
    // Dropping a connection uses up an attempt. After a pause nothing is added, since `failed` has
    // already counted that one.
    if (_rto == -1) ++_retry;
    stop();
    open();
}

void RemoteResponder::cancel() {
    stop();
    onFailed.dispatch({id, "Cancelled:" + url});
}

// `_rto` keeps its old value here; in `hurry` the `open` that follows sets it back to -1.
void RemoteResponder::stop() {
    _timeoutTween.stop();
    TimeUtils::clearTimeout(_rto);
    if (_req) _req->close();
}

void RemoteResponder::onDispose() {
    // Tween, timer and connection all call back into this object, so they have to end before it
    // does.
    stop();
    Object::onDispose();
}

void RemoteResponder::logRequest(const std::string& message) {
    if (!IGameFacts::get().areRequestsLogged()) return;
    LogRecord record;
    record.name = message;
    // In milliseconds, and for the current attempt alone, because `open` sets the start time
    // again.
    record.duration = Clock::sinceStart() * 1000 - _requestTimeStarted;
    record.retry = _retry;
    record.code = formatNumber(_req ? _req->status() : 0);
    record.key = LogStorage::generateKey();
    record.created = TimeUtils::getLocalTimeText();
    record.url = url;
    record.method = "get";
    record.status = Capabilities::instance() ? Capabilities::instance()->networkStatus() : "Probably Online";
    record.description = "url: " + url + ", method: get, status: " + record.status +
                         ", duration: " + formatNumber(std::floor(record.duration)) +
                         ", retry: " + formatNumber(_retry);
    Logstash::sendRecord(record, true);
}

// The cache

LocalStorageService* LocalStorageService::assets() {
    // Held by a pointer that is never deleted, so no destructor runs for it at the program's end
    // while others may still use it.
    static auto* held = new Ref<LocalStorageService>;
    std::string folder = GFileSystem::storageDirectory + "/assets";
    // A changed storage directory brings a new service with empty records, so ask here each time
    // and don't keep the pointer.
    if (!*held || (*held)->_storage != folder) *held = make<LocalStorageService>(folder);
    return *held;
}

GCallback0& LocalStorageService::onArrival() {
    static auto* signal = new GCallback0;
    return *signal;
}

LocalStorageService::LocalStorageService(std::string storage) : _storage(std::move(storage)) {
    GFileSystem::createDirectory(_storage);
    GFileSystem::excludeFromBackup(_storage);
}

std::string LocalStorageService::resolvePath(const std::string& path) const {
    // Names come from servers and archives: none may leave the folder, or mean the folder itself.
    if (path.empty() || path[0] == '/' || contains(path, "\\") || contains(path, std::string_view("\0", 1))) return "";
    // The added slash also catches a path that ends in "..". This check covers the part after a
    // question mark too, which the loop below leaves out.
    if (contains(path + "/", "/../")) return "";
    for (const std::string& part : split(path.substr(0, path.find('?')), "/"))
        if (part.empty() || part == "." || part == "..") return "";
    // The question mark and what follows stay in the file name, so "localization.csv?hash=3f" and
    // the same file with another hash lie side by side in the cache.
    return _storage + "/" + path;
}

bool LocalStorageService::hasEmbedded(const std::string& id) {
    return EmbeddedData::instance()->hasResource(id) || EmbeddedData::instance()->hasWaitingResource(id);
}

bool LocalStorageService::hasOnLocal(const std::string& id) {
    if (_cache.contains(id)) return true;
    std::string path = resolvePath(id);
    // An id that isn't yet in `_cache` counts as absent while its download runs, so its requesters
    // join that instead of reading a file that may be half written. Absence isn't remembered, and
    // the next call looks at the disk again.
    if (path.empty() || _reqs.contains(id) || !GFileSystem::exists(path)) return false;
    _cache.insert(id);
    return true;
}

bool LocalStorageService::load(const std::string& id, const OnComplete& onComplete, const OnFailed& onFailed,
                               const Source& source) {
    if (id.empty()) {
        MurroError::error("LocalStorageService.load", "id is null!");
        return false;
    }
    // The order is: shipped data if preferred, then the cache, then shipped data after all, then
    // the network. With none of them the answer is false and no callback runs.
    if (source.preferEmbedded && hasEmbedded(id)) loadFromEmbed(id, onComplete, onFailed);
    else if (hasOnLocal(id)) loadFromStorage(id, onComplete, onFailed, source.loadFromRemoteEnabled);
    else if (hasEmbedded(id)) loadFromEmbed(id, onComplete, onFailed);
    else if (source.loadFromRemoteEnabled) loadFromRemote(id, onComplete, onFailed, source.newId);
    else {
        if (source.trackFail)
            MurroError::warning("LocalStorageService.load - not loaded",
                                id + " preferEmbedded " + (source.preferEmbedded ? "true" : "false") +
                                    " loadFromRemoteEnabled false _cacheExists false");
        return false;
    }
    return true;
}

void LocalStorageService::loadFromEmbed(const std::string& id, const OnComplete& onComplete, const OnFailed& onFailed) {
    EmbeddedData* shipped = EmbeddedData::instance();
    // What is already in memory is answered at once, so `onComplete` may run before `load`
    // returns.
    if (shipped->hasResource(id)) return onComplete(shipped->getResource(id));
    shipped->loadWaitingResource(id, bind(this, [this, id, onComplete, onFailed](const Resource& resource) {
                                     // An empty resource means that the shipped copy couldn't be
                                     // had; the cache and the network are tried next.
                                     if (resource.isEmpty()) loadWithoutEmbed(id, onComplete, onFailed);
                                     else onComplete(resource);
                                 }));
}

void LocalStorageService::loadWithoutEmbed(const std::string& id, const OnComplete& onComplete,
                                           const OnFailed& onFailed) {
    bool local = hasOnLocal(id);
    MurroError::info("LocalStorageService.loadWithoutEmbed resource " + id +
                     (local ? " loading from storage" : " loading from remote"));
    if (local) loadFromStorage(id, onComplete, onFailed);
    else loadFromRemote(id, onComplete, onFailed);
}

void LocalStorageService::loadFromStorage(const std::string& id, const OnComplete& onComplete, const OnFailed& onFailed,
                                          bool loadFromRemoteEnabled) {
    Ref<GFileInput> file = make<GFileInput>(resolvePath(id));
    // The callback holds `file`, which keeps it alive until the reading has ended. Its bytes are
    // judged only after a successful read that brought some.
    file->openAsync(bind(this, [this, file, id, onComplete, onFailed, loadFromRemoteEnabled](bool read) {
        std::string fault = !read                        ? "file not exists"
                            : !file->getBytesAvailable() ? "failed empty"
                                                         : FileLook::fault(id, file->getBytes());
        if (fault.empty()) return onComplete({file->getBytes(), nullptr});
        MurroError::warning("loadFromStorage " + fault, "Id: " + id, false);
        // Deleted before anything else is tried, which also takes the id out of `_cache`;
        // otherwise the next `load` would read the same bad file.
        deleteFile(id);
        if (loadFromRemoteEnabled) loadFromRemote(id, onComplete, onFailed);
        else onFailed({id, fault, true});
    }));
}

bool LocalStorageService::refetch(const std::string& id, const OnComplete& onComplete, const OnFailed& onFailed) {
    if (!_reqs.contains(id)) { // somebody else has asked already
        // Done even when the answer will be false, so that the unusable file isn't read again.
        deleteFile(id);
        // `insert` reports false for an id that is already in the set: its second fetch has been
        // used up until `closeDownloads` clears the set.
        if (!_refetched.insert(id).second) return false;
        MurroError::warning("LocalStorageService.refetch", id, false);
    }
    loadFromRemote(id, onComplete, onFailed);
    return true;
}

void LocalStorageService::loadFromRemote(const std::string& id, const OnComplete& onComplete, const OnFailed& onFailed,
                                         const std::string& newId) {
    Ref<RemoteResponder>& request = _reqs[id];
    bool starts = !request;
    if (starts) request = make<RemoteResponder>(id, getAbsoluteCDNRemoteUrl(id), newId.empty() ? id : newId);
    // A reference of its own: if the request ends during `open` or `hurry`, `forget` erases the
    // map's entry, and `request` would then refer to nothing.
    Ref<RemoteResponder> running = request;
    if (starts) { // first, so that the id is free again when the requesters hear of it
        // Captures a plain pointer, since a `Ref` kept in the request's own signals would make the
        // request hold itself alive.
        auto ended = bind(this, [this, request = running.get()] { forget(*request); });
        running->onComplete.addOnce(ended);
        running->onFailed.addOnce(ended);
    }
    running->onComplete.addOnce(bind([onComplete](const Resource& resource) { onComplete(resource); }));
    running->onFailed.addOnce(bind([onFailed](const LoadError& error) { onFailed(error); }));
    // Opened after the listeners are in place, so that even an immediate end reaches them. Whoever
    // joins a running request speeds it up instead, and its `newId` has no effect: the first
    // requester's path stands.
    if (starts) running->open();
    else running->hurry();
}

void LocalStorageService::hurry(const std::string& id) {
    if (auto running = _reqs.find(id); running != _reqs.end()) running->second->hurry();
}

void LocalStorageService::forget(RemoteResponder& request) {
    auto known = _reqs.find(request.id);
    // Compares the object as well as the id: an old request that ends late must not remove a newer
    // one under the same id.
    if (known != _reqs.end() && known->second == &request) _reqs.erase(known);
}

std::string LocalStorageService::getAbsoluteCDNRemoteUrl(const std::string& resourceId) {
    // "quarn.zip" gets "?ver=0" with the default version, and "hash_file.csv?hash=1" gets
    // "&ver=0".
    return cdnRoot() + resourceId + (contains(resourceId, "?") ? "&" : "?") + "ver=" + cdnVersion();
}

void LocalStorageService::writeBytes(const std::string& id, const std::string& bytes, const Callback<bool>& done) {
    std::string path = resolvePath(id);
    if (path.empty()) {
        MurroError::warning("LocalStorageService.writeBytes", "file is null " + id);
        return done(false);
    }
    Ref<GFileOutput> file = make<GFileOutput>(path);
    file->writeBytes(bytes);
    file->flushAsync(bind(this, [this, file, id, path, done](bool written) {
        if (!written) {
            MurroError::warning("LocalStorageService.writeBytes - failed", "Path: " + path, false);
            // The file may now be missing or incomplete, so the next `hasOnLocal` has to look at
            // the disk instead of trusting the record.
            _cache.erase(id);
        }
        done(written);
    }));
    // Keeps the phone's gallery out of the game's pictures.
    if (!GFileSystem::exists(_storage + "/.nomedia")) make<GFileOutput>(_storage + "/.nomedia")->flush();
}

bool LocalStorageService::deleteFile(const std::string& id) {
    std::string path = resolvePath(id);
    _cache.erase(id);
    if (path.empty() || !GFileSystem::exists(path)) return false;
    bool deleted = GFileSystem::isDirectory(path) ? GFileSystem::deleteDirectory(path) : GFileSystem::deleteFile(path);
    // After a folder is gone, the ids below it go too. The slash matters: deleting "mobile"
    // forgets "mobile/a.png" but not "mobile2/a.png".
    if (!deleted) MurroError::warning("LocalStorageService.delete", "failed on file " + id, false);
    else std::erase_if(_cache, [&](const std::string& known) { return known.starts_with(id + "/"); });
    return deleted;
}

void LocalStorageService::deleteContent() {
    // Cleared even if the deletion fails; files that are left are then found again on the disk.
    _cache.clear();
    if (!GFileSystem::deleteDirectory(_storage))
        MurroError::warning("LocalStorageService.deleteContent", "failed: " + _storage, false);
}

void LocalStorageService::closeDownloads() {
    _refetched.clear();
    // The map is emptied before the first `cancel`, because cancelling runs `forget` and the
    // requesters' callbacks, which would otherwise change it during the loop. A download that such
    // a callback starts goes into the new map and isn't cancelled here.
    for (const auto& [id, request] : std::exchange(_reqs, {})) {
        request->cancel();
        request->dispose();
    }
}
