/*
 * Fixed answers are given right here, while those that depend on the device are worked out in the
 * source file. The getters for the device id and the advertising identifier only read fields, so
 * ensureDeviceId() or requestAdvertisingIdentifier() has to finish before they have something to
 * say.
 */
#pragma once
#include "client/capabilities/ICapabilities.h"
#include "host/services/IAtTrackingExtension.h"

/// Answers what the game asks of its device, and describes it to the game server.
class HostCapabilities : public Object, public ICapabilities {
public:
    /// Registers one for the whole run, unless there is one.
    static void registerOnce();

    bool isDebugger() const override { return false; }
    // Only "Probably", because a running interface doesn't prove that a server can be reached.
    std::string networkStatus() const override { return isOffline() ? "Offline" : "Probably Online"; }
    bool isOffline() const override;
    bool isOnMobileData() const override;
    bool canPlayMp3() const override { return false; }
    bool canPlayOggVorbis() const override { return true; }
    std::string language() const override;
    std::string languageCode() const override;
    void ensureDeviceId(const Callback<>& callback) override;
    void requestAdvertisingIdentifier(const AdvertisingCallback& callback) override;
    // Empty until ensureDeviceId() has chosen one; it doesn't start that itself.
    std::string getDeviceId() const override { return _deviceId; }
    // Read straight from the device's information, so unlike getDeviceId() it needs no call before
    // it.
    std::string getUniqueDeviceId() const override;
    std::string getAdvertisingIdentifier() const override { return _advertisingIdentifier; }
    std::string getDeviceInfoJson() const override;
    bool localFileReadDisable() const override { return false; }
    std::string manufacturer() const override { return "n/a"; }
    std::string os() const override;
    std::string playerType() const override { return "n/a"; }
    double screenDPI() const override;
    double screenResolutionX() const override;
    double screenResolutionY() const override;
    std::string serverString() const override;
    std::vector<std::pair<std::string, std::string>> serverStringMap() const override;
    std::string staticToString() const override;
    std::string version() const override { return "n/a"; }
    // Judged by the platform, not by asking the hardware: other platforms answer false.
    bool touchscreenAvailable() const override { return isAndroid() || isIOS(); }
    bool isAndroid() const override;
    bool isIOS() const override;
    bool isIPad() const override;
    double getDiagonalDimensionInches() const override;
    int graphicsMemory() const override;
    int systemMemory() const override;
    const DeviceChips& getChips() const override;
    std::string getDeviceModel() const override;
    std::string getDeviceName() const override;
    std::string getUserAgent() const override;

private:
    // Fills the four advertising fields together, so they belong to one answer.
    void advertisingIdentifierKnown(const std::string& id, bool tracking, TrackingAuthorizationStatus status,
                                    const std::string& error);
    // An empty identifier means not known yet, for the device and for advertising alike.
    std::string _deviceId, _advertisingIdentifier, _advertisingIdentifierStatus, _error;
    bool _trackingEnabled = false;
};
