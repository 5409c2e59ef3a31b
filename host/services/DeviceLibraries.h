#pragma once
#include "base/Object.h"
#include <functional>

class IAdMediationSdk;
class IAdQualitySdk;
class IAnalyticsSdk;
class IAttributionSdk;
class IIronSourceWall;
class ITapjoySdk;

/// The libraries of other companies that this device brings. Whoever builds the program puts them here before the host
/// starts. For one that is missing the game finds the twin that does nothing (see `StaticNativeExtension`).
struct DeviceLibraries {
    static DeviceLibraries& get();
    Ref<IAttributionSdk> attribution;
    Ref<IAnalyticsSdk> analytics;
    Ref<IAdMediationSdk> advertising;
    Ref<IIronSourceWall> ironSourceWall;
    Ref<ITapjoySdk> tapjoy;
    Ref<IAdQualitySdk> adQuality;

    /// Whatever goes wrong in a library of others is only a warning: nobody is kept from playing by it. False: it has.
    static bool use(const char* library, const std::function<void()>& call);
};
