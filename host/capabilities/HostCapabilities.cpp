/*
 * Answers questions about the device from HostDeviceInfo, the screen and the system's network
 * interfaces, mostly afresh at each call. Two identifiers are kept instead: the advertising one,
 * which comes through a callback, and the device id, which ensureDeviceId() has to settle before
 * getDeviceId() can give it. The same answers are gathered into a list of pairs for the server, a
 * URL parameter string and a text to read.
 */
#include "host/capabilities/HostCapabilities.h"
#include "base/Dynamic.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/SystemUtil.h"
#include "client/capabilities/Languages.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/MurroError.h"
#include "host/device/HostDevice.h"
#include "host/device/HostDeviceInfo.h"
#include "host/services/AdvertisingIdentifierManager.h"
#include "host/services/INativeStage.h"
#include <algorithm>
#include <cmath>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/socket.h>

namespace {
const HostDeviceInfo& info() { return HostDeviceInfo::instance(); }
std::string textOf(bool value) { return value ? "true" : "false"; }

// The order is a ranking: findNetwork() takes the greatest, so a local network wins over a mobile
// one.
enum class Network { NONE, MOBILE, LOCAL };

/// As phones and modems name the way to their carrier.
bool isMobile(const std::string& interface) {
    // Only the beginning is compared, because a number usually follows, as in "rmnet0".
    return std::ranges::any_of(std::initializer_list<const char*>{"rmnet", "ccmni", "pdp_ip", "wwan", "ppp"},
                               [&](const char* prefix) { return interface.starts_with(prefix); });
}

/// The best that is up, without the machine's own.
Network findNetwork() {
    ifaddrs* first = nullptr;
    // A failed query counts as a local network, so that it makes the device neither offline nor on
    // mobile data.
    if (getifaddrs(&first)) return Network::LOCAL; // nobody knows
    Network found = Network::NONE;
    // An interface is listed once for each address, which does no harm to a maximum. The address
    // may be null, so it is tested before its family; interfaces that aren't running and the
    // loopback don't count.
    for (ifaddrs* each = first; each; each = each->ifa_next)
        if (each->ifa_addr && (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6) &&
            (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & IFF_LOOPBACK))
            found = std::max(found, isMobile(each->ifa_name) ? Network::MOBILE : Network::LOCAL);
    freeifaddrs(first);
    return found;
}

} // namespace

void HostCapabilities::registerOnce() {
    // Static, so that this reference holds the object for the rest of the run.
    static Ref<HostCapabilities> made;
    if (Capabilities::instance()) return;
    made = make<HostCapabilities>();
    Capabilities::init(made);
}

// Either source is enough to be offline. The interfaces are listed only when the device calls
// itself online.
bool HostCapabilities::isOffline() const { return !info().online || findNetwork() == Network::NONE; }
// With "rmnet0" and "wlan0" both running this is false, since the local one ranks higher.
bool HostCapabilities::isOnMobileData() const { return info().online && findNetwork() == Network::MOBILE; }
std::string HostCapabilities::getDeviceName() const { return info().name; }
std::string HostCapabilities::language() const { return info().language; }
std::string HostCapabilities::languageCode() const { return Languages::getCode(info().language); }
std::string HostCapabilities::getUniqueDeviceId() const { return info().uniqueId; }
std::string HostCapabilities::os() const { return info().os; }
bool HostCapabilities::isAndroid() const { return info().platform == HostDeviceInfo::ANDROID_PHONE; }
bool HostCapabilities::isIOS() const { return info().platform == HostDeviceInfo::IPHONE; }
// There is no platform of its own for it: the name has to appear in the text of the system.
bool HostCapabilities::isIPad() const { return isIOS() && contains(os(), "iPad"); }
int HostCapabilities::graphicsMemory() const { return info().graphicsMemory; }
int HostCapabilities::systemMemory() const { return info().systemMemory; }
const DeviceChips& HostCapabilities::getChips() const { return info().chips; }
double HostCapabilities::screenDPI() const { return HostDevice::screen.dpi; }
double HostCapabilities::screenResolutionX() const { return HostDevice::screen.width; }
double HostCapabilities::screenResolutionY() const { return HostDevice::screen.height; }
std::string HostCapabilities::getUserAgent() const { return os() + "; " + getDeviceModel(); }

double HostCapabilities::getDiagonalDimensionInches() const {
    INativeStage* stage = NativeStageWrapper::instance();
    if (!stage || screenDPI() <= 0) return 0; // an unknown density would make it endless
    // Measures the stage, not the whole screen: 1200 by 1600 at 200 DPI is 6 by 8 inches, so 10.
    return std::hypot(stage->getWidth() / screenDPI(), stage->getHeight() / screenDPI());
}

std::string HostCapabilities::getDeviceModel() const {
    // The model named in the build properties goes first; the general one is used when there are
    // no properties or that entry is empty.
    std::string own = info().buildProperties.empty() ? "" : Dynamic::fromJson(info().buildProperties)["pm"].toText();
    return own.empty() ? info().model : own;
}

std::string HostCapabilities::getDeviceInfoJson() const {
    // "null" is JSON for no value. Turned into an empty text, it makes serverStringMap() leave out
    // "_DI".
    return info().buildProperties == "null" ? "" : info().buildProperties;
}

std::vector<std::pair<std::string, std::string>> HostCapabilities::serverStringMap() const {
    // The Google platform goes to the server as "ANDROID", others by their own name in capitals.
    std::string platform = Config::isPlatform(Config::PLATFORM_GOOGLE) ? "ANDROID" : toUpperCase(Config::PLATFORM);
    std::vector<std::pair<std::string, std::string>> map = {
        {"DEB", textOf(isDebugger())},
        {"L", language()},
        {"LFD", textOf(localFileReadDisable())},
        {"OS", os()},
        {"PT", playerType()},
        {"DP", formatNumber(screenDPI())},
        {"R", formatNumber(screenResolutionX()) + "x" + formatNumber(screenResolutionY())},
        {"V", platform},
        {"_DDI", formatNumber(getDiagonalDimensionInches())}};
    if (std::string json = getDeviceInfoJson(); !json.empty()) {
        Dynamic device = Dynamic::fromJson(json);
        // Both entries are given the same system text before the description is sent.
        device.set("av", os());
        device.set("vr", os());
        // The whole description travels as one JSON text under a single key.
        map.emplace_back("_DI", device.toJson());
    }
    map.emplace_back("system_memory", formatNumber(systemMemory()));
    map.emplace_back("graphics_memory", formatNumber(graphicsMemory()));
    return map;
}

std::string HostCapabilities::serverString() const { return GetUrlUtil::createUrlParamString(serverStringMap()); }

std::string HostCapabilities::staticToString() const {
    std::string text = "[ClientNativeRunTypeInfo ";
    auto line = [&](const char* label, const std::string& value) {
        text += std::string("\n\t\t\t ") + label + ": " + value;
    };
    line("playerType", playerType());
    line("localFileReadDisable", textOf(localFileReadDisable()));
    line("touchscreenAvailable", textOf(touchscreenAvailable()));
    line("version", version());
    line("manufacturer", manufacturer());
    line("os", os());
    line("language", language());
    line("screenDPI", formatNumber(screenDPI()));
    line("screenResolutionX", formatNumber(screenResolutionX()));
    line("screenResolutionY", formatNumber(screenResolutionY()));
    line("isDebugger", textOf(isDebugger()));
    return text + " ]";
}

void HostCapabilities::ensureDeviceId(const Callback<>& callback) {
    // Once an id is known the callback runs before this returns; on iOS it may have to wait for
    // the advertising identifier.
    if (!_deviceId.empty()) return callback();
    if (isIOS()) {
        // The callback is captured by value, since the caller's reference may be gone by the time
        // the answer comes.
        requestAdvertisingIdentifier(bind(this, [this, callback](const std::string& id, bool tracking,
                                                                 const std::string&, const std::string& error) {
            // An identifier that fails the check is replaced by the unique id, and the callback
            // runs in both cases, so the caller isn't left waiting.
            if (SystemUtil::isDeviceIDCorrect(id)) {
                _deviceId = id;
            } else {
                MurroError::warning("HostCapabilities", "Failed to get GameCenterId and IDFA. IDFA error: " + error +
                                                            ", trackingEnabled: " + textOf(tracking) + ", AAID: " + id);
                _deviceId = getUniqueDeviceId();
            }
            callback();
        }));
        return;
    }
    _deviceId = isAndroid() ? info().androidId : getUniqueDeviceId();
    // The last resort is a random number. Later calls return early with it, so it stays the same
    // while this object lives.
    if (_deviceId.empty()) _deviceId = formatNumber(Random::below(2147483647));
    callback();
}

void HostCapabilities::requestAdvertisingIdentifier(const AdvertisingCallback& callback) {
    // Only an identifier that isn't empty counts as known; after an empty answer the next call
    // asks again.
    if (!_advertisingIdentifier.empty())
        return callback(_advertisingIdentifier, _trackingEnabled, _advertisingIdentifierStatus, _error);
    AdvertisingIdentifierManager::GetAdvertisingIdentifier(
        bind(this, [this, callback](const std::string& id, bool tracking, TrackingAuthorizationStatus status,
                                    const std::string& error) {
            // Stored before the callback runs, so that getAdvertisingIdentifier() already answers
            // inside it, and first and later callers get the same fields.
            advertisingIdentifierKnown(id, tracking, status, error);
            callback(_advertisingIdentifier, _trackingEnabled, _advertisingIdentifierStatus, _error);
        }));
}

void HostCapabilities::advertisingIdentifierKnown(const std::string& id, bool tracking,
                                                  TrackingAuthorizationStatus status, const std::string& error) {
    _advertisingIdentifier = id;
    _trackingEnabled = tracking;
    // Kept as a name, because that is the form in which the callback receives it.
    _advertisingIdentifierStatus = AdvertisingIdentifierManager::nameOf(status);
    _error = error;
}
