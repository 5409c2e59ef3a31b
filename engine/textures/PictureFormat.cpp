/*
 * Walks through the outer structure of a PNG or JPEG without decoding a pixel, and answers with
 * the first fault it meets or an empty string. The first bytes choose the walker. Both test that
 * bytes are there before they read them, and move forward with each step, so they end on any
 * input.
 */
#include "engine/textures/PictureFormat.h"
#include <cstdint>

namespace {

using std::string_view_literals::operator""sv;

constexpr std::string_view PNG = "\x89PNG\r\n\x1a\n"sv, JPEG = "\xff\xd8\xff"sv, JPEG_END = "\xff\xd9"sv;
constexpr const char* CUT = "the picture is cut off";

/// A number of so many bytes, the highest first.
size_t number(std::string_view bytes, size_t at, size_t length) {
    size_t value = 0;
    // The cast keeps bytes from 0x80 up from turning negative where char is signed.
    for (size_t i = at; i < at + length; ++i) value = value << 8 | uint8_t(bytes[i]);
    return value;
}

std::string judgeSides(size_t width, size_t height) {
    constexpr size_t MOST = PictureFormat::LARGEST_SIDE;
    return width > 0 && height > 0 && width <= MOST && height <= MOST ? "" : "its size is out of range";
}

/// Chunks of a length, a name, content and a checksum, from "IHDR" to "IEND".
std::string judgePng(std::string_view bytes) {
    constexpr size_t FRAME = 12, HEADER = 13;
    for (size_t at = PNG.size(); at + FRAME <= bytes.size();) {
        size_t length = number(bytes, at, 4);
        std::string_view name = bytes.substr(at + 4, 4);
        bool isFirst = at == PNG.size();
        // Subtracts instead of adding to `at`, so a huge length can't overflow; the loop's
        // condition keeps the difference from falling below zero. It also ensures that the sides
        // read below are there.
        if (length > bytes.size() - at - FRAME) return CUT;
        if (isFirst && (name != "IHDR" || length != HEADER)) return "the picture has no header";
        if (isFirst)
            if (std::string fault = judgeSides(number(bytes, at + 8, 4), number(bytes, at + 12, 4)); !fault.empty())
                return fault;
        if (name == "IEND") return "";
        at += FRAME + length;
    }
    return CUT;
}

/// Segments of a mark and a length; that of the frame names the sides, and the image itself follows the last one.
std::string judgeJpeg(std::string_view bytes) {
    constexpr uint8_t FIRST_FRAME = 0xc0, LAST_FRAME = 0xcf, TABLES = 0xc4, RESERVED = 0xc8, CODING = 0xcc, SCAN = 0xda;
    bool hasSides = false;
    // Nine bytes reach to the end of the width in a frame segment, the farthest read below.
    for (size_t at = 2; at + 9 <= bytes.size();) {
        uint8_t mark = uint8_t(bytes[at + 1]);
        if (uint8_t(bytes[at]) != 0xff) return "the picture is damaged";
        if (mark == 0xff) { // padding
            ++at;
            continue;
        }
        if (mark == SCAN)
            return !hasSides                                            ? "the picture has no header"
                   : bytes.find(JPEG_END, at) == std::string_view::npos ? CUT
                                                                        : "";
        if (mark >= FIRST_FRAME && mark <= LAST_FRAME && mark != TABLES && mark != RESERVED && mark != CODING) {
            if (std::string fault = judgeSides(number(bytes, at + 7, 2), number(bytes, at + 5, 2)); !fault.empty())
                return fault;
            hasSides = true;
        }
        // The length counts its own two bytes but not the two of the mark: 16 moves on by 18.
        at += 2 + number(bytes, at + 2, 2);
    }
    return CUT;
}

} // namespace

std::string PictureFormat::fault(std::string_view bytes) {
    if (bytes.starts_with(PNG)) return judgePng(bytes);
    if (bytes.starts_with(JPEG)) return judgeJpeg(bytes);
    return "it is no picture";
}
