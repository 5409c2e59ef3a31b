#include "desk/art/Buildings.h"
#include "desk/art/Camp.h"
#include "desk/art/Caves.h"
#include "desk/art/Film.h"
#include "desk/art/FontPage.h"
#include "desk/art/Ground.h"
#include "desk/art/Icons.h"
#include "desk/art/Kit.h"
#include "desk/art/Landmarks.h"
#include "desk/art/Loading.h"
#include "desk/art/LowerCamp.h"
#include "desk/art/Maps.h"
#include "desk/art/Mine.h"
#include "desk/art/MiniGames.h"
#include "desk/art/Shop.h"
#include "desk/art/Sounds.h"
#include "desk/art/Sparks.h"
#include "desk/art/TeamLogos.h"
#include "desk/art/Templates.h"
#include "desk/art/puppets/Cast.h"
#include "desk/server/MineMaps.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileOutput.h"
#include "engine/files/GFileSystem.h"
#include <algorithm>
#include <filesystem>
#include <iostream>
#include <stdexcept>

namespace {

constexpr const char* LETTER_EDGE = "#4a2a18";

void write(const std::string& path, const std::string& text) {
    Ref<GFileOutput> file = make<GFileOutput>(path);
    file->writeBytes(text);
    if (!file->flush()) throw std::runtime_error("Can't write " + path);
}

void drawFonts(const std::string& folder) {
    const std::string bold = "RobotoCondensed-Bold.ttf";
    FontPage{bold}.save(folder + "oswald_bold");
    FontPage{bold, LETTER_EDGE, 75, 30}.save(folder + "murro_typeface");
    FontPage{bold, LETTER_EDGE, 110, 40}.save(folder + "murro_outline");
    FontPage{bold}.save(folder + "font_bold");
    FontPage{"RobotoCondensed-Regular.ttf"}.save(folder + "font_regular");
    FontPage{bold, "", 0, 55}.save(folder + "font_bold_shadow");
}

void drawCommon(const std::string& folder) {
    auto plain = [&](const std::string& name, const std::string& color) {
        Picture(8, 8)
            .svg("<rect width=\"8\" height=\"8\" fill=\"" + color + "\"/>")
            .save(folder + "common/" + name + ".png");
    };
    plain("g2d_white", "#ffffff");
    plain("g2d_black", "#000000");
    plain("shop_bg_white", "#ffffff"); // stands in for a picture that has no name
    plain("g2d_anthracite", "#2b2030");
    Picture(128, 128)
        .svg("<defs><radialGradient id=\"f\"><stop stop-color=\"#1a1020\"/><stop offset=\".6\" stop-color=\"#1a1020\" "
             "stop-opacity=\".9\"/>"
             "<stop offset=\"1\" stop-color=\"#1a1020\" stop-opacity=\"0\"/></radialGradient></defs><rect "
             "width=\"128\" height=\"128\" fill=\"url(#f)\"/>")
        .save(folder + "common/fog.png");
    // Whatever has no picture yet shows this one.
    Picture(128, 128)
        .svg("<rect x=\"4\" y=\"4\" width=\"120\" height=\"120\" rx=\"22\" fill=\"#f3d9ff\" stroke=\"#9d6be0\" "
             "stroke-width=\"8\" stroke-dasharray=\"18 10\"/>")
        .text("?", 64, 64, 84, "#9d6be0")
        .save(folder + "common/dev.png");
    for (const auto& [kind, color] : {std::pair("dig", "#f09a1a"),
                                      {"push", "#4aa8e8"},
                                      {"use", "#4fa31f"},
                                      {"vision", "#9d6be0"},
                                      {"default", "#8a7f7c"}})
        for (const char* way : {"one-way", "two-way"}) {
            std::string arrows = std::string(way) == "one-way"
                                     ? "M14 30 h32 m-12 -12 l12 12 l-12 12"
                                     : "M14 30 h32 m-10 -10 l10 10 l-10 10 M24 20 l-10 10 l10 10";
            Picture(60, 60)
                .svg(std::string("<circle cx=\"30\" cy=\"30\" r=\"26\" fill=\"") + color +
                     "\" fill-opacity=\".8\"/><path d=\"" + arrows +
                     "\" fill=\"none\" stroke=\"#fff\" stroke-width=\"6\" stroke-linecap=\"round\"/>")
                .save(folder + "common/TESTER_beaconMarker_" + kind + "_" + way + ".png");
        }
    Picture(256, 256).emoji("📡", 128, 128, 230).save(folder + "login/no_connection.png");
    Picture(96, 96).emoji("⏳", 48, 48, 88).save(folder + "loading/loading_small.png");
    Picture(192, 192).emoji("⏳", 96, 96, 176).save(folder + "loading/loading_big.png");
}

void drawSheets(const std::string& folder, const Icons& icons) {
    Sheet hud, hud2, hud3;
    Kit::draw(hud);
    hud.save(folder + "hud/hud");
    icons.addTo(hud2, "hud2");
    hud2.add("camp_ui_switch_btn_bg",
             Picture(240, 240).svg("<circle cx=\"120\" cy=\"120\" r=\"112\" fill=\"#2b1a1e\" fill-opacity=\".82\" "
                                   "stroke=\"#f3d9a4\" stroke-width=\"8\"/>"));
    // What one digs for, hardly to be seen: it lies over the plain ground of whole screens.
    hud2.add(
        "backdrop_things",
        Picture(300, 300).svg(
            "<g fill=\"none\" stroke=\"#fff\" stroke-opacity=\".07\" stroke-width=\"9\" stroke-linejoin=\"round\" "
            "stroke-linecap=\"round\"><path d=\"M38 66 L58 42 H96 L116 66 L77 112 z M38 66 H116 M66 66 L77 112 L88 "
            "66\"/><path d=\"M184 52 Q224 26 264 58 M224 40 L196 118\"/><path d=\"M76 186 l11 24 l26 3 l-19 18 l5 26 "
            "l-23 "
            "-13 l-23 13 l5 -26 l-19 -18 l26 -3 z\"/><path d=\"M190 216 Q194 182 226 182 Q258 182 262 216 z M214 218 "
            "v28 q12 "
            "8 24 0 v-28\"/></g>"));
    addHeroPointer(hud2);
    addMapMarks(hud2);
    hud2.save(folder + "hud2/hud2");
    icons.addTo(hud3, "hud3");
    drawSparks(hud3);
    drawClaimShine(hud3);
    hud3.save(folder + "hud3/hud3");
    std::string skins = "<skins>\n" + Kit::getSkins();
    for (const std::string& name : hud2.getNames())
        skins += "  <textureSkin id=\"" + name + "\" texture=\"@" + name + "\"/>\n";
    skins += "  <textureSkin id=\"backdrop\" texture=\"@backdrop_things\" tiled=\"true\" autoSize=\"false\"/>\n";
    write(folder + "skins.xml", skins + LowerCamp::getSkins() + "</skins>\n");
    std::string early = Kit::getSkins();
    for (const char* name : {"preloader_logo", "free_skin_1", "free_skin_29", "free_skin_30", "free_skin_31",
                             "free_skin_32", "free_skin_45", "free_skin_71"})
        early += std::string("  <textureSkin id=\"") + name + "\" texture=\"@" + name + "\"/>\n";
    for (const char* file : {"skins_loading.xml", "skins_loading_small.xml"})
        write(folder + file, "<skins>\n" + early + "</skins>\n");
}

/// Hand-written files of the desk, such as the screens' prototypes, as they are.
void copyWritten(const std::string& from, const std::string& to) {
    std::error_code error;
    std::filesystem::create_directories(to, error);
    if (std::filesystem::exists(from))
        std::filesystem::copy(
            from, to, std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing,
            error);
    if (error) throw std::runtime_error("Can't copy " + from + ": " + error.message());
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
        std::filesystem::create_directories(to + "graphics/" + folder);
        std::string from = content + "/mobile/graphics/" + folder;
        for (const std::string& file : GFileSystem::getDirectoryListing(from))
            if (std::ranges::any_of(beginnings, [&](const std::string& name) { return file.starts_with(name); }))
                std::filesystem::copy_file(from + file, to + "graphics/" + folder + file,
                                           std::filesystem::copy_options::overwrite_existing);
    }
    const std::string sounds = "/mobile/sounds/ogg/";
    std::filesystem::create_directories(shipped + sounds);
    for (const char* name : {"dig_clay.ogg", "dig_clay_2.ogg", "dig_find.ogg", "dig_find_2.ogg", "dig_stone.ogg",
                             "dig_stone_2.ogg", "music_mine.ogg"})
        std::filesystem::copy_file(content + sounds + name, shipped + sounds + name,
                                   std::filesystem::copy_options::overwrite_existing);
    TableRows rows;
    MineMaps::folder = to + "floors";
    MineMaps(content + "/mines", rows).writePlans(FIRST_MINE);
}

} // namespace

/// murro_art SOURCE SHIPPED CDN: makes all files that come with the game, and those of its delivery network.
int main(int count, char** words) {
    if (count != 4) {
        std::cerr << "murro_art SOURCE SHIPPED CDN\n";
        return 2;
    }
    std::string source = words[1], shipped = words[2], content = words[3], assets = shipped + "/assets/";
    try {
        Icons icons(source + "/desk/art/icons.txt");
        drawFonts(assets + "fonts/");
        drawCommon(assets);
        drawSheets(assets, icons);
        saveLoading(assets);
        saveMine(assets, icons);
        LowerCamp::save(assets);
        saveBuildings(content);
        icons.saveLoose(content);
        Sheet ground;
        Ground::draw(ground);
        ground.save(assets + "mine/ground");
        Ground::saveLoose(content);
        saveCaves(content);
        saveMineThings(content);
        saveLandmarks(content);
        saveMaps(content);
        drawCast(shipped, content);
        saveCamps(assets);
        saveProductionHeaders(content);
        saveCities(assets, content);
        saveMiniGames(shipped, content);
        saveShop(assets, content);
        saveTeamLogos(content);
        saveSounds(shipped, content);
        saveIntro(assets + "intro_720p.mp4");
        saveAdvert(assets + "advert.mp4");
        copyWritten(source + "/desk/shipped", shipped);
        copyWritten(source + "/desk/cdn", content);
        shipFirstMinutes(shipped, content);
        Templates::convert(source + "/desk/shipped/assets/prefabs", assets + "prefabs");
        makePlaceholders(shipped);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "The art was not made: " << error.what() << "\n";
        return 1;
    }
}
