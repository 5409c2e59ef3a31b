/*
 * Reads JSON into values and writes values as JSON. For reading, rapidjson reports each piece to
 * Builder, which keeps a stack of the open arrays and objects and hands each finished one to the
 * level around it. A text that is refused gets one more try after `repair`, so good JSON is parsed
 * once and never altered. Writing walks down the value and appends to a single string.
 */
#include "base/Dynamic.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include <charconv>
#include <cmath>
#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>
#include <stdexcept>

namespace {

constexpr size_t MAX_DEPTH = 200; // the reader and the values' ends recurse

// In [1,[2]] the inner array opens a second level and takes the 2; its end hands it to the outer
// array, whose own end makes it the root. A handler that returns false stops the reader.
struct Builder : rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Builder> {
    struct Level {
        Dynamic value;
        std::string key;
    };
    // The innermost open array or object is last. `key` is the member name read most recently,
    // waiting for its value.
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
        // With 200 levels open the next one is refused. The flag is kept because the reader itself
        // only knows that it was stopped.
        if (levels.size() >= MAX_DEPTH) {
            tooDeep = true;
            return false;
        }
        levels.push_back({value, ""});
        return true;
    }
    bool close() {
        Dynamic value = std::move(levels.back().value);
        // The level must go before `put`, which adds to the last one; otherwise the value would be
        // put into itself.
        levels.pop_back();
        return put(std::move(value));
    }

    bool Null() { return put({}); }
    bool Bool(bool value) { return put(value); }
    bool Int(int value) { return put(value); }
    // The reader reports numbers without a minus sign here, so 5 becomes an int, while 3000000000
    // is beyond int and becomes a double.
    bool Uint(unsigned value) { return value <= 2147483647u ? put(int(value)) : put(double(value)); }
    // A double is exact for whole numbers up to 2^53; beyond that the last digits may change.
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

void writeLetter(std::string& out, char c) {
    static const char* const hex = "0123456789abcdef";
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

void writeText(std::string& out, std::string_view text) {
    out += '"';
    for (char c : text) writeLetter(out, c);
    out += '"';
}

void writeValue(std::string& out, const Dynamic& value, size_t depth) {
    // A value below the limit is written as null, so an array that holds itself doesn't recurse
    // for ever.
    switch (depth > MAX_DEPTH ? Dynamic::Type::null : value.type()) {
    case Dynamic::Type::boolean:
    case Dynamic::Type::integer: out += value.toText(); break;
    // JSON has no way to write infinity or NaN.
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
    default: out += "null"; // functions, references and records have no text
    }
}

/// The number of an escape "\uXXXX" at that place; 0 when there is none.
unsigned readEscape(std::string_view text, size_t at) {
    // The length comes first: `repair` also asks for places beyond the end, where substr would
    // throw.
    if (at + 6 > text.size() || text.substr(at, 2) != "\\u") return 0;
    unsigned code = 0;
    const char* end = text.data() + at + 6;
    return std::from_chars(end - 4, end, code, 16).ptr == end ? code : 0;
}

/// What players write comes from other programs: half a letter, a lone half of a pair, a raw line break. None of these may
/// cost everything else that an answer says.
std::string repair(std::string_view text) {
    constexpr std::string_view ORDER_MARK = "\xEF\xBB\xBF";
    constexpr unsigned FIRST_HALF = 0xD800, FIRST_SECOND_HALF = 0xDC00, LAST_HALF = 0xDFFF;
    if (text.starts_with(ORDER_MARK)) text.remove_prefix(ORDER_MARK.size());
    std::string letters, out;
    // Decoding and encoding again puts a replacement mark for broken bytes, so the loop below sees
    // whole letters.
    for (uint32_t code : codePoints(text)) letters += fromCodePoint(code);
    bool isQuoted = false;
    for (size_t i = 0; i < letters.size(); ++i) {
        char c = letters[i];
        if (isQuoted && c == '\\') {
            unsigned code = readEscape(letters, i), next = readEscape(letters, i + 6);
            bool isHalf = code >= FIRST_HALF && code <= LAST_HALF;
            bool isPair = isHalf && code < FIRST_SECOND_HALF && next >= FIRST_SECOND_HALF && next <= LAST_HALF;
            // A pair is kept whole and a lone half is replaced. Any other escape is passed over as
            // two characters, so that the quote in \" doesn't end the text.
            size_t length = isPair ? 12 : isHalf ? 6 : 2;
            out += isHalf && !isPair ? "\\ufffd" : letters.substr(i, length);
            i += length - 1;
        } else if (isQuoted && uint8_t(c) < 32) {
            writeLetter(out, c);
        } else {
            isQuoted ^= c == '"';
            out += c;
        }
    }
    return out;
}

/// Why the text is no JSON; "" when it is, and then `root` holds it.
std::string parse(const std::string& text, Dynamic& root) {
    Builder builder;
    rapidjson::StringStream input(text.c_str()); // the reader is quickest on a text that ends with a zero
    rapidjson::Reader reader;
    // Without the check of the encoding, broken bytes would be accepted and never reach `repair`.
    constexpr unsigned flags = rapidjson::kParseFullPrecisionFlag | rapidjson::kParseValidateEncodingFlag;
    if (reader.Parse<flags>(input, builder)) {
        root = std::move(builder.root);
        return "";
    }
    std::string reason = builder.tooDeep ? "Too many levels." : rapidjson::GetParseError_En(reader.GetParseErrorCode());
    return reason + " (at " + formatNumber(int64_t(reader.GetErrorOffset())) + ")";
}

} // namespace

Dynamic Dynamic::fromJson(std::string_view text, std::string* error) {
    Dynamic root;
    std::string reason = parse(std::string(text), root);
    // If the second try fails too, the first reason stays, as its position fits the text that the
    // caller gave. `root` is then still null.
    if (!reason.empty() && parse(repair(text), root).empty()) reason.clear();
    if (!reason.empty() && !error) throw std::runtime_error(reason);
    if (error) *error = reason;
    return root;
}

std::string Dynamic::toJson() const {
    std::string out;
    writeValue(out, *this, 0);
    return out;
}
