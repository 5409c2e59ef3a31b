/*
 * Gives typed access to Dynamic values in static methods, so no instance is needed. The getters
 * for fields share one contract: a missing field gives the default, with a warning if it is
 * mandatory, and a value of the wrong kind gives the default with a warning in either case. What
 * null means differs between them: the int, float and bool getters reject it, while those for
 * strings, objects, arrays and instances take it as a valid "nothing". DEFAULT_STRING_TO_INT_VALUE
 * is the one piece of state that can change, and it affects every later stringToInt.
 */
#pragma once
#include "base/Dynamic.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Reads dynamic data without ever failing: what is missing or of the wrong kind gives a default, and a warning in the
/// log where that was not expected.
class ReflectUtil {
public:
    static int DEFAULT_STRING_TO_INT_VALUE; // -1 until the core exists, then 0
    static const double DEFAULT_STRING_TO_FLOAT_VALUE; // not a number

    static bool isObject(const Dynamic& value); // texts and arrays count
    static bool isArray(const Dynamic& value) { return value.isArray(); }
    // Judges the value and not how it was written: a double 3.0 is an int, 3.5 is not.
    static bool isInt(const Dynamic& value);
    // True for whole numbers as well, so a test that tells the two apart must ask isInt first.
    static bool isFloat(const Dynamic& value) { return value.isNumber(); }
    static bool isString(const Dynamic& value) { return value.isText(); }
    static bool isBool(const Dynamic& value) { return value.isBool(); }

    static std::string intToString(int value);
    static std::string floatToString(double value);
    static int stringToInt(std::string_view text) { return stringToIntDef(text, DEFAULT_STRING_TO_INT_VALUE); }
    static int stringToIntDef(std::string_view text, int defaultValue);
    // The result must be checked with std::isnan before it is used in sums, as not a number
    // spreads through them.
    static double stringToFloat(std::string_view text) { return stringToFloatDef(text, DEFAULT_STRING_TO_FLOAT_VALUE); }
    static double stringToFloatDef(std::string_view text, double defaultValue);

    // For an array the name is an index in text form, as getFields returns it.
    static bool hasField(const Dynamic& d, const std::string& name);
    static Dynamic getField(const Dynamic& d, const std::string& name);
    static void deleteField(const Dynamic& d, const std::string& name) { d.remove(name); }
    static std::vector<std::string> getFields(const Dynamic& o);

    static int getIntField(const Dynamic& o, const std::string& field, bool mandatory = true, int defaultValue = 0);
    static double getFloatField(const Dynamic& o, const std::string& field, bool mandatory = true,
                                double defaultValue = 0);
    /// A field that holds null gives nothing, not the default.
    static std::optional<std::string> getStringField(const Dynamic& o, const std::string& field, bool mandatory = true,
                                                     std::optional<std::string> defaultValue = {});
    static std::string getTextField(const Dynamic& o, const std::string& field, bool mandatory = true,
                                    const std::string& defaultValue = "") {
        // The default covers a missing field or a wrong kind, but not null: with the default "x",
        // a missing field gives "x" and a null one gives "".
        return getStringField(o, field, mandatory, defaultValue).value_or("");
    }
    static bool getBoolField(const Dynamic& o, const std::string& field, bool mandatory = true,
                             bool defaultValue = false);
    static Dynamic getObjectField(const Dynamic& o, const std::string& field, bool mandatory = true,
                                  const Dynamic& defaultValue = {});
    static Dynamic getArrayField(const Dynamic& o, const std::string& field, bool mandatory = true,
                                 const Dynamic& defaultValue = {});
    // No kind is checked, so the default stands in only for a missing field.
    static Dynamic getDynamicField(const Dynamic& o, const std::string& field, bool mandatory = true,
                                   const Dynamic& defaultValue = {});
    template<class T>
    static T* getInstanceField(const Dynamic& o, const std::string& field, bool mandatory = true,
                               T* defaultValue = nullptr) {
        Dynamic value;
        if (!find(o, field, mandatory, value)) return defaultValue;
        T* instance = value.to<T>();
        // Null is a legitimate "no instance" and brings no warning; a value that isn't a T does.
        if (!instance && !value.isNull()) reject(field, "instance");
        // An instance of T is returned as it is, null gives nullptr, and another kind gives
        // defaultValue. The plain pointer keeps nothing alive, so the object must have another
        // holder for as long as it is used.
        return instance ? instance : value.isNull() ? nullptr : defaultValue;
    }

private:
    // Returns whether the field was there; on false the getter must return its default and leave
    // the value alone.
    static bool find(const Dynamic& o, const std::string& field, bool mandatory, Dynamic& value);
    static void reject(const std::string& field, const char* kind);
};
