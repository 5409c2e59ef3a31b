#pragma once
#include <string>

/// Turns the templates of retained screens into what the game reads. They are written in XML, under
/// `desk/shipped/assets/prefabs/`; desk/README.md shows the words.
class Templates {
public:
    /// Each X.xml of the folder becomes X.txt of the other one. Throws with the place when one makes no sense.
    static void convert(const std::string& from, const std::string& to);
};
