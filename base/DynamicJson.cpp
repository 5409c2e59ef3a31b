#include "base/Dynamic.h"
#include "base/Numbers.h"
#include <cmath>
#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>
#include <stdexcept>

namespace {

constexpr size_t MAX_DEPTH = 200;   // the reader and the values' ends recurse

struct Builder : rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Builder> {
    struct Level {
        Dynamic value;
        std::string key;
    };
    std::vector<Level> levels;
    Dynamic root;
    bool tooDeep = false;

    bool put(Dynamic value) {
        if (levels.empty()) root = std::move(value);
        else if (levels.back().value.isArray()) levels.back().value.push(std::move(value));
        else levels.back().value.set(levels.back().key, std::move(value));
        return true;
    }
    bool open(const Dynamic& value) {
        if (levels.size() >= MAX_DEPTH) {
            tooDeep = true;
            return false;
        }
        levels.push_back({value, ""});
        return true;
    }
    bool close() {
        Dynamic value = std::move(levels.back().value);
        levels.pop_back();
        return put(std::move(value));
    }

    bool Null() { return put({}); }
    bool Bool(bool value) { return put(value); }
    bool Int(int value) { return put(value); }
    bool Uint(unsigned value) { return value <= 2147483647u ? put(int(value)) : put(double(value)); }
    bool Int64(int64_t value) { return put(double(value)); }
    bool Uint64(uint64_t value) { return put(double(value)); }
    bool Double(double value) { return put(value); }
    bool String(const char* text, rapidjson::SizeType length, bool) { return put(std::string_view(text, length)); }
    bool StartObject() { return open(Dynamic::object()); }
    bool Key(const char* text, rapidjson::SizeType length, bool) {
        levels.back().key.assign(text, length);
        return true;
    }
    bool EndObject(rapidjson::SizeType) { return close(); }
    bool StartArray() { return open(Dynamic::array()); }
    bool EndArray(rapidjson::SizeType) { return close(); }
};

void writeText(std::string& out, std::string_view text) {
    static const char* const hex = "0123456789abcdef";
    out += '"';
    for (char c : text) {
        switch (c) {
        case '"': out += "\\\""; break;
        case '\\': out += "\\\\"; break;
        case '\n': out += "\\n"; break;
        case '\r': out += "\\r"; break;
        case '\t': out += "\\t"; break;
        case '\b': out += "\\b"; break;
        case '\f': out += "\\f"; break;
        default:
            if (uint8_t(c) < 32) (out += "\\u00") += {hex[c >> 4], hex[c & 15]};
            else out += c;
        }
    }
    out += '"';
}

void writeValue(std::string& out, const Dynamic& value, size_t depth) {
    switch (depth > MAX_DEPTH ? Dynamic::Type::null : value.type()) {
    case Dynamic::Type::boolean:
    case Dynamic::Type::integer: out += value.toText(); break;
    case Dynamic::Type::number: out += std::isfinite(value.toDouble()) ? value.toText() : "null"; break;
    case Dynamic::Type::text: writeText(out, value.toText()); break;
    case Dynamic::Type::array: {
        out += '[';
        bool first = true;
        for (const Dynamic& item : value.items()) {
            if (!std::exchange(first, false)) out += ',';
            writeValue(out, item, depth + 1);
        }
        out += ']';
        break;
    }
    case Dynamic::Type::object: {
        out += '{';
        bool first = true;
        for (const std::string& key : value.keys()) {
            if (!std::exchange(first, false)) out += ',';
            writeText(out, key);
            out += ':';
            writeValue(out, value[key], depth + 1);
        }
        out += '}';
        break;
    }
    default: out += "null";   // functions, references and records have no text
    }
}

} // namespace

Dynamic Dynamic::fromJson(std::string_view text, std::string* error) {
    Builder builder;
    std::string terminated(text);          // the reader is quickest on a text that ends with a zero
    rapidjson::StringStream input(terminated.c_str());
    rapidjson::Reader reader;
    constexpr unsigned flags = rapidjson::kParseFullPrecisionFlag | rapidjson::kParseValidateEncodingFlag;
    if (reader.Parse<flags>(input, builder)) {
        if (error) error->clear();
        return builder.root;
    }
    std::string reason = builder.tooDeep ? "Too many levels." : rapidjson::GetParseError_En(reader.GetParseErrorCode());
    reason += " (at " + formatNumber(int64_t(reader.GetErrorOffset())) + ")";
    if (!error) throw std::runtime_error(reason);
    *error = reason;
    return {};
}

std::string Dynamic::toJson() const {
    std::string out;
    writeValue(out, *this, 0);
    return out;
}
