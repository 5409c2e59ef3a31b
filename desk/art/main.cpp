/*
 * Command-line tool that makes the game's art in two steps. The draw step renders into a folder
 * beside DRAWN and swaps it in once everything has succeeded, so a failed run leaves the previous
 * drawings in place. Drawings are spread over forked child processes, which report back by exit
 * status alone. The gather step hands the finished drawings to GameFiles. Both steps first take
 * the same lock on DRAWN, and errors travel as exceptions to main, which turns them into an exit
 * code.
 */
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
#include "desk/art/gather/GameFiles.h"
#include "desk/art/puppets/Cast.h"
#include "engine/files/GFileOutput.h"
#include <algorithm>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <functional>
#include <iostream>
#include <stdexcept>
#include <sys/file.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace {

constexpr const char* LETTER_EDGE = "#4a2a18";

// The result of flush decides whether the text was written; a failure is thrown so that it ends
// the drawing instead of leaving a short file unnoticed.
void write(const std::string& path, const std::string& text) {
    Ref<GFileOutput> file = make<GFileOutput>(path);
    file->writeBytes(text);
    if (!file->flush()) throw std::runtime_error("Can't write " + path);
}

// The saved names need not match the face inside: oswald_bold and font_bold are both made from
// RobotoCondensed-Bold with the same default settings.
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
             "stop-opacity=\"1\"/>"
             "<stop offset=\"1\" stop-color=\"#1a1020\" stop-opacity=\"0\"/></radialGradient></defs><rect "
             "width=\"128\" height=\"128\" fill=\"url(#f)\"/>")
        .save(folder + "common/fog.png");
    // Whatever has no picture yet shows this one.
    Picture(128, 128)
        .svg("<rect x=\"4\" y=\"4\" width=\"120\" height=\"120\" rx=\"22\" fill=\"#f3d9ff\" stroke=\"#9d6be0\" "
             "stroke-width=\"8\" stroke-dasharray=\"18 10\"/>")
        .text("?", 64, 64, 84, "#9d6be0")
        .save(folder + "common/dev.png");
    // Five kinds times two ways make ten pictures, for example
    // common/TESTER_beaconMarker_dig_one-way.png. The first entry spells out std::pair because the
    // loop deduces its element type from it; with bare braces throughout it would not compile.
    for (const auto& [kind, color] : {std::pair("dig", "#f09a1a"),
                                      {"push", "#4aa8e8"},
                                      {"use", "#4fa31f"},
                                      {"vision", "#9d6be0"},
                                      {"default", "#8a7f7c"}})
        for (const char* way : {"one-way", "two-way"}) {
            // Wrapped in std::string so that the text is compared and not two addresses. The shaft
            // runs from x 14 to 46 with a head at the right end; two-way adds a second head at x
            // 14.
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
    // This has to follow the last add to hud2, because the loop gives each name on that sheet a
    // skin of the same name. A new picture on hud2 thus needs no entry here, whereas names on hud3
    // are not listed by this loop.
    std::string skins = "<skins>\n" + Kit::getSkins();
    for (const std::string& name : hud2.getNames())
        skins += "  <textureSkin id=\"" + name + "\" texture=\"@" + name + "\"/>\n";
    // The same texture a second time under another id: the loop above already made a plain skin
    // backdrop_things, and this one repeats it as tiles.
    skins += "  <textureSkin id=\"backdrop\" texture=\"@backdrop_things\" tiled=\"true\" autoSize=\"false\"/>\n";
    write(folder + "skins.xml", skins + LowerCamp::getSkins() + "</skins>\n");
    // The shorter list that both loading files share. Its free_skin numbers are those of the
    // costumes in Cast.cpp that ship with the app, plus 30 for the forester; 46, 47 and 48, which
    // are fetched later, are left out.
    std::string early = Kit::getSkins();
    for (const char* name : {"preloader_logo", "free_skin_1", "free_skin_29", "free_skin_30", "free_skin_31",
                             "free_skin_32", "free_skin_45", "free_skin_71"})
        early += std::string("  <textureSkin id=\"") + name + "\" texture=\"@" + name + "\"/>\n";
    for (const char* file : {"skins_loading.xml", "skins_loading_small.xml"})
        write(folder + file, "<skins>\n" + early + "</skins>\n");
}

/// Side by side, each in a process of its own: none needs what another one draws.
void drawTogether(const std::vector<std::function<void()>>& drawings) {
    unsigned running = 0;
    bool isWhole = true;
    auto awaitOne = [&] {
        int status = 0;
        // Reaps whichever child ends first. The status is 0 only after a normal exit with code 0,
        // so a child killed by a signal counts as failed too.
        isWhole &= wait(&status) > 0 && status == 0;
        --running;
    };
    for (const auto& draw : drawings) {
        // hardware_concurrency may return 0 when the number is unknown. Without the lower bound of
        // 1, the first round would wait for a child that does not exist and mark the whole run as
        // failed.
        if (running == std::max(1u, std::thread::hardware_concurrency())) awaitOne();
        pid_t child = fork();
        if (child < 0) throw std::runtime_error("No process for a drawing");
        ++running;
        // The parent goes on to the next drawing. From here on only the child runs, and it must
        // leave through _Exit: if it fell back into the loop, it would fork the remaining drawings
        // itself.
        if (child) continue;
        try {
            draw();
            std::_Exit(0);
        } catch (const std::exception& error) {
            std::cerr << error.what() << "\n";
            std::_Exit(1);
        }
    }
    while (running) awaitOne();
    // Thrown after the last child has ended, so nothing is still writing into the folder when the
    // caller sees the error.
    if (!isWhole) throw std::runtime_error("A drawing failed");
}

void drawAll(const std::string& source, const std::string& shipped, const std::string& content) {
    const std::string assets = shipped + "/assets/";
    // Read once before the first fork, so each child starts with its own copy. The drawings
    // capture by reference, which holds because drawTogether does not return normally before they
    // have ended.
    const Icons icons(source + "/desk/art/icons.txt");
    drawTogether({
        [&] { saveIntro(assets + "intro_720p.mp4"); }, // those that take longest begin
        [&] { saveSounds(shipped, content); },
        [&] { icons.saveLoose(content); },
        [&] { drawFonts(assets + "fonts/"); },
        [&] { drawCast(shipped, content); },
        [&] { saveAdvert(assets + "advert.mp4"); },
        [&] { saveMaps(content); },
        [&] { saveCamps(assets); },
        [&] { drawSheets(assets, icons); },
        [&] { saveCities(assets, content); },
        [&] { saveShop(assets, content); },
        [&] { saveLoading(assets); },
        [&] { saveMiniGames(shipped, content); },
        [&] { saveProductionHeaders(content); },
        [&] {
            // Drawings that share an entry share a process and run in this order; if one throws,
            // those after it in the same entry are skipped.
            drawCommon(assets);
            saveMine(assets, icons);
            LowerCamp::save(assets);
        },
        [&] {
            Sheet ground;
            Ground::draw(ground);
            ground.save(assets + "mine/ground");
            Ground::saveLoose(content);
            saveCaves(content);
            saveMineThings(content);
            saveLandmarks(content);
        },
        [&] {
            saveBuildings(content);
            saveTeamLogos(content);
        },
    });
}

/// Two builds of one folder, an editor's and `./play`'s, work here one after the other. Drawings that outlive a build
/// that was killed keep the lock until they end.
void awaitTurn(const std::string& drawn) {
    // The lock file lies beside the folder and not in it, as the draw step replaces the folder
    // itself. The descriptor has to stay open, since closing it would give up the lock; forked
    // children inherit it. Without LOCK_NB the call waits for its turn.
    int lock = open((drawn + ".lock").c_str(), O_RDWR | O_CREAT, 0666);
    if (lock < 0 || flock(lock, LOCK_EX)) throw std::runtime_error("Can't lock " + drawn);
}

} // namespace

/// murro_art draw SOURCE DRAWN: draws all pictures, fonts, figures, sounds and films.
/// murro_art gather SOURCE DRAWN BUILD: puts them where the game finds them, together with what is written by hand.
int main(int count, char** words) {
    const std::string step = count > 1 ? words[1] : "";
    try {
        if (step == "draw" && count == 4) {
            const std::string drawn = words[3], made = drawn + ".new";
            awaitTurn(drawn);
            // Clears what a killed run may have left. It must come after awaitTurn, or it could
            // delete a folder that another build is still filling.
            std::filesystem::remove_all(made);
            // Two trees are filled: shipped goes with the app, while cdn holds what the drawings
            // know as content.
            drawAll(words[2], made + "/shipped", made + "/cdn");
            GameFiles::replace(made, drawn);
        } else if (step == "gather" && count == 5) {
            awaitTurn(words[3]);
            GameFiles::gather(words[2], words[3], words[4]);
        } else {
            std::cerr << "murro_art draw SOURCE DRAWN\nmurro_art gather SOURCE DRAWN BUILD\n";
            // Wrong usage ends with 2, a failed step with 1, so a calling script can tell them
            // apart.
            return 2;
        }
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "The game's files were not made: " << error.what() << "\n";
        return 1;
    }
}
