#include "desk/server/GameServer.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "desk/server/Cashier.h"
#include "desk/server/CdnFolder.h"
#include "desk/server/Leftovers.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerClock.h"
#include "desk/server/Tables.h"
#include "desk/server/TeamWorld.h"
#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <pugixml.hpp>
#include <random>
#include <set>
#include <thread>

namespace {

constexpr int INVALID_SESSION = 3, EXPIRED_SESSION = 4, INVALID_VERSION = 5, FORBIDDEN_CONTENT = 7,
              ACCOUNT_CONFLICT = 8;
constexpr int INVALID_EMAIL = 101, SHORT_PASSWORD = 102, USED_EMAIL = 103, INVALID_INPUT = 104;
constexpr size_t SHORTEST_PASSWORD = 6;
constexpr int DOWNLOAD_SIZE = 12; // megabytes
constexpr const char* QUESTS = "quests_f"; // of the profile

std::string find(const std::map<std::string, std::string>& map, const std::string& name) {
    auto found = map.find(name);
    return found != map.end() ? found->second : "";
}

std::string getDevice(const GameServer::Request& request) {
    std::string device = find(request.form, "token_id");
    return device.size() < 5 ? find(request.form, "device_id") : device;
}

std::string randomKey() {
    static std::random_device device;
    std::string key;
    for (int i = 0; i < 16; ++i) key += char(device());
    return toHex(key);
}

} // namespace

GameServer::GameServer(Options options)
    : _options(std::move(options)), _players(_options.players), _accounts(_players.getFiles()),
      _chat(_options.players) {}

double GameServer::now() const { return std::floor(ServerClock::utcSeconds()); }

std::string GameServer::refusal(int code, const std::string& desc) const {
    return Dynamic::object({{"result", "ERROR"},
                            {"error_code", code},
                            {"error_key", "DESK" + std::to_string(code)},
                            {"desc", desc},
                            {"time", now()}})
        .toJson();
}

/// Who has been deleted was away for long, all others play on another device.
int GameServer::whyNoSession(const std::string& player) const {
    return _players.has(player) || Dynamic(player).toInt() == 0 ? INVALID_SESSION : EXPIRED_SESSION;
}

std::string GameServer::refuseSession(const std::string& player) const {
    return refusal(whyNoSession(player), "Not logged in");
}

// One request

/// What the browser shows when the game sends its player to a page.
static GameServer::Answer showPage(const std::string& name) {
    return {200,
            "<!DOCTYPE html><title>Murro</title><h1>Murro</h1><p>On the desk, this is the page \"" + name + "\".</p>",
            "text/html; charset=utf-8"};
}

GameServer::Answer GameServer::answer(const Request& request) {
    constexpr std::string_view PAGES = "pages/";
    std::string name = request.path.starts_with(PAGES) ? request.path.substr(PAGES.size()) : "";
    if (!name.empty() && std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c); }))
        return showPage(name);
    std::string script = request.path.starts_with("server-api/") ? "server-api" : request.path;
    Planned planned;
    Answer answer;
    {
        std::lock_guard lock(_mutex);
        ++_requestCounts[script];
        planned = take(script);
        if (planned.fault == Fault::SERVER_ERROR) return {500, "", "text/plain"};
        if (planned.fault == Fault::EMPTY_REPLY)
            return {.body = script == "server-api" ? R"({"status":"success","records":[]})" : ""};
        answer.body = planned.fault == Fault::ERROR_CODE ? refusal(planned.value, "as asked for")
                                                         : route(script, request, planned);
        if (answer.body == "404") return {404, "", "text/plain"};
        // What isn't kept isn't confirmed: the game sends it again, and it counts once.
        bool isRepeated = script == "synchronize.php" || script == "payments/" || script == "AJAXhandler.php";
        if (isRepeated && !_players.getFiles().keepsAll()) return {500, "", "text/plain"};
    }
    answer.cut = planned.fault == Fault::CUT_REPLY;
    answer.never = planned.fault == Fault::LOST_REPLY;
    if (planned.fault == Fault::LATE_REPLY) {
        double due = ServerClock::utcSeconds() + planned.value;
        for (int connections = _connections;
             !_stopped && connections == _connections && ServerClock::utcSeconds() < due;)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return answer;
}

std::string GameServer::route(const std::string& script, const Request& request, Planned planned) {
    if (script.starts_with("applogs/")) {
        std::string error;
        Dynamic record = Dynamic::fromJson(request.body, &error);
        _logs.push_back(record["name"].toText() + " " + record["info"].toText());
        return "{}";
    }
    if (script == FILES || script.starts_with(FILE)) return WHOLE; // the listener hands them out
    if (script.starts_with("cdn/")) return "404"; // what there is, the listener has answered
    if (script == "payments/") return payment(request);
    if (script == "chat") return chat(request);
    if (script == "keys") return _options.players.empty() ? "404" : PlayerStore::getKeyFile(_options.players);
    if (find(request.headers, "bc-platform") != "mobile") return refusal(FORBIDDEN_CONTENT, "Only for phones");
    if (script == "server-api") return serverApi(request);
    if (find(request.form, "client_version") != _options.version)
        return refusal(INVALID_VERSION, "The game is out of date");
    if (script == "mobile_index.php") return login(request);
    if (script == "login.php") return developerLogin(request);
    if (script == "generator.php") return profile(request);
    if (script == "synchronize.php") return synchronize(request, planned);
    if (script == "appsflyer.php") {
        if (keepsActions) _actions.push_back({"came_by_" + find(request.form, "type"), request.form});
        return "";
    }
    if (script == "AJAXhandler.php") return confirmPayments(request);
    return "404";
}

void GameServer::stop() { _stopped = true; }

// Purchases for real money

std::string GameServer::payment(const Request& request) {
    std::string error;
    Dynamic message = Dynamic::fromJson(request.body, &error);
    std::string id = message["player_id"].toText();
    if (!_players.has(id))
        return Dynamic::object({{"status", false},
                                {"error", Dynamic::object({{"message", "Unknown player"}, {"code", INVALID_INPUT}})}})
            .toJson();
    std::string owner = id;
    if (std::string token = message["message_type"].toText() == "verify" ? Cashier::readToken(message) : "";
        !token.empty()) {
        owner = findPayer(message, id);
        std::string former = _accounts.ofReceipt(token);
        if (_players.has(former) && former != owner) {
            if (!Cashier::release(_players.get(former), token)) return Cashier::refuseClaimed().toJson();
            _players.save(_players.get(former));
        }
        if (former != owner) _accounts.setReceipt(token, owner);
    }
    Player& player = _players.get(owner);
    std::string reply = Cashier::answer(player, message).toJson();
    if (owner != id) { // nothing here for this game to wait for: the payer finds it in his next profile
        Cashier::confirm(player, 0);
        reply = Cashier::refuseClaimed().toJson();
    }
    _players.save(player);
    return reply;
}

/// Who plays here by now needn't be who has paid: it belongs to him as long as he can come back.
std::string GameServer::findPayer(const Dynamic& message, const std::string& playing) const {
    std::string account = Cashier::readAccount(message);
    for (const auto& [id, player] : _players.getAll())
        if (Cashier::account(id) == account && _accounts.canComeBack(id)) return id;
    return playing;
}

std::string GameServer::confirmPayments(const Request& request) {
    Session* known = session(find(request.form, "ver_key"), find(request.form, "player_id"));
    if (!known) return refuseSession(find(request.form, "player_id"));
    Player& player = _players.get(known->player);
    std::string confirmed = Cashier::confirm(player, Dynamic(find(request.form, "payment_count")).toInt());
    _players.save(player);
    return Dynamic::object({{"result", "OK"}, {"confirmed", confirmed}}).toJson();
}

// Login

/// Who wanted to be deleted is, from his day on. What his devices still send counts no more.
std::string GameServer::findPlayer(const std::string& id) {
    if (!_players.has(id)) return "";
    Player& player = _players.get(id);
    int day = player.profile["deletion"]["delete_at"].toInt();
    if (!day || now() < day) return id;
    _accounts.forget(id);
    std::erase_if(_sessions, [&](const auto& entry) { return entry.second.player == id; });
    _players.forget(id);
    return "";
}

std::string GameServer::login(const Request& request) {
    const auto& form = request.form;
    std::string action = find(form, "action"), device = getDevice(request);
    if (device.size() < 5) return refusal(INVALID_INPUT, "No device id");
    std::string ofDevice = findPlayer(_accounts.ofDevice(device));
    if (ofDevice.empty() && !_accounts.ofDevice(device).empty()) {
        _accounts.play(device, ""); // the next try begins a new game
        return refusal(EXPIRED_SESSION, "Who played here has been deleted on another device");
    }
    if (action == "mobile_guest") {
        if (ofDevice.empty()) { // whoever made room for a deleted one goes on
            _accounts.logOut(device, "");
            ofDevice = findPlayer(_accounts.ofDevice(device));
        }
        Player& player = _players.has(ofDevice) ? _players.get(ofDevice) : _players.create();
        _accounts.play(device, player.id);
        return loginReply(player, request);
    }

    std::string account;
    if (action == "mobile_portal_login") {
        std::string email = toLowerCase(trim(find(form, "email"))), password = find(form, "password");
        size_t at = email.find('@');
        if (at == std::string::npos || at == 0 || email.find('.', at) == std::string::npos)
            return refusal(INVALID_EMAIL, "Not an address");
        if (password.size() < SHORTEST_PASSWORD) return refusal(SHORT_PASSWORD, "Password too short");
        findPlayer(_accounts.ofLogin("email:" + email)); // his password may have gone with him
        if (!_accounts.hasPassword(email)) _accounts.setPassword(email, password);
        else if (!_accounts.isRightPassword(email, password))
            return refusal(USED_EMAIL, "Another password belongs to this address");
        account = "email:" + email;
    } else if (action == "mobile_facebook" && !find(form, "access_token").empty()) {
        account = "facebook:" + sha256Hex(find(form, "access_token"));
    } else if (action == "mobile_apple" && !find(form, "jwt_token").empty()) {
        account = "apple:" + sha256Hex(find(form, "jwt_token"));
    } else {
        return refusal(INVALID_INPUT, "Unknown kind of login");
    }

    // The account belongs to one player, the device may have another, or it was another's: then the person must say which
    // one goes on.
    findPlayer(_accounts.ofLogin(account)); // it may go back with him
    std::string ofAccount = findPlayer(_accounts.ofLogin(account)), chosen = find(form, "prefered_player_id"),
                playing = ofDevice, before = findPlayer(_accounts.ofLoginBefore(account));
    if (!before.empty()) ofDevice = before;
    bool areTwo = _players.has(ofAccount) && _players.has(ofDevice) && ofAccount != ofDevice;
    if (areTwo && chosen != ofAccount && chosen != ofDevice) {
        bool isEither = playing == ofAccount || playing == ofDevice;
        if (!isEither || !_accounts.isDeclined(device, playing == ofAccount ? ofDevice : ofAccount))
            return conflict(_players.get(ofDevice), _players.get(ofAccount));
        return loginReply(_players.get(playing), request);
    }
    std::string id = areTwo ? chosen : _players.has(ofAccount) ? ofAccount : ofDevice;
    Player& player = _players.has(id) ? _players.get(id) : _players.create();
    // no guest any more
    if (ofAccount.empty() && player.id == ofDevice && !player.state.has("link_present"))
        player.state.set("link_present", 1);
    _accounts.setLogin(account, player.id);
    for (const std::string& other : {playing, ofAccount}) _accounts.play(device, player.id, other);
    if (areTwo) _accounts.decline(device, player.id == ofAccount ? ofDevice : ofAccount);
    return loginReply(player, request);
}

std::string GameServer::conflict(const Player& device, const Player& account) const {
    auto describe = [](const Player& player) {
        return Dynamic::object({{"name", player.profile["first_name"].toText("Player")},
                                {"surname", player.profile["last_name"].toText(player.id)},
                                {"level", player.profile["level"].toInt(1)},
                                {"player_id", player.id}});
    };
    return Dynamic::object({{"result", "ERROR"},
                            {"error_code", ACCOUNT_CONFLICT},
                            {"desc", "Two players"},
                            {"time", now()},
                            {"first", describe(device)},
                            {"second", describe(account)}})
        .toJson();
}

std::string GameServer::developerLogin(const Request& request) {
    if (_options.devPass.empty() || find(request.form, "dev_pass") != _options.devPass)
        return refusal(INVALID_INPUT, "Not a developer");
    std::string id = find(request.form, "player_id");
    return _players.has(id) ? loginReply(_players.get(id), request) : refusal(INVALID_INPUT, "No such player");
}

std::string GameServer::loginReply(Player& player, const Request& request) {
    if (_options.content) _options.content->update();
    resumeSession(player); // it goes on until the new one is heard of
    std::string key = randomKey();
    Session& session = _sessions[key];
    session.player = player.id;
    session.salt = randomKey();
    player.profile.set("login_count", player.profile["login_count"].toInt() + 1);
    session.device = getDevice(request);
    std::string lang = player.profile["lang"].toText();
    if (lang.empty()) {
        lang = find(request.form, "game_lang").size() == 2 ? toLowerCase(find(request.form, "game_lang")) : "en";
        player.profile.set("lang", lang);
    }
    TeamWorld::speak(lang);
    keepSession(key, session);
    _players.save(player);
    const std::string& root = _options.address;
    Dynamic reply = Dynamic::object(
        {{"result", "OK"},
         {"time", now()},
         {"player_id", player.id},
         {"xml_hash", session.salt},
         {"verification_key", key},
         {"freshdesk_url", root + "pages/support"},
         {"eula_url", root + "pages/terms"},
         {"privacy_policy_url", root + "pages/privacy"},
         {"wiki_url", root + "pages/wiki"},
         {"other_game_url", root + "pages/tessaly"},
         {"first_name", player.profile["first_name"].toText("Player")},
         {"last_name", player.profile["last_name"].toText(player.id)},
         {"content_version", "1"},
         {"definitions_use_zip", "true"},
         {"force_original_character_select", _offersOldSkins ? "true" : "false"},
         {"show_character_select", _offersSkins && !player.profile.has("murro_skins_active") ? "true" : "false"},
         {"request_log", "0"},
         {"lang", lang},
         {"device_id", session.device},
         {"paired_account_bonus", player.state["link_present"].toInt()}});
    auto say = [&](const char* field, const char* key) {
        if (std::string text = Tables::translate(lang, key); !text.empty())
            reply.set(field, base64Encode(replaceAll(text, "XXX", formatNumber(DOWNLOAD_SIZE))));
    };
    if (_asksPrivacy && player.state["gdpr"].toText() != "agreed") {
        reply.set("gdpr_status", 0);
        say("gdpr_loca_title", "CON01");
        say("gdpr_loca_text_host", "CON02");
        say("gdpr_loca_button_accept", "CON03");
        say("gdpr_loca_button_later", "CON04");
    }
    if (_asksPrivacy || _asksDownload) {
        say("gdpr_loca_eula_text", "CON05");
        say("gdpr_loca_privacy_text", "CON06");
    }
    if (_asksDownload) {
        say("additional_download_acceptance_title_text", "CON07");
        say("additional_download_acceptance_body_text", "CON08");
        say("additional_download_acceptance_reject_button_text", "CON04");
        say("additional_download_acceptance_accept_button_text", "CON09");
        say("additional_download_reject_body_text", "CON10");
        say("additional_download_reject_button_text", "CON11");
        reply.set("additional_download_enabled", 1);
        reply.set("additional_download_accepted", player.state["download"].toText() == "accepted" ? 1 : 0);
        reply.set("additional_download_ios_min_client_version", "1.0.0");
        reply.set("additional_download_size", DOWNLOAD_SIZE);
    }
    return reply.toJson();
}

void GameServer::setProfile(const std::string& field, const std::string& value) {
    std::lock_guard lock(_mutex);
    if (value.empty()) _profile.erase(field); // what is true again
    else _profile[field] = value;
}

void GameServer::changeTable(const std::string& table, const std::string& id, const std::string& column,
                             const std::string& value) {
    std::lock_guard lock(_mutex);
    if (_options.content) _options.content->change(table, id, column, value);
}

void GameServer::addAccount(const std::string& email, const std::string& password, int level) {
    std::lock_guard lock(_mutex);
    Player& player = _players.create();
    player.profile.set("level", level);
    _players.save(player);
    _accounts.setPassword(email, password);
    _accounts.setLogin("email:" + email, player.id);
}

void GameServer::playElsewhere() {
    std::lock_guard lock(_mutex);
    for (const auto& [key, session] : _sessions) _players.get(session.player).state.remove("session");
    _sessions.clear();
}

void GameServer::keepSession(const std::string& key, const Session& session) {
    _players.get(session.player)
        .state.set("session", Dynamic::object({{"key", key},
                                               {"salt", session.salt},
                                               {"device", session.device},
                                               {"packet", session.lastPacket},
                                               {"reply", session.lastReply}}));
}

/// This program may have ended since it began: then it takes up the player's last one.
void GameServer::resumeSession(const Player& player) {
    Dynamic last = player.state["session"];
    std::string key = last["key"].toText();
    if (key.empty() || _sessions.contains(key)) return;
    _sessions.emplace(key, Session{player.id, last["salt"].toText(), last["device"].toText(), last["packet"].toInt(),
                                   last["reply"].toText(), true});
}

GameServer::Session* GameServer::session(const std::string& key, const std::string& player) {
    if (!_sessions.contains(key) && !key.empty()) // not every call names its player
        for (const auto& [id, one] : _players.getAll())
            if (one.state["session"]["key"].toText() == key) resumeSession(one);
    auto found = _sessions.find(key);
    if (found == _sessions.end() || (!player.empty() && found->second.player != player)) return nullptr;
    // A login ends the player's earlier ones with its first request: if its answer gets lost, he goes on as before.
    Session& known = found->second;
    if (!std::exchange(known.isHeard, true))
        std::erase_if(_sessions, [&](const auto& entry) {
            return entry.second.player == known.player && &entry.second != &known;
        });
    if (_players.get(known.player).state["session"]["key"].toText() != key) keepSession(key, known);
    return &known;
}

// Profile

/// A script's player has really done what it says: people remember it, and the next day it is still so. It counts once:
/// what comes round again begins anew.
void GameServer::finishQuests(Player& player) {
    auto said = _profile.find(QUESTS);
    if (said == _profile.end() || player.state["quests_said"].toText() == said->second) return;
    player.state.set("quests_said", said->second);
    Dynamic finished = player.part("quests_finished", true);
    std::set<int> known;
    for (const Dynamic& id : finished.items()) known.insert(id.toInt());
    for (const std::string& text : split(said->second, ","))
        if (int id = Dynamic(text).toInt(); id > 0 && known.insert(id).second) finished.push(id);
}

std::string GameServer::profile(const Request& request) {
    Session* known = session(find(request.form, "verification_key"), find(request.form, "player_id"));
    if (!known) return refuseSession(find(request.form, "player_id"));
    Player& player = _players.get(known->player);
    const std::string& root = _options.address;
    // A device whose files are of another version fetches all of them anew.
    std::string version = std::to_string(_options.content ? _options.content->getVersion() : 1);
    Dynamic changes = Dynamic::object({{"from_version", find(request.form, "cdn_version") == version ? version : "0"},
                                       {"to_version", version},
                                       {"file_changes", Dynamic::array()}});
    Dynamic reply = Dynamic::object({{"result", "OK"},
                                     {"time", now()},
                                     {"camp_set", 1},
                                     {"loc_id", 1},
                                     {"region", 1},
                                     {"payment_count", 0},
                                     {"config_id", 1},
                                     {"revenue", 0},
                                     {"last_payment", 0},
                                     {"last_action", now()},
                                     {"currency", "EUR"},
                                     {"country", "GB"},
                                     {"gender", "none"},
                                     {"cdn_root", root + "cdn/"},
                                     {"payment_endpoint", root + "payments/"},
                                     {"static_root", root + "cdn/"},
                                     {"access", "player"},
                                     {"fake_login", 0},
                                     {"campaign_id", "desk"},
                                     {"crowdin", 1},
                                     {"quests_f", ""},
                                     {"quests_a", Dynamic::array()},
                                     {"tutorial_def_id", 1},
                                     {"server_midnight", std::floor(now() / 86400) * 86400},
                                     {"file_changes", changes.toJson()},
                                     {"skins", "1"}, // the camps that he knows
                                     {"rated", 0},
                                     {"rated_date", 0},
                                     {"override", ""},
                                     {"greenring_version", 0}});
    for (const char* name : {"config_intro_video_log", "config_campswitch_recipe_force", "config_payment_old",
                             "config_stamina_log", "config_disable_strict_flag", "config_pack_server_api",
                             "config_pack_disable_cooldown_log", "unload_pot_recipe_log", "news_popup"})
        reply.set(name, 0);
    finishQuests(player);
    Cashier::deliver(player);
    Leftovers::gather(player);
    Seasons::begin(player);
    ServerFeature::completeProfile(player, reply);
    for (const std::string& key : player.profile.keys()) reply.set(key, player.profile[key]);
    for (const auto& [field, value] : _profile) {
        if (field == QUESTS) continue;
        std::string error;
        reply.set(field,
                  value.starts_with('{') || value.starts_with('[') ? Dynamic::fromJson(value, &error) : Dynamic(value));
    }
    if (!_profile.contains("skins"))
        for (int region = 2; region <= reply["region"].toInt(); ++region)
            reply.set("skins", reply["skins"].toText() + "," + std::to_string(region));
    player.state.set("level_taken", reply["level"].toInt()); // see `features/Goods.cpp`
    return reply.toJson();
}

Dynamic GameServer::getProfile(const std::string& playerId) {
    std::lock_guard lock(_mutex);
    return _players.has(playerId) ? Dynamic::fromJson(_players.get(playerId).profile.toJson()) : Dynamic();
}

// Packets of actions

std::string GameServer::synchronize(const Request& request, Planned planned) {
    const auto& form = request.form;
    Session* known = session(find(form, "verification_key"), find(form, "player_id"));
    if (!known) return refuseSession(find(form, "player_id"));
    std::string xml = find(form, "xml");
    if (find(form, "checksum") != md5Hex(known->salt + xml + _options.checksumKey))
        return refusal(INVALID_SESSION, "Wrong checksum");
    int packet = Dynamic(find(form, "tasks_id")).toInt();
    if (packet == known->lastPacket && packet > 0) // its answer got lost: it counts once
        return Dynamic::fromJson(known->lastReply).set("time", now()).toJson();
    if (packet != known->lastPacket + 1)
        return refusal(INVALID_SESSION,
                       "Packet " + std::to_string(packet) + " after " + std::to_string(known->lastPacket));
    pugi::xml_document document;
    if (!document.load_string(xml.c_str())) return refusal(INVALID_SESSION, "Packet is not XML");

    Player& player = _players.get(known->player);
    Dynamic reply = Dynamic::object({{"result", "OK"}, {"time", now()}, {"tasks_id", packet}});
    // An action and what the player has got for it come together: the packet counts whole or not at all.
    const std::string profile = player.profile.toJson(), state = player.state.toJson();
    const auto ownCommands = player.commands;
    std::vector<ServerTask> done;
    bool isRefused = false;
    int count = 0;
    std::vector<std::pair<int, ServerTask>> tasks;
    for (pugi::xml_node node : document.child("xml").children("task")) {
        ServerTask task;
        for (pugi::xml_node field : node.children()) task.fields[field.name()] = field.child_value();
        task.action = task.text("action");
        tasks.emplace_back(count++, task);
    }
    // What he owns comes last in the packet, and is known first: some actions ask for it.
    std::stable_partition(tasks.begin(), tasks.end(),
                          [](const auto& task) { return task.second.action == "desk_goods"; });
    for (const auto& [number, task] : tasks) {
        Dynamic result = Dynamic::object({{"module", "desk"}, {"action", task.action}, {"result", "OK"}});
        try {
            if (planned.fault == Fault::TASK_ERROR && number == 0) throw Refusal{"as asked for", "DESK0"};
            ServerFeature::apply(player, task, result);
            done.push_back(task);
        } catch (const Refusal& refused) {
            result.set("result", "ERROR").set("desc", refused.desc).set("error_key", refused.errorKey);
            isRefused = true;
        } catch (const TooLate&) {
            result.set("c_code", TooLate::CODE);
        }
        reply.set("task_" + std::to_string(number), result);
    }
    reply.set("tasks_count", count);
    if (isRefused) {
        player.profile = Dynamic::fromJson(profile);
        player.state = Dynamic::fromJson(state);
        player.commands = ownCommands;
    } else {
        if (keepsActions) _actions.insert(_actions.end(), done.begin(), done.end());
        for (const ServerTask& task : done)
            if (task.action == "logout_device") _accounts.logOut(task.text("device_id"), player.id);
    }
    Dynamic ignored = Dynamic::object();
    for (const std::string& action : std::exchange(_ownActions, {}))
        ServerFeature::apply(player, {.action = action, .fields = {}}, ignored);
    if (std::exchange(player.hasNewTeam, false)) reply.set("global", Dynamic::object({{"refresh_team", true}}));
    Dynamic commands = Dynamic::array();
    for (const auto& [name, data] : std::exchange(_commands, {}))
        commands.push(Dynamic::object({{"name", name}, {"data", Dynamic::fromJson(data)}}));
    for (const auto& [name, data] : std::exchange(player.commands, {}))
        if (_forgotten > 0) --_forgotten;
        else commands.push(Dynamic::object({{"name", name}, {"data", data}}));
    if (commands.size()) reply.set("client_commands", commands);
    player.profile.set("last_action", now());
    known->lastPacket = packet;
    known->lastReply = reply.toJson();
    player.part("session").set("packet", packet).set("reply", known->lastReply);
    _players.save(player);
    if (planned.fault != Fault::WRONG_ID) return known->lastReply;
    return reply.set("tasks_id", packet + 1000).set("result", "WRONG").toJson();
}

// What isn't the game's own business

std::string GameServer::chat(const Request& request) {
    Session* known = session(find(request.headers, "x-ver-key"), find(request.headers, "x-player-id"));
    if (!known) return refuseSession(find(request.headers, "x-player-id"));
    return _chat.answer(_players.get(known->player), std::atoi(find(request.query, "heard").c_str()),
                        find(request.query, "room"), request.body);
}

// The JSON API

std::string GameServer::serverApi(const Request& request) {
    Session* known = session(find(request.headers, "x-ver-key"), find(request.headers, "x-player-id"));
    if (!known)
        return Dynamic::object({{"status", "error"},
                                {"error_code", whyNoSession(find(request.headers, "x-player-id"))},
                                {"message", "Not logged in"}})
            .toJson();
    ServerCall call;
    call.query = request.query;
    std::string error;
    if (!request.body.empty()) call.body = Dynamic::fromJson(request.body, &error);
    if (contains(request.path, "/dwh/")) {
        _logs.push_back(request.path.substr(request.path.rfind('/') + 1));
        for (const Dynamic& value : call.body.items()) _logs.back() += " " + value.toText();
    }
    Dynamic reply = Dynamic::object({{"status", "success"}, {"records", Dynamic::array()}});
    Player& player = _players.get(known->player);
    try {
        if (!ServerFeature::answer(player, request.path.substr(sizeof "server-api"), call, reply))
            return Dynamic::object({{"status", "error"},
                                    {"error_code", INVALID_INPUT},
                                    {"message", "Unknown call " + request.path}})
                .toJson();
    } catch (const Refusal& refused) {
        return Dynamic::object({{"status", "error"},
                                {"error_code", Dynamic(refused.errorKey).toInt(INVALID_INPUT)},
                                {"message", refused.desc}})
            .toJson();
    }
    _players.save(player); // also an agreement comes as a GET
    return reply.toJson();
}

// For play-throughs

GameServer::Planned GameServer::take(const std::string& script) {
    std::deque<Planned>& faults = _faults[script];
    if (faults.empty()) return {Fault::NONE, 0};
    Planned planned = faults.front();
    faults.pop_front();
    return planned;
}

void GameServer::fail(const std::string& script, Fault fault, int times, int value) {
    std::lock_guard lock(_mutex);
    if (!times) _faults[script].clear();
    for (int i = 0; i < times; ++i) _faults[script].push_back({fault, value});
}

void GameServer::sendCommand(const std::string& name, const Dynamic& data) {
    std::lock_guard lock(_mutex);
    _commands.emplace_back(name, data.toJson());
}

void GameServer::act(const std::string& action) {
    std::lock_guard lock(_mutex);
    _ownActions.push_back(action);
}

std::vector<ServerTask> GameServer::getActions() const {
    std::lock_guard lock(_mutex);
    return _actions;
}

std::vector<std::string> GameServer::getLogs() const {
    std::lock_guard lock(_mutex);
    return _logs;
}

int GameServer::getRequestCount(const std::string& script) const {
    std::lock_guard lock(_mutex);
    auto found = _requestCounts.find(script);
    return found != _requestCounts.end() ? found->second : 0;
}

void GameServer::clearJournal() {
    std::lock_guard lock(_mutex);
    _actions.clear();
    _logs.clear();
    _requestCounts.clear();
    _faults.clear();
}
