#include "desk/server/Tables.h"
#include "base/Dynamic.h"
#include "base/Text.h"
#include <filesystem>
#include <fstream>
#include <sstream>

static std::vector<std::string> folders;
static std::map<std::string, std::map<int, std::map<std::string, std::string>>> tables;

void Tables::setFolders(std::vector<std::string> all) {
    folders = std::move(all);
    forget();
}

void Tables::forget() { tables.clear(); }

const Tables::Rows& Tables::getRows(const std::string& table) {
    auto [entry, isNew] = tables.try_emplace(table);
    if (!isNew) return entry->second;
    for (const std::string& folder : folders) {
        std::string path = folder + "/quarn/" + table + ".quarn";
        if (!std::filesystem::exists(path)) continue;
        std::stringstream text;
        text << std::ifstream(path).rdbuf();
        std::vector<std::string> lines = split(text.str(), "\n"), columns = split(lines[0], "|");
        for (size_t i = 1; i < lines.size(); ++i) {
            std::vector<std::string> cells = split(lines[i], "|");
            for (size_t c = 0; c < cells.size() && c < columns.size() && !cells[0].empty(); ++c)
                entry->second[Dynamic(cells[0]).toInt()][columns[c]] = cells[c];
        }
        break;
    }
    return entry->second;
}

std::vector<int> Tables::getIds(const std::string& table) {
    std::vector<int> ids;
    for (const auto& [id, row] : getRows(table)) ids.push_back(id);
    return ids;
}

std::vector<int> Tables::findRows(const std::string& table, const std::string& column, int value) {
    std::vector<int> ids = getIds(table);
    std::erase_if(ids, [&](int id) { return getInt(table, id, column) != value; });
    return ids;
}

std::string Tables::getText(const std::string& table, int id, const std::string& column) {
    const Rows& rows = getRows(table);
    auto row = rows.find(id);
    auto cell = row != rows.end() ? row->second.find(column) : std::map<std::string, std::string>::const_iterator();
    return row != rows.end() && cell != row->second.end() ? cell->second : "";
}

int Tables::getInt(const std::string& table, int id, const std::string& column) {
    return Dynamic(getText(table, id, column)).toInt();
}

std::string Tables::translate(const std::string& lang, const std::string& key) {
    std::string code = lang == "cs" ? "CZ" : toUpperCase(lang), line;
    for (const std::string& folder : folders)
        for (std::ifstream file(folder + "/localization_crowdin/" + code + "/localization.csv");
             std::getline(file, line);)
            if (line.starts_with(key + "*#*")) return line.substr(key.size() + 3);
    return code != "EN" ? translate("en", key) : "";
}

std::vector<int> Tables::getList(const std::string& table, int id, const std::string& column) {
    std::vector<int> list;
    for (const std::string& entry : split(getText(table, id, column), ","))
        if (int value = Dynamic(entry).toInt()) list.push_back(value);
    return list;
}
