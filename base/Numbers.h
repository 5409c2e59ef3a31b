#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Whole numbers that wrap around at 32 bits, where a seed or checksum shared with the server needs it.
inline int32_t wrapAdd(int32_t a, int32_t b) { return int32_t(uint32_t(a) + uint32_t(b)); }
inline int32_t wrapSubtract(int32_t a, int32_t b) { return int32_t(uint32_t(a) - uint32_t(b)); }
inline int32_t wrapMultiply(int32_t a, int32_t b) { return int32_t(uint32_t(a) * uint32_t(b)); }

/// The whole part, cut toward zero: 2.7 gives 2, -2.7 gives -2. Beyond the range the nearest end; not a number gives 0.
int32_t truncToInt(double value);
/// Rounded with halves upwards: 2.5 gives 3, -2.5 gives -2.
int32_t roundHalfUp(double value);

/// The same text in every locale: whole numbers without a point, others in their shortest form.
std::string formatNumber(double value);
std::string formatNumber(int value);
std::string formatNumber(int64_t value);
/// With a fixed number of decimals.
std::string formatFixed(double value, int decimals);

/// Reads a whole text as a number: blanks around it, a sign before or behind it, parentheses for minus, commas between
/// groups, an exponent. Nothing when it is something else.
std::optional<double> parseNumber(std::string_view text);
/// The same for a whole number within 32 bits, without point and exponent.
std::optional<int32_t> parseInt(std::string_view text);
