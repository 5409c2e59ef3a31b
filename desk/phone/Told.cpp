/*
 * Keeps the latest lines of what libraries were told, and adds the word `told`, which prints them
 * or counts those that contain a text.
 */
#include "desk/phone/Told.h"
#include "base/Text.h"
#include "desk/driver/Driver.h"
#include <algorithm>
#include <deque>
#include <iostream>
#include <stdexcept>

static constexpr size_t MOST = 5000; // somebody may play for days

// Made at first use and never deleted, so it is there for callers during static setup and at exit
// alike.
static std::deque<std::string>& lines() {
    static auto* all = new std::deque<std::string>;
    return *all;
}

void Told::add(const std::string& line) {
    lines().push_back(line);
    if (lines().size() > MOST) lines().pop_front();
}

static const bool worded =
    (Driver::addWord("told",
                     [](Driver&, const Driver::Words& words) {
                         if (words.size() < 2) {
                             for (const std::string& line : lines()) std::cout << line << "\n";
                             return;
                         }
                         std::string text = replaceAll(words[1], "\"", "");
                         auto count = std::ranges::count_if(
                             lines(), [&](const std::string& line) { return contains(line, text); });
                         // `told quest 2` wants exactly two lines with "quest", `told quest 0`
                         // wants none, and `told quest` is content with one or more. A line counts
                         // once, however often it holds the text.
                         bool isRight = words.size() > 2 ? count == std::stoi(words[2]) : count > 0;
                         if (!isRight)
                             throw std::runtime_error("Was told " + std::to_string(count) + " times: " + text);
                     }),
     true);
