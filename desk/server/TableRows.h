#pragma once
#include "base/Text.h"
#include <algorithm>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

/// Rows for the game's tables, made from what is easier to write. Only columns that hold something are named.
class TableRows {
public:
    using Row = std::map<std::string, std::string>;
    /// The texts of a folder that rows are made from, in order.
    static std::vector<std::filesystem::path> findTexts(const std::string& folder) {
        std::vector<std::filesystem::path> texts;
        if (std::filesystem::exists(folder))
            for (const std::filesystem::directory_entry& entry : std::filesystem::directory_iterator(folder))
                if (entry.path().extension() == ".txt") texts.push_back(entry.path());
        std::ranges::sort(texts);
        return texts;
    }

    Row& add(const std::string& table, Row row) {
        _rows[table].push_back(std::move(row));
        return _rows[table].back();
    }
    Row& last(const std::string& table) { return _rows[table].back(); }

    /// In the order of the table's columns, the first line that the game expects.
    std::string getText(const std::string& table, const std::string& columns) const {
        auto found = _rows.find(table);
        if (found == _rows.end()) return "";
        std::string text;
        for (const Row& row : found->second) {
            std::vector<std::string> cells;
            for (const std::string& column : split(columns.substr(0, columns.find('\n')), "|"))
                cells.push_back(row.contains(column) ? row.at(column) : "");
            text += join(cells, "|") + "\n";
        }
        return text;
    }

private:
    std::map<std::string, std::vector<Row>> _rows;
};
