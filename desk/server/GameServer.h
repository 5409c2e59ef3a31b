#pragma once
#include "base/Dynamic.h"
#include "desk/server/Accounts.h"
#include "desk/server/ChatLog.h"
#include "desk/server/PlayerStore.h"
#include "desk/server/ServerFeature.h"
#include <atomic>
#include <deque>
#include <map>
#include <mutex>
#include <string>

class CdnFolder;

/// What the server can do wrong on request, so that the game can show how it copes.
enum class Fault {
    NONE,
    LOST_REPLY, // does its work, but nobody hears of it
    LATE_REPLY, // the same, and answers after `value` seconds of the game's time
    CUT_REPLY, // breaks off in the middle
    EMPTY_REPLY,
    SERVER_ERROR, // HTTP status 500, nothing done
    WRONG_ID, // names another packet
    TASK_ERROR, // turns down the first action of a packet
    ERROR_CODE, // refuses with the code `value`, nothing done
};

/// The game server of the desk. It answers the game's scripts and JSON calls, checks keys, versions, checksums and the
/// order of packets as the real one does, and keeps the players. It adds no rule of its own; what features need stands
/// in `features/`. `HttpListener` puts it on the network.
class GameServer {
public:
    struct Options {
        std::string players; // folder of their files; "": they are forgotten
        std::string address; // its own, ending in "/": for the links in its replies
        std::string checksumKey, devPass; // shared with the game
        std::string version = "1.6.2"; // of the game that it serves
        CdnFolder* content = nullptr; // the files beside it
    };
    explicit GameServer(Options options);
    void setAddress(const std::string& address) { _options.address = address; }

    struct Request {
        std::string method, path; // below the server's root
        std::map<std::string, std::string> query, form, headers; // header names in small letters
        std::string body;
    };
    struct Answer {
        int status = 200;
        std::string body, type = "application/json";
        bool cut = false, never = false;
    };
    Answer answer(const Request& request); // any thread
    static constexpr const char* FILES = "cdn/"; // asked for by this name, whichever: they too can go wrong
    static constexpr const char* FILE = "file/"; // and before the name of one
    static constexpr const char* WHOLE = "whole"; // the answer to both when nothing goes wrong
    void stop(); // lets go of those that wait for a late reply
    void hangUp() { ++_connections; } // of those that wait now

    // For play-throughs
    /// From now on every profile says this, whoever plays.
    void setProfile(const std::string& field, const std::string& value);
    /// What the game finds in a table after the next login.
    void changeTable(const std::string& table, const std::string& id, const std::string& column,
                     const std::string& value);
    /// What logins ask of players who have not agreed yet.
    void ask(bool privacy, bool download) { _asksPrivacy = privacy, _asksDownload = download; }
    /// To new players, before they begin; some groups choose from the five of old.
    void offerSkins(bool value, bool old = false) { _offersSkins = value, _offersOldSkins = old; }
    // somebody's from another device
    void addAccount(const std::string& email, const std::string& password, int level);
    /// Whoever plays begins on another device, too: what this one sends counts no more.
    void playElsewhere();
    /// The next so many requests of that script ("synchronize.php") go wrong.
    void fail(const std::string& script, Fault fault, int times = 1, int value = 0);
    void forget(int count) { _forgotten = count; } // to tell what follows from the next actions
    /// Comes with the next packet's reply.
    void sendCommand(const std::string& name, const Dynamic& data);
    void act(const std::string& action); // by itself, to whoever sends the next packet
    bool keepsActions = true; // for scripts that ask; a long game needs much memory for them
    std::vector<ServerTask> getActions() const; // all that were carried out, in their order
    std::vector<std::string> getLogs() const; // "video_ad google_play no_energy start": what was reported
    int getRequestCount(const std::string& script) const;
    Dynamic getProfile(const std::string& playerId); // a copy
    void clearJournal();

private:
    struct Session {
        std::string player, salt, device;
        int lastPacket = 0;
        std::string lastReply; // a packet sent again gets the same answer
        bool isHeard = false; // somebody has its key
    };
    struct Planned {
        Fault fault;
        int value;
    };
    std::string findPlayer(const std::string& id);
    std::string login(const Request& request);
    std::string loginReply(Player& player, const Request& request);
    std::string developerLogin(const Request& request);
    std::string conflict(const Player& device, const Player& account) const;
    void finishQuests(Player& player);
    std::string profile(const Request& request);
    std::string synchronize(const Request& request, Planned planned);
    std::string serverApi(const Request& request);
    std::string chat(const Request& request);
    std::string payment(const Request& request);
    std::string findPayer(const Dynamic& message, const std::string& playing) const;
    std::string confirmPayments(const Request& request);
    void keepSession(const std::string& key, const Session& session);
    void resumeSession(const Player& player);
    Session* session(const std::string& key, const std::string& player);
    std::string refusal(int code, const std::string& desc) const;
    int whyNoSession(const std::string& player) const;
    std::string refuseSession(const std::string& player) const;
    double now() const;
    Planned take(const std::string& script);
    std::string route(const std::string& script, const Request& request, Planned planned);

    Options _options;
    mutable std::mutex _mutex;
    std::map<std::string, std::string> _profile; // what `setProfile` said
    PlayerStore _players;
    Accounts _accounts;
    ChatLog _chat;
    std::map<std::string, Session> _sessions; // by verification key
    std::map<std::string, std::deque<Planned>> _faults;
    std::map<std::string, int> _requestCounts;
    int _forgotten = 0; // commands that are still to be lost
    std::vector<std::pair<std::string, std::string>> _commands; // name, data as JSON
    std::vector<ServerTask> _actions;
    std::vector<std::string> _ownActions; // that nobody asked for
    std::vector<std::string> _logs;
    std::atomic<int> _connections = 0;
    std::atomic<bool> _stopped = false, _asksPrivacy = false, _asksDownload = false, _offersSkins = true,
                      _offersOldSkins = false;
};
