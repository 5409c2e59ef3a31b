#include "base/Text.h"
#include <algorithm>
#include <cstdlib>
#include <openssl/evp.h>
#include <utf8proc.h>

std::vector<std::string> split(std::string_view text, std::string_view delimiter) {
    std::vector<std::string> parts;
    if (delimiter.empty()) {
        for (uint32_t code : codePoints(text)) parts.push_back(fromCodePoint(code));
        return parts;
    }
    size_t start = 0;
    for (size_t at; (at = text.find(delimiter, start)) != std::string_view::npos; start = at + delimiter.size())
        parts.emplace_back(text.substr(start, at - start));
    parts.emplace_back(text.substr(start));
    return parts;
}

std::string join(const std::vector<std::string>& parts, std::string_view delimiter) {
    std::string text;
    for (size_t i = 0; i < parts.size(); ++i) {
        if (i) text += delimiter;
        text += parts[i];
    }
    return text;
}

std::string replaceAll(std::string_view text, std::string_view from, std::string_view to) {
    if (from.empty()) return std::string(text);
    std::string result;
    size_t start = 0;
    for (size_t at; (at = text.find(from, start)) != std::string_view::npos; start = at + from.size())
        (result += text.substr(start, at - start)) += to;
    return result += text.substr(start);
}

std::string trimLeft(std::string_view text) {
    while (!text.empty() && uint8_t(text.front()) <= 32) text.remove_prefix(1);
    return std::string(text);
}

std::string trimRight(std::string_view text) {
    while (!text.empty() && uint8_t(text.back()) <= 32) text.remove_suffix(1);
    return std::string(text);
}

std::string trim(std::string_view text) { return trimLeft(trimRight(text)); }

std::vector<uint32_t> codePoints(std::string_view text) {
    std::vector<uint32_t> codes;
    codes.reserve(text.size());
    auto* bytes = reinterpret_cast<const utf8proc_uint8_t*>(text.data());
    for (size_t i = 0; i < text.size();) {
        if (bytes[i] < 128) {
            codes.push_back(bytes[i++]);
            continue;
        }
        utf8proc_int32_t code;
        utf8proc_ssize_t length = utf8proc_iterate(bytes + i, utf8proc_ssize_t(text.size() - i), &code);
        codes.push_back(length > 0 ? uint32_t(code) : 0xFFFD);
        i += length > 0 ? size_t(length) : 1;
    }
    return codes;
}

std::string fromCodePoint(uint32_t code) {
    utf8proc_uint8_t bytes[4];
    utf8proc_ssize_t length = utf8proc_encode_char(utf8proc_int32_t(code), bytes);
    return length > 0 ? std::string(reinterpret_cast<char*>(bytes), size_t(length)) : "\xEF\xBF\xBD";
}

bool isValidUtf8(std::string_view text) {
    auto* bytes = reinterpret_cast<const utf8proc_uint8_t*>(text.data());
    utf8proc_int32_t code;
    for (size_t i = 0; i < text.size();) {
        utf8proc_ssize_t length = utf8proc_iterate(bytes + i, utf8proc_ssize_t(text.size() - i), &code);
        if (length <= 0) return false;
        i += size_t(length);
    }
    return true;
}

namespace {

std::string mapped(std::string_view text, utf8proc_int32_t (*map)(utf8proc_int32_t)) {
    std::string result;
    result.reserve(text.size());
    for (uint32_t code : codePoints(text)) result += fromCodePoint(uint32_t(map(utf8proc_int32_t(code))));
    return result;
}

int hexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

std::string digest(std::string_view bytes, const EVP_MD* kind) {
    unsigned char result[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_Digest(bytes.data(), bytes.size(), result, &length, kind, nullptr);
    return toHex({reinterpret_cast<char*>(result), length});
}

} // namespace

std::string toLowerCase(std::string_view text) { return mapped(text, utf8proc_tolower); }
std::string toUpperCase(std::string_view text) {
    // German writes its sharp s as SS; fonts have no capital of it
    std::string result;
    for (size_t at = 0, next; at <= text.size(); at = next + 2) {
        next = std::min(text.find("ß", at), text.size());
        result += mapped(text.substr(at, next - at), utf8proc_toupper);
        if (next == text.size()) break;
        result += "SS";
    }
    return result;
}
bool contains(std::string_view text, std::string_view part) { return text.find(part) != std::string_view::npos; }

std::string padLeft(std::string_view text, char with, int length) {
    return std::string(size_t(std::max(0, length - int(text.size()))), with) += text;
}

int utf16Length(std::string_view text) {
    int length = 0;
    for (uint32_t code : codePoints(text)) length += code > 0xFFFF ? 2 : 1;
    return length;
}

std::string utf16Substring(std::string_view text, int start, int length) {
    std::string result;
    int at = 0, end = length < 0 ? 0x7FFFFFFF : int(std::min<int64_t>(0x7FFFFFFF, int64_t(start) + length));
    for (uint32_t code : codePoints(text)) {
        if (at >= end) break;
        if (at >= start) result += fromCodePoint(code);
        at += code > 0xFFFF ? 2 : 1;
    }
    return result;
}

int utf16IndexOf(std::string_view text, std::string_view part, int start) {
    size_t from = utf16Substring(text, 0, start).size();
    size_t found = text.find(part, from);
    return found == std::string_view::npos ? -1 : utf16Length(text.substr(0, found));
}

std::string urlEncode(std::string_view text) {
    static const char* const hex = "0123456789ABCDEF";
    std::string result;
    for (char c : text) {
        bool plain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' ||
                     c == '.' || c == '_' || c == '~';
        if (plain) result += c;
        else result += {'%', hex[uint8_t(c) >> 4], hex[uint8_t(c) & 15]};
    }
    return result;
}

std::string urlDecode(std::string_view text) {
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        int high = text[i] == '%' && i + 2 < text.size() ? hexDigit(text[i + 1]) : -1;
        int low = high >= 0 ? hexDigit(text[i + 2]) : -1;
        if (low >= 0) {
            result += char(high * 16 + low);
            i += 2;
        } else {
            result += text[i];
        }
    }
    return result;
}

std::string base64Encode(std::string_view bytes) {
    std::string result((bytes.size() + 2) / 3 * 4 + 1, '\0');
    int length = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(result.data()),
                                 reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size()));
    result.resize(size_t(length));
    return result;
}

std::string base64Decode(std::string_view text) {
    static const std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string result;
    uint32_t bits = 0;
    int count = 0;
    for (char c : text) {
        size_t value = letters.find(c);
        if (value == std::string_view::npos) {
            if (c == '\n' || c == '\r') continue;
            break;
        }
        bits = (bits << 6 | uint32_t(value)) & 0xFFFFFF;
        if (++count % 4 != 1) result += char(bits >> (6 - 2 * ((count - 1) % 4)) & 255);
    }
    return result;
}

std::string md5Hex(std::string_view bytes) { return digest(bytes, EVP_md5()); }
std::string sha256Hex(std::string_view bytes) { return digest(bytes, EVP_sha256()); }

std::string toHex(std::string_view bytes) {
    static const char* const hex = "0123456789abcdef";
    std::string result;
    for (char c : bytes) result += {hex[uint8_t(c) >> 4], hex[uint8_t(c) & 15]};
    return result;
}
