#include "desk/art/puppets/Miner.h"
#include "desk/art/puppets/Shapes.h"

using namespace shapes;
using Movement = Puppet::Movement;

// Pictures

namespace {

enum View { FRONT, BACK, SIDE };

/// Drawn around a point 10 above the head's middle. From the side he looks to the left.
std::string drawHeadgear(const MinerLook& look, View view) {
    double front = view == SIDE ? -13 : 0; // where a lamp or a badge sits
    auto facing = [view](const std::string& svg) { return view == BACK ? "" : svg; };
    const std::string& main = look.helmet;
    switch (look.headgear) {
    case Headgear::HARD_HAT:
        return path("M-20 6a20 19 0 0 1 40 0z", main) + box(-22, 4, 44, 5, 2.5, main, 2.5) +
               (look.lamp ? facing(circle(front, view == SIDE ? -3 : -6, 5.5, "#fffbe0", 2.5)) : "");
    case Headgear::EXPLORER:
        return oval(0, 4, 29, 6.5, main) + path("M-16 3Q-18 -17 -7 -17Q0 -12 7 -17Q18 -17 16 3Q0 8 -16 3z", main) +
               stroke("M-15 0Q0 5 15 0", "#5a3a20", 4.5);
    case Headgear::BEANIE:
        return path("M-19 5q-1 -22 19 -22t19 22z", main) + box(-20, 1, 40, 9, 4.5, look.trousers, 2.5) +
               stroke("M-11 3v5M-4 3v5M4 3v5M11 3v5", "rgba(43,32,48,.35)", 2) + circle(0, -18, 5, "#fff4dc", 2.5);
    case Headgear::FIRE_HELMET:
        return path("M-27 9Q-22 3 -19 2Q-19 -17 0 -17Q19 -17 19 2Q22 3 27 9Q0 3 -27 9z", main) +
               stroke("M0 -16V2", "#8e1f1a", 3.5) +
               facing(path("M" + text(front - 6) + " -12h12v10l-6 6l-6 -6z", "url(#gold)", 2.5));
    case Headgear::MASK: {
        std::string hair = path("M-18 7Q-21 -12 -6 -14Q2 -24 12 -15Q21 -8 18 7Q10 -3 0 -3Q-10 -3 -18 7z", look.hair);
        if (view == BACK) return hair + stroke("M-17 10h34", main, 6);
        double shift = view == SIDE ? -5 : 0;
        return hair + path("M-17 6Q0 2 17 6L16 14Q9 18 2 13Q0 12 -2 13Q-9 18 -16 14z", main, 2.2) +
               oval(-6 + shift, 10, 4, 3, "#ffffff", 0) + oval(7 + shift, 10, 4, 3, "#ffffff", 0) +
               circle(-6 + shift, 10, 1.7, "#2b2030", 0) + circle(7 + shift, 10, 1.7, "#2b2030", 0);
    }
    case Headgear::FLOWER_HAT:
        return oval(0, 4, 28, 6, main) + path("M-15 3q0 -19 15 -19t15 19q-15 4 -30 0z", main) +
               stroke("M-14 0Q0 4 14 0", look.shirt, 4) + circle(8, -5, 3.2, "#ff7fa8", 1.8) +
               circle(14, -5, 3.2, "#ff7fa8", 1.8) + circle(11, -10, 3.2, "#ff7fa8", 1.8) +
               circle(11, -6.5, 2.4, "#ffe27a", 0);
    }
    return "";
}

} // namespace

void drawMiner(PartSheet& sheet, const std::string& prefix, const MinerLook& look) {
    auto eyes = [](double shift) {
        return circle(-6 + shift, 3, 2.6, "#2b2030", 0) + circle(7 + shift, 3, 2.6, "#2b2030", 0) +
               stroke("M" + text(-2 + shift) + " 10q3 2.5 6 0", "#2b2030", 1.8);
    };
    auto closed = stroke("M-9 3h6M4 3h6M-2 10q3 2.5 6 0", "#2b2030", 2);
    auto head = circle(0, 0, 17, look.skin);
    if (!look.beard.empty())
        head += path("M-16 3q2 6 9 5q7 -2 14 0q7 1 9 -5q2 14 -16 16q-18 -2 -16 -16z", look.beard, 2.5);
    sheet.picture(prefix + "head_front", 40, 40, head + eyes(0))
        .picture(prefix + "head_blink", 40, 40, head + closed)
        .picture(prefix + "head_tired", 40, 40,
                 head + stroke("M-9 4q3 -2 6 0M4 4q3 -2 6 0M-2 11q3 -2.5 6 0", "#2b2030", 2))
        .picture(prefix + "head_side", 40, 40,
                 circle(13, 1, 4, look.skin) + head + circle(-10, 3, 2.6, "#2b2030", 0) +
                     circle(-1, 3, 2.6, "#2b2030", 0) + stroke("M-11 10q3 2 6 0", "#2b2030", 1.8))
        .picture(prefix + "head_back", 40, 40,
                 head + path("M-15.5 -2a15.5 15.5 0 0 0 31 0q0 -12 -15.5 -12t-15.5 12z", look.hair, 0));

    auto strap = stroke("M-8 -13v12M8 -13v12", look.trousers, 4);
    auto checks = look.pattern.empty() ? "" : stroke("M-13 -8h26M-13 0h26M-6 -15v30M6 -15v30", look.pattern, 2.5);
    auto cape = look.cape.empty() ? "" : path("M-11 -15Q-24 6 -22 18Q0 24 22 18Q24 6 11 -15z", look.cape);
    auto torso = box(-14, -16, 28, 33, 12, look.shirt), legs = path("M-14 2h28v4a12 11 0 0 1 -28 0z", look.trousers, 0);
    sheet
        .picture(prefix + "body", 50, 46,
                 cape + torso + checks + legs + strap + circle(-8, 1, 1.8, "#ffe27a", 0) +
                     circle(8, 1, 1.8, "#ffe27a", 0) + box(-14, -16, 28, 33, 12, "none"))
        .picture(prefix + "body_back", 50, 46,
                 torso + checks + legs + stroke("M-8 -13L8 0M8 -13L-8 0", look.trousers, 4) +
                     box(-14, -16, 28, 33, 12, "none") + cape)
        .picture(prefix + "arm", 16, 28, box(-4.5, -10, 9, 20, 4.5, look.shirt) + circle(0, 9, 4.5, look.skin, 2.5))
        .picture(prefix + "leg", 18, 14, box(-7, -4.5, 14, 9, 4, look.trousers, 2.5))
        .picture(prefix + "foot", 20, 14, path("M-7 4a7 7 0 0 1 14 0z", "#6b4326"));

    sheet.picture(prefix + "hat", 62, 54, drawHeadgear(look, FRONT))
        .picture(prefix + "hat_side", 62, 54, drawHeadgear(look, SIDE))
        .picture(prefix + "hat_back", 62, 54, drawHeadgear(look, BACK));
}

void drawMinerTools(PartSheet& sheet) {
    auto handle = box(-2.2, -16, 4.4, 36, 2, "url(#wood)", 2.2);
    sheet
        .picture("pickaxe", 46, 44,
                 handle + path("M-19 -7Q-10 -19 0 -18Q10 -19 19 -7Q9 -13 0 -12Q-9 -13 -19 -7z", "url(#steel)", 2.2))
        .picture("shovel", 24, 52,
                 "<g transform=\"translate(0 6)\">" + handle + "</g>" +
                     path("M-8 -6v-8q0 -9 8 -11q8 2 8 11v8z", "url(#steel)", 2.2))
        .picture("drill", 30, 50,
                 box(-8, 0, 16, 18, 5, "url(#red)", 2.2) + path("M-7 0L0 -22L7 0z", "url(#steel)", 2.2) +
                     stroke("M-5 -6L5 -9M-3.5 -12L3.5 -15", "#5c6a80", 2))
        .picture("hand", 14, 14, circle(0, 0, 4.5, "#f6c79c", 2.2))
        .picture("sweat", 10, 14, path("M0 -5q5 6 0 9q-5 -3 0 -9z", "#8fd3ff", 1.5))
        .picture("space_glass", 56, 56,
                 circle(0, 0, 25, "rgba(191,230,255,.28)", 2.5) + stroke("M-16 -10q4 -9 12 -11", "#ffffff", 3))
        .picture("atlantida_glass", 56, 56,
                 circle(0, 0, 25, "rgba(127,224,200,.3)", 3.5) + stroke("M-16 -10q4 -9 12 -11", "#ffffff", 3) +
                     stroke("M-15 20h30", "#c98a3a", 5))
        .picture("shadow", 50, 16, oval(0, 0, 22, 6, "rgba(26,16,32,.35)", 0));
}

Picture drawMinerFace(int pixels) {
    PartSheet sheet;
    drawMiner(sheet, "", {});
    return minerBody().drawPortrait(sheet, 0, 56, 27, pixels);
}

// Body

Puppet minerBody() {
    Puppet p;
    p.part("shadow", "root", 0, 2, "shadow");
    p.part("footL", "root", -7, 5, "foot").part("footR", "root", 7, 5, "foot");
    p.part("body", "root", 0, 8, "body", 0, 16);
    for (const char* side : {"L", "R"}) { // each leg follows its foot
        std::string leg = std::string("leg") + side;
        p.part(leg, "body", *side == 'L' ? -7 : 7, 6, "leg", 4, 0, -90)
            .aim(leg, std::string("foot") + side)
            .behind(leg);
    }
    p.behind("shadow");
    p.part("armL", "body", -13, 25, "arm", 0, -7, -12);
    p.part("head", "body", 0, 32, "head_front", 0, 13)
        .part("hat", "head", 0, 23, "hat", 0, 0)
        .part("glass", "head", 0, 15, "glass");
    p.part("armR", "body", 13, 25, "arm", 0, -7, 12);
    p.part("tool", "armR", 0, -16, "", 0, 12);
    p.part("sweat", "head", 20, 20);
    return p;
}

namespace {

/// What shows from each side; the side view looks to the left.
Movement& look(Movement& m, View view) {
    const char* const names[] = {"front", "back", "side"};
    m.show("head", {{0, std::string("head_") + names[view]}});
    m.show("hat", {{0, view == FRONT ? "hat" : std::string("hat_") + names[view]}});
    m.show("body", {{0, view == BACK ? "body_back" : "body"}});
    if (view == SIDE) m.shift("armL", {{0, 9, 0}}).shift("armR", {{0, -9, 0}});
    return m;
}

void walk(Puppet& p, const std::string& name, View view, double seconds) {
    Movement& m = look(p.movement(name, seconds), view);
    double s = seconds, step = view == SIDE ? 7 : 0;
    m.shift("footL", {{0, -step, 0}, {s / 4, 0, 6}, {s / 2, step, 0}, {s, -step, 0}});
    m.shift("footR", {{0, step, 0}, {s / 2, -step, 0}, {s * 3 / 4, 0, 6}, {s, step, 0}});
    m.shift("body", {{0, 0, 0}, {s / 4, 0, 3}, {s / 2, 0, 0}, {s * 3 / 4, 0, 3}, {s, 0, 0}});
    double swing = view == SIDE ? 35 : 14;
    m.turn("armL", {{0, swing}, {s / 2, -swing}, {s, swing}}).turn("armR", {{0, -swing}, {s / 2, swing}, {s, -swing}});
    m.turn("body", {{0, view == SIDE ? 5.0 : -2}, {s / 2, view == SIDE ? 5.0 : 2}, {s, view == SIDE ? 5.0 : -2}});
}

void work(Puppet& p, const std::string& name, const std::string& tool, View view) {
    double s = tool == "drill" ? 0.3 : 0.6;
    Movement& m = look(p.movement(name, s), view);
    m.show("tool", {{0, tool}});
    if (tool == "drill") { // trembles, held towards the block: above him as one sees his back, else below
        double angle = view == SIDE ? -75 : view == BACK ? 150 : 12;
        m.turn("armR", {{0, angle}, {s / 2, angle + 4}, {s, angle}}).turn("armL", {{0, view == SIDE ? -70.0 : 30}});
        m.shift("body", {{0, 0, 0}, {s / 4, 1.2, 0}, {s / 2, 0, 0.8}, {s * 3 / 4, -1.2, 0}, {s, 0, 0}});
        m.turn("tool", {{0, 180}});
    } else if (tool == "hand") { // reaches out and works with both hands
        m.turn("armR",
               {{0, view == SIDE ? -70.0 : 130}, {s / 2, view == SIDE ? -95.0 : 155}, {s, view == SIDE ? -70.0 : 130}});
        m.turn(
            "armL",
            {{0, view == SIDE ? -85.0 : -130}, {s / 2, view == SIDE ? -60.0 : -155}, {s, view == SIDE ? -85.0 : -130}});
    } else { // lifts the tool and strikes
        constexpr double BLOW = 0.45; // the block bursts then: `crack` in Mine.cpp
        double up = view == SIDE ? -175 : 165, down = view == SIDE ? -45 : 40;
        m.turn("armR", {{0, up}, {s * 0.3, up + (up > 0 ? 15 : -15)}, {s * BLOW, down}, {s * 0.75, down}, {s, up}});
        m.turn("tool", {{0, 180}});
        m.turn("body", {{0, -5}, {s * BLOW, view == SIDE ? 12.0 : 0}, {s, -5}});
        m.shift("body", {{0, 0, 0}, {s * 0.3, 0, 2}, {s * BLOW, 0, -2}, {s, 0, 0}});
    }
}

void drag(Puppet& p, const std::string& name, View view, bool push) {
    double s = 0.8;
    Movement& m = look(p.movement(name, s), view);
    double lean = view == SIDE ? (push ? 14 : -12) : 0, arms = view == SIDE ? -80 : push ? 160 : 25;
    m.turn("armR", {{0, arms}}).turn("armL", {{0, view == SIDE ? arms : -arms}});
    m.turn("body", {{0, lean}, {s / 2, lean * 1.3 + 1}, {s, lean}});
    m.shift("footL", {{0, -4, 0}, {s / 2, 4, 2}, {s, -4, 0}}).shift("footR", {{0, 4, 0}, {s / 2, -4, 0}, {s, 4, 0}});
    m.shift("body", {{0, 0, 0}, {s / 2, 0, -2}, {s, 0, 0}});
}

Movement& breathe(Movement& m, double s) {
    return m.scale("body", {{0, 1, 1}, {s / 2, 1.015, 1.04}, {s, 1, 1}})
        .turn("armL", {{0, 0}, {s / 2, -5}, {s, 0}})
        .turn("armR", {{0, 0}, {s / 2, 5}, {s, 0}});
}
} // namespace

void addMinerIdles(Puppet& p, const std::string& idle) {
    Movement& m = breathe(p.movement(idle, 2), 2);
    m.show("head", {{0, "head_front"}, {1.2, "head_blink"}, {1.32, "head_front"}});
}

void addMinerMovements(Puppet& p) {
    addMinerIdles(p, "Idle");
    Movement& wave = breathe(p.movement("Idle_wave", 2), 2);
    wave.turn("armR", {{0, 0}, {0.4, 100}, {0.7, 132}, {1, 100}, {1.3, 132}, {1.6, 100}, {2, 0}})
        .turn("head", {{0, 0}, {0.5, -6}, {1.5, -6}, {2, 0}});
    Movement& hop = p.movement("Idle_jump", 1.2);
    hop.shift("body", {{0, 0, 0}, {0.2, 0, -4}, {0.5, 0, 16}, {0.8, 0, -3}, {1.2, 0, 0}})
        .shift("footL", {{0, 0, 0}, {0.2, 0, 0}, {0.5, 0, 14}, {0.8, 0, 0}, {1.2, 0, 0}})
        .shift("footR", {{0, 0, 0}, {0.2, 0, 0}, {0.5, 0, 14}, {0.8, 0, 0}, {1.2, 0, 0}})
        .turn("armL", {{0, 0}, {0.5, -120}, {0.9, 0}})
        .turn("armR", {{0, 0}, {0.5, 120}, {0.9, 0}});
    Movement& tired = p.movement("Tired", 2.4);
    tired.turn("body", {{0, 0}, {1.2, 2}, {2.4, 0}})
        .scale("body", {{0, 1, 0.94}, {1.2, 1.02, 0.99}, {2.4, 1, 0.94}})
        .turn("head", {{0, 8}, {1.2, 12}, {2.4, 8}})
        .show("head", {{0, "head_tired"}})
        .show("sweat", {{0, ""}, {0.8, "sweat"}, {2, ""}})
        .shift("sweat", {{0, 0, 4}, {0.8, 0, 4}, {2, 0, -14}, {2.4, 0, 4}});
    Movement& wipe = p.movement("Tired_wipe", 2);
    wipe.show("head", {{0, "head_tired"}, {0.6, "head_blink"}, {1.4, "head_tired"}})
        .turn("armR", {{0, 0}, {0.5, 165}, {0.9, 185}, {1.3, 165}, {2, 0}})
        .turn("head", {{0, 8}, {0.9, -4}, {2, 8}});

    const std::pair<const char*, View> views[] = {{"front", FRONT}, {"back", BACK}, {"side", SIDE}};
    for (auto& [name, view] : views) {
        std::string side = std::string("_") + name;
        walk(p, "Walk" + side + "_normal", view, 0.7);
        walk(p, "Walk" + side + "_fast", view, 0.42);
        work(p, "Pickaxe" + side, "pickaxe", view);
        work(p, "Shovel" + side, "shovel", view);
        work(p, "Drill" + side, "drill", view);
        work(p, "Use" + side, "hand", view);
        drag(p, "Dragging" + side, view, false);
        drag(p, "Pushing" + side, view, true);
    }
    Movement& ladder = look(p.movement("Ladder", 0.7), BACK);
    ladder.turn("armL", {{0, -165}, {0.35, -140}, {0.7, -165}})
        .turn("armR", {{0, 140}, {0.35, 165}, {0.7, 140}})
        .shift("footL", {{0, 0, 6}, {0.35, 0, 0}, {0.7, 0, 6}})
        .shift("footR", {{0, 0, 0}, {0.35, 0, 6}, {0.7, 0, 0}});
}

void addOldMinerMovement(Puppet& p, const std::string& name) {
    View view = name.ends_with("_bok")                                              ? SIDE
                : name.ends_with("_vzad") || name == "rebrik" || name == "tlacenie" ? BACK
                                                                                    : FRONT;
    if (name == "statie") addMinerIdles(p, name);
    else if (name.starts_with("chodza")) walk(p, name, view, 0.7);
    else if (name.starts_with("krompac")) work(p, name, "pickaxe", view);
    else if (name.starts_with("odomykanie")) work(p, name, "hand", view);
    else if (name == "rebrik") walk(p, name, view, 0.7);
    else drag(p, name, view, name.starts_with("tlacenie"));
}
