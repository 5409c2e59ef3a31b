#pragma once
#include <cstdint>
#include <string>
#include <string_view>

/// What a sign of a text is to a reader.
enum class Letter { LETTER, DIGIT, ACCENT, SIGN, BLANK, NOTHING }; // an accent stands on the letter before it

Letter kindOfLetter(uint32_t code);
std::string joinAccents(std::string_view text); // with their letters, where one sign means both
