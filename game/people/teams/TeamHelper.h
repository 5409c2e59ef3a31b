#pragma once
#include <string>
#include <string_view>

class Core;

/// What teams, members and their messages may be called and say. Lengths count as UTF-16 does, without blanks at the
/// ends.
class TeamHelper {
public:
    static constexpr int TEAM_NAME_MAX_LEN = 20, TEAM_NAME_MIN_LEN = 5, TEAM_DESC_MAX_LEN = 250,
                         PLAYER_NAME_MAX_LEN = 20, PLAYER_NAME_MIN_LEN = 3, CHAT_MESSAGE_MAX_LEN = 160,
                         CHAT_MESSAGE_MIN_LEN = 1;

    static bool TeamNameStringLengthIsOk(std::string_view text);
    static bool TeamDescriptionStringLengthIsOk(std::string_view text);
    static bool PlayerNameStringLengthIsOk(std::string_view text);
    static bool ChatMessageLengthIsOk(std::string_view text);

    // Letters of Latin, Greek and Cyrillic alphabets, digits; of signs only those that a name or description needs
    static bool NameStringCharsAreOk(std::string_view text);
    static bool NameMemberStringCharsAreOk(std::string_view text);
    static bool DescriptionStringCharsAreOk(std::string_view text);
    static std::string FilterOutUndesiredCharacters(std::string_view text); // what the game's fonts can't show
    static std::string KeepNameCharacters(std::string_view text); // what a name can't have isn't searched for

    /// The server's date and time, "2026-12-23 08:00:00", in seconds; 1 when it can't be read.
    static int GetTimeFromString(const std::string& text);
    static bool canShowTeamButton(Core* core);
};
