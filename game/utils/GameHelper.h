#pragma once
#include "base/Dynamic.h"
#include <string>
#include <vector>

class GTweenStep;
class GUIElement;
struct ItemDef;

/// Small helpers that nearly every screen and manager calls.
class GameHelper {
public:
    // Numbers and texts
    static std::string formatNumber(const Dynamic& value, const std::string& thousands_separator = ",");   // 1,234,567
    static int sortNumeric(int item1, int item2) { return item1 < item2 ? -1 : item1 > item2; }
    static std::string reduceText(const std::string& text, int length);             // ends in "..." when cut
    static std::string wrapText(const std::string& text, int lineLength);
    static bool isValidEmail(const std::string& email);
    /// A formula of a table: numbers, + - * / and parentheses, without blanks.
    static double evaluateMath(const std::string& formula);
    static std::string trimStackMessage(const std::string& msg, int lineLimit = 0);
    static void mailto(const std::string& email, const std::string& subject, const std::string& body);
    static std::string escapeURL(const std::string& url);

    // Fields of what a server sent
    static Dynamic getFromJSON(const Dynamic& json, const std::string& param, const Dynamic& fallback, bool log = false);
    static Dynamic getArrayFromJSON(const Dynamic& json);                           // a single value in a list of its own
    static std::string getStringFromJSON(const Dynamic& json, const std::string& param);
    static int getIntFromJSON(const Dynamic& json, const std::string& param);
    static double getFloatFromJSON(const Dynamic& json, const std::string& param);

    // Elements and rewards
    static void setTextModel(GUIElement* element, const std::string& text);
    static bool showSmallAssetForDrop(const ItemDef& item);                         // these fly as their small pictures

    static void disposeTween(GTweenStep* tween, bool complete = false);             // skips it to its end, or stops it
};
