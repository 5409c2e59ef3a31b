#include "game/screens/utils/GameHelper.h"
#include "base/Numbers.h"
#include "base/Pattern.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTweenStep.h"
#include "game/backend/records/ItemDef.h"
#include <algorithm>
#include <cmath>

std::string GameHelper::formatNumber(const Dynamic& value, const std::string& separator) {
    std::string digits = value.toText("null"), text;
    size_t length = digits.size(), first = length > 3 ? length % 3 : 0;
    for (size_t i = 0; i < length; ++i) {
        if ((first && i == first) || (i > first && (i - first) % 3 == 0)) text += separator;
        text += digits[i];
    }
    return text;
}

std::string GameHelper::reduceText(const std::string& text, int length) {
    return trim(length < utf16Length(text) ? utf16Substring(text, 0, std::max(0, length - 3)) + "..." : text);
}

std::string GameHelper::wrapText(const std::string& text, int lineLength) {
    constexpr int MARKUP = 24;                     // "<color 0xFFFFFF></color>" takes no room on the line
    std::vector<std::string> paragraphs = split(text, "\n");
    for (std::string& paragraph : paragraphs) {
        int limit = lineLength + MARKUP * int(split(paragraph, "<color").size() - 1), used = 0;
        std::string wrapped, previous;
        for (const std::string& word : split(paragraph, " ")) {
            int length = utf16Length(word);
            if (length + used < limit || previous == "<color") used += length + 1;
            else {
                wrapped += "\n";
                used = length + 1;
            }
            wrapped += word + " ";
            previous = word;
        }
        paragraph = wrapped;
    }
    return trim(join(paragraphs, "\n"));
}

bool GameHelper::isValidEmail(const std::string& email) {
    static const Pattern pattern("([a-z0-9._-]+?)@([a-z0-9.-]+)\\.([a-z]{2,4})");
    return pattern.matches(email);
}

namespace {

/// Reads a formula from left to right, products before sums.
class Formula {
public:
    explicit Formula(const std::string& text) : _text(text) {}
    double sum() {
        double value = product();
        while (at('+') || at('-')) {
            char sign = _text[_index++];
            double next = product();
            value = sign == '+' ? value + next : value - next;
        }
        return value;
    }

private:
    bool at(char c) const { return _index < _text.size() && _text[_index] == c; }
    double product() {
        double value = number();
        while (at('*') || at('/')) {
            char sign = _text[_index++];
            double next = number();
            value = sign == '*' ? value * next : value / next;
        }
        return value;
    }
    double number() {
        if (at('-')) {
            ++_index;
            return -number();
        }
        if (at('(') && ++_depth < 100) {
            ++_index;
            double value = sum();
            if (at(')')) ++_index;
            return value;
        }
        size_t end = std::min(_text.find_first_of("+-*/()", _index), _text.size());
        std::string token = _text.substr(_index, end - _index);
        _index = end;
        return ReflectUtil::stringToFloat(token);
    }
    const std::string& _text;
    size_t _index = 0;
    int _depth = 0;
};

} // namespace

double GameHelper::evaluateMath(const std::string& formula) { return formula.empty() ? 0 : Formula(formula).sum(); }

std::string GameHelper::trimStackMessage(const std::string& msg, int lineLimit) {
    if (msg.empty()) return msg;
    std::string text;
    std::vector<std::string> lines = split(msg, "\n");
    for (size_t i = 0; i < lines.size(); ++i) {
        if (lineLimit > 0 && int(i) >= lineLimit) {
            text += "\n...";
            break;
        }
        text += (text.empty() ? "" : "\n") + lines[i].substr(0, lines[i].find('('));
    }
    std::erase_if(text, [](char c) { return c == '`' || c == '_' || c == '-' || c == '+'; });
    return replaceAll(replaceAll(text, "<", " "), ">", " ");
}

std::string GameHelper::escapeURL(const std::string& url) { return urlEncode(url); }

void GameHelper::mailto(const std::string& email, const std::string& subject, const std::string& body) {
    std::string address = "mailto:" + email + "?subject=" + escapeURL(subject) + "&body=" + escapeURL(body);
    MurroError::info("opening mailto: " + address);
    GetUrlUtil::getUrl(address);
}

static bool isPlain(const Dynamic& value) { return value.isText() || value.isNumber() || value.isBool(); }

Dynamic GameHelper::getFromJSON(const Dynamic& json, const std::string& param, const Dynamic& fallback, bool log) {
    if (!json.has(param)) return fallback;
    Dynamic value = json[param];
    if (!isPlain(value) && isPlain(fallback)) {
        if (log) MurroError::warning("GameHelper.getFromJSON", param + " is object, result is primitive");
        value = fallback;
    }
    return value.isNumber() && fallback.isText() ? Dynamic(value.toText()) : value;
}

Dynamic GameHelper::getArrayFromJSON(const Dynamic& json) {
    if (json.isArray()) return json;
    return json.isNull() ? Dynamic::array() : Dynamic::array({json});
}

std::string GameHelper::getStringFromJSON(const Dynamic& json, const std::string& param) {
    Dynamic value = json[param];
    if (!value.isNumber() && !value.isText()) return "";
    std::string text = value.toText();
    return text == "{}" || text == "null" ? "" : text;
}

int GameHelper::getIntFromJSON(const Dynamic& json, const std::string& param) {
    Dynamic value = json[param];
    if (value.isNumber()) return value.toInt();
    std::string text = value.toText();
    return text.empty() || text == "{}" || text == "null" ? 0 : ReflectUtil::stringToInt(text);
}

double GameHelper::getFloatFromJSON(const Dynamic& json, const std::string& param) {
    Dynamic value = json[param];
    if (value.isNumber()) return value.toDouble();
    std::string text = value.toText();
    return text.empty() || text == "{}" || text == "null" ? 0 : ReflectUtil::stringToFloat(text);
}

void GameHelper::setTextModel(GUIElement* element, const std::string& text) {
    if (!element) return MurroError::warning("GameHelper.setTextModel", "p_element is null");
    element->setModel(text);
}

bool GameHelper::showSmallAssetForDrop(const ItemDef& item) {
    for (const char* type : {"usable", "material", "token", "system", "special_energy_increase", "eventpass_xp"})
        if (item.type == type) return true;
    return false;
}

void GameHelper::disposeTween(GTweenStep* tween, bool complete) {
    if (!tween || tween->isSequenceComplete()) return;
    if (complete) tween->skip();
    tween->clearCallbacks();
    tween->abort();
}
