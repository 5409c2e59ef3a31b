#pragma once
#include "host/chat/CloudDatabase.h"
#include <map>
#include <set>

/// The chat's database of the desk: all documents in one file, so that what was said is there tomorrow. It takes a moment
/// to answer, as a network does, and knows the user again after a restart.
class ChatCloud : public chat::CloudDatabase {
public:
    explicit ChatCloud(const std::string& folder); // of its file
    /// From now on the documents are those of all who play on this server: "http://127.0.0.1:4000/miner/".
    void share(const std::string& server);
    static std::string getUserId(int playerId) { return "desk_" + std::to_string(playerId); }

    std::string getCurrentUser() const override { return _user; }
    void signInWithCustomToken(const std::string& token, const Written& done) override; // one of the desk's server
    void signOut() override;
    std::string makeId() override;
    void write(const std::string& document, const Dynamic& fields, bool isMerged, const Written& done) override;
    void read(const std::string& document, const Read& done) override;
    void find(const chat::Query& query, const Found& done) override;
    Ref<Object> listen(const std::string& document, const Read& changed) override;
    Ref<Object> listen(const chat::Query& query, const Found& changed) override;

    /// At once, and without a moment of thought: for those who live in here.
    void store(const std::string& document, const Dynamic& fields, bool isMerged = false);
    chat::Document get(const std::string& document) const;
    std::vector<chat::Document> get(const chat::Query& query) const;
    chat::Timestamp now(); // never the same twice
    bool isFollowed(const std::string& collection) const; // somebody listens to it now
    void forgetOld(const std::string& collection, int kept);
    GCallback1<const std::string&> onListened; // somebody follows this collection
    GCallback1<const std::string&> onStored; // a document

protected:
    void onDispose() override;

private:
    struct Listener;
    void listen(const Ref<Listener>& listener);
    bool isLetIn() const { return !_user.empty(); }
    std::string getRefusal() const { return isLetIn() ? "" : "Nobody is signed in"; }
    bool isAllowed(const std::string& document, const Dynamic& fields) const;
    void exchange(); // with the server
    void exchangeAgain();
    void tellSoon(const std::string& document);
    void tellListeners(const std::string& document);
    void saveSoon(); // once, however much has changed by the next frame
    void save();
    std::string takeUnsaved();

    std::string _file, _user;
    std::map<std::string, Dynamic> _documents; // by their whole names
    std::vector<WeakRef<Listener>> _listeners;
    chat::Timestamp _latest;
    std::set<std::string> _changed; // nobody knows yet
    std::set<std::string> _unsaved;
    std::string _server; // "": all is said on this device
    Dynamic _unsent = Dynamic::object();
    bool _mustSave = false;
    int _heard = 0; // the last change that the server told
    std::string _room; // of which
    bool _isWaiting = false; // for the next exchange
};
