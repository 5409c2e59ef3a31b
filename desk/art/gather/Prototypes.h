#pragma once
#include <string>

/// Fills in what several prototypes have in common. It stands beside them as NAME_part.xml; desk/README.md shows how.
class Prototypes {
public:
    /// The folder's prototypes get their parts; these themselves leave it. Throws with the place when one makes no sense.
    static void fill(const std::string& folder);
};
