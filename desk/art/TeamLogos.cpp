/*
 * Draws logos for teams and members and a few round-number badges as PNG files. An emoji is set on
 * a coloured shield for a team or a coloured disc for a member, while badges are a bare emoji.
 * File names are counted from the order of the tables.
 */
#include "desk/art/TeamLogos.h"
#include "desk/art/Picture.h"

namespace {

struct Logo {
    const char *emoji, *color;
};
// The place in the table gives the number of the file, so new logos belong at the end: one put in
// between would renumber those after it.
constexpr Logo TEAMS[] = {{"⛏️", "#f0b429"},  {"🌙", "#4b5fb0"}, {"🏮", "#c93a2e"}, {"🔨", "#5a8f3d"},
                          {"🐀", "#8a7f7c"}, {"🏆", "#7c3fa8"}, {"🎵", "#2f9aa8"}, {"🐾", "#a8673a"},
                          {"💎", "#2b2030"}, {"🧭", "#2f7fd0"}, {"🗝️", "#d9672a"}, {"🍲", "#b0487a"}};
constexpr Logo MEMBERS[] = {{"👷", "#f0b429"}, {"👩‍🌾", "#5a8f3d"}, {"🧙", "#4b5fb0"}, {"🤠", "#c98a4a"},
                            {"🦊", "#2f9aa8"}, {"🐻", "#b0487a"},          {"🐸", "#7c3fa8"}, {"🐼", "#c93a2e"},
                            {"🦁", "#2f7fd0"}, {"🐧", "#8fb0c9"},          {"🦉", "#a8673a"}, {"🐹", "#d9b67c"}};
// Members are numbered from here, 21 to 32, apart from the teams at 1 to 12. More than 20 teams
// would run into them.
constexpr int FIRST_MEMBER_LOGO = 21;

Picture shield(const Logo& logo) {
    Picture picture(256, 256);
    // The emoji comes last, so it lies over the pale gloss.
    return picture
        .svg(std::string("<path d=\"M28 30 q100 -24 200 0 v96 q-4 76 -100 112 q-96 -36 -100 -112 z\" fill=\"") +
             logo.color +
             "\" stroke=\"#2b2030\" stroke-width=\"12\" stroke-linejoin=\"round\"/><path d=\"M44 44 q84 -18 168 0 v30 "
             "q-84 -16 -168 0 z\" fill=\"#fff\" fill-opacity=\".28\"/>")
        .emoji(logo.emoji, 128, 124, 128);
}

Picture medal(const Logo& logo) {
    Picture picture(256, 256);
    return picture
        .svg(std::string("<circle cx=\"128\" cy=\"128\" r=\"112\" fill=\"") + logo.color +
             "\" stroke=\"#2b2030\" stroke-width=\"12\"/><path d=\"M48 96 a86 86 0 0 1 160 0 a120 60 0 0 0 -160 0 z\" "
             "fill=\"#fff\" fill-opacity=\".28\"/>")
        .emoji(logo.emoji, 128, 130, 158);
}

} // namespace

void saveTeamLogos(const std::string& content) {
    std::string folder = content + "/mobile/graphics/all/";
    int id = 0;
    for (const Logo& logo : TEAMS) shield(logo).save(folder + "team_logo_" + std::to_string(++id) + ".png");
    id = FIRST_MEMBER_LOGO;
    for (const Logo& logo : MEMBERS) medal(logo).save(folder + "member_logo_" + std::to_string(id++) + ".png");
    for (const auto& [place, emoji] :
         {std::pair("world", "🌍"), {"gb", "🇬🇧"}, {"de", "🇩🇪"}, {"cz", "🇨🇿"}, {"us", "🇺🇸"}})
        Picture(200, 200).emoji(emoji, 100, 100, 180).save(folder + "ui_badge_" + place + ".png");
}
