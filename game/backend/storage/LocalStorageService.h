#pragma once
#include "client/http/HttpRequest.h"
#include "client/signals/BaseSignal.h"
#include "engine/GCallback.h"
#include "engine/tween/GTween.h"
#include "engine/tween/RunningTween.h"
#include "game/backend/storage/Resource.h"
#include <functional>
#include <map>
#include <set>

/// What a requester hears when a file can't be had.
struct LoadError {
    std::string id, message;
    bool isBroken = false; // it came, but isn't what its name says
};

/// One download of a file: up to five attempts, each ended by some seconds without a byte, with growing pauses between
/// them. What comes twice and isn't what its name says ends it at once.
class RemoteResponder : public Object {
public:
    static constexpr int RETRY_CNT = 5;
    RemoteResponder(std::string id, std::string url, std::string path)
        : id(std::move(id)), url(std::move(url)), _path(std::move(path)) {}
    Signal1<const Resource&> onComplete;
    Signal1<const LoadError&> onFailed;
    void open();
    void hurry();
    void cancel(); // whoever waits hears that it has failed
    const std::string id, url;

protected:
    void onDispose() override;

private:
    void complete(const std::string& bytes);
    void failed(const std::string& message);
    void giveUp(const std::string& message, bool isBroken = false);
    void timeoutOccurred();
    void stop(); // nobody is told
    void logRequest(const std::string& message);
    std::string _path;
    Ref<IHttpRequest> _req;
    RunningTween _timeoutTween;
    double _requestTimeStarted = 0;
    int _retry = 0, _rto = -1;
    bool _wasBroken = false;
};

/// Gives any file of the game by its id, from the device's cache, from what is shipped, or from the network; what came
/// from there is kept. Each file is looked at (`FileLook`) when it arrives and when it is read.
///
/// A failure answers everybody who waits, and is forgotten with that: whoever wants the file asks again, and it is
/// fetched again. Nobody has to remember what couldn't be had. Who asks while it is under way may `hurry` it.
class LocalStorageService : public Object {
public:
    static LocalStorageService* assets(); // the one that the whole game uses
    using OnComplete = Callback<const Resource&>;
    using OnFailed = Callback<const LoadError&>;

    struct Source {
        bool loadFromRemoteEnabled = true, preferEmbedded = false, trackFail = true;
        std::string newId = ""; // to keep a download under
    };
    /// False when the file can be had from nowhere; then nobody is called.
    bool load(const std::string& id, const OnComplete& onComplete, const OnFailed& onFailed, const Source& source);
    bool load(const std::string& id, const OnComplete& onComplete, const OnFailed& onFailed) {
        return load(id, onComplete, onFailed, {});
    }
    void loadWithoutEmbed(const std::string& id, const OnComplete& onComplete, const OnFailed& onFailed);
    void loadFromRemote(const std::string& id, const OnComplete& onComplete, const OnFailed& onFailed,
                        const std::string& newId = "");
    /// A file that can't be read or isn't what its name says is forgotten, and fetched anew if that is allowed.
    void loadFromStorage(const std::string& id, const OnComplete& onComplete, const OnFailed& onFailed,
                         bool loadFromRemoteEnabled = true);
    /// What came can't be used: forgets the file and fetches it once more. False the second time in a session, and then
    /// nobody is called: the game goes on without it, and the next start tries again.
    bool refetch(const std::string& id, const OnComplete& onComplete, const OnFailed& onFailed);
    void hurry(const std::string& id);
    bool hasOnLocal(const std::string& id);
    static bool hasEmbedded(const std::string& id);
    static std::string getAbsoluteCDNRemoteUrl(const std::string& resourceId);

    /// The path in the cache folder; "" for an id that would lead out of it.
    std::string resolvePath(const std::string& path) const;
    const std::string& storage() const { return _storage; }
    bool deleteFile(const std::string& id); // a folder with all that is in it
    void deleteContent();
    /// Writes a file into the cache; `done` hears whether it worked.
    void writeBytes(const std::string& id, const std::string& bytes, const Callback<bool>& done = {});
    /// Ends all that are under way. Much of the game outlives a session: whoever waits is told.
    void closeDownloads();

    static GCallback0& onArrival(); // any file has come from the network: it is back

    // Where downloads come from; whoever knows sets these
    static std::function<std::string()> cdnRoot, cdnVersion;

    explicit LocalStorageService(std::string storage);

private:
    void forget(RemoteResponder& request);
    void loadFromEmbed(const std::string& id, const OnComplete& onComplete, const OnFailed& onFailed);
    std::string _storage;
    std::set<std::string> _cache; // ids known to have a file
    std::set<std::string> _refetched; // in this session
    std::map<std::string, Ref<RemoteResponder>> _reqs;
};
