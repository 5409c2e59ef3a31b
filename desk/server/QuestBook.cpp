#include "desk/server/QuestBook.h"
#include "desk/server/MineFloor.h"
#include <algorithm>
#include <fstream>
#include <stdexcept>

QuestBook::QuestBook(const std::string& folder, TableRows& rows) : _rows(rows) {
    const std::string tables = folder + "/../quarn/";
    _eventStarts = readColumn(tables + "events.quarn", "start");
    for (const char* kind : {"material", "token", "usable", "artifact"})
        _pictures[kind] = readColumn(tables + kind + "s.quarn", "mobile_asset");
    for (const std::filesystem::path& file : TableRows::findTexts(folder)) {
        std::ifstream text(file);
        int number = 0;
        for (std::string line; ++number, std::getline(text, line);) try {
                readLine(line);
            } catch (const std::exception& error) {
                throw std::runtime_error(file.string() + ":" + std::to_string(number) + ": " + error.what());
            }
    }
}

QuestBook::Column QuestBook::readColumn(const std::string& table, const std::string& column) {
    std::ifstream text(table);
    Column all;
    std::vector<std::string> columns;
    for (std::string line; std::getline(text, line);) {
        std::vector<std::string> cells = split(line, "|");
        if (columns.empty()) columns = cells;
        else if (size_t cell = size_t(std::ranges::find(columns, column) - columns.begin()); cell < cells.size())
            all[cells[0]] = cells[cell];
    }
    return all;
}

/// People offer nothing before it is finished. What needs nothing at all begins only where a tutorial lists it.
static constexpr const char* FIRST = "1";

static void append(std::string& list, const std::string& id) { list += (list.empty() ? "" : ",") + id; }

void QuestBook::readLine(const std::string& line) {
    std::vector<std::string> words = split(line, " ");
    std::erase(words, "");
    if (words.empty() || words[0][0] == '/') return;
    auto word = [&](size_t index) {
        return index < words.size() ? words[index] : throw std::runtime_error("something lacks in \"" + line + "\"");
    };
    const std::string& what = words[0];
    if (what == "quest") { // quest 3 side
        _quest = word(1);
        _step = "";
        _rows.add("quests", {{"id", _quest}, {"quest_type", word(2)}, {"heading_text", "Q" + _quest}});
        return;
    }
    if (_quest.empty()) throw std::runtime_error("a quest begins with \"quest 1 main\"");
    TableRows::Row& quest = _rows.last("quests");
    if (what == "auto") quest["auto"] = "1";
    else if (what == "npc") { // npc 13 at floor 2
        quest["npc_id"] = word(1);
        quest["active_text"] = "Q" + _quest + "A";
        if (quest["req_quest"].empty()) quest["req_quest"] = FIRST;
        if (words.size() > 2) quest["take_in_type"] = word(3), quest["take_in_id"] = word(4);
    } else if (what == "event") { // it decides when they begin: nobody begins its quests on the eve
        quest["event_id"] = word(1);
        quest["start"] = _eventStarts[word(1)];
        if (quest["req_quest"] == FIRST) quest["req_quest"] = "";
    } else if (what == "line") quest["quest_line"] = word(1);
    else if (what == "after") quest["req_quest"] = word(1);
    else if (what == "region") quest["region"] = word(1);
    else if (what == "group") { // group B after 2: it begins earlier or later for them
        if (word(2) != "after") throw std::runtime_error("after it comes \"after 1,2\"");
        std::string id = std::to_string(++_groups);
        _rows.add("quests_ab_tests", {{"id", id}, {"group", word(1)}, {"auto", quest["auto"]}, {"req_quest", word(3)}});
        append(quest["ab_tests"], id);
    } else if (what == "pays") { // pays material 1 100, or only in region 1
        std::string id = std::to_string(++_rewards);
        _rows.add("quests_reward", {{"id", id},
                                    {"type", word(1)},
                                    {"object_id", word(2)},
                                    {"amount", word(3)},
                                    {"region_id", words.size() > 5 ? words[5] : "0"}});
        append(quest["reward"], id);
    } else if (what == "gives") { // gives murro_skin 48 1, as the step ends
        std::string id = std::to_string(++_rewards);
        _rows.add("quests_steps_reward", {{"id", id}, {"type", word(1)}, {"object_id", word(2)}, {"amount", word(3)}});
        append(_rows.last("quests_steps")["reward"], id);
    } else if (what == "step") { // step explorer: he speaks
        int order = int(split(quest["steps"], ",").size()) + (quest["steps"].empty() ? 0 : 1);
        _step = std::to_string(std::stoi(_quest) * 10 + order);
        append(quest["steps"], _step);
        std::string text = "Q" + _quest + "S" + std::to_string(order);
        _rows.add("quests_steps", {{"id", _step},
                                   {"order_id", std::to_string(order)},
                                   {"description_text", text},
                                   {"hint_text", text + "H"},
                                   {"npc_speaker", words.size() > 1 ? words[1] : ""}});
    } else if (_step.empty()) throw std::runtime_error("what is " + what + "?");
    else if (what == "comes" || what == "leaves") { // comes 14 13 1 17,8 as the step begins, leaves .. as it ends
        std::string id = std::to_string(++_changes), column = what == "comes" ? "floor_ch_init" : "floor_ch";
        std::vector<std::string> cell = split(word(4), ",");
        _rows.add("quests_steps_" + column, {{"id", id},
                                             {"action", what == "comes" ? "spawn_npc" : "remove_npc"},
                                             {"object_id", word(1)},
                                             {"loc_id", word(2)},
                                             {"floor_id", word(3)},
                                             {"column", std::to_string(std::stoi(cell[0]) + MineFloor::MARGIN)},
                                             {"row", std::to_string(std::stoi(cell.at(1)) + MineFloor::MARGIN)}});
        append(_rows.last("quests_steps")[column], id);
    } else if (what == "camp") { // camp spawn 13 2 3, as the step begins
        std::string id = std::to_string(++_changes);
        _rows.add("quests_steps_camp_ch_init",
                  {{"id", id}, {"action", word(1)}, {"object_id", word(2)}, {"row", word(3)}, {"column", word(4)}});
        append(_rows.last("quests_steps")["camp_ch_init"], id);
    } else if (what == "town") addTownChange(words);
    else addObjective(words);
}

/// town 2 guest 27 5, as the step begins; town 2 farewell 5 and town 2 statue 1 6, as it ends
void QuestBook::addTownChange(const std::vector<std::string>& words) {
    auto word = [&](size_t index) {
        return index < words.size() ? words[index] : throw std::runtime_error("something lacks after town");
    };
    const std::string what = word(2), id = std::to_string(++_changes);
    bool isGuest = what == "guest", isFarewell = what == "farewell";
    if (!isGuest && !isFarewell && what != "statue") throw std::runtime_error("what is " + what + "?");
    std::string column = isGuest ? "city_ch_init" : "city_ch";
    _rows.add("quests_steps_" + column, {{"id", id},
                                         {"city_id", word(1)},
                                         {"layer", what == "statue" ? "decoration" : "npc"},
                                         {"value", isFarewell ? "0" : word(3)},
                                         {"slot_id", word(isFarewell ? 3 : 4)}});
    append(_rows.last("quests_steps")[column], id);
}

/// What he does besides digging, by the word of a quest. It is counted as a token: quarn/token_mechanics.quarn.
struct Deed {
    const char *word, *token, *text, *place;
};
static constexpr Deed DEEDS[] = {{"rubble", "116", "OBJRUBBLE", "camp"},
                                 {"caravan", "105", "OBJCARAVAN", "camp"},
                                 {"forge", "109", "OBJFORGE", "camp"},
                                 {"pot", "119", "OBJPOT", "cooking_popup"},
                                 {"toy", "112", "OBJTOY", "crafting_popup"}};

/// talk 25 at floor 1; get material 3 5 at floor 1; have material 9 5 ..; clear 3; enter 2; build energy
void QuestBook::addObjective(const std::vector<std::string>& words) {
    auto word = [&](size_t index) {
        return index < words.size() ? words[index] : throw std::runtime_error("something lacks after " + words[0]);
    };
    TableRows::Row &quest = _rows.last("quests"), &step = _rows.last("quests_steps");
    std::string id = std::to_string(++_objectives),
                order = std::to_string(split(step["objectives"], ",").size() + (step["objectives"].empty() ? 0 : 1));
    bool isNews = words[0] == "news", isCostume = words[0] == "costume";
    const auto* deed = std::ranges::find(DEEDS, words[0], &Deed::word);
    bool isDeed = deed != std::end(DEEDS);
    TableRows::Row row{{"id", id},
                       {"objective_id", order},
                       {"amount", "1"},
                       {"type", isNews || isCostume ? "client" : words[0]},
                       {"object_id", isNews      ? "2"
                                     : isCostume ? "1"
                                     : isDeed    ? deed->token
                                                 : word(1)}};
    size_t place = 2;
    if (isNews) row["desc"] = "OBJNEWS", row["object_type"] = "building"; // for its picture
    else if (isCostume) row["desc"] = "OBJCOSTUME";
    else if (words[0] == "talk") row["desc"] = "OBJTALK", row["npc_text"] = step["description_text"] + "T";
    else if (words[0] == "clear" || words[0] == "enter") {
        row["type"] = "get";
        row["object_type"] = words[0] == "clear" ? "clear_mine" : "create_mine";
        row["desc"] = (words[0] == "clear" ? "OBJCLEAR" : "OBJENTER") + word(1);
        row["location_type"] = "floor";
        row["location_id"] = word(1);
    } else if (words[0] == "build") { // something that brings energy, or holds more of it
        row["type"] = "get";
        row["object_id"] = "0";
        row["object_type"] = word(1) == "energy" ? "building_reg" : "building_store";
        row["desc"] = word(1) == "energy" ? "OBJBUILD" : "OBJSTORE";
        row["location_type"] = "camp";
        row["location_id"] = "0";
    } else if (isDeed) {
        row["type"] = "get";
        row["object_type"] = "token";
        row["desc"] = deed->text;
        row["location_type"] = deed->place;
        row["location_id"] = "0";
        if (quest["mobile_asset"].empty()) quest["mobile_asset"] = _pictures["token"][deed->token];
    } else if (words[0] == "get" || words[0] == "have" || words[0] == "spend" || words[0] == "check") {
        row["object_type"] = word(1);
        row["object_id"] = word(2);
        row["amount"] = word(3);
        if (quest["mobile_asset"].empty()) quest["mobile_asset"] = _pictures[word(1)][word(2)];
        row["desc"] = words[0] == "have" ? "OBJHAVE" : words[0] == "spend" ? "OBJSPEND" + _quest : "OBJGET";
        place = 4;
    } else throw std::runtime_error("what is " + words[0] + "?");
    if (place < words.size()) {
        if (word(place) != "at") throw std::runtime_error("after it comes \"at floor 1\" or \"at camp 0\"");
        row["location_type"] = word(place + 1);
        row["location_id"] = word(place + 2);
    }
    _rows.add("quests_steps_objectives", row);
    append(step["objectives"], id);
}
