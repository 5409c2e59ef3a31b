#pragma once
#include "base/Callback.h"
#include <string>
#include <utility>
#include <vector>

/// What computes and draws in a device; empty texts and zeros where it doesn't say.
struct DeviceChips {
    std::string processor;
    int processorFrequency = 0; // megahertz
    std::string graphics, graphicsVersion; // the chip, and how it wants to be spoken to
    int shaderLevel = 0, renderTargets = 0, textureSize = 0;
    bool supportsInstancing = false;
    int refreshRate = 0; // frames that the screen shows in a second
};

/// What the game asks of the device it runs on.
class ICapabilities {
public:
    virtual ~ICapabilities() = default;
    virtual bool isDebugger() const = 0;
    virtual std::string networkStatus() const = 0; // "Offline" or "Probably Online"
    virtual bool isOffline() const = 0;
    virtual bool isOnMobileData() const = 0; // no other network is there
    virtual bool canPlayMp3() const = 0;
    virtual bool canPlayOggVorbis() const = 0;
    virtual bool canPlaySounds() const { return canPlayMp3() || canPlayOggVorbis(); }
    virtual std::string language() const = 0; // its English name
    virtual std::string languageCode() const = 0; // two letters; "" for an unknown one
    virtual void ensureDeviceId(const Callback<>& callback) = 0;
    /// The answer: identifier, whether tracking is allowed, the status' name, an error.
    using AdvertisingCallback = Callback<const std::string&, bool, const std::string&, const std::string&>;
    virtual void requestAdvertisingIdentifier(const AdvertisingCallback& callback) = 0;
    virtual std::string getDeviceId() const = 0; // "" until ensureDeviceId has filled it
    virtual std::string getUniqueDeviceId() const = 0;
    virtual std::string getAdvertisingIdentifier() const = 0;
    virtual std::string getDeviceInfoJson() const = 0; // "" when the device tells nothing
    virtual bool localFileReadDisable() const = 0;
    virtual std::string manufacturer() const = 0;
    virtual std::string os() const = 0;
    virtual std::string playerType() const = 0;
    virtual double screenDPI() const = 0; // 0: unknown
    virtual double screenResolutionX() const = 0;
    virtual double screenResolutionY() const = 0;
    virtual std::string serverString() const = 0;
    virtual std::vector<std::pair<std::string, std::string>> serverStringMap() const = 0;
    virtual std::string staticToString() const = 0;
    virtual std::string version() const = 0;
    virtual bool touchscreenAvailable() const = 0;
    virtual bool isAndroid() const = 0;
    virtual bool isIOS() const = 0;
    virtual bool isIPad() const = 0;
    virtual double getDiagonalDimensionInches() const = 0;
    virtual int graphicsMemory() const = 0; // megabytes
    virtual int systemMemory() const = 0;
    virtual const DeviceChips& getChips() const = 0;
    virtual std::string getDeviceModel() const = 0;
    virtual std::string getDeviceName() const = 0; // its owner's for it
    virtual std::string getUserAgent() const = 0; // a description for reports
};

/// Holds the one implementation, which the host registers at the start.
class Capabilities {
public:
    static void init(ICapabilities* capabilities); // throws when one is registered already
    static ICapabilities* instance(); // null before that
    static void reset(); // for tests
};
