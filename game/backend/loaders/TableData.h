#pragma once
#include <cstdint>
#include <deque>
#include <string>
#include <string_view>
#include <vector>

/// The rows of one table, close together: a file stays the text that it was, with a note of where each record begins.
/// A record is taken apart when it is first read, and a cell keeps the value that it was first read as.
class TableData {
public:
    struct File {
        std::vector<std::string> columns;
        std::string text;
        size_t rowsBegin = 0; // the end of the text: there are none
    };
    /// Reads the first line. Column names stand between "|", without their "@"; the id's own name is left out.
    static File readHeader(std::string text, bool hasIds);
    /// Takes the records of a file. A later one with the same id replaces the earlier. Without ids they are counted.
    void add(File file, int* counter = nullptr);

    bool has(int id) const { return find(id) != nullptr; }
    std::vector<int> getKeys() const; // in the order of the files
    size_t getCount() const { return _rows.size(); }
    size_t getMemory() const; // bytes

    struct Cell {
        enum Kind : uint8_t { TEXT, NOTHING, INTEGER, NUMBER, INTEGERS, TEXTS };
        uint32_t length = 0;
        uint16_t file = 0;
        Kind kind = TEXT;
        union {
            uint32_t begin; // of a text
            int32_t integer;
            double number;
            uint32_t list;
        };
    };
    /// Null for a record that has fewer cells. Good until the next call.
    Cell* getCell(int id, int column);
    std::string_view getText(const Cell& cell) const {
        return std::string_view(_texts[cell.file]).substr(cell.begin, cell.length);
    }
    std::deque<std::vector<int>> integers; // lists that cells were read as
    std::deque<std::vector<std::string>> texts;

private:
    struct Row {
        int32_t id;
        uint32_t begin, cells; // its first cell, once it was read
        uint16_t file, cellCount; // 0: not read yet
    };
    const Row* find(int id) const;
    void put(int id, uint32_t begin, uint16_t file);
    void grow();
    static size_t hash(int id) { return size_t(uint32_t(id) * 2654435769u); }
    std::vector<std::string> _texts;
    std::vector<Row> _rows;
    std::vector<uint32_t> _index; // open addressing: row + 1
    std::vector<Cell> _cells;
};
