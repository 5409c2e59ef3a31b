#pragma once
#include "base/Object.h"
#include <string>

class GNode;

/// A figure's movements side by side, each at a moment of its course; or one movement from its start to its end. How a
/// new figure is looked at.
class FigureWall {
public:
    /// `path` is the figure's document among the shipped files, with its atlas and picture beside it. It fills
    /// width x height. Throws what is wrong with the files.
    static Ref<GNode> build(const std::string& path, const std::string& movement, double width, double height);
};
