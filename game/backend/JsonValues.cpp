#include "game/backend/JsonValues.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"

std::string readText(const Dynamic& value) {
    if (value.isNull()) return "";
    std::string text = value.toText();
    return text == "{}" || text == "null" ? "" : text;
}

int readInt(const Dynamic& value) {
    if (value.isNumber()) return value.toInt();
    std::string text = readText(value);
    return text.empty() ? 0 : ReflectUtil::stringToInt(text);
}

double readNumber(const Dynamic& value) {
    if (value.isNumber()) return value.toDouble();
    std::string text = readText(value);
    return text.empty() ? 0 : ReflectUtil::stringToFloat(text);
}

std::vector<int> readIntList(const Dynamic& commaList) {
    std::vector<int> numbers;
    if (commaList.isArray()) {
        for (const Dynamic& item : commaList.items())
            if (int number = readInt(item)) numbers.push_back(number);
        return numbers;
    }
    for (const std::string& part : split(readText(commaList), ","))
        if (int number = ReflectUtil::stringToIntDef(part, 0)) numbers.push_back(number);
    return numbers;
}

std::vector<Dynamic> readList(const Dynamic& value) {
    if (value.isArray()) return value.items();
    bool isOne =
        value.isObject() || (value.isText() && !value.toText().empty()) || (value.isNumber() && value.toDouble());
    return isOne ? std::vector<Dynamic>{value} : std::vector<Dynamic>();
}
