#include "desk/art/Mine.h"
#include "desk/art/Icons.h"
#include "desk/art/Sheet.h"
#include "game/mine/ShadowType.h"
#include <random>

namespace {

constexpr int CELL = 60;

Picture cell(const std::string& svg) { return Picture(CELL, CELL).svg(svg); }

/// The neighbours darken the cell from their sides and corners.
Picture shadow(int neighbours) {
    std::string svg = "<defs><linearGradient id=\"l\"><stop stop-color=\"#1a1020\" stop-opacity=\".62\"/><stop offset=\"1\" stop-color=\"#1a1020\" stop-opacity=\"0\"/></linearGradient>"
                      "<radialGradient id=\"r\"><stop stop-color=\"#1a1020\" stop-opacity=\".62\"/><stop offset=\"1\" stop-color=\"#1a1020\" stop-opacity=\"0\"/></radialGradient></defs>";
    for (auto [side, angle] : {std::pair(ShadowType::W, 0), {ShadowType::N, 90}, {ShadowType::E, 180}, {ShadowType::S, 270}})
        if (neighbours & side) svg += "<rect width=\"20\" height=\"60\" fill=\"url(#l)\" transform=\"rotate(" + std::to_string(angle) + " 30 30)\"/>";
    for (auto [corner, x, y] : {std::tuple(ShadowType::NW, 0, 0), {ShadowType::NE, 60, 0}, {ShadowType::SW, 0, 60}, {ShadowType::SE, 60, 60}})
        if (neighbours & corner) svg += "<circle cx=\"" + std::to_string(x) + "\" cy=\"" + std::to_string(y) + "\" r=\"20\" fill=\"url(#r)\"/>";
    return cell(svg);
}

/// Four corners around the cell.
std::string frame(const char* color) {
    std::string path = "<path d=\"M6 20 v-8 q0 -6 6 -6 h8 M40 6 h8 q6 0 6 6 v8 M54 40 v8 q0 6 -6 6 h-8 M20 54 h-8 q-6 0 -6 -6 v-8\" fill=\"none\" stroke-linecap=\"round\" ";
    return path + "stroke=\"#2b1a1e\" stroke-width=\"9\"/>" + path + "stroke=\"" + color + "\" stroke-width=\"5\"/>";
}

std::string arrow(const char* path, const char* head) {
    return std::string("<circle cx=\"30\" cy=\"30\" r=\"27\" fill=\"#2b1a1e\" fill-opacity=\".7\"/><path d=\"") + path + "\" fill=\"none\" stroke=\"#ffd23f\" stroke-width=\"7\" stroke-linecap=\"round\"/><path d=\"" + head +
           "\" fill=\"#ffd23f\"/>";
}

/// Cracks grow from the middle; each picture has all of the one before.
Picture cracks(int step) {
    std::minstd_rand dice(7);
    std::string svg;
    for (int i = 0; i < 9; ++i) {
        double angle = i * 0.7 + double(dice() % 40) / 100, x = 30, y = 30;
        std::string path = "M30 30";
        for (int part = 0; part < 4; ++part) {
            angle += double(int(dice() % 120) - 60) / 100;
            x += std::cos(angle) * 8, y += std::sin(angle) * 8;
            if (part * 3 + i % 3 < step) path += " L" + std::to_string(x) + " " + std::to_string(y);
        }
        svg += "<path d=\"" + path + "\" fill=\"none\" stroke=\"#2b1a1e\" stroke-width=\"3.5\" stroke-linecap=\"round\" stroke-linejoin=\"round\"/>";
    }
    return cell(svg);
}

/// White, since each light has its own colour.
Picture beam(const char* path, bool ends = false) {
    std::string start = std::string("<path d=\"") + path + "\" fill=\"none\" stroke=\"#fff\" ";
    return cell(start + "stroke-opacity=\".35\" stroke-width=\"16\"/>" + start + "stroke-width=\"6\"/>" + (ends ? "<circle cx=\"54\" cy=\"30\" r=\"13\" fill=\"#fff\" fill-opacity=\".6\"/>" : ""));
}

void drawMarks(Sheet& sheet) {
    for (int i = 1; i <= 4; ++i)
        sheet.add("selected_" + std::to_string(i), cell(frame("#ffd23f") + "<circle cx=\"30\" cy=\"30\" r=\"15\" fill=\"#2b1a1e\" fill-opacity=\".8\"/>").text(std::to_string(i), 30, 31, 24, "#ffd23f"));
    sheet.add("selected_5", cell(frame("#ffd23f")));
    sheet.add("mine_door", cell(frame("#f09a1a")).emoji("🗝️", 46, 46, 24));
    sheet.add("mine_draggable", cell(frame("#4aa8e8")));
    sheet.add("mine_beacon", cell(frame("#ffffff")));
    sheet.add("mine_entrance", cell(frame("#8fdc4a")));
    sheet.add("not_in_queue", cell("<path d=\"M16 16 l28 28 M44 16 l-28 28\" stroke=\"#2b1a1e\" stroke-width=\"15\" stroke-linecap=\"round\"/><path d=\"M16 16 l28 28 M44 16 l-28 28\" stroke=\"#e8493f\" stroke-width=\"9\" stroke-linecap=\"round\"/>"));
    sheet.add("mine_drag_place", cell("<rect x=\"4\" y=\"4\" width=\"52\" height=\"52\" rx=\"12\" fill=\"#8fdc4a\" fill-opacity=\".35\" stroke=\"#8fdc4a\" stroke-width=\"4\" stroke-dasharray=\"10 6\"/>"));
    sheet.add("mine_drag_cancel", cell("<circle cx=\"30\" cy=\"30\" r=\"24\" fill=\"#2b1a1e\" fill-opacity=\".7\"/><path d=\"M20 20 l20 20 M40 20 l-20 20\" stroke=\"#e8493f\" stroke-width=\"8\" stroke-linecap=\"round\"/>"));
    sheet.add("sipka_na_draggable", cell("<path d=\"M20 14 l22 16 l-22 16 z\" fill=\"#ffd23f\" stroke=\"#2b1a1e\" stroke-width=\"4\" stroke-linejoin=\"round\"/>"));
    const char *left = "M18 38 a15 15 0 1 1 24 0", *leftHead = "M8 34 l20 2 l-12 14 z", *rightHead = "M52 34 l-20 2 l12 14 z";
    for (const char* name : {"drag_rotateLeftSide", "drag_rotateLeftTop"}) sheet.add(name, cell(arrow(left, leftHead)));
    for (const char* name : {"drag_rotateRightSide", "drag_rotateRightBottom"}) sheet.add(name, cell(arrow(left, rightHead)));
    for (int i = 1; i <= 14; ++i) sheet.add("break_" + std::to_string(i), cracks(i));
    sheet.add("laser_yellow_start", beam("M0 30 h60")).add("laser_yellow_simple", beam("M0 30 h60")).add("laser_yellow_end", beam("M0 30 h54", true));
    sheet.add("laser_yellow_corner", beam("M60 30 h-30 v-30"));
    for (int i = 0; i < 10; ++i) sheet.add("tiles_mine_energy" + std::to_string(i), Picture(24, 44).text(std::to_string(i), 12, 23, 40, "#ffffff", "#2b1a1e", 7));
    sheet.add("tile_energy_otazniky", Picture(30, 30).text("?", 15, 15, 26, "#ffffff", "#2b1a1e", 5));
}

} // namespace

void saveMine(const std::string& assets, const Icons& icons) {
    Sheet marks, shadows;
    icons.addTo(marks, "mine");
    drawMarks(marks);
    marks.save(assets + "mine/mine_ui");
    for (const ShadowType::Picture& picture : ShadowType::PICTURES) shadows.add(picture.name, shadow(picture.neighbours));
    shadows.save(assets + "shadows/shadows");
}

void addHeroPointer(Sheet& sheet) {
    sheet.add("murro_image_bg", Picture(148, 148).svg("<path d=\"M74 146 l-30 -30 h60 z\" fill=\"#f3d9a4\"/><circle cx=\"74\" cy=\"70\" r=\"60\" fill=\"#2b1a1e\" fill-opacity=\".85\" stroke=\"#f3d9a4\" stroke-width=\"8\"/>"));
}
