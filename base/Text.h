#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Texts are UTF-8. Rules that count characters as UTF-16 does use the functions named so.

std::vector<std::string> split(std::string_view text, std::string_view delimiter); // an empty text gives one part
std::string join(const std::vector<std::string>& parts, std::string_view delimiter);
std::string replaceAll(std::string_view text, std::string_view from, std::string_view to);
std::string trim(std::string_view text); // blanks and control characters at both ends
std::string trimLeft(std::string_view text);
std::string trimRight(std::string_view text);
std::string toLowerCase(std::string_view text); // of all alphabets, in every locale the same
std::string toUpperCase(std::string_view text);
bool contains(std::string_view text, std::string_view part);
std::string padLeft(std::string_view text, char with, int length);

int utf16Length(std::string_view text);
std::string utf16Substring(std::string_view text, int start, int length = -1); // -1: to the end
int utf16IndexOf(std::string_view text, std::string_view part, int start = 0); // -1: nowhere
std::vector<uint32_t> codePoints(std::string_view text); // broken bytes give U+FFFD
std::string fromCodePoint(uint32_t code);
bool isValidUtf8(std::string_view text);

std::string urlEncode(std::string_view text); // all but letters, digits and - . _ ~
std::string urlDecode(std::string_view text);
std::string base64Encode(std::string_view bytes);
std::string base64Decode(std::string_view text); // stops at the first foreign character
std::string md5Hex(std::string_view bytes); // lower case
std::string sha256Hex(std::string_view bytes);
std::string toHex(std::string_view bytes);
