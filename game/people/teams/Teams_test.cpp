#include "game/people/teams/TeamDef.h"
#include "game/people/teams/TeamHelper.h"
#include <gtest/gtest.h>

TEST(Teams, namesAndDescriptionsKeepToTheirLetters) {
    struct Case {
        std::string text;
        bool team, member, description;
    };
    for (const Case& c : {Case{"Team 1", true, false, true},
                          {"Team1", true, true, true},
                          {"Team-1", false, false, false},
                          {"Hello, world.", false, false, true},
                          {"Hello!", false, false, false},
                          {"\xC3\xA9\xC5\x82\xCF\x89\xD0\xB6\xE1\xBA\xA1", true, true, true},
                          {"a\xC3\x97"
                           "b",
                           false, false, false},
                          {"Moles\xF0\x9F\x98\x80", false, false, false},
                          {"", true, true, true},
                          {"ab\xCD\xB8"
                           "c",
                           false, false, false},
                          {"a\xD2\x83\xD2\x83\xD2\x83", false, false, false}}) {
        EXPECT_EQ(TeamHelper::NameStringCharsAreOk(c.text), c.team) << c.text;
        EXPECT_EQ(TeamHelper::NameMemberStringCharsAreOk(c.text), c.member) << c.text;
        EXPECT_EQ(TeamHelper::DescriptionStringCharsAreOk(c.text), c.description) << c.text;
    }
    EXPECT_FALSE(TeamHelper::TeamNameStringLengthIsOk("  abc")) << "blanks at the ends don't count";
    EXPECT_TRUE(TeamHelper::TeamNameStringLengthIsOk(std::string(20, 'a')));
    EXPECT_FALSE(TeamHelper::TeamNameStringLengthIsOk(std::string(21, 'a')));
    EXPECT_EQ(TeamHelper::FilterOutUndesiredCharacters(" ab\xE4\xB8\xAD"
                                                       "c\xF0\x9F\x98\x80 "),
              "abc");
    EXPECT_EQ(TeamHelper::FilterOutUndesiredCharacters("don\u2019t pay 5\u20AC, 3\u20134 pm\u2026"),
              "don\u2019t pay 5\u20AC, 3\u20134 pm\u2026")
        << "phones write these by themselves";
    EXPECT_FALSE(TeamHelper::ChatMessageLengthIsOk("\u00A0 \u3000\u2003")) << "nothing can be read there";
    EXPECT_EQ(TeamHelper::KeepNameCharacters("Cave-Choir!"), "CaveChoir");
}

TEST(Teams, theServersDatesAreReadAsUtc) {
    EXPECT_EQ(TeamHelper::GetTimeFromString("1970-01-02 00:00:01"), 86401);
    EXPECT_EQ(TeamHelper::GetTimeFromString("2024-02-29 12:00:00"), 1709208000);
    EXPECT_EQ(TeamHelper::GetTimeFromString("1970-01-02"), 86400);
    EXPECT_EQ(TeamHelper::GetTimeFromString("12:00:00"), 43200);
    for (const char* broken :
         {"", "2023-02-29 12:00:00", "1970-01-02 24:00:00", "1970-1-2 0:0:0", "+970-01-02 00:00:00"})
        EXPECT_EQ(TeamHelper::GetTimeFromString(broken), 1) << broken;
}

TEST(Teams, aTeamWithoutAScoreHasItsMembers) {
    auto member = [](int id, int score) { return make<TeamPlayerDef>(id, 1, "Digger", 10, score, "GB", 1, 0); };
    Ref<TeamDef> team = make<TeamDef>(0, 3, "Moles", "", 2, "", true);
    EXPECT_FALSE(team->isDataInvalid) << "it has no number while it is being founded";
    team->setTeamPlayers({member(1, 10), member(2, 20)});
    EXPECT_EQ(team->teamScore, 30);
    team->setTeamPlayers({member(3, 5)});
    EXPECT_EQ(team->teamScore, 30);
}
