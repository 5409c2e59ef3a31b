#pragma once
#include <optional>
#include <string>

/// Values by which the server overrides those of the configuration tables for one player.
class IConfigCustomValues {
public:
    virtual ~IConfigCustomValues() = default;
    virtual std::optional<std::string> getConfigCustomValue(const std::string& loader, const std::string& name) = 0;
};
