#include "game/session/DeviceReport.h"
#include "base/Numbers.h"
#include "client/Screen.h"
#include "client/capabilities/ICapabilities.h"
#include "client/log/DWHEvents.h"
#include <thread>

void DeviceReport::send(const std::string& definitionVersion, const std::string& language) {
    DWHEvents::sendNewEvent("capabilities", getCapabilities());
    DWHEvents::sendNewEvent("device_info", getDeviceInfo(definitionVersion, language));
}

Dynamic DeviceReport::getCapabilities() {
    const ICapabilities& device = *Capabilities::instance();
    return Dynamic::object({{"device_model", device.getDeviceModel()},
                            {"dpi", roundHalfUp(device.screenDPI())},
                            {"graphics_memory_size", device.graphicsMemory()},
                            {"language", device.languageCode()},
                            {"os", device.os()},
                            {"os_version", device.os()},
                            {"resolution_x", Screen::screenWidth},
                            {"resolution_y", Screen::screenHeight},
                            {"system_memory_size", device.systemMemory()}});
}

Dynamic DeviceReport::getDeviceInfo(const std::string& definitionVersion, const std::string& language) {
    const ICapabilities& device = *Capabilities::instance();
    const DeviceChips& chips = device.getChips();
    Dynamic model = Dynamic::object(
        {{"model", device.getDeviceModel()}, {"operating_system", device.os()}, {"language", language}});
    Dynamic screen =
        Dynamic::object({{"size", formatNumber(Screen::screenWidth) + "x" + formatNumber(Screen::screenHeight)},
                         {"dpi", roundHalfUp(device.screenDPI())},
                         {"refresh_rate", chips.refreshRate}});
    Dynamic cpu = Dynamic::object({{"processor_type", chips.processor},
                                   {"processor_count", int(std::thread::hardware_concurrency())},
                                   {"processor_frequency", chips.processorFrequency},
                                   {"memory_size", device.systemMemory()}});
    Dynamic gpu = Dynamic::object({{"memory_size", device.graphicsMemory()},
                                   {"name", chips.graphics},
                                   {"version", chips.graphicsVersion},
                                   {"shader_level", chips.shaderLevel},
                                   {"render_target_count", chips.renderTargets},
                                   {"max_texture_size", chips.textureSize},
                                   {"supports_instancing", chips.supportsInstancing}});
    const char* network = device.isOffline() ? "none" : device.isOnMobileData() ? "carrier" : "wifi/lan";
    return Dynamic::object({{"device_name", device.getDeviceName()},
                            {"host_version", device.version()},
                            {"definition_version", definitionVersion},
                            {"connection_type", network},
                            {"device", model},
                            {"screen", screen},
                            {"cpu", cpu},
                            {"gpu", gpu}});
}
