/*
 * Answers questions about the device from the registered capabilities, the "QV" storage and
 * Config. Capabilities and storage may both be absent early on, so the methods test for null and
 * fall back to an empty text, 0 or a default verdict. Only the verdict on an old device is
 * remembered; the rest is asked anew at each call.
 */
#include "client/SystemUtil.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/IGameFacts.h"
#include "client/capabilities/ICapabilities.h"
#include "client/storage/PersistentStorage.h"
#include <algorithm>

SystemUtil& SystemUtil::instance() {
    static SystemUtil made;
    return made;
}

bool SystemUtil::isWeakDevice(bool p_ignoreForcedWeakDevice) {
    // The forced flag is kept apart from _oldDevice, so a caller that ignores it still gets the
    // device's own verdict.
    if (!p_ignoreForcedWeakDevice && _forcedWeakDevice) return true;
    ICapabilities* device = Capabilities::instance();
    // Decided once, then kept. Without capabilities it stays at -1, which reads as not weak, and
    // the next call tries again.
    if (_oldDevice < 0 && device) {
        std::string model = device->getDeviceModel();
        int memory = device->systemMemory();
        // A memory of 0 says nothing and must not count as little: 1024 is old, 0 and 1025 are
        // not.
        bool old = memory >= 1 && memory <= 1024;
        // Names ending in a comma cover a whole series, so "iPhone7,2" matches; the iPad5 entries
        // name single models, so "iPad5,1" doesn't.
        for (const char* name : {"iPad3,", "iPad4,", "iPhone5,", "iPhone6,", "iPhone7,", "iPad5,4", "iPad5,3"})
            old = old || contains(model, name);
        _oldDevice = old;
    }
    return _oldDevice == 1;
}

bool SystemUtil::isSessionFirst() const {
    IPersistentStorage* settings = PersistentStorage::getByKey("QV");
    // The stored flag has the opposite sense: true means that the first session is over. Without
    // storage, each session counts as the first.
    return !settings || !settings->loadBool("first_session", false);
}

bool SystemUtil::isFakeLoginUsed() const { return !Config::FAKE_PID.empty() || IGameFacts::get().isFakeLogin(); }
std::string SystemUtil::getDevicePlatform() const { return Config::PLATFORM; }
std::string SystemUtil::getDevicePlatformVersion() const {
    return Capabilities::instance() ? Capabilities::instance()->os() : "";
}
std::string SystemUtil::getDeviceInfo() const {
    return Capabilities::instance() ? Capabilities::instance()->getUserAgent() : "";
}
std::string SystemUtil::getDeviceIdForReports() const { return AuthDeviceId::getDeviceId(); }

double SystemUtil::getScreenWidthInches() const {
    ICapabilities* device = Capabilities::instance();
    if (!device || device->screenDPI() <= 0) return 0;
    // Taking the smaller side makes the result the same in both orientations: 1080 by 1920 at 360
    // dots per inch gives 3.
    return std::min(device->screenResolutionX(), device->screenResolutionY()) / device->screenDPI();
}

bool SystemUtil::isDeviceIDCorrect(const std::string& deviceID) {
    if (utf16Length(deviceID) < MIN_DEVICE_ID_LENGTH) return false;
    // Dashes are dropped first, so that an id of zeros in groups, such as "0000-0000", is refused
    // as well.
    std::string digits = replaceAll(deviceID, "-", "");
    if (!digits.empty() && digits.find_first_not_of('0') == std::string::npos) return false;
    std::string lower = toLowerCase(deviceID);
    return !contains(lower, "unavailable") && !contains(lower, "identification");
}

std::string AuthDeviceId::getDeviceId() {
    // Built from the player's id and never from storage; before the login it is just "device_".
    if (Config::isEmulator()) return "device_" + IGameFacts::get().playerId();
    IPersistentStorage* settings = PersistentStorage::getByKey("QV");
    std::string stored = settings ? settings->loadString("device_id", "") : "";
    // A stored id wins if it passes the check; otherwise the device is asked for its own.
    if (SystemUtil::isDeviceIDCorrect(stored)) return stored;
    return Capabilities::instance() ? Capabilities::instance()->getUniqueDeviceId() : "";
}
