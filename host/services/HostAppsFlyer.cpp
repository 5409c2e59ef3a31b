#include "host/services/HostAppsFlyer.h"
#include "client/IGameFacts.h"
#include "host/services/DeviceLibraries.h"
#include <stdexcept>
#include <utility>

void HostAppsFlyer::init(Object*) {
    DeviceLibraries::use("HostAppsFlyer", [this] { _sdk->start(IGameFacts::get().playerId()); });
}
void HostAppsFlyer::sendTracking() { throw std::logic_error("Not implemented!"); }
void HostAppsFlyer::sendTrackingWithEvent(const std::string&, const std::string&) { sendTracking(); }

void HostAppsFlyer::Answer::ask(const Callback<const std::string&>& asked) {
    if (data.empty()) callback = asked;
    else asked(data);
}

void HostAppsFlyer::Answer::tell(const std::string& found) {
    data = found;
    std::exchange(callback, {})(found);
}
