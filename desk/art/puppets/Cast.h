#pragma once
#include <string>

/// Draws every figure that the sample world needs, in the places where the game looks for them: `shipped` is the folder
/// of the app's own files ("assets/..."), `content` the one that stands in for the delivery network ("mobile/...").
void drawCast(const std::string& shipped, const std::string& content);
