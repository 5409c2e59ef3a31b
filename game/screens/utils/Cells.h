#pragma once
#include <string>
#include <vector>

class GUIElement;
class ScreenAssetWrapper;

/// Shows so many cells in a list, and gives them: children made from that prototype, which are kept for the next time.
/// A list whose layout `fits` holds any number.
std::vector<GUIElement*> showCells(GUIElement& list, size_t count, ScreenAssetWrapper& assets,
                                   const std::string& prototype);
