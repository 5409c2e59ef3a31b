/*
 * Looks fields up in dynamic data and converts them to the kind the caller asks for. Each typed
 * getter first goes through find; what it finds is taken as it is, converted, or passed to reject,
 * which logs a warning before the default is returned. Numbers written as text are accepted too,
 * but text that can't be read gives the DEFAULT_STRING_TO_ constants and not the caller's default.
 * Arrays are served by the same calls, with the field's name read as an index.
 */
#include "client/ReflectUtil.h"
#include "base/Class.h"
#include "base/Numbers.h"
#include "client/log/Logger.h"
#include <cmath>
#include <limits>

int ReflectUtil::DEFAULT_STRING_TO_INT_VALUE = -1;
// Not a number never equals anything, itself included, so a caller must test for it with
// std::isnan and not with ==.
const double ReflectUtil::DEFAULT_STRING_TO_FLOAT_VALUE = std::numeric_limits<double>::quiet_NaN();

namespace {
LoggerAdapter& logger() {
    // Made at the first warning and not at program start, so it doesn't depend on the order in
    // which static objects of other sources are built.
    static LoggerAdapter made = Logger::getLogger("ReflectUtil");
    return made;
}
} // namespace

// Defined by exclusion: whatever is not null, a number, a bool or a function passes. Code that
// treats arrays differently has to ask isArray first.
bool ReflectUtil::isObject(const Dynamic& value) {
    return !value.isNull() && !value.isNumber() && !value.isBool() && !value.isFunction();
}

bool ReflectUtil::isInt(const Dynamic& value) {
    if (!value.isNumber()) return false;
    double number = value.toDouble();
    // The range is that of a 32-bit int: -2147483648 passes, 2147483648 doesn't. Not a number
    // fails the first comparison and infinity the second, so whatever passes can be cast to int.
    return number == std::floor(number) && std::abs(number) <= 2147483648.0 && number != 2147483648.0;
}

std::string ReflectUtil::intToString(int value) { return formatNumber(value); }
std::string ReflectUtil::floatToString(double value) { return formatNumber(value); }

int ReflectUtil::stringToIntDef(std::string_view text, int defaultValue) {
    if (auto whole = parseInt(text)) return *whole;
    std::optional<double> number = parseNumber(text); // "12.0" and "1e3" are whole numbers too
    // The isInt check comes before the cast, because casting a double outside int's range is
    // undefined. "1.5" and "1e10" both give defaultValue.
    return number && isInt(*number) ? int(*number) : defaultValue;
}

double ReflectUtil::stringToFloatDef(std::string_view text, double defaultValue) {
    return parseNumber(text).value_or(defaultValue);
}

bool ReflectUtil::hasField(const Dynamic& d, const std::string& name) {
    // In an array of three, "2" is there and "3" is not; an empty array has no fields.
    return d.isArray() ? d.size() > 0 && stringToInt(name) < d.size() : d.has(name);
}

Dynamic ReflectUtil::getField(const Dynamic& d, const std::string& name) {
    return d.isArray() ? d[stringToInt(name)] : d[name];
}

std::vector<std::string> ReflectUtil::getFields(const Dynamic& o) {
    std::vector<std::string> fields;
    // The order of the tests matters: isObject accepts arrays too, so they are handled first and
    // give their indices, "0", "1" and "2" for three elements. An Object gives the property names
    // of its class. Null gives an empty list without a warning.
    if (o.isArray())
        for (int i = 0; i < o.size(); ++i) fields.push_back(formatNumber(i));
    else if (Object* object = o.to<Object>()) fields = Class::of(*object).propertyNames();
    else if (isObject(o)) fields = o.keys();
    else if (!o.isNull()) logger().warn("Given value is not an object!");
    return fields;
}

bool ReflectUtil::find(const Dynamic& o, const std::string& field, bool mandatory, Dynamic& value) {
    if (hasField(o, field)) {
        // The value is written only when the field is there; on false the caller's variable stays
        // as it was.
        value = getField(o, field);
        return true;
    }
    if (mandatory) logger().warn("Mandatory field \"" + field + "\" is not defined!");
    return false;
}

void ReflectUtil::reject(const std::string& field, const char* kind) {
    logger().warn("Field \"" + field + "\" does not contains valid " + kind + " value!");
}

int ReflectUtil::getIntField(const Dynamic& o, const std::string& field, bool mandatory, int defaultValue) {
    Dynamic value;
    if (!find(o, field, mandatory, value)) return defaultValue;
    if (value.isNumber()) return truncToInt(value.toDouble());
    // The caller's defaultValue plays no part here: text that is no whole number in int's range
    // gives DEFAULT_STRING_TO_INT_VALUE, without a warning.
    if (value.isText()) return stringToInt(value.toText());
    // Null and bools end up here too. The warning comes even for a field that isn't mandatory,
    // since that flag only concerns missing ones.
    reject(field, "int");
    return defaultValue;
}

double ReflectUtil::getFloatField(const Dynamic& o, const std::string& field, bool mandatory, double defaultValue) {
    Dynamic value;
    if (!find(o, field, mandatory, value)) return defaultValue;
    if (value.isNumber()) return value.toDouble();
    // Unreadable text gives not a number, even when the caller passed another default.
    if (value.isText()) return stringToFloat(value.toText());
    reject(field, "float");
    return defaultValue;
}

std::optional<std::string> ReflectUtil::getStringField(const Dynamic& o, const std::string& field, bool mandatory,
                                                       std::optional<std::string> defaultValue) {
    Dynamic value;
    if (!find(o, field, mandatory, value)) return defaultValue;
    if (value.isNull()) return std::nullopt;
    if (value.isText() || value.isNumber()) return value.toText();
    reject(field, "string");
    return defaultValue;
}

bool ReflectUtil::getBoolField(const Dynamic& o, const std::string& field, bool mandatory, bool defaultValue) {
    Dynamic value;
    if (!find(o, field, mandatory, value)) return defaultValue;
    if (value.isBool()) return value.toBool();
    // Only 1 is true; 0, 2 and -1 are false. A number with a fraction, such as 0.5, is no int and
    // no text, so it is rejected and gives the default.
    if (isInt(value)) return value.toDouble() == 1;
    // The comparison is exact: "TRUE" or "yes" is false, without a warning.
    if (value.isText()) return value.toText() == "1" || value.toText() == "true";
    reject(field, "bool");
    return defaultValue;
}

Dynamic ReflectUtil::getObjectField(const Dynamic& o, const std::string& field, bool mandatory,
                                    const Dynamic& defaultValue) {
    Dynamic value;
    if (!find(o, field, mandatory, value)) return defaultValue;
    // A null that is present is passed on as it is, so the result can be null even if a default
    // was given.
    if (value.isNull() || isObject(value)) return value;
    reject(field, "object");
    return defaultValue;
}

Dynamic ReflectUtil::getArrayField(const Dynamic& o, const std::string& field, bool mandatory,
                                   const Dynamic& defaultValue) {
    Dynamic value;
    if (!find(o, field, mandatory, value)) return defaultValue;
    if (value.isNull() || value.isArray()) return value;
    reject(field, "array");
    return defaultValue;
}

Dynamic ReflectUtil::getDynamicField(const Dynamic& o, const std::string& field, bool mandatory,
                                     const Dynamic& defaultValue) {
    Dynamic value;
    return find(o, field, mandatory, value) ? value : defaultValue;
}
