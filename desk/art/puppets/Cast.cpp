/*
 * Draws the game's moving figures: the hero, people, carts, a companion, chests, a door, cards,
 * buttons, effects and statues. Nearly each follows one path: SVG shapes become named pictures on
 * a PartSheet, a Puppet hangs parts showing those pictures on one another, and movements give the
 * parts keys over time. The sheet and the puppet are then saved side by side, either as a clip or
 * as a skeleton. Pictures, parts and movements are tied together by their names alone, so a name
 * must be spelled alike wherever it is used. drawCast runs it all, writing to the shipped tree,
 * the content tree or both, while drawFreeSkins hands its pictures back to the caller.
 */
#include "desk/art/puppets/Cast.h"
#include "base/Text.h"
#include "desk/art/Drawings.h"
#include "desk/art/puppets/Miner.h"
#include "desk/art/puppets/Shapes.h"
#include <filesystem>

using namespace shapes;
using Movement = Puppet::Movement;

// The path comes without an ending: the sheet is saved under it and the clip beside it as
// path.json. It stands outside the unnamed namespace, so other source files can call it as well.
void saveClip(const Puppet& puppet, const PartSheet& sheet, const std::string& path) {
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    sheet.save(path);
    puppet.saveClip(path + ".json", sheet);
}

namespace {
// Lays its files out as saveClip does but writes the puppet's other format, so a caller has to
// choose the one that the reader of that path expects.
void saveSkeleton(const Puppet& puppet, const PartSheet& sheet, const std::string& path) {
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    sheet.save(path);
    puppet.saveSkeleton(path + ".json", sheet);
}

// The hero

/// What shops and wardrobes show of a costume; rewards fly as the small one.
void savePortraits(const Puppet& hero, const PartSheet& sheet, const std::string& content, const std::string& name,
                   const std::string& prefix = "") {
    // Two sizes of one view: skin_1 becomes skin_1.png with 256 pixels and skin_1_small.png with
    // 128. They go to content even for costumes that ship. The prefix picks another look from the
    // same sheet, as for the forester.
    for (auto [pixels, end] : {std::pair(256, ".png"), {128, "_small.png"}})
        hero.drawPortrait(sheet, 0, 42, 45, pixels, prefix)
            .save(content + "/mobile/graphics/gui/murro_skin/" + name + end);
}

// The three names serve different ends: file is the skeleton's file name, skin the name inside
// that skeleton, and portrait the name of its pictures. The flag ships stands last, so entries
// that leave it out keep true.
struct Costume {
    const char *file, *skin, *portrait;
    MinerLook look;
    bool ships = true; // with the app; else it is fetched when it is first worn
};
constexpr const char *LIGHT = "#f6c79c", *DARK = "#2b2030";

// Both drawHeroes and drawFreeSkins walk this list, so a new entry turns up in both. A fill such
// as url(#red) refers to a paint by its id and works only where the finished SVG defines that id.
std::vector<Costume> getCostumes() {
    return {
        {"murro", "Default", "skin_1", {}},
        {"murro_adventurer",
         "Adventurer",
         "skin_29",
         {LIGHT, "#4a2a18", "#e8c88a", "#8a6a3a", "#b98a4a", false, Headgear::EXPLORER}},
        {"murro_lumberjack_2",
         "Lumberjack",
         "skin_71",
         {LIGHT, "#7a3a1a", "#d8443a", "#3a4a6a", "#3a4a6a", false, Headgear::BEANIE, "#7a3a1a", "", "#7a1f24"}},
        {"murro_firefighter",
         "Firefighter",
         "skin_31",
         {"#d99a66", DARK, "#3a3f55", "#e8b23e", "url(#red)", false, Headgear::FIRE_HELMET, "", "", "#e8b23e"}},
        {"murro_superhero2",
         "Superhero",
         "skin_32",
         {LIGHT, DARK, "url(#purple)", "#ffd23e", "#5a3fa8", false, Headgear::MASK, "", "url(#red)"}},
        {"murro_spring2",
         "Spring",
         "skin_45",
         {LIGHT, "#d98a3a", "url(#green)", "#f08ab0", "#efcf7a", false, Headgear::FLOWER_HAT}},
        {"murro_sailor",
         "Sailor",
         "skin_46",
         {LIGHT, "#b5542a", "#f4f1e8", "#2f5f9e", "#2f5f9e", false, Headgear::BEANIE, "", "", "#2f5f9e"},
         false},
        {"murro_northerner",
         "Northerner",
         "skin_48",
         {LIGHT, "#d98a3a", "#dfe8f2", "#4a6a8a", "#8a5a34", false, Headgear::BEANIE, "", "", "#c93a2e"},
         false},
        {"murro_first_miner",
         "FirstMiner",
         "skin_47",
         {LIGHT, "#d5dae4", "#b5703a", "#4a3a2e", "#c07a3a", true, Headgear::HARD_HAT, "#d5dae4"},
         false},
    };
}

/// A forest miner is a lumberjack with a helmet.
MinerLook getForester() {
    return {LIGHT, "#b5542a", "url(#green)", "#6a4a2a", "url(#green)", true, Headgear::HARD_HAT, "#b5542a"};
}

// Gives each costume a sheet and a skeleton of its own, then builds the older figure, whose
// movements lie in separate files over one common sheet.
void drawHeroes(const std::string& shipped, const std::string& content) {
    for (const Costume& costume : getCostumes()) {
        PartSheet sheet;
        drawMinerTools(sheet);
        drawMiner(sheet, "", costume.look);
        Puppet hero = minerBody();
        addMinerMovements(hero);
        std::string skin = costume.skin;
        // Tied to the skin name in getCostumes: if Lumberjack were renamed there, the forest
        // pictures and the skin_30 portraits would no longer be made.
        bool forest = skin == "Lumberjack";
        if (forest) drawMiner(sheet, "forest_", getForester());
        // Together with the next statement this gives each skeleton six skins. For the sailor they
        // are Default_helmet, Sailor, and the _space and _atlantida variant of both. The second
        // argument is the prefix of the pictures a skin uses, which for the lumberjack's
        // Default_helmet is the forester's.
        hero.skin("Default_helmet", forest ? "forest_" : "")
            .skin("Default_helmet_space", "space_")
            .skin("Default_helmet_atlantida", "atlantida_");
        hero.skin(skin).skin(skin + "_space", "space_").skin(skin + "_atlantida", "atlantida_");
        // Costumes that do not ship have their skeletons in the same content folder as the
        // portraits.
        std::string folder = costume.ships ? shipped + "/assets/murro2/" : content + "/mobile/graphics/gui/murro_skin/";
        saveSkeleton(hero, sheet, folder + costume.file);
        savePortraits(hero, sheet, content, costume.portrait);
        if (forest) savePortraits(hero, sheet, content, "skin_30", "forest_");
    }

    // The old look has a skeleton for each movement.
    PartSheet sheet;
    // One sheet serves the fifteen skeletons below. It has to be complete before it is saved, so
    // the hats are added first.
    drawMinerTools(sheet);
    drawMiner(sheet, "", {});
    for (const char* hat : {"vlasy_hat", "vlasy_hat_side", "vlasy_hat_back"}) // hair, as he wears no helmet at home
        sheet.picture(hat, 50, 34, path("M-18 10a18 17 0 0 1 36 0q-4 -6 -10 -6t-8 -4t-8 4t-10 6z", "#6b4326"));
    drawMinerFace(160).save(content + "/mobile/graphics/gui/global_contract/murro_digging.png");
    std::string folder = shipped + "/assets/murro/old/";
    std::filesystem::create_directories(folder);
    // Saved once, ahead of the loop. That is why the loop calls the puppet's own saveSkeleton: the
    // helper above would write the sheet again for each movement, under another name.
    sheet.save(folder + "murro");
    for (const char* name : {"statie", "odomykanie_bok", "odomykanie_vzad", "odomykanie_vpred", "krompac_bok",
                             "krompac_vzad", "krompac_vpred", "rebrik", "chodza_bok", "chodza_vzad", "chodza_vpred",
                             "tahanie_bok", "tahanie", "tlacenie", "tlacenie_bok"}) {
        Puppet hero = minerBody();
        addOldMinerMovement(hero, name);
        // The skin vlasy looks for pictures that begin with vlasy_, which is how it finds the
        // three hats of hair added above.
        hero.skin("helma").skin("vlasy", "vlasy_");
        hero.saveSkeleton(folder + name + ".json", sheet);
    }
}

// People

enum class Hat { none, band, turban, crown, straw, hood, cap, horns, helmet, bun };

// The first five texts are given by position. Rarer traits sit in own with defaults, so an entry
// names just what differs, as in {.height = 0.78}; C++ wants such names in the order in which they
// are declared.
struct Person {
    std::string name, skin, hair, robe, sash;
    Hat hat = Hat::none;
    struct {
        bool beard = false, staff = false;
        double height = 1;
        bool ships = true; // with the app; else he is fetched when he is first met
    } own = {};
};

// Hair comes first for band and crown, which sit on top of it, and last for the bun, whose knot
// lies behind it. Turban, straw, hood, cap, horns and helmet replace the hair altogether. The hood
// takes the colour of the robe, while turban, cap and the ribbon on the straw hat take that of the
// sash.
std::string hatOf(Hat hat, const Person& p) {
    std::string hair = path("M-17 6a17 17 0 0 1 34 0q-6 -9 -17 -9t-17 9z", p.hair);
    switch (hat) {
    case Hat::none: return hair;
    case Hat::band: return hair + box(-17, -2, 34, 5, 2, p.sash, 2.2) + circle(0, 0.5, 3, "url(#gold)", 2);
    case Hat::turban:
        return path("M-18 6q-4 -20 18 -20t18 20q-8 -6 -18 -6t-18 6z", p.sash) +
               stroke("M-12 -4q10 -8 22 -4", "#2b2030", 1.6) + circle(0, -4, 3, "url(#red)", 2);
    case Hat::crown: return hair + path("M-15 0v-14l7 6l8 -9l8 9l7 -6v14z", "url(#gold)");
    case Hat::straw:
        return path("M-12 0q0 -15 12 -15t12 15z", "#efcf7a") + oval(0, 1, 25, 5, "#efcf7a") +
               stroke("M-12 -2h24", p.sash, 3);
    case Hat::hood: return path("M-19 12q-4 -30 19 -30t19 30q-6 -14 -19 -14t-19 14z", p.robe);
    case Hat::cap: return path("M-17 2a17 14 0 0 1 34 0z", p.sash) + stroke("M-19 2h38", "#2b2030", 4);
    case Hat::horns:
        return path("M-15 -2q-12 -2 -10 -14q4 7 13 5z", "#fff4dc") +
               path("M15 -2q12 -2 10 -14q-4 7 -13 5z", "#fff4dc") + path("M-17 3a17 16 0 0 1 34 0z", "url(#steel)");
    case Hat::helmet:
        return path("M-18 4a18 18 0 0 1 36 0z", "url(#gold)") + path("M-3 -14q3 -12 14 -8q-8 2 -8 9z", "url(#red)", 2);
    case Hat::bun: return circle(0, -14, 7, p.hair) + hair;
    }
    // Reached only by a value outside the enumeration. The switch has no default, so a compiler
    // can warn when a new hat has no case.
    return "";
}

// Shapes are drawn as for a height of 1, and the sheet gets the real height as its scale.
// drawPeople therefore leaves the positions of parts alone and multiplies only the bounds and the
// portrait measures.
PartSheet drawPerson(const Person& p) {
    // Face and mouth are shared by the pictures head and blink, so swapping one for the other
    // changes nothing but the eyes.
    auto face = circle(0, 0, 16, p.skin);
    std::string mouth = p.own.beard ? path("M-14 3q14 6 28 0q-1 15 -14 18q-13 -3 -14 -18z", p.hair, 2.5) +
                                          stroke("M-4 9q4 2 8 0", "#2b2030", 1.8)
                                    : stroke("M-4 8q4 4 8 0", "#2b2030", 1.8);
    PartSheet sheet(2, p.own.height);
    sheet.picture("shadow", 50, 16, oval(0, 0, 21, 6, "rgba(26,16,32,.35)", 0))
        .picture("robe", 46, 46,
                 path("M-10 -19h20q6 12 9 38q-19 6 -38 0q3 -26 9 -38z", p.robe) +
                     path("M-13 -3h26l1.5 6h-29z", p.sash, 2) + stroke("M0 4v14", "rgba(43,32,48,.35)", 2))
        .picture("arm", 16, 28, box(-4.5, -10, 9, 19, 4.5, p.robe) + circle(0, 9, 4.3, p.skin, 2.5))
        .picture("head", 40, 46, face + circle(-6, 0, 2.4, "#2b2030", 0) + circle(6, 0, 2.4, "#2b2030", 0) + mouth)
        .picture("blink", 40, 46, face + stroke("M-9 0h6M3 0h6", "#2b2030", 2) + mouth)
        .picture("hat", 56, 44, hatOf(p.hat, p));
    // The name is tested again in drawPeople, which hangs the bee on the head; the two tests have
    // to agree. The staff below is likewise drawn and hung under one and the same condition.
    if (p.name == "beekeeper")
        sheet.picture("bee", 20, 16,
                      oval(2, -4, 4, 3.5, "rgba(255,255,255,.8)", 1.2) + oval(0, 1, 6, 4, "url(#gold)", 1.8) +
                          stroke("M-1 -2.5v7M3 -2v6", "#2b2030", 1.8));
    if (p.own.staff)
        sheet.picture("staff", 20, 70, box(-2, -22, 4, 54, 2, "url(#wood)", 2.2) + circle(0, -26, 6, p.sash, 2.5));
    return sheet;
}

// For each person this draws a sheet, builds the same simple body, lets it breathe, blink and
// wave, and saves clips and a portrait. Differences between people come from the table, apart from
// a few extras chosen by name.
void drawPeople(const std::string& shipped, const std::string& content) {
    const std::string light = "#f6c79c", tan = "#d99a66", dark = "#9a5f3a", black = "#2f2430", brown = "#6b4326",
                      grey = "#cfcad6";
    // The name is also the name of the movement and of the files, so changing one here changes
    // what the game has to ask for.
    const Person people[] = {
        {"default", light, brown, "#c9b08a", "url(#red)", Hat::none},
        {"innkeeper", tan, brown, "#f0e4c8", "url(#red)", Hat::cap, {.beard = true}},
        {"smith", dark, black, "#7a5a48", "#3a3f55", Hat::band, {.beard = true}},
        {"scribe", tan, black, "#fff4dc", "url(#blue)", Hat::none, {.staff = true}},
        {"merchant", tan, brown, "url(#purple)", "url(#gold)", Hat::turban, {.beard = true}},
        {"guard", dark, black, "url(#blue)", "url(#gold)", Hat::helmet, {.staff = true}},
        {"priestess", tan, black, "#ffffff", "url(#gold)", Hat::crown, {.staff = true}},
        {"fisherman", light, grey, "url(#blue)", "#efcf7a", Hat::straw, {.beard = true}},
        {"farmer", tan, brown, "url(#green)", "url(#red)", Hat::straw},
        {"potter", dark, black, "#e08a5a", "#fff4dc", Hat::band},
        {"cook", light, brown, "#ffffff", "url(#red)", Hat::cap},
        {"healer", tan, grey, "url(#green)", "#ffffff", Hat::hood},
        {"boy", light, "#d98a3a", "url(#blue)", "url(#gold)", Hat::none, {.height = 0.78}},
        {"girl", tan, black, "#f7a8c8", "url(#purple)", Hat::bun, {.height = 0.78}},
        {"old_man", light, grey, "#8a7a6a", "url(#blue)", Hat::none, {.beard = true, .staff = true}},
        {"old_woman", light, grey, "url(#purple)", "#fff4dc", Hat::bun, {.staff = true}},
        {"architect", dark, black, "#fff4dc", "url(#red)", Hat::none},
        {"librarian", light, brown, "#4a6a5a", "url(#gold)", Hat::bun},
        {"sailor", light, "#d98a3a", "#ffffff", "url(#blue)", Hat::cap, {.beard = true}},
        {"hunter", tan, brown, "#6a8a4a", "url(#wood)", Hat::hood, {.staff = true}},
        {"weaver", tan, black, "#f2a25a", "url(#purple)", Hat::band},
        {"beekeeper", light, brown, "url(#gold)", "#2b2030", Hat::straw},
        {"musician", dark, black, "url(#red)", "url(#gold)", Hat::turban},
        {"dancer", tan, black, "#3fb8b0", "url(#gold)", Hat::crown},
        {"mayor", light, grey, "url(#red)", "url(#gold)", Hat::crown, {.beard = true}},
        {"explorer", light, "#b5542a", "#e8c88a", "#8a6a3a", Hat::straw, {.beard = true}},
        {"viking", light, "#d98a3a", "#7a5a48", "url(#steel)", Hat::horns, {.beard = true, .staff = true}},
        {"courier", light, "#b5542a", "#3fb8b0", "url(#gold)", Hat::cap},
        {"alpha_npc", tan, black, "url(#blue)", "#ffffff", Hat::none},
        {"giant",
         "#9fb8a0",
         "#4a6a4a",
         "#6d5a44",
         "url(#wood)",
         Hat::horns,
         {.beard = true, .height = 1.6, .ships = false}},
        {"ghost", "#e8f0ff", "#cfd8f0", "#dfe8ff", "#b9c8f0", Hat::hood, {.ships = false}},
    };
    double offset = 0;
    for (const Person& person : people) {
        PartSheet sheet = drawPerson(person);
        Puppet p;
        p.part("shadow", "root", 0, 2, "shadow");
        // Positions count upwards from the ground, and the last pair shifts the picture against
        // its joint. The robe reaches 19 above and below its middle and is raised by 19, so its
        // hem lies on the joint and breathing stretches it upwards from there.
        p.part("robe", "root", 0, 3, "robe", 0, 19);
        // The arm's picture hangs 7 below its joint and reaches 10 above its own middle, so it
        // turns about a point 3 below its upper end, the shoulder.
        p.part("armL", "robe", -11, 33, "arm", 0, -7, -14);
        p.part("head", "robe", 0, 37, "head", 0, 13).part("hat", "head", 0, 22, "hat");
        p.part("armR", "robe", 11, 33, "arm", 0, -7, 14);
        if (person.own.staff) p.part("staff", "armR", 0, -16, "staff", 11, 8, -14);
        // Unlike the parts, the bounds count downwards from the ground and begin at the upper left
        // corner: for a height of 1 they reach from -75 to 0.
        p.bounds(-25, -75 * person.own.height, 50, 75 * person.own.height);

        // Each breathes and looks round in his own time.
        const double s = 3.2;
        // Runs through 0.23, 0.46, 0.69, 0.92 and 0, then starts again, so neighbours in the table
        // differ. The keys below rely on this range: at 0.92 the second blink ends at 2.52 + 0.46
        // = 2.98, still within the 3.2 seconds.
        offset = offset > 0.8 ? 0 : offset + 0.23;
        Movement& m = p.movement(person.name, s);
        // Two breaths in 3.2 seconds. The last key equals the first, so the movement can repeat
        // without a jump; the turns below keep to the same rule.
        m.scale("robe", {{0, 1, 1}, {s / 4, 1.01, 1.04}, {s / 2, 1, 1}, {s * 3 / 4, 1.01, 1.04}, {s, 1, 1}});
        m.turn("head", {{0, 0}, {0.6 + offset, 5}, {1.6 + offset / 2, -4}, {s, 0}});
        m.turn("armL", {{0, 0}, {s / 4, -5}, {s / 2, 0}, {s * 3 / 4, -5}, {s, 0}});
        // The staff hangs on the right arm and follows it, so its bearer just sways between 8 and
        // 12 degrees. Those with free hands wave, up to 130 degrees, which would whirl a staff
        // about.
        if (person.own.staff) m.turn("armR", {{0, 8}, {s / 2, 12}, {s, 8}});
        else m.turn("armR", {{0, 0}, {1.2, 0}, {1.5, 100}, {1.8, 130}, {2.1, 100}, {2.4, 130}, {2.9, 0}, {s, 0}});
        // Each blink lasts 0.12 seconds, after which the open eyes must be shown again by a key of
        // their own.
        m.show("head", {{0, "head"},
                        {1 + offset, "blink"},
                        {1.12 + offset, "head"},
                        {2.4 + offset / 2, "blink"},
                        {2.52 + offset / 2, "head"}});
        if (person.name == "beekeeper") { // round his hat, and behind it on the way back
            p.part("bee", "head", 0, 30, "bee");
            m.shift("bee", {{0, -25, 0}, {0.9, 2, -9}, {1.4, 2, -7}, {2.3, 25, 2}});
            // The bee is at x 25 when it vanishes at 2.3 and starts again at -25, so the leap
            // between the two is not seen.
            m.mirror("bee", 1, 1.4).hide("bee", 2.3, s - 0.01);
        }
        // People who ship get a clip in the app, with the default one in a folder of its own. The
        // line after this saves a copy of everybody to content, so the giant and the ghost are
        // found there alone.
        if (person.name == "default") saveClip(p, sheet, shipped + "/assets/npc/default");
        else if (person.own.ships) saveClip(p, sheet, shipped + "/assets/tutorial/mine/graphics/npc/" + person.name);
        saveClip(p, sheet, content + "/mobile/graphics/npc/" + person.name);
        // From the waist up, with all that he wears on his head or holds.
        bool isTall = person.own.staff || person.hat == Hat::crown || person.hat == Hat::horns ||
                      person.hat == Hat::helmet || person.hat == Hat::bun;
        // Half the height of the view. Its centre is put at 18 + half, so the lower edge stays at
        // 18, the waist, whatever the hat: for a height of 1 the view spans 18 to 82, or 18 to 90
        // for a tall one.
        double half = (isTall ? 36 : 32) * person.own.height;
        p.savePortrait(content + "/mobile/graphics/quests/npc_" + person.name + ".png", sheet, 0,
                       18 * person.own.height + half, half, 300);
        // One more picture of the mayor, nearly centred on the whole figure: from -2 to 88 instead
        // of from the waist.
        if (person.name == "mayor")
            p.savePortrait(content + "/mobile/graphics/gui/daily_task/daily_task_character.png", sheet, 0,
                           43 * person.own.height, 45 * person.own.height, 445);
    }
}

/// A lantern on its hook, for mines.
void drawLantern(const std::string& content) {
    PartSheet sheet(2);
    sheet.picture("hook", 20, 14, stroke("M0 -5v6", "#2b2030", 4))
        .picture("lantern", 36, 44,
                 circle(0, 2, 14, "rgba(255,210,63,.35)", 0) + box(-8, -10, 16, 24, 4, "url(#gold)") +
                     oval(0, 2, 4, 7, "#fff6b0", 0));
    Puppet lantern;
    // The lantern hangs on the hook with its middle 16 below the joint, so it swings about a point
    // above itself while the hook keeps still.
    lantern.part("hook", "root", 0, 52, "hook").part("lantern", "hook", 0, -4, "lantern", 0, -16);
    lantern.bounds(-25, -60, 50, 60);
    lantern.movement("swinging_lantern", 2.4).turn("lantern", {{0, -14}, {1.2, 14}, {2.4, -14}});
    saveClip(lantern, sheet, content + "/mobile/graphics/npc/swinging_lantern");
}

// Animals and carts

void drawCaravans(const std::string& shipped) {
    // The folder and the name are kept apart because they do not always match: atlantis holds
    // atlantida_caravan. The name serves for both the file and the movement.
    struct Cart {
        const char *path, *name;
        std::string cover, stripe;
    };
    const Cart carts[] = {{"egypt", "egypt_caravan", "#f0d5a0", "url(#red)"},
                          {"valhalla", "valhalla_caravan", "#c8d4e4", "url(#blue)"},
                          {"china", "china_caravan", "url(#red)", "url(#gold)"},
                          {"atlantis", "atlantida_caravan", "#7fd8d0", "url(#blue)"},
                          {"greece", "greece_caravan", "#ffffff", "url(#blue)"},
                          {"america", "america_caravan", "#e8c88a", "url(#green)"},
                          {"terra", "terra_caravan", "url(#green)", "#fff4dc"},
                          {"mars", "mars_caravan", "#e08a5a", "url(#purple)"}};
    for (const Cart& cart : carts) {
        // The camp puts it behind its kitchen; it waits on the free ground beside that. Where it has a place of its own
        // it stands small before its stall, below the countdown.
        bool isBeforeStall = std::string(cart.path) == "terra" || std::string(cart.path) == "mars";
        // The offset x is in units before scaling, which is why the bounds multiply it by size.
        // For 2.2 they begin at (115 - 60) * 2.2 = 121 and are 264 wide; for 0.85 they begin at
        // -51 and are 102 wide.
        const double size = isBeforeStall ? 0.85 : 2.2, x = isBeforeStall ? 0 : 115;
        PartSheet sheet(2, size);
        sheet.picture("shadow", 130, 20, oval(0, 0, 60, 7, "rgba(26,16,32,.35)", 0))
            .picture(
                "cover", 116, 70,
                path("M-50 30q-6 -56 50 -58q56 2 50 58z", cart.cover) +
                    path("M-18 -26q-6 20 -6 56h14q0 -36 4 -58zM18 -26q6 20 6 56h-14q0 -36 -4 -58z", cart.stripe, 2.2))
            .picture("cart", 116, 26, box(-54, -9, 108, 18, 6, "url(#wood)") + stroke("M-44 0h88", "#4a2a18", 2))
            .picture("wheel", 38, 38,
                     circle(0, 0, 16, "url(#wood)") + circle(0, 0, 10, "#d9b67c", 2) +
                         stroke("M-9 0h18M0 -9v18M-6 -6l12 12M-6 6l12 -12", "#4a2a18", 2) +
                         circle(0, 0, 3.5, "url(#gold)", 2))
            .picture("flag", 30, 24, path("M-12 -8l24 6l-24 8z", cart.stripe, 2.2));
        Puppet p;
        p.part("shadow", "root", x, 2, "shadow")
            .part("cart", "root", x, 26, "cart")
            .part("cover", "cart", 0, 6, "cover", 0, 30);
        // The wheels hang on the root and not on the cart, so they stay on the ground while the
        // cart rocks and takes the cover and the flag along.
        p.part("flag", "cover", 0, 60, "flag", 12, 4)
            .part("wheelL", "root", x - 30, 17, "wheel")
            .part("wheelR", "root", x + 30, 17, "wheel");
        p.behind("flag").behind("shadow");
        p.bounds((x - 60) * size, -100 * size, 120 * size, 100 * size);
        Movement& m = p.movement(cart.name, 2.4);
        m.scale("cover", {{0, 1, 1}, {1.2, 1.01, 1.03}, {2.4, 1, 1}}).swing("flag", -8, 12, 2).swing("cart", -0.6, 0.6);
        saveClip(p, sheet, shipped + "/assets/camp_upper/" + cart.path + "/" + cart.name);
    }
}

// Four movements that fit together: Idle lies asleep, Getup leads from there to standing, Sitdown
// leads back, and Move walks. Getup and Sitdown play once.
void drawCompanion(const std::string& shipped) {
    PartSheet sheet;
    sheet.picture("shadow", 60, 14, oval(0, 0, 25, 5, "rgba(26,16,32,.35)", 0))
        .picture("body", 50, 32,
                 box(-21, -11, 42, 22, 11, "#d9954e") + path("M12 -4q-12 8 -26 0v8q14 6 26 0z", "#f6dcb0", 0))
        .picture("leg", 14, 20, box(-4, -8, 8, 16, 4, "#d9954e", 2.5))
        .picture("tail", 14, 28, path("M3 12q5 -16 -3 -24q-6 12 -3 24z", "#d9954e", 2.5))
        .picture("head", 46, 40,
                 path("M12 -8l6 -10l-12 4zM-10 -10l-8 -9l-2 14z", "#8a5a30", 2.5) + circle(0, 0, 14, "#d9954e") +
                     oval(7, 5, 8, 6, "#f6dcb0", 2) + circle(12, 3, 2.6, "#2b2030", 0) +
                     circle(4, -3, 2.2, "#2b2030", 0) + circle(-5, -3, 2.2, "#2b2030", 0))
        .picture("asleep", 46, 40,
                 path("M12 -8l6 -10l-12 4zM-10 -10l-8 -9l-2 14z", "#8a5a30", 2.5) + circle(0, 0, 14, "#d9954e") +
                     oval(7, 5, 8, 6, "#f6dcb0", 2) + circle(12, 3, 2.6, "#2b2030", 0) +
                     stroke("M7 -3q-2 2 -5 0M-3 -3q-2 2 -5 0", "#2b2030", 2));
    Puppet p;
    p.part("shadow", "root", 0, 2, "shadow")
        .part("legB", "root", -13, 14, "leg", 0, -7)
        .part("legF", "root", 11, 14, "leg", 0, -7);
    p.part("body", "root", 0, 20, "body").part("tail", "body", -19, 6, "tail", 0, 10, 30);
    p.part("legB2", "root", -17, 14, "leg", 0, -7)
        .part("legF2", "root", 7, 14, "leg", 0, -7)
        .part("head", "body", 18, 12, "head");
    // Moves the body between two heights and squashes the legs to 0.4 wherever that height is
    // below zero. Idle stays at -9, Getup goes from -9 to 0 and Sitdown from 0 to -9, so each
    // begins in the pose in which the other ends.
    auto lying = [](Movement& m, double from, double to, double s) {
        m.shift("body", {{0, 0, from}, {s, 0, to}});
        for (const char* leg : {"legB", "legF", "legB2", "legF2"})
            m.scale(leg, {{0, 1, from < 0 ? 0.4 : 1}, {s, 1, to < 0 ? 0.4 : 1}});
    };
    Movement& idle = p.movement("Idle", 2);
    lying(idle, -9, -9, 2);
    // Idle alone shows the closed eyes; the other movements set no picture and so use the part's
    // own, head.
    idle.show("head", {{0, "asleep"}})
        .turn("head", {{0, -10}, {1, -14}, {2, -10}})
        .scale("body", {{0, 1, 1}, {1, 1.02, 1.06}, {2, 1, 1}})
        .swing("tail", 50, 44);
    lying(p.movement("Getup", 0.3, false), -9, 0, 0.3);
    lying(p.movement("Sitdown", 0.3, false), 0, -9, 0.3);
    Movement& move = p.movement("Move", 0.5);
    // Legs move in diagonal pairs: legB goes with legF2, and legF with legB2 against them. The
    // body below rises twice in the half second, once for each pair.
    move.swing("legB", 25, -25)
        .swing("legF", -25, 25)
        .swing("legB2", -25, 25)
        .swing("legF2", 25, -25)
        .swing("tail", 20, -25, 2);
    move.shift("body", {{0, 0, 0}, {0.12, 0, 3}, {0.25, 0, 0}, {0.37, 0, 3}, {0.5, 0, 0}});
    saveSkeleton(p, sheet, shipped + "/assets/companion/Companion_camp");
}

// Chests, doors and cards

struct ChestLook {
    // The defaults make the plain wooden chest, so {} is a complete look, and a list of two
    // colours keeps the usual light.
    std::string wood = "url(#wood)", band = "url(#gold)", light = "url(#lit)";
};

// Adds five pictures whose names begin with the prefix. This lets several looks share one sheet,
// as the ranks of the team chest do, where a skin picks them by that prefix.
void drawChest(PartSheet& sheet, const std::string& prefix, const ChestLook& look) {
    sheet
        .picture(prefix + "box", 110, 64,
                 box(-48, -26, 96, 50, 8, look.wood) + box(-40, -26, 12, 50, 2, look.band, 2.5) +
                     box(28, -26, 12, 50, 2, look.band, 2.5) + stroke("M-24 -2h48M-24 10h48", "rgba(43,32,48,.4)", 2))
        .picture(prefix + "lid", 110, 52,
                 path("M-50 20v-12q2 -28 50 -28t50 28v12z", look.wood) +
                     path("M-40 20v-26q4 -6 12 -9v35zM28 20v-35q8 3 12 9v26z", look.band, 2.5))
        .picture(prefix + "inside", 104, 40,
                 path("M-46 16v-18q6 -16 46 -16t46 16v18z", "#3a2430") + circle(-20, 8, 9, "url(#gold)", 2.2) +
                     circle(0, 3, 10, "url(#gold)", 2.2) + circle(20, 8, 9, "url(#gold)", 2.2) +
                     circle(-9, 12, 8, "url(#gold)", 2.2) + circle(11, 12, 8, "url(#gold)", 2.2))
        .picture(prefix + "lock", 30, 34,
                 box(-10, -11, 20, 22, 6, look.band) + circle(0, -2, 3.2, "#2b2030", 0) +
                     stroke("M0 -1v6", "#2b2030", 2.5))
        .picture(prefix + "light", 180, 160, circle(0, 0, 78, look.light, 0));
}

/// It stands on the ground, or that much below it.
Puppet chestBody(double depth = 0) {
    Puppet p;
    // The light begins with an empty picture name and stays unseen until a movement shows it. The
    // inside is in place from the start, behind the lid and the box.
    p.part("light", "root", 0, 58 - depth, "").part("inside", "root", 0, 58 - depth, "inside");
    p.part("lid", "root", 0, 50 - depth, "lid", 0, 20);
    p.part("box", "root", 0, -depth, "box", 0, 27).part("lock", "box", 0, 48, "lock");
    p.behind("light");
    p.bounds(-55, -95, 110, 95);
    return p;
}

// Here s is the time that opening takes, which may be shorter than the movement itself. Keys are
// fractions of it: with 1.6 the lid leaves the box at 0.384, is highest at 0.64 and settles at
// 0.8.
void openChest(Movement& m, double s) {
    m.shift("box", {{0, 0, 0}, {s * 0.2, 0, -3}, {s * 0.3, 0, 5}, {s * 0.45, 0, 0}, {s, 0, 0}});
    m.turn("lid", {{0, 0}, {s * 0.08, -3}, {s * 0.16, 3}, {s * 0.24, 0}, {s, 0}});
    m.shift("lid", {{0, 0, 0}, {s * 0.24, 0, 0}, {s * 0.4, 0, 42}, {s * 0.5, 0, 36}, {s, 0, 36}});
    m.scale("lid", {{0, 1, 1}, {s * 0.24, 1, 1}, {s * 0.4, 1, 0.7}, {s, 1, 0.7}});
    // The lock hangs on the box, so this drop adds to the box's own hop. It has faded by 0.4 of
    // the time, while the lid is at its highest.
    m.shift("lock", {{0, 0, 0}, {s * 0.2, 0, 0}, {s * 0.35, 0, -14}, {s, 0, -14}})
        .fade("lock", {{0, 100}, {s * 0.25, 100}, {s * 0.4, 0}, {s, 0}});
    // The light appears at a fifth of its size and then grows, so that it does not flash up at
    // full width at once.
    m.show("light", {{0, ""}, {s * 0.25, "light"}})
        .scale("light", {{0, 0.2, 0.2}, {s * 0.25, 0.2, 0.2}, {s * 0.5, 1.15, 1.15}, {s, 1, 1}});
}

void shineOpen(Movement& m, double s) {
    // Starts from the very values with which openChest ends, lid 36 up and squashed to 0.7, lock
    // gone and light at 1, so that it can follow without a jump. Keep the two in step.
    m.shift("lid", {{0, 0, 36}, {s / 2, 0, 38}, {s, 0, 36}})
        .scale("lid", {{0, 1, 0.7}})
        .fade("lock", {{0, 0}})
        .show("light", {{0, "light"}});
    m.scale("light", {{0, 1, 1}, {s / 2, 1.12, 1.12}, {s, 1, 1}});
}

void drawChests(const std::string& shipped, const std::string& content) {
    struct Kind {
        const char *path, *open;
        ChestLook look;
    };
    // The middle text is the name of the opening movement, which is not the same for all three:
    // event_pass_box has opening where the others have open.
    const Kind kinds[] = {{"battery_chest", "open", {}},
                          {"battery_chest_tower", "open", {"url(#blue)", "url(#steel)", "url(#lit)"}},
                          {"event_pass_box", "opening", {"url(#purple)", "url(#gold)", "url(#lit)"}}};
    for (const Kind& kind : kinds) {
        PartSheet sheet(3);
        drawChest(sheet, "", kind.look);
        Puppet p = chestBody();
        p.movement("idle", 2).scale("box", {{0, 1, 1}, {1, 1.01, 1.03}, {2, 1, 1}});
        openChest(p.movement(kind.open, 1.6, false), 1.6);
        saveSkeleton(p, sheet, shipped + "/assets/spines/" + kind.path);
    }

    // One chest of the teams with a skin for each rank
    PartSheet sheet;
    // A chest without a prefix goes on the sheet too, for the parts are named without one; the
    // skins then swap in the pictures of a rank.
    drawChest(sheet, "", {});
    Puppet team = chestBody();
    const ChestLook ranks[] = {{},
                               {"#b98a5a", "url(#steel)"},
                               {"url(#blue)", "url(#steel)"},
                               {"url(#green)", "url(#gold)"},
                               {"url(#red)", "url(#gold)"},
                               {"url(#purple)", "url(#gold)"}};
    // The count must match the table of ranks. Rank 0 becomes the skin chest_1, with pictures such
    // as chest_1_box and chest_1_lid.
    for (int i = 0; i < 6; ++i) {
        std::string name = "chest_" + std::to_string(i + 1);
        drawChest(sheet, name + "_", ranks[i]);
        team.skin(name, name + "_");
    }
    team.movement("idle", 2).scale("box", {{0, 1, 1}, {1, 1.01, 1.03}, {2, 1, 1}});
    openChest(team.movement("open", 1.6, false), 1.6);
    shineOpen(team.movement("open_idle", 2), 2);
    saveSkeleton(team, sheet, content + "/mobile/graphics/gui/team_chest/team_chest");

    // And one that news show: it opens again and again
    PartSheet newsSheet(5, 1.8); // news are larger than life
    drawChest(newsSheet, "", {"url(#blue)", "url(#gold)", "url(#lit)"});
    Puppet news = chestBody(62);
    // Opening takes 1.6 of the 3 seconds; the chest then stands open for the remaining 1.4 before
    // the movement starts over with it shut.
    openChest(news.movement("News_popup", 3), 1.6);
    saveSkeleton(news, newsSheet, content + "/mobile/graphics/news/spine_news");
}

void drawDoor(const std::string& shipped) {
    PartSheet sheet;
    // The side moves the knob to 36 right or left of the middle, so on both leaves it sits near
    // the edge where they meet.
    auto leaf = [](double side) {
        return box(-48, -98, 96, 196, 6, "url(#wood)") +
               stroke("M-24 -90v180M0 -90v180M24 -90v180", "rgba(43,32,48,.4)", 2) +
               box(-46, -66, 92, 14, 3, "url(#steel)", 2.5) + box(-46, 52, 92, 14, 3, "url(#steel)", 2.5) +
               circle(36 * side, 0, 9, "url(#gold)");
    };
    sheet.picture("left", 104, 204, leaf(1)).picture("right", 104, 204, leaf(-1));
    Puppet p;
    // Each joint lies at an outer edge, 96 from the middle, with the picture 48 further in.
    // Scaling the width to 0.08 therefore folds a leaf towards its hinge and opens the gap in the
    // middle.
    p.part("left", "root", -96, 0, "left", 48, 0).part("right", "root", 96, 0, "right", -48, 0);
    // A movement without keys: the door simply stands shut.
    p.movement("idle", 1);
    p.movement("open", 1.2, false)
        .scale("left", {{0, 1, 1}, {0.2, 1.02, 1}, {1, 0.08, 1}, {1.2, 0.1, 1}})
        .scale("right", {{0, 1, 1}, {0.2, 1.02, 1}, {1, 0.08, 1}, {1.2, 0.1, 1}});
    saveSkeleton(p, sheet, shipped + "/assets/spines/tower_dvere");
}

/// A card that turns over: its sides are pictures that change while it is seen from its edge.
void flip(Movement& m, const std::string& from, const std::string& to, double s) {
    // The picture changes at half time, when the card is only 0.03 wide, so the swap cannot be
    // seen; with s = 0.5 that is at 0.25. It needs a puppet whose part is called card.
    m.show("card", {{0, from}, {s / 2, to}})
        .scale("card", {{0, 1, 1}, {s / 2, 0.03, 1.08}, {s * 0.9, 1.04, 1.02}, {s, 1, 1}});
}

// Glow and shine are parts with an empty picture that certain movements fill. Each movement names
// the side of the card it shows, so none relies on what was played before it.
void drawPairCards(const std::string& shipped) {
    PartSheet sheet(3);
    auto frame = [](const std::string& fill) { return box(-25, -31, 50, 62, 7, fill); };
    sheet
        .picture("back", 60, 72,
                 frame("url(#purple)") + box(-19, -25, 38, 50, 5, "none", 2) + star(0, 0, 13, "url(#gold)"))
        .picture("front", 60, 72, frame("url(#paper)") + box(-20, -26, 40, 52, 5, "#fffaf0", 1.5))
        .picture("claimed", 60, 72, frame("#ffe0a0") + box(-20, -26, 40, 52, 5, "#fff4c8", 1.5))
        .picture("glow", 110, 130, "<g transform=\"scale(1 1.2)\">" + circle(0, 0, 50, "url(#lit)", 0) + "</g>")
        .picture("shine", 16, 64, path("M-2 -30h6l-4 60h-6z", "rgba(255,255,255,.55)", 0));
    Puppet p;
    p.part("glow", "root", 0, 0, "").part("card", "root", 0, 0, "back").part("shine", "card", 0, 0, "");
    p.movement("back", 0.1, false).show("card", {{0, "back"}});
    p.movement("front", 0.1, false).show("card", {{0, "front"}});
    flip(p.movement("flip", 0.5, false), "back", "front", 0.5);
    // The streak crosses from -19 to 19 and is taken away at 0.78, just before the end. This
    // movement does not repeat, so the streak would otherwise stay at the card's edge.
    p.movement("back_efekt", 0.8, false)
        .show("card", {{0, "back"}})
        .show("shine", {{0, "shine"}, {0.78, ""}})
        .shift("shine", {{0, -19, 0}, {0.8, 19, 0}});
    // Two names for one and the same movement.
    for (const char* name : {"highlight", "front_highlight"})
        p.movement(name, 0.8, false)
            .show("card", {{0, "front"}})
            .show("glow", {{0, "glow"}})
            .scale("glow", {{0, 0.5, 0.5}, {0.4, 1.1, 1.1}, {0.8, 1, 1}})
            .scale("card", {{0, 1, 1}, {0.3, 1.1, 1.1}, {0.8, 1, 1}});
    p.movement("claimed", 0.4, false).show("card", {{0, "claimed"}}).scale("card", {{0, 1.08, 1.08}, {0.4, 1, 1}});
    saveSkeleton(p, sheet, shipped + "/assets/spines/ftp_card");
}

// Makes two skeletons over one sheet: a single card that turns over, and nine cards that are
// shuffled.
void drawLuckyCards(const std::string& shipped) {
    PartSheet sheet(2.4);
    auto frame = [](const std::string& fill) { return box(-47, -33, 94, 66, 8, fill); };
    const std::pair<std::string, std::string> rarities[] = {
        {"_bronze", "#d08a5a"}, {"_silver", "url(#steel)"}, {"_gold", "url(#gold)"}};
    for (auto& [name, fill] : rarities)
        sheet.picture("back" + name, 102, 76,
                      frame(fill) + box(-40, -26, 80, 52, 6, "none", 2) + star(0, 1, 18, "#fffbe0"));
    sheet.picture("front", 102, 76, frame("url(#paper)"))
        .picture("front_glow", 130, 104, box(-58, -44, 116, 88, 18, "rgba(255,226,122,.6)", 0) + frame("#fff4c8"))
        .picture("front_outline", 110, 84, box(-51, -37, 102, 74, 11, "url(#green)") + frame("url(#paper)"));
    Puppet card;
    card.part("card", "root", 0, 0, "back_gold");
    for (const char* glow : {"", "_glow", "_outline"})
        card.movement(std::string("front") + glow, 0.1, false).show("card", {{0, std::string("front") + glow}});
    // Each rarity gets five movements: the resting back, and flips both ways for the plain and the
    // outlined front, for example flip_back_gold_outline. The glowing front has no flip.
    for (auto& [rarity, fill] : rarities) {
        std::string back = "back" + rarity;
        card.movement(back, 2).show("card", {{0, back}}).scale("card", {{0, 1, 1}, {1, 1.02, 1.02}, {2, 1, 1}});
        for (const char* glow : {"", "_outline"}) {
            flip(card.movement("flip_back" + rarity + glow, 0.45, false), back, std::string("front") + glow, 0.45);
            flip(card.movement("flip_front" + rarity + glow, 0.45, false), std::string("front") + glow, back, 0.45);
        }
    }
    std::string folder = shipped + "/assets/spines/lucky_cards";
    // The sheet is saved directly because both skeletons share it. Nothing here makes the folder
    // assets/spines; in drawCast the chests, door and pair cards come earlier and have made it.
    sheet.save(folder);
    card.saveSkeleton(folder + "_single_card.json", sheet);

    Puppet shuffle;
    // Three rows of three: i % 3 is the column and i / 3 the row. Card 0 lies at (-110, 85), card
    // 4 in the middle and card 8 at (110, -85).
    for (int i = 0; i < 9; ++i)
        shuffle.part("card" + std::to_string(i), "root", (i % 3 - 1) * 110, (1 - i / 3) * 85, "back_gold");
    for (auto& [rarity, fill] : rarities) {
        Movement& m = shuffle.movement("shuffle" + rarity, 1.8, false);
        for (int i = 0; i < 9; ++i) { // all to the middle, round in a heap, and back
            std::string name = "card" + std::to_string(i);
            // Shifts count from a card's own place, so the way to the middle is that place with
            // its signs turned: card 0 moves by (110, -85). The key at 1.8 is zero again and
            // brings it home.
            double x = -(i % 3 - 1) * 110, y = -(1 - i / 3) * 85;
            m.show(name, {{0, "back" + rarity}})
                .shift(name, {{0, 0, 0},
                              {0.4, x, y},
                              {0.7, x + 30 - i * 7, y + 14},
                              {1, x - 30 + i * 7, y - 14},
                              {1.3, x, y},
                              {1.8, 0, 0}});
            // The heap is fanned out by index: at 0.4 card 0 is turned by -36, card 4 by 0 and
            // card 8 by 36; at 0.9 the fan is reversed.
            m.turn(name, {{0, 0}, {0.4, i * 9.0 - 36}, {0.9, 36 - i * 9.0}, {1.3, 0}, {1.8, 0}});
        }
    }
    shuffle.saveSkeleton(folder + "_shuffle.json", sheet);
}

// The HUD's buttons, mystery boxes and effects

void bounce(Movement& m, const std::string& part, double s) {
    // Squashes and stretches the part by turns, less each time, within the first 45 percent of s;
    // then it rests. For the buttons, with s = 3, that means moving for 1.35 seconds and resting
    // for 1.65.
    m.scale(part, {{0, 1, 1},
                   {s * 0.1, 1.08, 0.92},
                   {s * 0.22, 0.95, 1.08},
                   {s * 0.34, 1.02, 0.98},
                   {s * 0.45, 1, 1},
                   {s, 1, 1}});
}

void drawButtons(const std::string& shipped, const std::string& content) {
    struct Button {
        std::string name, path, icon;
    };
    // SVG applies the rightmost transform first: the point (60, 66) of the drawing moves to the
    // origin, and only then is it halved around it.
    auto gift = "<g transform=\"scale(.5) translate(-60 -66)\">" + Drawings::getShapes("offer") + "</g>";
    // The question mark is stroked twice, dark with a width of 8 and light with 4 on top, which
    // leaves a dark rim of 2 around it.
    auto mystery = box(-22, -8, 44, 30, 5, "url(#purple)") + box(-26, -16, 52, 13, 4, "url(#purple)") +
                   stroke("M-8 2q0 -9 8 -9q9 0 8 8q-1 5 -8 7v2", "#2b2030", 8) +
                   stroke("M-8 2q0 -9 8 -9q9 0 8 8q-1 5 -8 7v2", "#ffe27a", 4) + circle(0, 17, 3.4, "#ffe27a", 2);
    auto steps = box(-26, 6, 17, 16, 3, "#d08a5a") + box(-9, -4, 17, 26, 3, "url(#steel)") +
                 box(8, -14, 17, 36, 3, "url(#gold)") + star(16, -22, 9, "#fffbe0", 2.2);
    auto heart = path("M0 22q-30 -18 -24 -36q10 -14 24 0q14 -14 24 0q6 14 -24 36z", "url(#red)") +
                 path("M-4 10v-8q-5 -8 4 -12q9 4 4 12v8z", "url(#gold)", 2.2);
    // The last two share a name and therefore the name of their movement; folder and icon tell
    // them apart.
    const Button buttons[] = {{"so_button", "gui/special_offer/so_button", gift},
                              {"tiered_offer_button_new", "gui/tiered_offer/tiered_offer_button_new", steps},
                              {"button_val_box_new", "gui/mystery_box/button_val_box_new", mystery},
                              {"button_val_box_new", "gui/valentine_box/button_val_box_new", heart}};
    for (const Button& button : buttons) {
        PartSheet sheet;
        sheet.picture("icon", 66, 66, button.icon)
            .picture("rays", 100, 100, circle(0, 0, 46, "url(#lit)", 0))
            .picture("spark", 18, 18, star(0, 0, 7, "#ffffff", 0));
        Puppet p;
        p.part("rays", "root", 0, 45, "rays")
            .part("icon", "root", 0, 20, "icon", 0, 25)
            .part("spark", "root", 22, 66, "spark")
            .part("spark2", "root", -24, 34, "spark");
        p.bounds(-45, -90, 90, 90);
        Movement& m = p.movement(button.name, 3);
        bounce(m, "icon", 3);
        m.scale("rays", {{0, 0.9, 0.9}, {1.5, 1.1, 1.1}, {3, 0.9, 0.9}});
        // The sparks light up in turn, the first around 1.5 and the second around 2.3, both after
        // the bounce is over.
        m.fade("spark", {{0, 0}, {1.2, 0}, {1.5, 100}, {1.8, 0}, {3, 0}})
            .fade("spark2", {{0, 0}, {2, 0}, {2.3, 100}, {2.6, 0}, {3, 0}})
            .turn("spark", {{0, 0}, {3, 170}});
        // Buttons chosen by a table are saved to content alone. The others also get a copy among
        // the shipped clips.
        bool isChosen = button.name == std::string("button_val_box_new"); // by a table, among several
        if (!isChosen) saveClip(p, sheet, shipped + "/assets/tutorial/mine/graphics/npc/" + button.name);
        saveClip(p, sheet, content + "/mobile/graphics/" + button.path);
    }
}

// Writes four clips for each colour, for red box_red, card_red, card_red_under_glow and
// card_red_rare_glow.
void drawMysteryBoxes(const std::string& content) {
    std::string folder = content + "/mobile/graphics/gui/valentine_box/";
    for (auto& [color, fill] : {std::pair<std::string, std::string>{"red", "url(#red)"}, {"green", "url(#green)"}}) {
        PartSheet boxes;
        drawChest(boxes, "", {fill, "url(#gold)", "url(#lit)"});
        // The underscore matters: a variable called box would hide the function box, which the
        // cards below still call.
        Puppet box_ = chestBody();
        box_.movement("idle", 2).scale("box", {{0, 1, 1}, {1, 1.01, 1.03}, {2, 1, 1}});
        box_.movement("unlock", 0.5).swing("box", -2, 2, 3).swing("lid", 2, -2, 3);
        openChest(box_.movement("open", 1.4, false), 1.4);
        saveClip(box_, boxes, folder + "box_" + color);

        PartSheet cards;
        cards
            .picture("back", 96, 126,
                     box(-43, -58, 86, 116, 10, fill) + box(-34, -49, 68, 98, 7, "none", 2.2) +
                         star(0, 0, 24, "url(#gold)"))
            .picture("front", 96, 126, box(-43, -58, 86, 116, 10, fill) + box(-35, -50, 70, 100, 7, "#fffaf0", 2));
        Puppet card;
        card.part("card", "root", 0, 0, "back");
        card.bounds(-48, -63, 96, 126);
        // The four pools move alike and differ in name only, so that each can be asked for by its
        // own name.
        for (const char* pool : {"main", "secondary", "common", "rare"}) {
            card.movement(std::string("idle_") + pool, 1, false).show("card", {{0, "back"}});
            flip(card.movement(std::string("unhide_") + pool, 0.6, false), "back", "front", 0.6);
        }
        saveClip(card, cards, folder + "card_" + color);
        for (const char* kind : {"_under_glow", "_rare_glow"}) {
            std::string name = "card_" + color + kind;
            PartSheet glows;
            glows.picture("glow", 170, 200,
                          "<g transform=\"scale(1 1.2)\">" + circle(0, 0, 80, "url(#lit)", 0) + "</g>");
            Puppet glow;
            glow.part("glow", "root", 0, 0, "glow");
            // The movement bears the same name as the file, so each glow has to be built anew for
            // its colour and kind.
            glow.movement(name, 1.6)
                .scale("glow", {{0, 0.95, 0.95}, {0.8, 1.08, 1.08}, {1.6, 0.95, 0.95}})
                .fade("glow", {{0, 70}, {0.8, 100}, {1.6, 70}});
            saveClip(glow, glows, folder + name);
        }
    }
}

/// Stars that fly out from one place and fade.
void drawEffect(const std::string& path, const std::vector<std::string>& movements, bool loops,
                const std::string& fill) {
    PartSheet sheet;
    sheet.picture("star", 24, 24, star(0, 0, 10, fill, 1.5)).picture("flash", 90, 90, circle(0, 0, 42, "url(#lit)", 0));
    Puppet p;
    p.part("flash", "root", 0, 30, "flash");
    // Where each star has got to after 0.6 seconds, sideways and up. The loops below count to 7,
    // so the table needs an entry for each star.
    const double ways[][2] = {{-34, 20}, {-20, 42}, {2, 50}, {22, 40}, {35, 18}, {-28, -8}, {29, -10}};
    for (int i = 0; i < 7; ++i) p.part("star" + std::to_string(i), "root", 0, 30, "star");
    // Other keys here are plain seconds up to 0.95, so s cannot be made shorter without changing
    // them too.
    const double s = 1;
    for (const std::string& name : movements) {
        Movement& m = p.movement(name, s, loops);
        m.scale("flash", {{0, 0.2, 0.2}, {0.25, 1.1, 1.1}, {s, 0.6, 0.6}})
            .fade("flash", {{0, 100}, {0.25, 100}, {0.9, 0}, {s, 0}});
        for (int i = 0; i < 7; ++i) {
            std::string part = "star" + std::to_string(i);
            // Past 0.6 a star drifts 15 percent further sideways and sinks by 14: the first goes
            // from (-34, 20) to (-39.1, 6). It is invisible from 0.95, which hides its leap back
            // when the movement repeats.
            m.shift(part, {{0, 0, 0}, {0.6, ways[i][0], ways[i][1]}, {s, ways[i][0] * 1.15, ways[i][1] - 14}})
                .fade(part, {{0, 100}, {0.5, 100}, {0.95, 0}, {s, 0}})
                .turn(part, {{0, 0}, {s, i % 2 ? 150.0 : -150}});
        }
    }
    saveClip(p, sheet, path);
}

// Saves two clips: a pickaxe striking a stone, and a swaying sign with a question mark under the
// name undefined.
void drawLoading(const std::string& shipped) {
    PartSheet sheet;
    sheet
        .picture("pickaxe", 74, 74,
                 box(-3, -24, 6, 56, 3, "url(#wood)") +
                     path("M-30 -12Q-16 -30 0 -29Q16 -30 30 -12Q14 -21 0 -20Q-14 -21 -30 -12z", "url(#steel)"))
        .picture("stone", 60, 40,
                 path("M-24 14q-4 -18 10 -22q14 -8 26 2q14 6 10 20z", "#8a8f9e") +
                     stroke("M-8 -2l8 6l6 -6", "#5c6270", 2.5))
        .picture("chip", 10, 10, circle(0, 0, 3, "#b8bcc8", 1.5));
    Puppet p;
    p.part("stone", "root", 14, 12, "stone")
        .part("pickaxe", "root", -26, 20, "pickaxe", 0, 26, 40)
        .part("chip1", "root", 10, 26, "chip")
        .part("chip2", "root", 14, 26, "chip");
    p.bounds(-60, -90, 120, 90);
    Movement& m = p.movement("loading_spine", 0.9);
    // Swings back to 20 degrees, then strikes at 0.55 with -75. The chips below are timed to that
    // blow: they wait unseen until 0.54 and are fully visible at 0.56, so a change to one needs a
    // change to the other.
    m.turn("pickaxe", {{0, 0}, {0.35, 20}, {0.55, -75}, {0.65, -70}, {0.9, 0}});
    for (int i : {1, 2}) {
        std::string chip = "chip" + std::to_string(i);
        double way = i == 1 ? -18 : 24;
        // At 0.72 a chip has gone 70 percent of its way and is 22 up, then it falls to 2. The left
        // one goes to -18, the right one to 24.
        m.shift(chip, {{0, 0, 0}, {0.55, 0, 0}, {0.72, way * 0.7, 22}, {0.9, way, 2}})
            .fade(chip, {{0, 0}, {0.54, 0}, {0.56, 100}, {0.8, 100}, {0.9, 0}});
    }
    saveClip(p, sheet, shipped + "/assets/loading/loading");

    PartSheet missing;
    missing.picture("sign", 70, 70,
                    box(-28, -28, 56, 56, 12, "url(#paper)") +
                        stroke("M-9 -9q0 -11 10 -11t10 10q0 6 -6 9q-5 3 -5 8", "#a8693a", 7) +
                        circle(0, 18, 4, "#a8693a", 0));
    Puppet question;
    question.part("sign", "root", 0, 35, "sign");
    question.bounds(-35, -70, 70, 70);
    question.movement("undefined", 2).swing("sign", -4, 4);
    saveClip(question, missing, shipped + "/assets/loading/undefined");
}

// The pantheon: statues of stone in three pieces, each over its own shadow

void drawPantheon(const std::string& content) {
    struct God {
        const char* name;
        std::string stone, gem, head;
    };
    // The cat and the bull use these eyes; the wolf draws its own, set further apart.
    const std::string face = circle(-9, 2, 3, "#2b2030", 0) + circle(9, 2, 3, "#2b2030", 0), HOLE = "#cdc5c3";
    const God gods[] = {
        {"god_cat", "#d9b98a", "url(#green)",
         path("M-24 8l-4 -34l16 12h24l16 -12l-4 34q-4 20 -24 20t-24 -20z", "#d9b98a") + face +
             path("M-4 10h8l-4 5z", "#2b2030", 0) + stroke("M-26 12h-10M26 12h10", "#2b2030", 2)},
        {"god_bull", "#a9a5b5", "url(#red)",
         path("M-22 -8q-18 -2 -16 -20q8 10 20 8z", "#fff4dc") + path("M22 -8q18 -2 16 -20q-8 10 -20 8z", "#fff4dc") +
             path("M-22 -12q22 -10 44 0q0 30 -10 38h-24q-10 -8 -10 -38z", "#a9a5b5") + face +
             circle(-6, 18, 2.5, "#2b2030", 0) + circle(6, 18, 2.5, "#2b2030", 0)},
        {"god_wolf", "#9db4cc", "url(#lit)",
         path("M-26 -34l14 14h24l14 -14l4 28l-6 10l-14 8l-4 14h-12l-4 -14l-14 -8l-6 -10z", "#9db4cc") +
             path("M-10 10l10 -6l10 6l-4 14h-12z", "#e8f1fa") + circle(-11, 0, 3, "#2b2030", 0) +
             circle(11, 0, 3, "#2b2030", 0) + path("M-5 12h10l-5 6z", "#2b2030", 0)},
    };
    for (const God& god : gods) {
        // From the ground up: the base with the paws, the body with its gem, and the head. The
        // order matches the heights below.
        const std::pair<std::string, std::string> pieces[] = {
            {"1", box(-52, 8, 104, 18, 4, god.stone) + path("M-40 8q-2 -26 18 -26h44q20 0 18 26z", god.stone) +
                      stroke("M-14 -2h28", "rgba(43,32,48,.5)", 3)},
            {"2", path("M-30 28q-8 -44 4 -54h52q12 10 4 54z", god.stone) +
                      path("M-26 -22q-22 14 -14 46l10 2q-4 -26 8 -36z", god.stone) +
                      path("M26 -22q22 14 14 46l-10 2q4 -26 -8 -36z", god.stone) + star(0, -2, 13, god.gem)},
            {"3", god.head},
        };
        PartSheet sheet(3);
        for (const auto& [number, svg] : pieces) {
            std::string shade = svg; // a hole in the shape of the piece, without its lines: what is missing is one
            // Steps past each fill=" and swaps the colour up to the closing quote: fill="#d9b98a"
            // becomes fill="#cdc5c3". The value none is kept, or open lines would turn into filled
            // areas.
            for (size_t at = 0; (at = shade.find("fill=\"", at)) != std::string::npos;) {
                at += 6;
                if (size_t end = shade.find('"', at); shade.substr(at, end - at) != "none")
                    shade.replace(at, end - at, HOLE);
            }
            // The loop reaches fills alone, so line colours are replaced by name here. A piece
            // with lines in some other colour would need it added, or those lines would show in
            // the hole.
            shade = replaceAll(replaceAll(shade, "#2b2030", HOLE), "rgba(43,32,48,.5)", HOLE);
            sheet.picture("piece" + number, 120, 80, svg).picture("hole" + number, 120, 80, shade);
        }
        sheet.picture("flash", 170, 170, circle(0, 0, 80, "url(#lit)", 0));
        Puppet statue;
        const double heights[] = {26, 72, 119};
        // All three holes are added before the first piece, so no hole comes after a piece that it
        // could cover. Parts count from 1, as hole_1 and part_1.
        for (int i = 0; i < 3; ++i)
            statue.part("hole_" + std::to_string(i + 1), "root", 0, heights[i], "hole" + std::to_string(i + 1));
        for (int i = 0; i < 3; ++i)
            statue.part("part_" + std::to_string(i + 1), "root", 0, heights[i], "piece" + std::to_string(i + 1));
        statue.part("effect", "root", 0, 76, "flash");
        statue.bounds(-60, -160, 120, 160);
        // A movement without keys, which gives the clip its name and a still picture of one
        // second.
        statue.movement(god.name, 1, false);
        saveClip(statue, sheet, content + "/mobile/graphics/rizavid/" + god.name);
    }
}
} // namespace

// Runs the drawings one after the other in a single process; an exception from one stops the rest.
// Keep drawLuckyCards behind the drawings that make the folder assets/spines.
void drawCast(const std::string& shipped, const std::string& content) {
    drawHeroes(shipped, content);
    drawPeople(shipped, content);
    drawLantern(content);
    drawCaravans(shipped);
    drawCompanion(shipped);
    drawChests(shipped, content);
    drawDoor(shipped);
    drawPairCards(shipped);
    drawLuckyCards(shipped);
    drawButtons(shipped, content);
    drawMysteryBoxes(content);
    drawPantheon(content);
    drawLoading(shipped);
    std::vector<std::string> effects;
    for (int id = 1; id <= 12; ++id) effects.push_back("effect_" + std::to_string(id));
    // Twelve movements, effect_1 to effect_12, share one clip and play once. The two sparkles
    // below hold a single movement each, named like its file, and repeat.
    drawEffect(content + "/mobile/graphics/gui/passive_effect/Bonus_effect", effects, false, "url(#gold)");
    drawEffect(shipped + "/assets/tutorial/mine/graphics/npc/sparkle", {"sparkle"}, true, "#ffffff");
    drawEffect(shipped + "/assets/tutorial/mine/graphics/npc/Lib_sparkle", {"Lib_sparkle"}, true, "url(#gold)");
}

// Covers each costume, whether it ships or not, plus the forester: ten pictures, named after the
// portraits, such as free_skin_1. Nothing is saved here; the caller gets names and pictures in the
// order of the costumes.
std::vector<std::pair<std::string, Picture>> drawFreeSkins() {
    constexpr int WIDTH = 280, HEIGHT = 400;
    std::vector<std::pair<std::string, Picture>> drawn;
    auto draw = [&](const std::string& name, const MinerLook& look) {
        PartSheet sheet;
        drawMinerTools(sheet);
        drawMiner(sheet, "", look);
        Picture whole = minerBody().drawPortrait(sheet, 0, 42, 45, HEIGHT);
        // The portrait is a square of 400 on a picture 280 wide. Placed at (280 - 400) / 2 = -60,
        // it loses 60 on either side and the figure stays in the middle.
        drawn.emplace_back("free_" + name,
                           Picture(WIDTH, HEIGHT).picture(whole, (WIDTH - HEIGHT) / 2.0, 0, HEIGHT, HEIGHT));
    };
    for (const Costume& costume : getCostumes()) draw(costume.portrait, costume.look);
    draw("skin_30", getForester());
    return drawn;
}
