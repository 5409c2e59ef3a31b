#include "game/backend/loaders/TableData.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include <cstring>

TableData::File TableData::readHeader(std::string text, bool hasIds) {
    File file;
    size_t end = text.find('\n');
    file.rowsBegin = text.size();
    if (end != std::string::npos) {
        file.columns = split(replaceAll(std::string_view(text).substr(0, end), "@", ""), "|");
        if (hasIds) file.columns.erase(file.columns.begin());
        if (text.find('\n', end + 1) != std::string::npos) file.rowsBegin = end + 1;
    }
    file.text = std::move(text);
    return file;
}

static int readId(const char* begin, const char* end) {
    int id = 0;
    const char* at = begin;
    while (at < end && *at >= '0' && *at <= '9' && at - begin < 9) id = id * 10 + (*at++ - '0');
    return at == end && at > begin ? id : ReflectUtil::stringToIntDef(std::string_view(begin, size_t(end - begin)), 0);
}

void TableData::add(File file, int* counter) {
    uint16_t number = uint16_t(_texts.size());
    _texts.push_back(std::move(file.text));
    const std::string& text = _texts.back();
    const char *start = text.data(), *end = start + text.size(), *line = start + file.rowsBegin;
    while (const char* next =
               line < end ? static_cast<const char*>(std::memchr(line, '\n', size_t(end - line))) : nullptr) {
        const char* bar = counter ? line - 1 : static_cast<const char*>(std::memchr(line, '|', size_t(next - line)));
        if (bar && next > line) put(counter ? (*counter)++ : readId(line, bar), uint32_t(bar + 1 - start), number);
        line = next + 1; // what follows the last line feed is not a record
    }
}

void TableData::put(int id, uint32_t begin, uint16_t file) {
    if (_rows.size() * 3 >= _index.size() * 2) grow();
    size_t mask = _index.size() - 1, i = hash(id) & mask;
    while (_index[i] && _rows[_index[i] - 1].id != id) i = (i + 1) & mask;
    Row row{id, begin, 0, file, 0};
    if (_index[i]) _rows[_index[i] - 1] = row;
    else {
        _rows.push_back(row);
        _index[i] = uint32_t(_rows.size());
    }
}

void TableData::grow() {
    _index.assign(_index.empty() ? 16 : _index.size() * 2, 0);
    size_t mask = _index.size() - 1;
    for (uint32_t row = 0; row < _rows.size(); ++row) {
        size_t i = hash(_rows[row].id) & mask;
        while (_index[i]) i = (i + 1) & mask;
        _index[i] = row + 1;
    }
}

const TableData::Row* TableData::find(int id) const {
    if (_index.empty()) return nullptr;
    size_t mask = _index.size() - 1;
    for (size_t i = hash(id) & mask; _index[i]; i = (i + 1) & mask)
        if (_rows[_index[i] - 1].id == id) return &_rows[_index[i] - 1];
    return nullptr;
}

TableData::Cell* TableData::getCell(int id, int column) {
    auto* row = const_cast<Row*>(find(id));
    if (!row) return nullptr;
    if (!row->cellCount) {
        const std::string& text = _texts[row->file];
        size_t end = text.find('\n', row->begin), at = row->begin;
        row->cells = uint32_t(_cells.size());
        for (size_t bar = 0; bar < end; at = bar + 1) {
            bar = std::min(text.find('|', at), end);
            Cell cell;
            cell.begin = uint32_t(at);
            cell.length = uint32_t(bar - at);
            cell.file = row->file;
            _cells.push_back(cell);
            ++row->cellCount;
        }
    }
    return column < row->cellCount ? &_cells[row->cells + size_t(column)] : nullptr;
}

std::vector<int> TableData::getKeys() const {
    std::vector<int> keys;
    keys.reserve(_rows.size());
    for (const Row& row : _rows) keys.push_back(row.id);
    return keys;
}

size_t TableData::getMemory() const {
    size_t bytes = _rows.capacity() * sizeof(Row) + _index.capacity() * 4 + _cells.capacity() * sizeof(Cell);
    for (const std::string& text : _texts) bytes += text.capacity();
    return bytes;
}
