/*
 * Makes the desk act as an Apple device, which a small file in the storage folder decides: if it
 * can be opened, the constructor restores the tracking status from it and switches the platform.
 * `become` writes that file, switches and restarts the game. Both questions to the player go
 * through `PhoneDialog` and answer later.
 */
#include "desk/phone/DeskApple.h"
#include "base/Text.h"
#include "client/Config.h"
#include "desk/phone/DeskNotifications.h"
#include "desk/phone/PhoneDialog.h"
#include "desk/phone/PhoneOwner.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileOutput.h"
#include "game/Core.h"
#include "host/device/HostDeviceInfo.h"
#include <cstdlib>

using Status = TrackingAuthorizationStatus;

// Lets the static `become` reach the one made last; that one must exist by then.
static WeakRef<DeskApple> device;

DeskApple::DeskApple(const std::string& folder) : _file(folder + "/apple.txt") {
    device = this;
    Ref<GFileInput> file = make<GFileInput>(_file);
    // Without a file the status stays NotSupported and nothing is switched.
    if (!file->open()) return;
    _status = Status(std::atoi(file->getBytes().c_str()));
    start();
}

/// The login asks at its beginning what device it is on: it begins anew.
void DeskApple::become() {
    // Kept first, so that the device is still Apple's at the next start; the restart comes last
    // and finds the platform already changed.
    device->keep(Status::NotDetermined);
    device->start();
    Core::instance->restart();
}

void DeskApple::start() {
    Config::PLATFORM = Config::PLATFORM_APPLE;
    HostDeviceInfo::instance().platform = HostDeviceInfo::IPHONE;
    SignInWithApple::install(bind(this, &DeskApple::logIn));
    if (DeskNotifications* reminders = DeskNotifications::instance) reminders->isAllowed = false;
}

void DeskApple::keep(Status status) {
    _status = status;
    Ref<GFileOutput> file = make<GFileOutput>(_file);
    file->writeBytes(std::to_string(int(status)));
    file->flush();
}

void DeskApple::getIdentifier(const Answer& answer) {
    // NotSupported counts as allowed, because devices that have no such question give their
    // identifier freely.
    bool isAllowed = _status == Status::Authorized || _status == Status::NotSupported;
    answer(isAllowed ? "desk-" + sha256Hex(_file).substr(0, 32) : "", isAllowed, _status, "");
}

void DeskApple::ask(const Callback<Status>& answer) {
    PhoneDialog::ask({.title = "PHN04", .text = "PHN05", .yes = "PHN06", .no = "PHN07"},
                     bind(this, [this, answer](bool isYes) {
                         // Written to the file before the answer goes out, so the caller already
                         // finds the new status.
                         keep(isYes ? Status::Authorized : Status::Denied);
                         answer(_status);
                     }));
}

void DeskApple::logIn(const SignInWithApple::Callback& answer) {
    PhoneDialog::ask({.title = "PHN08", .text = "PHN09", .yes = "PHN10"}, bind(this, [this, answer](bool isYes) {
                         // Made from the owner, so the same owner gets the same id each time.
                         std::string id = sha256Hex(PhoneOwner::of(_file)).substr(0, 24);
                         if (isYes) answer({.userInfo = {.userId = id, .idToken = "desk-" + id}, .error = ""});
                         else answer({.userInfo = {}, .error = "cancelled"});
                     }));
}
