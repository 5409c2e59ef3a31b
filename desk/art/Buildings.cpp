#include "desk/art/Buildings.h"
#include "desk/art/Picture.h"
#include <vector>

namespace {

struct Prop {
    const char* emoji;
    double x, y, size;
};
struct Building {
    const char* name;
    int width, height;
    const char* shapes; // 120 units a slot; they stand on the lower edge
    std::vector<Prop> props;
};

const std::vector<Building>& buildings() {
    static const std::vector<Building>
        all =
            {
                {"building_1",
                 240,
                 190, // hammock
                 R"svg(<rect x="14" y="20" width="22" height="168" rx="8" fill="url(#wood)"/><rect x="204" y="20" width="22" height="168" rx="8" fill="url(#wood)"/>
            <path d="M26 54 L60 92 M214 54 L180 92"/><path d="M48 84 Q120 124 192 84 L196 110 Q120 196 44 110 z" fill="url(#red)"/><path d="M66 120 Q120 158 174 120" fill="none" stroke="#ffe9c8"/>
            <ellipse cx="84" cy="86" rx="30" ry="17" fill="#fff4dc" transform="rotate(22 84 86)"/>)svg",
                 {}},
                {"building_2",
                 240,
                 200, // campfire
                 R"svg(<ellipse cx="120" cy="172" rx="104" ry="22" fill="#70748a"/><ellipse cx="120" cy="166" rx="84" ry="14" fill="#3b2a2a"/>
            <rect x="52" y="140" width="140" height="24" rx="12" fill="url(#wood)" transform="rotate(14 120 152)"/><rect x="48" y="140" width="140" height="24" rx="12" fill="url(#wood)" transform="rotate(-14 120 152)"/>)svg",
                 {{"🔥", 120, 86, 150}}},
                {"building_3",
                 240,
                 200, // barrels
                 R"svg(<path d="M14 30 h96 q18 76 0 166 h-96 q-18 -90 0 -166 z" fill="url(#wood)"/><path d="M8 66 h108 M8 158 h108" stroke="#5f5757" stroke-width="14"/>
            <path d="M130 60 h88 q16 60 0 136 h-88 q-16 -76 0 -136 z" fill="url(#wood)"/><path d="M124 92 h100 M124 164 h100" stroke="#5f5757" stroke-width="14"/>
            <circle cx="62" cy="118" r="12" fill="url(#gold)"/><path d="M62 126 v22" stroke-width="12"/>)svg",
                 {}},
                {"building_4",
                 360,
                 215, // pantry
                 R"svg(<rect x="8" y="8" width="344" height="204" rx="16" fill="url(#wood)"/><rect x="28" y="26" width="304" height="76" rx="8" fill="#4a2a18"/><rect x="28" y="120" width="304" height="76" rx="8" fill="#4a2a18"/>)svg",
                 {{"🧀", 74, 68, 62},
                  {"🍞", 146, 68, 62},
                  {"🍯", 216, 66, 62},
                  {"🍎", 286, 68, 60},
                  {"🥕", 74, 162, 60},
                  {"🧅", 146, 162, 60},
                  {"🍇", 216, 162, 60},
                  {"🥚", 286, 162, 56}}},
                {"building_5",
                 240,
                 325, // beehive
                 R"svg(<rect x="36" y="262" width="20" height="60" fill="url(#wood)"/><rect x="184" y="262" width="20" height="60" fill="url(#wood)"/><rect x="16" y="246" width="208" height="26" rx="10" fill="url(#wood)"/>
            <rect x="26" y="186" width="188" height="62" rx="31" fill="url(#gold)"/><rect x="34" y="128" width="172" height="62" rx="31" fill="url(#gold)"/><rect x="50" y="72" width="140" height="60" rx="30" fill="url(#gold)"/><rect x="78" y="28" width="84" height="50" rx="25" fill="url(#gold)"/>
            <circle cx="120" cy="194" r="24" fill="#4a2a18"/>)svg",
                 {{"🐝", 44, 92, 54}, {"🐝", 200, 150, 48}}},
                {"building_6",
                 360,
                 335, // well
                 R"svg(<rect x="50" y="84" width="22" height="170" fill="url(#wood)"/><rect x="288" y="84" width="22" height="170" fill="url(#wood)"/><path d="M12 104 L180 14 L348 104 z" fill="url(#red)"/><path d="M66 138 h228" stroke-width="12"/>
            <path d="M180 138 v56" stroke="#d9b67c" stroke-width="6"/><rect x="24" y="228" width="312" height="104" rx="22" fill="url(#grey)"/>
            <path d="M30 264 h300 M30 298 h300 M104 230 v34 M190 230 v34 M270 230 v34 M70 264 v34 M150 264 v34 M232 264 v34 M110 298 v32 M196 298 v32 M276 298 v32" stroke="#5f5757" stroke-width="5"/>)svg",
                 {{"🪣", 180, 200, 74}}},
                {"building_7",
                 360,
                 330, // cellar
                 R"svg(<path d="M10 328 V130 Q10 12 180 12 Q350 12 350 130 V328 z" fill="url(#grey)"/><path d="M56 328 V150 Q56 62 180 62 Q304 62 304 150 V328 z" fill="#3b2a2a"/>
            <path d="M180 62 V328 M56 190 H304 M56 260 H304" stroke="#7a4524" stroke-width="12"/>)svg",
                 {{"🧀", 118, 152, 72},
                  {"🍷", 240, 148, 74},
                  {"🥫", 118, 226, 60},
                  {"🍯", 240, 226, 60},
                  {"🥔", 118, 298, 58},
                  {"🎃", 240, 296, 62}}},
                {"building_8",
                 480,
                 335, // granary
                 R"svg(<rect x="60" y="284" width="26" height="48" fill="url(#grey)"/><rect x="394" y="284" width="26" height="48" fill="url(#grey)"/><rect x="42" y="132" width="396" height="160" rx="10" fill="url(#wood)"/>
            <path d="M42 172 h396 M42 212 h396 M42 252 h396" stroke="#5a3219" stroke-width="5"/><path d="M10 142 L240 12 L470 142 z" fill="url(#gold)"/><path d="M70 110 l170 -96 l170 96" fill="none" stroke="#a85f10" stroke-width="6"/>
            <rect x="190" y="180" width="100" height="112" rx="10" fill="#4a2a18"/>)svg",
                 {{"🌾", 116, 214, 96}, {"🌾", 364, 214, 96}, {"🧺", 240, 242, 84}}},
                {"building_9",
                 360,
                 450, // bakery
                 R"svg(<rect x="222" y="8" width="76" height="180" rx="8" fill="url(#red)"/><path d="M14 448 V230 Q14 110 180 110 Q346 110 346 230 V448 z" fill="url(#red)"/>
            <path d="M30 200 h300 M16 250 h328 M16 300 h328 M16 350 h328 M16 400 h328" stroke="#a8402f" stroke-width="5"/><path d="M88 400 V300 Q88 226 180 226 Q272 226 272 300 V400 z" fill="#2b1a1e"/><rect x="60" y="394" width="240" height="28" rx="8" fill="url(#grey)"/>)svg",
                 {{"🔥", 180, 330, 120}, {"🥖", 108, 172, 92}, {"🥐", 236, 176, 84}}},
                {"building_10",
                 480,
                 460, // windmill
                 R"svg(<path d="M150 456 L186 160 H294 L330 456 z" fill="url(#paper)"/><path d="M172 170 L240 84 L308 170 z" fill="url(#red)"/><rect x="206" y="356" width="68" height="100" rx="30" fill="url(#wood)"/><circle cx="240" cy="284" r="22" fill="#4aa8e8"/>
            <g transform="rotate(24 240 186)"><path d="M240 186 V12 M240 186 V360 M240 186 H66 M240 186 H414" stroke-width="12"/><rect x="246" y="14" width="46" height="136" fill="#fff4dc"/><rect x="188" y="222" width="46" height="136" fill="#fff4dc"/><rect x="68" y="134" width="136" height="46" fill="#fff4dc"/><rect x="276" y="192" width="136" height="46" fill="#fff4dc"/></g>
            <circle cx="240" cy="186" r="18" fill="url(#gold)"/>)svg",
                 {}},
                {"building_11",
                 360,
                 460, // silos
                 R"svg(<path d="M16 456 V116 Q16 20 96 20 Q176 20 176 116 V456 z" fill="url(#grey)"/><path d="M16 150 h160 M16 230 h160 M16 310 h160 M16 390 h160" stroke="#5f5757" stroke-width="8"/>
            <path d="M196 456 V196 Q196 110 270 110 Q344 110 344 196 V456 z" fill="url(#blue)"/><path d="M196 230 h148 M196 310 h148 M196 390 h148" stroke="#1d4f87" stroke-width="8"/><path d="M176 250 h24" stroke-width="20"/>)svg",
                 {{"🌽", 96, 272, 84}, {"🌾", 270, 350, 84}}},
                {"building_12",
                 480,
                 460, // great hall
                 R"svg(<rect x="40" y="190" width="400" height="266" fill="url(#wood)"/><path d="M4 204 L240 20 L476 204 z" fill="url(#green)"/><path d="M60 190 l180 -142 l180 142" fill="none" stroke="#2f6d12" stroke-width="8"/>
            <path d="M40 300 h400 M130 204 v252 M350 204 v252" stroke="#4a2a18" stroke-width="14"/><path d="M186 456 V352 Q186 306 240 306 Q294 306 294 352 V456 z" fill="#4a2a18"/>
            <rect x="58" y="222" width="54" height="60" rx="24" fill="#ffe27a"/><rect x="368" y="222" width="54" height="60" rx="24" fill="#ffe27a"/><rect x="58" y="330" width="54" height="74" rx="24" fill="#ffe27a"/><rect x="368" y="330" width="54" height="74" rx="24" fill="#ffe27a"/>
            <path d="M156 206 h34 v78 l-17 -16 l-17 16 z M290 206 h34 v78 l-17 -16 l-17 16 z" fill="url(#red)"/>)svg",
                 {{"👑", 240, 140, 84}, {"🍲", 240, 410, 70}}},
                {"building_13",
                 240,
                 205, // kettle
                 R"svg(<path d="M30 196 L104 20 M210 196 L136 20 M66 40 h108" stroke-width="12" stroke="#7a4524"/><path d="M120 40 v44" stroke="#5f5757"/><path d="M62 92 h116 q10 66 -58 72 q-68 -6 -58 -72 z" fill="url(#grey)"/><ellipse cx="120" cy="92" rx="58" ry="12" fill="#7ec850"/><path d="M48 190 h144" stroke="#7a4524" stroke-width="18"/>)svg",
                 {{"🔥", 120, 174, 50}}},
                {"building_14",
                 360,
                 215, // bookcase
                 R"svg(<rect x="10" y="8" width="340" height="204" rx="12" fill="url(#wood)"/><rect x="28" y="24" width="304" height="78" rx="6" fill="#4a2a18"/><rect x="28" y="118" width="304" height="78" rx="6" fill="#4a2a18"/>
            <path d="M40 102 v-62 h22 v62 M70 102 v-54 h18 v54 M96 102 v-66 h24 v66 M250 102 v-60 h20 v60 M278 102 v-66 h26 v66 M60 196 v-60 h24 v60 M92 196 v-66 h18 v66 M230 196 v-56 h24 v56" fill="url(#red)"/>)svg",
                 {{"🕰️", 184, 66, 62}, {"🪔", 170, 160, 58}, {"📚", 296, 162, 62}}},
                {"building_15",
                 240,
                 205, // vegetable bed
                 R"svg(<path d="M8 146 h224 v50 q0 6 -8 6 h-208 q-8 0 -8 -6 z" fill="url(#wood)"/><path d="M18 146 q20 -26 50 -8 q28 -24 56 0 q30 -22 56 0 q24 -16 44 8 z" fill="#6b4326"/>)svg",
                 {{"🥕", 52, 102, 76}, {"🥬", 120, 104, 80}, {"🌻", 190, 82, 112}}},
                {"building_16",
                 240,
                 205, // linen chest
                 R"svg(<path d="M14 94 q0 -60 106 -60 q106 0 106 60 z" fill="url(#wood)"/><rect x="14" y="112" width="212" height="88" rx="10" fill="url(#wood)"/><path d="M30 112 q20 -26 60 -12 q40 -22 70 0 q34 -10 52 12 z" fill="#fff4dc"/><path d="M14 146 h212" stroke="#5f5757" stroke-width="12"/><rect x="102" y="132" width="36" height="38" rx="8" fill="url(#gold)"/>)svg",
                 {}},
                {"building_17",
                 240,
                 205, // hen house
                 R"svg(<rect x="26" y="92" width="156" height="108" fill="url(#wood)"/><path d="M6 100 L104 14 L202 100 z" fill="url(#red)"/><path d="M72 200 v-58 q32 -34 64 0 v58 z" fill="#3b2a2a"/>)svg",
                 {{"🐔", 104, 170, 62}, {"🐓", 200, 162, 74}}},
                {"building_18",
                 240,
                 205, // ice cellar
                 R"svg(<path d="M6 202 q0 -188 114 -188 q114 0 114 188 z" fill="#dff0fb"/><path d="M46 202 q0 -124 74 -124 q74 0 74 124 z" fill="#2c4a6b"/><path d="M20 124 l30 14 M50 62 l24 28 M120 14 v44 M190 62 l-24 28 M220 124 l-30 14" stroke="#8fc1e6" stroke-width="6"/>)svg",
                 {{"🧊", 90, 172, 52}, {"🐟", 148, 172, 60}, {"🧀", 120, 126, 42}}},
                {"building_19",
                 240,
                 205, // tiled stove
                 R"svg(<rect x="40" y="10" width="160" height="190" rx="16" fill="url(#green)"/><path d="M40 60 h160 M40 110 h160 M93 10 v50 M147 10 v50 M93 60 v50 M147 60 v50" stroke="#2f6d12" stroke-width="5"/><path d="M74 186 v-40 q46 -40 92 0 v40 z" fill="#2b1a1e"/><rect x="24" y="186" width="192" height="18" rx="8" fill="url(#grey)"/>)svg",
                 {{"🔥", 120, 160, 54}, {"🐈", 120, 34, 56}}},
                {"building_20",
                 240,
                 205, // smoke rack
                 R"svg(<path d="M26 200 V20 M214 200 V20 M12 34 h216 M12 116 h216" stroke="#7a4524" stroke-width="16"/><path d="M66 38 v20 M120 38 v20 M174 38 v20 M92 120 v16 M150 120 v16" stroke="#d9b67c" stroke-width="5"/>)svg",
                 {{"🐟", 66, 78, 54},
                  {"🍖", 120, 78, 54},
                  {"🌶️", 174, 78, 46},
                  {"🍖", 92, 160, 54},
                  {"🐟", 150, 160, 54}}},
                {"building_21",
                 120,
                 205, // amber lamp: the only one that is no wider than a slot
                 R"svg(<path d="M60 202 v-76 M26 200 h68" stroke="#7a4524" stroke-width="14"/><path d="M60 8 L108 58 L96 126 L24 126 L12 58 z" fill="url(#gold)"/><path d="M60 8 L48 64 L24 126 M60 8 L72 64 L96 126 M12 58 L48 64 L72 64 L108 58" fill="none" stroke="#a85f10" stroke-width="5"/>)svg",
                 {{"✨", 60, 82, 44}}},
                {"building_22",
                 360,
                 215, // silver bath
                 R"svg(<path d="M22 92 h316 q-4 92 -76 92 h-164 q-72 0 -76 -92 z" fill="url(#grey)"/><path d="M100 184 l-16 24 M260 184 l16 24" stroke="#5f5757" stroke-width="14"/><path d="M40 92 q20 -44 60 -26 q30 -36 74 -10 q40 -26 76 8 q46 -14 70 28 z" fill="#f4fbff"/><path d="M312 92 v-50 h-30" fill="none" stroke="url(#gold)" stroke-width="12"/>)svg",
                 {{"🦆", 120, 56, 58}}},
                {"building_23",
                 480,
                 215, // golden pavilion
                 R"svg(<path d="M60 96 h360 v92 h-360 z" fill="#7a2f3a"/><path d="M60 96 q70 26 62 92 h-62 z M420 96 q-70 26 -62 92 h62 z" fill="url(#red)"/><rect x="48" y="92" width="24" height="98" fill="url(#gold)"/><rect x="162" y="92" width="20" height="98" fill="url(#gold)"/><rect x="298" y="92" width="20" height="98" fill="url(#gold)"/><rect x="408" y="92" width="24" height="98" fill="url(#gold)"/>
            <path d="M4 100 Q104 84 146 48 H334 Q376 84 476 100 z" fill="url(#gold)"/><path d="M160 50 Q226 40 240 8 Q254 40 320 50 z" fill="url(#gold)"/><path d="M40 96 h400 M164 48 h152" stroke="#a85f10" stroke-width="5"/><rect x="14" y="186" width="452" height="24" rx="8" fill="url(#grey)"/>)svg",
                 {{"🫖", 240, 152, 58}, {"🏮", 116, 132, 44}, {"🏮", 364, 132, 44}}},
            };
    return all;
}

} // namespace

/// Each picture is as high as the slots that the building takes: so it covers the ground that is drawn below it.
void saveBuildings(const std::string& content) {
    constexpr int SLOT = 120;
    auto save = [&](const Building& building, double scale, const char* kind, const std::vector<Prop>& more) {
        int height = (building.height + SLOT - 1) / SLOT * SLOT, air = height - building.height;
        Picture picture(int(building.width * scale), int(height * scale));
        picture.svg("<g transform=\"translate(0 " + std::to_string(air) +
                        ")\" stroke=\"#2b2030\" stroke-width=\"7\" stroke-linejoin=\"round\" "
                        "stroke-linecap=\"round\">" +
                        std::string(building.shapes) + "</g>",
                    scale);
        for (const std::vector<Prop>* props : {&building.props, &more})
            for (const Prop& prop : *props)
                picture.emoji(prop.emoji, prop.x * scale, (prop.y + air) * scale, prop.size * scale);
        picture.save(content + "/mobile/graphics/all/" + building.name + kind + ".png");
    };
    for (const Building& building : buildings()) {
        save(building, 1, "", {});
        save(building, 0.5, "_small", {}); // rewards fly as the small ones
        bool isInPacks = building.name == std::string("building_3") || building.name == std::string("building_14");
        if (isInPacks) save(building, 1, "_pack", {{"🎀", 54, 46, 96}});
    }
}
