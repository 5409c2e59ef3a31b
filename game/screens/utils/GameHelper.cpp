#include "game/screens/utils/GameHelper.h"
#include "base/Pattern.h"
#include "base/Text.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/tween/GTweenStep.h"
#include "game/backend/Figures.h"
#include "game/backend/JsonValues.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/ItemType.h"
#include "gui/text/TextColorParser.h"
#include <algorithm>
#include <cmath>

std::string GameHelper::formatNumber(const Dynamic& value, const std::string& separator) {
    return formatThousands(value, separator);
}

std::string GameHelper::reduceText(const std::string& text, int length) {
    return trim(length < utf16Length(text) ? utf16Substring(text, 0, std::max(0, length - 3)) + "..." : text);
}

std::string GameHelper::wrapText(const std::string& text, int lineLength) {
    constexpr int MARKUP = 24; // "<color 0xFFFFFF></color>" takes no room on the line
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

double GameHelper::evaluateMath(const std::string& formula) { return evaluateFormula(formula); }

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
    return readText(json[param]);
}
int GameHelper::getIntFromJSON(const Dynamic& json, const std::string& param) { return readInt(json[param]); }

void GameHelper::setTextModel(GUIElement* element, const std::string& text) {
    if (!element) return MurroError::warning("GameHelper.setTextModel", "p_element is null");
    auto* font = dynamic_cast<GUIFontSkin*>(element->getSkin());
    if (!font || !contains(text, "<color")) {
        if (font && font->getTextFormat()) font->setTextFormat(nullptr); // the former text's
        return element->setModel(text);
    }
    TextColorParserResult parsed = TextColorParser::getColorValues(text);
    auto channel = [](double part) { return uint32_t(std::clamp(part, 0.0, 1.0) * 255); };
    font->setTextFormat(TextColorParser::getTextFormat(parsed.Colors, nullptr,
                                                       0xFF000000 | channel(font->getRed()) << 16 |
                                                           channel(font->getGreen()) << 8 | channel(font->getBlue())));
    element->setModel(parsed.Text);
}

bool GameHelper::showSmallAssetForDrop(const ItemDef& item) {
    for (const std::string& type : {ItemType::USABLE, ItemType::MATERIAL, ItemType::TOKEN, ItemType::SYSTEM,
                                    ItemType::BUILDING, ItemType::ENERGY, ItemType::EVENTPASS_XP})
        if (item.type == type) return true;
    return false;
}

void GameHelper::disposeTween(GTweenStep* tween, bool complete) {
    if (!tween || tween->isSequenceComplete()) return;
    if (complete) tween->skip();
    tween->clearCallbacks();
    tween->abort();
}
