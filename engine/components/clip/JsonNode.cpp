/*
 * Wraps Dynamic so that a clip's document can be read by key and type, with a fallback for members
 * that aren't there. Only parse can fail; the other reads give a fallback, nothing or an empty
 * list.
 */
#include "engine/components/clip/JsonNode.h"

std::optional<Dynamic> JsonNode::parse(std::string_view text) {
    std::string error;
    Dynamic value = Dynamic::fromJson(text, &error);
    // The error text decides, not the value, so a document that is just null still counts as
    // parsed.
    if (!error.empty()) return std::nullopt;
    return value;
}

std::vector<std::string> JsonNode::fields(const Dynamic& node) { return node.keys(); }

bool JsonNode::hasOwnProperty(const Dynamic& node, std::string_view key) { return node.has(key); }

int JsonNode::getInt(const Dynamic& node, std::string_view key, int fallback) { return node[key].toInt(fallback); }

double JsonNode::getFloat(const Dynamic& node, std::string_view key, double fallback) {
    return node[key].toDouble(fallback);
}

std::optional<std::string> JsonNode::getStr(const Dynamic& node, std::string_view key) {
    Dynamic value = node[key];
    // Absent and null both give nothing, while an empty string comes back as a string.
    if (value.isNull()) return std::nullopt;
    return value.toText();
}

bool JsonNode::getBool(const Dynamic& node, std::string_view key, bool fallback) { return node[key].toBool(fallback); }

std::vector<Dynamic> JsonNode::getNodesArray(const Dynamic& node, std::string_view key) {
    std::vector<Dynamic> nodes;
    for (const Dynamic& element : node[key].items()) nodes.push_back(element);
    return nodes;
}

// Multiplies each element by the scale: [1, 2] with 0.5 gives 0.5 and 1.
std::vector<double> JsonNode::getFloatArray(const Dynamic& node, std::string_view key, double scale) {
    std::vector<double> values;
    for (const Dynamic& element : node[key].items()) values.push_back(element.toDouble() * scale);
    return values;
}
