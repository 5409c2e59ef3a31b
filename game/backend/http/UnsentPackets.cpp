#include "game/backend/http/UnsentPackets.h"
#include "base/Dynamic.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "game/backend/Session.h"
#include "game/backend/http/SessionEnd.h"
#include <algorithm>

static constexpr const char *KEY = "unsent_packets", *MISSED = "unsent_packets_missed", *LOST = "unsent_packets_lost";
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

/// Null: a hotel's login page isn't an answer of the server.
static Dynamic readAnswer(const std::string& text) {
    std::string error;
    Dynamic reply = Dynamic::fromJson(text.substr(std::min(text.find('{'), text.size())), &error);
    return reply.isObject() ? reply : Dynamic();
}

/// All but the first so many.
static Dynamic behind(const Dynamic& forms, int count) {
    Dynamic rest = Dynamic::array();
    for (int i = count; i < forms.size(); ++i) rest.push(forms[i]);
    return rest;
}

void UnsentPackets::keep(const std::vector<HttpPairs>& forms, bool areMissed) {
    Dynamic all = Dynamic::array();
    for (const HttpPairs& form : forms) {
        Dynamic fields = Dynamic::object();
        for (const auto& [name, value] : form) fields.set(name, value);
        all.push(fields);
    }
    write(all);
    PersistentStorageService::instance().setBool(MISSED, areMissed && !forms.empty());
}

void UnsentPackets::confirmed(int packet) {
    Dynamic forms = read();
    int count = 0;
    while (count < forms.size() && forms[count]["tasks_id"].toInt() <= packet) ++count;
    if (count) write(behind(forms, count));
}

void UnsentPackets::lost() { PersistentStorageService::instance().setBool(LOST, true); }

bool UnsentPackets::takeLost() {
    PersistentStorageService& settings = PersistentStorageService::instance();
    bool isLost = settings.getBool(LOST);
    if (isLost) settings.setBool(LOST, false);
    return isLost;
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
        Dynamic answer = readAnswer(text);
        if (answer.isNull()) return ++_strangeAnswers > RETRIES ? end() : sendNext();
        if (SessionEnd::isMeant(answer["error_code"].toInt()) && PersistentStorageService::instance().getBool(MISSED))
            lost();
        write(behind(read(), 1));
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
