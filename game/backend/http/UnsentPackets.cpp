#include "game/backend/http/UnsentPackets.h"
#include "base/Dynamic.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "game/backend/Session.h"
#include <algorithm>

static constexpr const char* KEY = "unsent_packets";
static constexpr double SILENCE = 10; // seconds
static constexpr int RETRIES = 2;

static Ref<UnsentPackets>& current() {
    static auto* one = new Ref<UnsentPackets>;
    return *one;
}

static Dynamic read() {
    std::string text = PersistentStorageService::instance().getString(KEY), error;
    Dynamic forms = text.empty() ? Dynamic::array() : Dynamic::fromJson(text, &error);
    return forms.isArray() ? forms : Dynamic::array();
}

static void write(const Dynamic& forms) {
    PersistentStorageService::instance().setString(KEY, forms.size() ? forms.toJson() : "");
}

/// A hotel's login page isn't an answer of the server.
static bool isServers(const std::string& text) {
    std::string error;
    Dynamic reply = Dynamic::fromJson(text.substr(std::min(text.find('{'), text.size())), &error);
    return error.empty() && reply.isObject();
}

void UnsentPackets::keep(const std::vector<HttpPairs>& forms) {
    Dynamic all = Dynamic::array();
    for (const HttpPairs& form : forms) {
        Dynamic fields = Dynamic::object();
        for (const auto& [name, value] : form) fields.set(name, value);
        all.push(fields);
    }
    write(all);
}

void UnsentPackets::send(const Callback<>& then) {
    if (Ref<UnsentPackets> former = std::exchange(current(), nullptr)) former->dispose();
    if (read().size() == 0) return then();
    current() = make<UnsentPackets>();
    current()->_then = then;
    current()->sendNext();
}

void UnsentPackets::sendNext() {
    Dynamic forms = read();
    if (forms.size() == 0) return end();
    MurroError::info("Sending what was left of the last session");
    _request = make<ExtendedLoaderLogic>(Session::path_server + "synchronize.php?rnd=" + formatNumber(Random::next()) +
                                         "&json");
    for (const std::string& name : forms[0].keys()) _request->addParameter(name, forms[0][name].toText());
    _request->addHeader("BC-PLATFORM", "mobile");
    _request->setSilenceLimit(SILENCE);
    _request->setRetryCount(RETRIES);
    // Whatever the server says, it has heard of it.
    _request->onLoaded().add(bind(this, [this](ExtendedLoaderLogic*, const std::string& text) {
        if (!isServers(text)) return ++_strangeAnswers > RETRIES ? end() : sendNext();
        Dynamic all = read(), rest = Dynamic::array();
        for (int i = 1; i < all.size(); ++i) rest.push(all[i]);
        write(rest);
        sendNext();
    }));
    _request->onFailed().add(bind(this, [this](ExtendedLoaderLogic*, const std::string&) { end(); }));
    _request->request(true);
}

void UnsentPackets::end() {
    Ref<UnsentPackets> self = std::exchange(current(), nullptr);
    Callback<> then = _then;
    dispose();
    then();
}

void UnsentPackets::onDispose() {
    if (_request) _request->dispose();
    Object::onDispose();
}
