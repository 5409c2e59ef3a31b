#pragma once
#include "engine/geom/GPoint.h"
#include <optional>
#include <string>
#include <vector>

class GCameraController;
class GNode;
class GUIElement;

/// Finds what a player sees by its name or its text, and where it lies on the screen.
class SceneFinder {
public:
    struct Found {
        GUIElement* element = nullptr; // or
        GNode* node = nullptr;
        GPoint middle; // in pixels of the screen
        double width = 0, height = 0;
        bool onScreen = false; // its middle is
    };
    /// The one that lies on top. `what` is a name, a path "a->b", a text in quotes that is shown, or what stands with such
    /// a text: "\"Hammock\"->button".
    static std::optional<Found> find(const std::string& what);
    /// Whatever answers to a touch, by the names of what it is in, and where.
    static std::vector<std::pair<std::string, GPoint>> touchables();
    static std::string textOf(const Found& found); // its own, else the first below it
    /// Every visible element that has a name or a text, a line each.
    static std::string describe();
};
