#include "desk/server/TeamWorld.h"
#include "base/Text.h"
#include "desk/server/ServerFeature.h"
#include "gui/text/WrittenText.h"
#include <algorithm>
#include <array>
#include <ctime>
#include <iterator>

namespace {

constexpr int FIRST_TEAM = 101, FIRST_MEMBER = 20000, PLACES = TeamWorld::LIMIT, LONERS = 8;

struct TeamRow {
    const char* name;
    std::array<const char*, 3> description; // English, German, Czech
    const char* country;
    int logo, members, level;
    bool isOpen;
};
constexpr TeamRow TEAMS[] = {
    {"Deep Diggers",
     {"We dig every day and help each other. Talk to us.", "Wir graben jeden Tag und helfen einander. Sprich mit uns.",
      "Kopeme každý den a pomáháme si. Napiš nám."},
     "GB",
     1,
     30,
     20,
     true},
    {"Moonlight Moles",
     {"Night owls with lamps. Whoever asks for help gets it before the sun rises.",
      "Nachteulen mit Lampen. Wer um Hilfe bittet, bekommt sie vor Sonnenaufgang.",
      "Noční sovy s\u00A0lampami. Kdo požádá o\u00A0pomoc, má ji před svítáním."},
     "GB",
     2,
     24,
     10,
     true},
    {"Lantern Club",
     {"A quiet team for people who like to look around.", "Ein ruhiges Team für alle, die sich gern umsehen.",
      "Klidný tým pro všechny, kdo se rádi rozhlížejí."},
     "GB",
     3,
     17,
     10,
     true},
    {"Bergwerk Nord", {"Gemeinsam tiefer graben. Alle sind willkommen."}, "DE", 4, 28, 20, true},
    {"Tunnel Rats",
     {"Only for the brave. Ask and tell us who you are.", "Nur für Mutige. Frag an und sag uns, wer du bist.",
      "Jen pro odvážné. Zeptej se a řekni nám, kdo jsi."},
     "US",
     5,
     29,
     10,
     false},
    {"Golden Pickaxe",
     {"Old friends, old tools, and a lot of gold. We take those who dig with us each week, and we keep a place warm "
      "at the fire for everybody who comes back late from a mine.",
      "Alte Freunde, altes Werkzeug und viel Gold. Wer jede Woche mit uns gräbt, ist willkommen, und wer spät aus der "
      "Mine kommt, dem halten wir einen warmen Platz am Feuer frei.",
      "Staří přátelé, staré nářadí a\u00A0spousta zlata. Bereme ty, kdo s\u00A0námi kopou každý týden, a\u00A0kdo se "
      "vrátí z\u00A0dolu pozdě, tomu držíme teplé místo u\u00A0ohně."},
     "US",
     6,
     22,
     10,
     false},
    {"The Cave Choir",
     {"We sing while we dig.", "Wir singen beim Graben.", "Zpíváme si při kopání."},
     "GB",
     7,
     12,
     10,
     true},
    {"Veseli Krtci", {"Kopeme pro radost."}, "CZ", 8, 19, 10, true},
    {"Dust and Diamonds",
     {"Dust first, diamonds later.", "Erst der Staub, dann die Diamanten.", "Nejdřív prach, pak diamanty."},
     "US",
     9,
     26,
     40,
     true},
    {"Compass Rose",
     {"Travellers of all islands.", "Reisende aller Inseln.", "Cestovatelé ze všech ostrovů."},
     "GB",
     10,
     9,
     10,
     true},
    {"Die Schatzsucher", {"Jede Truhe zählt."}, "DE", 11, 15, 10, true},
    {"Hot Soup Society",
     {"After the mine there is soup. Recipes are shared, spoons are not.",
      "Nach der Mine gibt es Suppe. Rezepte teilen wir, Löffel nicht.",
      "Po dole je polévka. O\u00A0recepty se dělíme, o\u00A0lžíce ne."},
     "GB",
     12,
     6,
     10,
     true},
    {"Iron Ladder", {"Step by step.", "Stufe um Stufe.", "Krok za krokem."}, "US", 1, 21, 15, true},
    {"Zlata Lopata", {"Lopata je základ."}, "CZ", 6, 11, 10, false},
    {"Sleepy Volcano",
     {"We wake up for events.", "Für Events wachen wir auf.", "Na události se vzbudíme."},
     "GB",
     4,
     14,
     10,
     true},
    {"Map Makers",
     {"No corner stays dark.", "Keine Ecke bleibt dunkel.", "Žádný kout nezůstane tmavý."},
     "DE",
     10,
     18,
     12,
     true},
};
constexpr const char* NAMES[] = {"Anna",  "Bruno", "Clara",  "Dusty", "Emil",   "Fiona", "Gustav", "Hazel",
                                 "Ivo",   "Juno",  "Karel",  "Lotte", "Milo",   "Nora",  "Otto",   "Petra",
                                 "Quinn", "Rosa",  "Sam",    "Tilda", "Uwe",    "Vera",  "Willow", "Xaver",
                                 "Yara",  "Zoe",   "Pebble", "Rusty", "Marble", "Flint"};
constexpr const char* SECOND[] = {"",     "Digger", "Stone", "Mole",  "Lamp", "Gold", "Cave", "77",  "Rock",
                                  "Star", "1990",   "Hill",  "Storm", "XL",   "Fox",  "Bear", "Moss"};

/// Teams from elsewhere keep to their own language.
const char* describe(const TeamRow& row) {
    const char* text = row.description[TeamWorld::language];
    return text ? text : row.description[0];
}

/// Always the same "random" number for a person and a question.
int choose(int person, int question, int choices) {
    uint32_t mix = uint32_t(person) * 2654435761u + uint32_t(question) * 40503u;
    mix ^= mix >> 15;
    mix *= 2246822519u;
    mix ^= mix >> 13;
    return int(mix % uint32_t(choices));
}

/// What other programs, or somebody with too much time, may have written.
constexpr const char* ODD[] = {"#GUI0022",
                               "<color 0x000000>Nobody",
                               "WWWWWWWWWWWWWWWWWWWW",
                               "Two\nlines",
                               "Nguy\xE1\xBB\x85n \xF0\x9F\x98\x80",
                               "\xD8\xA7\xD9\x84\xD8\xB9\xD8\xB1\xD8\xA8\xD9\x8A\xD8\xA9",
                               "Half a letter\xC3"};
const char* oddOf(int number) { return ODD[size_t(number) % std::size(ODD)]; }

std::string oddDescription(int number) {
    std::string text;
    while (text.size() < 250) text += number % 3 == 0 ? "WWWWWWWW " : number % 3 == 1 ? "unbroken" : "a\n";
    return text.substr(0, 250);
}

/// Nobody is called like another.
std::string nameOf(int id) {
    if (TeamWorld::writesOddly && id % 2) return oddOf(id / 2);
    size_t number = size_t(id - FIRST_MEMBER), names = std::size(NAMES);
    return std::string(NAMES[number % names]) + SECOND[(number / names + number) % std::size(SECOND)];
}

Dynamic makeMember(int id, int team, const TeamRow* row) {
    int place = (id - FIRST_MEMBER) % PLACES, level = (row ? row->level : 45) + choose(id, 1, 45);
    return Dynamic::object({{"player_id", id},
                            {"logo_id", 21 + choose(id, 4, 12)},
                            {"name", nameOf(id)},
                            {"level", level},
                            {"score", level * 20 + choose(id, 5, 60) * 10},
                            {"country", row ? row->country : "GB"},
                            {"team_id", team},
                            {"team_left_at", 0},
                            {"badge", row && place == 0 ? "leader" : ""}});
}

} // namespace

void TeamWorld::speak(const std::string& lang) { language = lang == "de" ? 1 : lang == "cs" || lang == "cz" ? 2 : 0; }

int TeamWorld::count() { return int(std::size(TEAMS)); }

Dynamic TeamWorld::team(int id, bool withMembers) {
    int index = id - FIRST_TEAM;
    if (index < 0 || index >= count()) return {};
    const TeamRow& row = TEAMS[index];
    Dynamic members = Dynamic::array();
    int score = 0;
    for (int i = 0; i < row.members; ++i) {
        members.push(makeMember(FIRST_MEMBER + index * PLACES + i, id, &row));
        score += members[i]["score"].toInt();
    }
    Dynamic team = Dynamic::object({{"id", id},
                                    {"logo_id", row.logo},
                                    {"name", row.name},
                                    {"description", describe(row)},
                                    {"member_count", row.members},
                                    {"country", row.country},
                                    {"is_open", row.isOpen ? 1 : 0},
                                    {"min_level", row.level},
                                    {"score", score}});
    if (writesOddly && index % 2) team.set("name", oddOf(index / 2)).set("description", oddDescription(index / 2));
    if (withMembers) team.set("members", members);
    return team;
}

Dynamic TeamWorld::loners() {
    Dynamic all = Dynamic::array();
    for (int i = 0; i < LONERS; ++i) all.push(makeMember(FIRST_MEMBER + count() * PLACES + i, 0, nullptr));
    return all;
}

Dynamic TeamWorld::member(int id) {
    int index = (id - FIRST_MEMBER) / PLACES, place = (id - FIRST_MEMBER) % PLACES;
    if (id < FIRST_MEMBER || index > count() || place >= (index < count() ? TEAMS[index].members : LONERS)) return {};
    return index < count() ? makeMember(id, FIRST_TEAM + index, &TEAMS[index]) : makeMember(id, 0, nullptr);
}

int TeamWorld::teamOfMember(const Player& player, int id) {
    for (const auto& [number, other] : *player.everybody)
        for (const Dynamic& member : other.state["team"]["members"].items())
            if (member["player_id"].toInt() == id) return other.state["team"]["id"].toInt();
    return 0;
}

bool TeamWorld::isNameTaken(const std::string& name) {
    return std::any_of(std::begin(TEAMS), std::end(TEAMS),
                       [&](const TeamRow& row) { return looksLike(row.name, name); });
}

bool TeamWorld::isMemberNameTaken(const std::string& name) {
    for (int id = FIRST_MEMBER; id < FIRST_MEMBER + count() * PLACES + LONERS; ++id)
        if (looksLike(nameOf(id), name)) return true;
    return false;
}

bool TeamWorld::looksLike(const std::string& name, const std::string& other) {
    return toLowerCase(cleanWritten(name)) == toLowerCase(cleanWritten(other));
}

std::string TeamWorld::dateText(int seconds) {
    std::time_t time = seconds;
    std::tm parts{};
    gmtime_r(&time, &parts);
    char text[32];
    return std::string(text, std::strftime(text, sizeof(text), "%Y-%m-%d %H:%M:%S", &parts));
}

void TeamWorld::requireLeader(Player& player) {
    if (!player.part("team")["leads"].toBool()) throw TooLate{};
}
