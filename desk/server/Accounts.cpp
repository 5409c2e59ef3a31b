/*
 * Keeps in one JSON object which player each device, login and receipt leads to, along with
 * passwords, former owners and those who wait for a device. Devices, logins and receipts share the
 * table "players" and are told apart by the prefix of their key. Lookups read the object in
 * memory, and changes end by writing the whole of it through KeptFiles.
 */
#include "desk/server/Accounts.h"
#include "base/Text.h"
#include "desk/server/KeptFiles.h"
#include <algorithm>

static constexpr const char* FILE_NAME = "accounts.json";
static const std::string DEVICE = "device:", RECEIPT = "receipt:", EMAIL = "email:";

static std::string digest(const std::string& email, const std::string& password) {
    return sha256Hex("murro:" + email + ":" + password);
}

/// The list without that player.
static Dynamic without(const Dynamic& list, const std::string& player) {
    Dynamic rest = Dynamic::array();
    for (const Dynamic& other : list.items())
        if (other.toText() != player) rest.push(other);
    return rest;
}

Accounts::Accounts(const KeptFiles& files) : _files(files), _all(files.read(FILE_NAME)) {
    // Content that isn't an object is replaced by an empty one, and tables that are absent are
    // added, so the other methods can index them without asking. Nothing is written until the
    // first change.
    if (!_all.isObject()) _all = Dynamic::object();
    for (const char* part : {"players", "before", "passwords", "declined", "waiting"})
        if (!_all.has(part)) _all.set(part, Dynamic::object());
}

std::string Accounts::find(const std::string& way) const { return _all["players"][way].toText(); }

void Accounts::set(const std::string& way, const std::string& player) {
    // Nobody's means no entry, so an empty id never stays in the table.
    if (player.empty()) _all["players"].remove(way);
    else _all["players"].set(way, player);
    save();
}

void Accounts::save() const { _files.write(FILE_NAME, _all); }

// Devices

std::string Accounts::ofDevice(const std::string& device) const { return find(DEVICE + device); }

void Accounts::play(const std::string& device, const std::string& player, const std::string& waiting) {
    set(DEVICE + device, player);
    Dynamic all = without(without(_all["waiting"][device], player), waiting);
    // The device already has its new player and the shortened list is stored before the check
    // below. So canComeBack no longer counts this device for the one who leaves, and isWaiting
    // doesn't find the entry just taken out.
    _all["waiting"].set(device, all);
    if (!waiting.empty() && !canComeBack(waiting) && !isWaiting(waiting)) all.push(waiting);
    save();
}

void Accounts::logOut(const std::string& device, const std::string& player) {
    // A device that has passed to somebody else meanwhile is left alone.
    if (ofDevice(device) != player) return;
    Dynamic all = _all["waiting"][device];
    // The last in the list goes on. If A and B wait and C logs out, B plays, and A and C wait,
    // provided C has no other way back. With nobody waiting the device becomes nobody's.
    std::string next = all.size() ? all[all.size() - 1].toText() : "";
    _all["declined"].remove(device);
    play(device, next, player);
}

// Logins

std::string Accounts::ofLogin(const std::string& login) const { return find(login); }
std::string Accounts::ofLoginBefore(const std::string& login) const { return _all["before"][login].toText(); }

void Accounts::setLogin(const std::string& login, const std::string& player) {
    // Read before set overwrites it. If A's login goes to B, A is noted as the one before; if it
    // goes back to A, the note is removed. Setting the same owner again changes nothing.
    std::string former = ofLogin(login);
    if (player == ofLoginBefore(login)) _all["before"].remove(login); // he has taken it back
    else if (!former.empty() && former != player) _all["before"].set(login, former);
    set(login, player);
}

void Accounts::decline(const std::string& device, const std::string& other) {
    _all["declined"].set(device, other);
    save();
}

bool Accounts::isDeclined(const std::string& device, const std::string& other) const {
    return _all["declined"][device].toText() == other;
}

bool Accounts::hasPassword(const std::string& email) const { return _all["passwords"].has(email); }

bool Accounts::isRightPassword(const std::string& email, const std::string& password) const {
    return _all["passwords"][email].toText() == digest(email, password);
}

void Accounts::setPassword(const std::string& email, const std::string& password) {
    _all["passwords"].set(email, digest(email, password));
    save();
}

// Receipts

std::string Accounts::ofReceipt(const std::string& token) const { return find(RECEIPT + token); }
void Accounts::setReceipt(const std::string& token, const std::string& player) { set(RECEIPT + token, player); }

// Players

/// A login that was another game's needn't be his: a visitor may have given it to him, and he doesn't know the password.
bool Accounts::canComeBack(const std::string& player) const {
    for (const std::string& way : _all["players"].keys())
        if (!way.starts_with(RECEIPT) && !_all["before"].has(way) && find(way) == player) return true;
    return false;
}

bool Accounts::isWaiting(const std::string& player) const {
    return std::ranges::any_of(_all["waiting"].keys(), [&](const std::string& device) {
        return std::ranges::any_of(_all["waiting"][device].items(),
                                   [&](const Dynamic& one) { return one.toText() == player; });
    });
}

void Accounts::forget(const std::string& player) {
    for (const std::string& way : _all["players"].keys()) {
        // Devices keep his id; logins and receipts go on to the lines below.
        if (find(way) != player || way.starts_with(DEVICE)) continue;
        // A login returns to whoever had it before. A receipt has no such entry, so it becomes
        // nobody's.
        std::string before = ofLoginBefore(way);
        _all["before"].remove(way);
        set(way, before);
        // The password goes once the address is nobody's; a former owner who gets the login back
        // keeps it. Passwords are stored by the bare address, so the prefix is cut off.
        if (before.empty() && way.starts_with(EMAIL)) _all["passwords"].remove(way.substr(EMAIL.size()));
    }
    // Taken off all the lists, so that no later logOut brings him back to a device.
    for (const std::string& device : _all["waiting"].keys())
        _all["waiting"].set(device, without(_all["waiting"][device], player));
    save();
}
