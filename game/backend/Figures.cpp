#include "game/backend/Figures.h"
#include "client/ReflectUtil.h"
#include "game/backend/localization/LanguageFormat.h"
#include <algorithm>

std::string formatThousands(const Dynamic& value, const std::string& separator) {
    if (value.isNumber() && separator == ",") return LanguageFormat::number(value.toDouble(), 2);
    std::string digits = value.toText("null"), text;
    size_t length = digits.size(), first = length > 3 ? length % 3 : 0;
    for (size_t i = 0; i < length; ++i) {
        if ((first && i == first) || (i > first && (i - first) % 3 == 0)) text += separator;
        text += digits[i];
    }
    return text;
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

double evaluateFormula(const std::string& formula) { return formula.empty() ? 0 : Formula(formula).sum(); }
