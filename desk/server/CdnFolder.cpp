#include "desk/server/CdnFolder.h"
#include "base/Text.h"
#include "desk/server/MineMaps.h"
#include "desk/server/QuestBook.h"
#include "desk/server/Seasons.h"
#include "desk/server/Tables.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <stdexcept>
#include <zip.h>

namespace fs = std::filesystem;

namespace {

std::string read(const fs::path& file) {
    std::stringstream text;
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return text.str();
}

void write(const fs::path& file, const std::string& text) {
    fs::create_directories(file.parent_path());
    fs::path fresh = file.string() + ".new";
    if (!(std::ofstream(fresh, std::ios::binary) << text)) throw std::runtime_error("Can't write " + file.string());
    fs::rename(fresh, file);
}

constexpr const char* MARK = "version"; // the file that says which was made

/// Each table with its first line, as the game's loaders expect it.
std::vector<std::pair<std::string, std::string>> expectedTables() {
    Ref<LoadersManager> loaders = make<LoadersManager>();
    loaders->init(1);
    auto files = loaders->describeFiles();
    loaders->dispose();
    return files;
}

/// "{day 3}" in a table is the beginning of the fourth day of this round of events, "{round}" its number.
std::string fillDates(const std::string& table) {
    const int64_t begin = int64_t(Seasons::getBegin()), DAY = 86400;
    std::string text;
    size_t done = 0;
    for (size_t at; (at = table.find("{day ", done)) != std::string::npos;) {
        size_t end = table.find('}', at);
        if (end == std::string::npos) throw std::runtime_error("A date isn't closed: " + table.substr(at, 20));
        text += table.substr(done, at - done) + std::to_string(begin + std::stoll(table.substr(at + 5)) * DAY);
        done = end + 1;
    }
    return replaceAll(text + table.substr(done), "{round}", std::to_string(begin / DAY / Seasons::DAYS));
}

} // namespace

CdnFolder::CdnFolder(const std::string& written, const std::string& made)
    : _written(written), _made(made), _tables(expectedTables()) {
    std::vector<std::string> state;
    if (fs::exists(_written))
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(_written))
            if (entry.is_regular_file())
                state.push_back(entry.path().string() + std::to_string(entry.file_size()) + " " +
                                std::to_string(entry.last_write_time().time_since_epoch().count()));
    std::sort(state.begin(), state.end());
    for (const auto& [file, columns] : _tables) state.push_back(file + columns);
    _state = join(state, "\n");
    MineMaps::folder = (fs::path(_made) / "json/floors").string();
    Tables::setFolders({_made, _written});
    beginRound();
    if (read(fs::path(_made) / MARK) == std::to_string(_version)) return;
    fs::remove_all(_made);
    makeTables(true);
    makeTexts();
    finish();
}

void CdnFolder::beginRound() {
    _round = Seasons::getBegin();
    _version = std::stoi(md5Hex(_state + std::to_string(int64_t(_round))).substr(0, 7), nullptr, 16);
}

/// Players may be reading the old ones: each file is replaced whole.
void CdnFolder::update() {
    if (_round == Seasons::getBegin()) return;
    beginRound();
    makeTables(false);
    finish();
}

void CdnFolder::change(const std::string& table, const std::string& id, const std::string& column,
                       const std::string& value) {
    std::string file = "quarn/" + table + ".quarn", text = read(fs::path(_made) / file);
    std::vector<std::string> rows = split(text.empty() ? read(fs::path(_written) / file) : text, "\n"),
                             columns = split(rows[0], "|");
    auto row = std::ranges::find_if(rows, [&](const std::string& line) { return line.starts_with(id + "|"); });
    auto place = size_t(std::ranges::find(columns, column) - columns.begin());
    if (row == rows.end() || (!column.empty() && place == columns.size()))
        throw std::runtime_error("No such cell: " + table + " " + id + " " + column);
    if (column.empty()) rows.erase(row);
    else {
        std::vector<std::string> cells = split(*row, "|");
        cells[place] = value;
        *row = join(cells, "|");
    }
    write(fs::path(_made) / file, join(rows, "\n"));
    _state += id + column + value; // the next start makes all tables anew, also when another round has begun by then
    ++_version;
    finish();
}

void CdnFolder::finish() {
    Tables::forget(); // they have their dates now
    makeArchive();
    write(fs::path(_made) / MARK, std::to_string(_version));
}

void CdnFolder::makeTables(bool withPlans) {
    TableRows rows;
    MineMaps maps((fs::path(_written) / "mines").string(), rows);
    if (withPlans) maps.writePlans();
    QuestBook((fs::path(_written) / "quests").string(), rows);
    for (const auto& [file, columns] : _tables) {
        std::string table = fs::path(file).lexically_relative("quarn").replace_extension().string();
        fs::path written = fs::path(_written) / file;
        if (!fs::exists(written)) write(fs::path(_made) / file, columns + fillDates(rows.getText(table, columns)));
        else if (std::string text = read(written), dated = fillDates(text); dated != text)
            write(fs::path(_made) / file, dated);
    }
}

/// What a language lacks is said in English.
void CdnFolder::makeTexts() {
    using Texts = std::map<std::string, std::string>;
    auto gather = [this](const std::string& lang, Texts texts) {
        fs::path folder = fs::path(_written) / "texts" / lang;
        if (!fs::exists(folder)) return texts;
        for (const fs::directory_entry& entry : fs::directory_iterator(folder))
            for (const std::string& line : split(read(entry.path()), "\n"))
                if (size_t end = line.find("*#*"); end != std::string::npos)
                    texts[line.substr(0, end)] = line.substr(end + 3);
        return texts;
    };
    const Texts english = gather("EN", {});
    std::string hashes;
    for (const std::string& lang : LocalizationManager::AVAILABLE_LANGS) {
        std::string text;
        for (const auto& [key, value] : gather(lang, english)) text += key + "*#*" + value + "\n";
        std::string name = lang + "/localization.csv";
        write(fs::path(_made) / "localization_crowdin" / name, text);
        hashes += name + "," + md5Hex(text).substr(0, 8) + "\n";
    }
    write(fs::path(_made) / "localization_crowdin/hash_file.csv", hashes);
}

void CdnFolder::makeArchive() {
    std::string path = (fs::path(_made) / "quarn.zip").string();
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    if (!archive) throw std::runtime_error("Can't write " + path);
    for (const auto& [file, columns] : _tables) {
        fs::path source = fs::path(_made) / file;
        if (!fs::exists(source)) source = fs::path(_written) / file;
        zip_source_t* content = zip_source_file(archive, source.c_str(), 0, 0);
        zip_int64_t index = zip_file_add(archive, file.c_str(), content, ZIP_FL_OVERWRITE);
        if (index < 0) zip_source_free(content);
        else zip_set_file_compression(archive, zip_uint64_t(index), ZIP_CM_STORE, 0); // it doesn't go far
    }
    if (zip_close(archive) < 0) {
        zip_discard(archive);
        throw std::runtime_error("Can't write " + path);
    }
}
