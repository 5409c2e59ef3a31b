#include "desk/art/gather/GameFiles.h"
#include "desk/art/Sheet.h"
#include "desk/art/gather/Prototypes.h"
#include "desk/art/gather/Templates.h"
#include "desk/server/MineMaps.h"
#include "desk/server/Tables.h"
#include "engine/files/GFileOutput.h"
#include "engine/files/GFileSystem.h"
#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

void write(const std::string& path, const std::string& text) {
    Ref<GFileOutput> file = make<GFileOutput>(path);
    file->writeBytes(text);
    if (!file->flush()) throw std::runtime_error("Can't write " + path);
}

/// Keeps the time of its last change: by it the delivery network knows what is new.
void copy(const fs::path& from, const fs::path& to) {
    fs::copy_file(from, to);
    fs::last_write_time(to, fs::last_write_time(from));
}

/// Adds all files of a folder that aren't there yet.
void add(const fs::path& from, const fs::path& to, void (*bring)(const fs::path&, const fs::path&)) {
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(from)) {
        fs::path place = to / entry.path().lexically_relative(from);
        if (entry.is_directory()) fs::create_directories(place);
        else if (!fs::exists(place)) bring(entry.path(), place);
    }
}

/// Stands in for a file that nobody has made yet, so that its screen opens and says so.
void makePlaceholder(const std::string& shipped, const std::string& path) {
    std::string whole = shipped + "/" + path, name = path.substr(path.rfind('/') + 1);
    if (GFileSystem::exists(whole)) return;
    if (path.ends_with("skins.xml") || path.ends_with("skins_loading.xml") || path.ends_with("skins_loading_small.xml"))
        write(whole, "<skins/>\n");
    else if (path.ends_with(".xml"))
        write(whole,
              "<element name=\"placeholder\" anchorRight=\"1\" anchorBottom=\"1\">\n  <element skin=\"@panel_card\" "
              "anchorAlign=\"MIDDLE_CENTER\" pivotAlign=\"MIDDLE_CENTER\" preferredWidth=\"900\" "
              "preferredHeight=\"160\">\n    <element skin=\"@oswald_40_brown_center_middle\" anchorRight=\"1\" "
              "anchorBottom=\"1\" model=\"" +
                  name + "\"/>\n  </element>\n</element>\n");
    else if (path.ends_with(".png"))
        Picture(256, 256)
            .svg("<rect x=\"4\" y=\"4\" width=\"248\" height=\"248\" rx=\"30\" fill=\"#f3d9ff\" stroke=\"#9d6be0\" "
                 "stroke-width=\"8\"/>")
            .text(name, 128, 128, 20, "#6d3fb4")
            .save(whole);
    else if (path.ends_with(".json")) write(whole, "{}\n");
    else write(whole, "");
}

void makePlaceholders(const std::string& shipped) {
    for (const char* sheet : {"gem_popup/gem_popup", "map_manager/map_manager", "map/map", "event/event_map",
                              "museum/museum", "black_box/black_box", "tower/tower"}) {
        std::string path = shipped + "/assets/" + sheet,
                    name = std::string(sheet).substr(std::string(sheet).find('/') + 1);
        if (!GFileSystem::exists(path + ".xml")) Sheet().add(name + "_spare", Picture(8, 8)).save(path);
    }
#define PRELOADER(name, path) makePlaceholder(shipped, path);
#define CATALOGUE(name, path) makePlaceholder(shipped, path);
#include "game/backend/storage/ShippedFiles.inc"
#undef PRELOADER
#undef CATALOGUE
}

/// What the first mine and its people need comes with the app, so that the first minutes wait for no network.
void shipFirstMinutes(const std::string& shipped, const std::string& content) {
    constexpr int FIRST_MINE = 1;
    const std::string to = shipped + "/assets/tutorial/mine/";
    for (const auto& [folder, beginnings] : {
             std::pair("all/", std::vector<std::string>{"tile_dirt_", "tile_clay_", "tile_find_", "tile_rock_cave",
                                                        "background_cave", "mine_", "loot_", "mat_wood", "mat_stone",
                                                        "use_bread", "use_apple", "artifact_1.", "artifact_1_",
                                                        "artifact_2", "mat_berry", "mat_story_star"}),
             {"quests/", {"npc_explorer"}},
         }) {
        fs::create_directories(to + "graphics/" + folder);
        std::string from = content + "/mobile/graphics/" + folder;
        for (const std::string& file : GFileSystem::getDirectoryListing(from))
            if (std::ranges::any_of(beginnings, [&](const std::string& name) { return file.starts_with(name); }))
                fs::copy_file(from + file, to + "graphics/" + folder + file, fs::copy_options::skip_existing);
    }
    const std::string sounds = "/mobile/sounds/ogg/";
    fs::create_directories(shipped + sounds);
    for (const char* name : {"dig_clay.ogg", "dig_clay_2.ogg", "dig_find.ogg", "dig_find_2.ogg", "dig_stone.ogg",
                             "dig_stone_2.ogg", "music_mine.ogg", "pull_lever.ogg", "voice_man.ogg"})
        fs::copy_file(content + sounds + name, shipped + sounds + name, fs::copy_options::skip_existing);
    Tables::setFolders({content});
    TableRows rows;
    MineMaps::folder = to + "floors";
    MineMaps(content + "/mines", rows).writePlans(FIRST_MINE);
}

/// Whatever a player can hold has a picture: without one he would look at an hourglass.
void checkPictures(const std::string& content) {
    const std::string ICONS = "icons.txt", BUILDINGS = "Buildings.cpp", COSTUMES = "puppets/Cast.cpp", ALL = "all/";
    struct Kind {
        std::string table, column, folder, drawnBy;
    };
    std::vector<Kind> kinds = {{"buildings", "mobile_asset", ALL, BUILDINGS},
                               {"buildings", "pack_mobile_asset", ALL, BUILDINGS},
                               {"murro_skins", "mobile_asset", "gui/murro_skin/", COSTUMES}};
    for (const char* table : {"artifacts", "extensions", "extras", "materials", "tablets", "tokens", "usables"})
        kinds.push_back({table, "mobile_asset", ALL, ICONS});
    for (const Kind& kind : kinds)
        for (int id : Tables::getIds(kind.table)) {
            std::string name = Tables::getText(kind.table, id, kind.column);
            if (!GFileSystem::exists(content + "/mobile/graphics/" + kind.folder + name + ".png"))
                throw std::runtime_error(kind.table + " " + std::to_string(id) + " has no picture: desk/art/" +
                                         kind.drawnBy + " doesn't draw \"" + name + "\"");
        }
}

} // namespace

void GameFiles::gather(const std::string& source, const std::string& drawn, const std::string& build) {
    const std::string made = build + "/gathered", shipped = made + "/shipped", content = made + "/cdn";
    fs::remove_all(made);
    for (const char* part : {"/shipped", "/cdn"}) {
        fs::create_directories(made + part);
        add(source + "/desk" + part, made + part, copy);
        add(drawn + part, made + part, fs::create_hard_link); // they are large, and nobody writes to them
    }
    shipFirstMinutes(shipped, content);
    checkPictures(content);
    Prototypes::fill(shipped + "/assets");
    Templates::convert(source + "/desk/shipped/assets/prefabs", shipped + "/assets/prefabs");
    makePlaceholders(shipped);
    for (const char* part : {"/shipped", "/cdn"}) replace(made + part, build + part);
    fs::remove(made);
}

void GameFiles::replace(const std::string& made, const std::string& place) {
    const std::string former = place + ".old";
    fs::remove_all(former);
    if (fs::exists(place)) fs::rename(place, former);
    fs::rename(made, place);
    fs::remove_all(former);
}
