#include "host/storage/HostPreferences.h"
#include "base/Clock.h"
#include "base/Dynamic.h"
#include "base/Lists.h"
#include "engine/GDebug.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileOutput.h"
#include "engine/files/GFileSystem.h"
#include "host/storage/SecretBox.h"
#include <array>
#include <map>
#include <string_view>

namespace {

/// The device's id alone lets a guest in.
constexpr std::array<std::string_view, 6> SECRETS = {"QV__login",       "QV__password",       "QV__ios_jwt_token",
                                                     "QV__ios_user_id", "QV__unsent_packets", "QV__device_id"};
constexpr std::string_view LOCKED = "locked:";

std::map<std::string, std::string> values;
bool loaded = false, changed = false, onItsWay = false;
double nextTry = 0; // after the disk was full

std::string path(const char* name) { return GFileSystem::storageDirectory + "/" + name; }

} // namespace

bool HostPreferences::isSecret(const std::string& key) { return contains(SECRETS, key); }

void HostPreferences::load() {
    if (loaded) return;
    loaded = true;
    Ref<GFileInput> file = make<GFileInput>(path("preferences.json"));
    if (!file->open()) return;
    std::string error;
    Dynamic stored = Dynamic::fromJson(file->getBytes(), &error);
    if (!error.empty()) GDebug::error("The preferences are damaged and begin anew: " + error);
    SecretBox box(path("preferences.key"));
    for (const std::string& key : stored.keys()) {
        std::string value = stored[key].toText();
        if (!value.starts_with(LOCKED)) values[key] = value;
        else if (auto text = box.unlock(value.substr(LOCKED.size()))) values[key] = *text;
        else GDebug::warning("The preference " + key + " can't be read with this account's key");
    }
}

std::optional<std::string> HostPreferences::get(const std::string& key) {
    load();
    auto found = values.find(key);
    if (found == values.end()) return {};
    return found->second;
}

void HostPreferences::set(const std::string& key, const std::string& value) {
    load();
    auto [place, fresh] = values.try_emplace(key, value);
    if (!fresh && place->second == value) return;
    place->second = value;
    changed = true;
}

void HostPreferences::remove(const std::string& key) {
    load();
    changed = values.erase(key) || changed;
}

/// As it is written; null: no key can be kept.
static Ref<GFileOutput> prepareFile() {
    SecretBox box(path("preferences.key"));
    Dynamic stored = Dynamic::object();
    try {
        for (const auto& [key, value] : values) {
            // A text that only looks locked is locked too, so that it reads back as itself.
            bool secret = HostPreferences::isSecret(key) || value.starts_with(LOCKED);
            stored.set(key, secret ? std::string(LOCKED) + box.lock(value) : value);
        }
    } catch (const std::exception& error) {
        GDebug::error(std::string("The preferences were not written: ") + error.what());
        return nullptr;
    }
    Ref<GFileOutput> file = make<GFileOutput>(path("preferences.json"));
    file->writeBytes(stored.toJson());
    if (!Clock::isStepped()) file->setDurable(); // a guest has no other way back to his game
    return file;
}

static void written(bool isWhole) {
    constexpr double PAUSE = 5;
    onItsWay = false;
    if (isWhole) return;
    changed = true;
    nextTry = Clock::sinceStart() + PAUSE;
    GDebug::error("The preferences were not written to " + path("preferences.json"));
}

void HostPreferences::flush() {
    Ref<GFileOutput> file = changed && !onItsWay && Clock::sinceStart() >= nextTry ? prepareFile() : nullptr;
    if (!file) return;
    changed = false;
    onItsWay = true;
    file->flushAsync(bind(&written));
}

void HostPreferences::flushNow() {
    Ref<GFileOutput> file = changed || onItsWay ? prepareFile() : nullptr;
    if (!file) return;
    changed = false;
    written(file->flush());
}

void HostPreferences::reload() {
    values.clear();
    loaded = changed = onItsWay = false;
    nextTry = 0;
}
