#pragma once
#include "base/Dynamic.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Typed reads over a parsed JSON value: a member that is absent or null gives the default.
struct JsonNode {
    static std::optional<Dynamic> parse(std::string_view text); // nothing when it is no JSON
    static std::vector<std::string> fields(const Dynamic& node);
    static bool hasOwnProperty(const Dynamic& node, std::string_view key);
    static Dynamic getDynamic(const Dynamic& node, std::string_view key) { return node[key]; }
    static Dynamic getNode(const Dynamic& node, std::string_view key) { return node[key]; }
    static int getInt(const Dynamic& node, std::string_view key, int fallback = 0);
    static double getFloat(const Dynamic& node, std::string_view key, double fallback = 0);
    static std::optional<std::string> getStr(const Dynamic& node, std::string_view key);
    static bool getBool(const Dynamic& node, std::string_view key, bool fallback = false);
    static std::vector<Dynamic> getNodesArray(const Dynamic& node, std::string_view key);
    static std::vector<double> getFloatArray(const Dynamic& node, std::string_view key, double scale = 1);
};
