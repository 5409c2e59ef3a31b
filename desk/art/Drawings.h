#pragma once
#include <string>

/// What no emoji shows well, drawn from shapes: ore, planks, mushrooms that one can eat.
namespace Drawings {
constexpr int SIZE = 120;
/// Shapes within a square of that size; "" when there is no such drawing. `color` is for those that come in several.
std::string getShapes(const std::string& name, const std::string& color = "");
} // namespace Drawings
