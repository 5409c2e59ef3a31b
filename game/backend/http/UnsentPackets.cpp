#include "game/backend/http/UnsentPackets.h"
#include "base/Dynamic.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "client/Config.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "game/backend/Session.h"
#include "game/backend/http/PHP.h"
#include "game/backend/http/SessionEnd.h"
#include <algorithm>

static constexpr const char *KEY = "unsent_packets", *LOST = "unsent_packets_lost_why", *MISSED = "missed",
                            *FAILURES = "resend_count";
// Of the server; then the login tells whether it is away, or can't stand the packet.
static constexpr int MOST_FAILURES = 30;

static Dynamic read() {
    std::string text = PersistentStorageService::instance().getString(KEY), error;
    Dynamic forms = text.empty() ? Dynamic::array() : Dynamic::fromJson(text, &error);
    return forms.isArray() ? forms : Dynamic::array();
}

static void write(const Dynamic& forms) {
    PersistentStorageService::instance().setString(KEY, forms.size() ? forms.toJson() : "");
}

void UnsentPackets::keep(const HttpPairs& form, bool isMissed) {
    Dynamic packet =
        Dynamic::object({{"verification_key", Session::verification_key}, {"player_id", Session::getUid()}});
    for (const auto& [name, value] : form) packet.set(name, value);
    packet.set(MISSED, isMissed);
    Dynamic forms = read(), last = forms[forms.size() - 1];
    if (last["tasks_id"] == packet["tasks_id"] && last["verification_key"] == packet["verification_key"])
        forms.removeAt(forms.size() - 1);
    forms.push(packet);
    write(forms);
}

void UnsentPackets::confirmed(int packet) {
    Dynamic forms = read(), rest = Dynamic::array();
    for (const Dynamic& form : forms.items())
        if (form["verification_key"].toText() != Session::verification_key || form["tasks_id"].toInt() > packet)
            rest.push(form);
    if (rest.size() < forms.size()) write(rest);
}

std::string UnsentPackets::takeLost() {
    PersistentStorageService& settings = PersistentStorageService::instance();
    std::string why = settings.getString(LOST);
    if (!why.empty()) settings.setString(LOST, "");
    return why;
}

bool UnsentPackets::isRead(int errorCode) {
    static constexpr int CLOSED[] = {PHP::CLIENT_APPLICATION_OFFLINE, PHP::CLIENT_INVALID_VERSION,
                                     PHP::CLIENT_INCOMPATIBLE_CONTENT, PHP::CLIENT_TEAMS_SERVER_WARNING};
    return std::ranges::find(CLOSED, errorCode) == std::end(CLOSED);
}

/// Null: a hotel's login page isn't an answer of the server.
static Dynamic readAnswer(const std::string& text) {
    std::string error;
    Dynamic reply = Dynamic::fromJson(text.substr(std::min(text.find('{'), text.size())), &error);
    return reply.isObject() ? reply : Dynamic();
}

bool UnsentPackets::isTaken(const Dynamic& answer) {
    bool isWhole = answer["result"].toText() != "ERROR";
    for (int i = 0; i < answer["tasks_count"].toInt(); ++i)
        isWhole = isWhole && answer["task_" + formatNumber(i)]["result"].toText() == "OK";
    return isWhole;
}

/// The first reason counts: the server refuses also what comes behind.
static void lost(const Dynamic& form, const char* why) {
    PersistentStorageService& settings = PersistentStorageService::instance();
    if (form[MISSED].toBool(true) && settings.getString(LOST).empty()) settings.setString(LOST, why);
}

static void dropFirst() {
    Dynamic forms = read();
    forms.removeAt(0);
    write(forms);
}

/// The server, or who answers in its place, couldn't do anything with the first one. True: it is given up.
static bool countFailure() {
    Dynamic forms = read();
    int failures = forms[0][FAILURES].toInt() + 1;
    forms[0].set(FAILURES, failures);
    write(forms);
    return failures >= MOST_FAILURES;
}

void UnsentPackets::send(const Callback<>& then, const Callback<>& failed) {
    static auto* request = new Ref<ExtendedLoaderLogic>;
    if (Ref<ExtendedLoaderLogic> former = std::exchange(*request, nullptr)) former->dispose();
    Dynamic form = read()[0];
    if (form.isNull()) return then();
    form.set("client_version", Config::VERSION_NUMBER); // it may have been updated since
    MurroError::info("Sending what was left of the last session");
    Ref<ExtendedLoaderLogic> sent = *request = make<ExtendedLoaderLogic>(
        Session::path_server + "synchronize.php?rnd=" + formatNumber(Random::next()) + "&json");
    for (const std::string& name : form.keys())
        if (name != MISSED) sent->addParameter(name, form[name].toText());
    sent->addHeader("BC-PLATFORM", "mobile");
    sent->onLoaded().add(bind(sent, [form, then, failed](ExtendedLoaderLogic*, const std::string& text) {
        Dynamic answer = readAnswer(text);
        int code = answer["error_code"].toInt();
        bool isBusy = code == PHP::CLIENT_TEAMS_SERVER_WARNING;
        if (isBusy || answer.isNull()) return countFailure() ? then() : failed();
        if (!isRead(code)) return then(); // the login is told the same, and says so
        if (SessionEnd::isMeant(code)) lost(form, "LOST01");
        else if (!isTaken(answer)) lost(form, "LOST02");
        dropFirst();
        send(then, failed);
    }));
    sent->onFailed().add(bind(sent, [then, failed](ExtendedLoaderLogic* loader, const std::string&) {
        bool hasAnswer = loader->getStatus() != 0; // else the network is away
        if (hasAnswer && countFailure()) then();
        else failed();
    }));
    sent->request(true);
}

void UnsentPackets::endFormerSessions() {
    Dynamic rest = Dynamic::array();
    for (const Dynamic& form : read().items())
        if (form["verification_key"].toText() == Session::verification_key) rest.push(form);
        else lost(form, "LOST02");
    write(rest);
}
