#include "base/Lists.h"
#include "base/Text.h"
#include "desk/server/CdnFolder.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/ZIPLoader.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <set>
#include <sstream>

namespace fs = std::filesystem;

static std::string read(const fs::path& file) {
    std::stringstream text;
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return text.str();
}

TEST(CdnFolder, EveryTableHasTheColumnsThatTheGameReads) {
    Ref<LoadersManager> loaders = make<LoadersManager>();
    loaders->init(1);
    int written = 0;
    for (const auto& [file, columns] : loaders->describeFiles()) {
        std::string text = read("desk/cdn/" + file);
        if (text.empty()) continue;
        ++written;
        EXPECT_TRUE(text.ends_with("\n") && text.find('\r') == std::string::npos && !text.starts_with("\xef\xbb\xbf"))
            << file;
        std::vector<std::string> there = split(replaceAll(text.substr(0, text.find('\n')), "@", ""), "|");
        for (const std::string& column : split(columns.substr(0, columns.size() - 1), "|"))
            EXPECT_TRUE(column == "id" || contains(there, column)) << file << " lacks " << column;
        std::set<std::string> ids;
        for (const std::string& line : split(text, "\n")) {
            if (line.empty()) continue;
            EXPECT_LE(split(line, "|").size(), there.size()) << file << ": " << line;
            EXPECT_TRUE(ids.insert(line.substr(0, line.find('|'))).second) << file << " has two of " << line;
        }
    }
    EXPECT_GT(written, 5);
    loaders->dispose();
}

TEST(CdnFolder, NoTextIsWrittenTwice) {
    std::map<std::string, std::string> written;
    for (const fs::directory_entry& entry : fs::directory_iterator("desk/cdn/texts/EN"))
        for (const std::string& line : split(read(entry.path()), "\n")) {
            std::string key = line.substr(0, line.find("*#*")), file = entry.path().filename();
            EXPECT_TRUE(line.empty() || written.emplace(key, file).second)
                << key << " is in " << written[key] << " and in " << file;
        }
}

TEST(CdnFolder, MakesWhatNobodyWrote) {
    std::string folder = fs::temp_directory_path() / ("murro-cdn-" + std::to_string(getpid()));
    fs::remove_all(folder);
    fs::create_directories(folder + "/written/texts/EN");
    fs::create_directories(folder + "/written/texts/CZ");
    fs::create_directories(folder + "/written/quarn");
    std::ofstream(folder + "/written/quarn/events.quarn") << "id|start\n1|0\n\n"; // as some editors leave it
    std::ofstream(folder + "/written/texts/EN/a.txt") << "HI*#*Hello\nBYE*#*Bye\n";
    std::ofstream(folder + "/written/texts/CZ/a.txt") << "HI*#*Ahoj\n";
    int version = CdnFolder(folder + "/written", folder + "/made").getVersion();
    EXPECT_EQ(read(folder + "/made/localization_crowdin/CZ/localization.csv"), "BYE*#*Bye\nHI*#*Ahoj\n");
    EXPECT_GT(ZIPLoader::unpack(read(folder + "/made/quarn.zip")).size(), 85u);
    EXPECT_EQ(CdnFolder(folder + "/written", folder + "/made").getVersion(), version);
    std::ofstream(folder + "/written/texts/CZ/a.txt") << "HI*#*Nazdar\n";
    EXPECT_NE(CdnFolder(folder + "/written", folder + "/made").getVersion(), version);
    EXPECT_EQ(read(folder + "/made/localization_crowdin/CZ/localization.csv"), "BYE*#*Bye\nHI*#*Nazdar\n");
    fs::remove_all(folder);
}
