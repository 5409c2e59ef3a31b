#include "game/people/teams/TeamHelper.h"
#include "base/Letters.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/people/teams/TeamsManager.h"
#include "game/player/inventory/InventoryManager.h"
#include <algorithm>
#include <chrono>

// Lengths

/// Also without the blanks that only other alphabets know, and that phones type unasked.
static std::string trimBlanks(std::string_view text) {
    auto isBlank = [](uint32_t code) {
        return code <= ' ' || code == 0x85 || code == 0xA0 || code == 0x1680 || (code >= 0x2000 && code <= 0x200A) ||
               code == 0x2028 || code == 0x2029 || code == 0x202F || code == 0x205F || code == 0x3000;
    };
    std::vector<uint32_t> codes = codePoints(text);
    auto first = std::find_if_not(codes.begin(), codes.end(), isBlank);
    auto last = std::find_if_not(codes.rbegin(), std::reverse_iterator(first), isBlank).base();
    std::string kept;
    for (; first < last; ++first) kept += fromCodePoint(*first);
    return kept;
}

static bool hasLength(std::string_view text, int min, int max) {
    int length = utf16Length(trimBlanks(text));
    return length >= min && length <= max;
}
bool TeamHelper::TeamNameStringLengthIsOk(std::string_view text) {
    return hasLength(text, TEAM_NAME_MIN_LEN, TEAM_NAME_MAX_LEN);
}
bool TeamHelper::TeamDescriptionStringLengthIsOk(std::string_view text) {
    return hasLength(text, 0, TEAM_DESC_MAX_LEN);
}
bool TeamHelper::PlayerNameStringLengthIsOk(std::string_view text) {
    return hasLength(text, PLAYER_NAME_MIN_LEN, PLAYER_NAME_MAX_LEN);
}
bool TeamHelper::ChatMessageLengthIsOk(std::string_view text) {
    return hasLength(text, CHAT_MESSAGE_MIN_LEN, CHAT_MESSAGE_MAX_LEN);
}

// Letters

static bool isIn(uint32_t code, uint32_t first, uint32_t last) { return code >= first && code <= last; }
static bool isOfOurAlphabets(uint32_t code) { return isIn(code, 0x370, 0x4FF) || isIn(code, 0x1E00, 0x1FFF); }

/// Not every code of an alphabet is a letter: some mean nothing, others pile up over the one before them.
static bool isLetterOrDigit(uint32_t code) {
    Letter kind = kindOfLetter(code);
    return (kind == Letter::LETTER || kind == Letter::DIGIT) &&
           (code < 0x80 || isIn(code, 0xC0, 0x24F) || isOfOurAlphabets(code));
}

static bool consistsOf(std::string_view text, std::string_view signs) {
    std::vector<uint32_t> codes = codePoints(text);
    return std::all_of(codes.begin(), codes.end(), [&](uint32_t code) {
        return isLetterOrDigit(code) || (code < 0x80 && signs.find(char(code)) != signs.npos);
    });
}
bool TeamHelper::NameStringCharsAreOk(std::string_view text) { return consistsOf(text, " "); }
bool TeamHelper::NameMemberStringCharsAreOk(std::string_view text) { return consistsOf(text, ""); }
bool TeamHelper::DescriptionStringCharsAreOk(std::string_view text) { return consistsOf(text, " ,."); }

std::string TeamHelper::FilterOutUndesiredCharacters(std::string_view text) {
    static const std::vector<uint32_t> signs =
        codePoints("\u2013\u2014\u2018\u2019\u201A\u201C\u201D\u201E\u2022\u2026\u2032"
                   "\u2033\u20AC\u2116\u2122\u2212\u221E\u2264\u2265");
    std::string kept;
    for (uint32_t code : codePoints(joinAccents(text)))
        if (code <= 0x24F || isOfOurAlphabets(code) || contains(signs, code)) kept += fromCodePoint(code);
    return trimBlanks(kept);
}

std::string TeamHelper::KeepNameCharacters(std::string_view text) {
    std::string kept;
    for (uint32_t code : codePoints(joinAccents(text)))
        if (isLetterOrDigit(code) || code == ' ') kept += fromCodePoint(code);
    return trimBlanks(kept);
}

// Others

/// A date, a time of the first day, or both.
int TeamHelper::GetTimeFromString(const std::string& given) {
    using namespace std::chrono;
    std::string text = given.size() == 10 ? given + " 00:00:00" : given.size() == 8 ? "1970-01-01 " + given : given;
    auto number = [&](size_t at, size_t length) {
        std::string digits = text.substr(std::min(at, text.size()), length);
        return std::all_of(digits.begin(), digits.end(), [](char c) { return isIn(uint32_t(c), '0', '9'); })
                   ? parseInt(digits).value_or(-1)
                   : -1;
    };
    bool hasShape =
        text.size() == 19 && text[4] == '-' && text[7] == '-' && text[10] == ' ' && text[13] == ':' && text[16] == ':';
    year_month_day day{year(number(0, 4)), month(unsigned(number(5, 2))), std::chrono::day(unsigned(number(8, 2)))};
    int hours = number(11, 2), minutes = number(14, 2), seconds = number(17, 2);
    if (hasShape && number(0, 4) >= 0 && day.ok() && isIn(uint32_t(hours), 0, 23) && isIn(uint32_t(minutes), 0, 59) &&
        isIn(uint32_t(seconds), 0, 59))
        return int(sys_days(day).time_since_epoch().count()) * 86400 + hours * 3600 + minutes * 60 + seconds;
    MurroError::warning("TeamHelper.GetTimeFromString", "time is invalid/ambiguous: " + given);
    return 1;
}

bool TeamHelper::canShowTeamButton(Core* core) {
    if (core->getActiveScreen() != ScreenType::CAMP_UPPER) return false;
    if (core->getInventoryManager()->getLevel() < core->getGameManagers()->getTeamsManager()->getTeamMinLevel())
        return false;
    return core->isTutorialFinished();
}
