/*
 * Keeps one login token in memory and in a file, so a login outlasts the program; an empty token
 * means logged out.
 */
#include "desk/phone/DeskFacebook.h"
#include "base/Text.h"
#include "desk/phone/PhoneDialog.h"
#include "desk/phone/PhoneOwner.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileOutput.h"
#include "engine/tween/GTween.h"

DeskFacebook::DeskFacebook(const std::string& folder) : _file(folder + "/facebook.txt") {
    Ref<GFileInput> file = make<GFileInput>(_file);
    if (file->open()) _token = file->getBytes();
}

void DeskFacebook::initialize(const Callback<>& done) {
    _isInitialized = true;
    // Answers through a delay of 0 instead of calling `done` right here.
    GTween::delay(0, done);
}

/// Like the real one it doesn't even answer before it is initialized.
void DeskFacebook::logIn(const Callback<bool, const std::string&>& done) {
    if (!_isInitialized) return;
    PhoneDialog::ask({.title = "PHN00", .text = "PHN01", .yes = "PHN02"}, bind(this, [this, done](bool isYes) {
                         // The same owner gets the same token at every login. The first value of
                         // the answer below tells of failure, hence `!isYes`.
                         if (isYes) keep("desk-" + sha256Hex(PhoneOwner::of(_file)).substr(0, 24));
                         done(!isYes, isYes ? "logged in" : "cancelled");
                     }));
}

// Derived from the token, so it is gone after logging out.
std::string DeskFacebook::getUserId() const { return _token.empty() ? "" : sha256Hex(_token).substr(0, 12); }

void DeskFacebook::keep(const std::string& token) {
    _token = token;
    Ref<GFileOutput> file = make<GFileOutput>(_file);
    file->writeBytes(token);
    file->flush();
}
