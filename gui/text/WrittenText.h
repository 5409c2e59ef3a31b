#pragma once
#include <string>

class GUIElement;

// What players write: names, descriptions, messages. It is shown letter by letter: nothing in it is a key of a text, a
// colour or a line break, and it keeps to its place.

/// In the element's box: in smaller letters when it is long, and cut when it is too long for these. `longest` is the
/// number of letters that a text of its kind may have; 0: any.
void showWritten(GUIElement* element, const std::string& text, int longest = 0);

std::string cleanWritten(const std::string& text, int longest = 0); // one line, without signs that nobody sees
std::string asWritten(const std::string& text); // for an element that measures it by itself
