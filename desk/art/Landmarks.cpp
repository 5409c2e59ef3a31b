/*
 * Draws large still pictures from SVG strings and emoji, and moving figures from jointed parts,
 * then either saves them all or fits one into a wanted size. Stills are rows of the LANDMARKS
 * table, which draw() turns into a Picture. Each figure has a function of its own that fills a
 * PartSheet with pictures, hangs them on a Puppet and gives it one looping movement.
 * saveLandmarks() writes both kinds, while drawLandmark() looks a name up among the stills first
 * and then among the figures, so a name may be used only once across the two.
 */
#include "desk/art/Landmarks.h"
#include "desk/art/Picture.h"
#include "desk/art/puppets/Cast.h"
#include "desk/art/puppets/Puppet.h"
#include "desk/art/puppets/Shapes.h"
#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <tuple>
#include <vector>

using namespace shapes;

namespace {

/// Shapes have a dark line unless they say otherwise; a cell is 60 wide. Emoji lie on top: what, where, how large.
struct Landmark {
    // Becomes part of the file name in saveLandmarks(), as in mine_ship.png, and is what
    // drawLandmark() compares with, letter by letter.
    const char* name;
    // The shapes live in a field of columns * 60 by rows * 60 units, so the ship with its 8 by 4
    // cells has 480 by 240. Both must be above zero, because drawLandmark() divides by them.
    int columns, rows;
    // SVG elements without a root, since draw() puts them all into one group. That group sets no
    // fill, so an element that names none is only an outline, and one that wants no outline has to
    // say stroke="none". Later elements cover earlier ones.
    const char* shapes;
    // The two places are the middle of the emoji, in the same units as the shapes. An emoji cannot
    // lie between two shapes, because draw() adds them after the whole group. The default lets an
    // entry leave them out, as ribs does.
    std::vector<std::tuple<const char*, double, double, double>> things = {};
};
// Many bars and limbs are the same path twice, first wide and dark, then narrower and coloured,
// which gives a mere line an outline: the masts of the ship are 14 wide and then 6, so 4 of dark
// remain on either side. Whoever moves such a path must move both copies. Fills like url(#gold)
// name something the strings do not define, so it has to come with Picture::svg(). A raw string
// ends only at its own mark, so quotes and brackets, as in rotate(60 90 66), can stand in it
// unescaped.
const Landmark LANDMARKS[] = {
    {"ship",
     8,
     4,
     R"svg(<path d="M150 104V34M300 104V4" stroke-width="14"/><path d="M150 102V36M300 102V6" stroke="#a8693a" stroke-width="6"/>
        <path d="M308 10Q392 22 402 88Q380 74 356 84Q336 72 308 82z" fill="#efe3c8"/><path d="M330 20q38 22 40 58" stroke="#c9b88f" stroke-width="4"/>
        <path d="M96 42H206M150 40L60 108M300 12L160 104" stroke-width="3"/><path d="M142 48Q116 62 118 92Q132 84 142 90z" fill="#d9c9a6"/>
        <path d="M6 78Q34 104 64 106H396Q452 98 476 54Q470 196 356 234H128Q30 214 6 78z" fill="#8a5a34"/>
        <path d="M12 104Q36 124 66 126H404Q448 120 470 88Q456 206 352 234H128Q30 214 12 104z" fill="#734625" stroke="none"/>
        <path d="M22 146H456M36 178H440M70 208H404" stroke="#54301a" stroke-width="4"/><path d="M120 128v18M230 148v28M90 180v26M340 180v26M400 128v18M176 210v20" stroke="#54301a" stroke-width="3"/>
        <path d="M6 78Q34 104 64 106H396Q452 98 476 54" stroke-width="13"/><path d="M6 78Q34 104 64 106H396Q452 98 476 54" stroke="#ffcf4a" stroke-width="6"/>
        <path d="M280 158l30 -20l22 8l20 -10l18 30l-14 32l-34 -8l-22 14l-16 -20z" fill="#1f1216"/><path d="M292 164l20 34M330 150l-6 44" stroke="#54301a" stroke-width="5"/>
        <g fill="#ffd98a" stroke="#e0a83a" stroke-width="5"><circle cx="106" cy="158" r="12"/><circle cx="168" cy="158" r="12"/><circle cx="230" cy="158" r="12"/></g>
        <path d="M60 216q-8 -20 6 -36M74 222q14 -16 4 -34M420 210q12 -18 0 -34" stroke="#3f8a63" stroke-width="7"/><g fill="#e8dcc6" stroke-width="2"><circle cx="130" cy="214" r="6"/><circle cx="144" cy="220" r="5"/><circle cx="390" cy="196" r="6"/></g>)svg",
     {{"☠️", 352, 50, 34}}},
    {"sleeper",
     6,
     3,
     R"svg(<path d="M116 174Q114 62 214 56Q336 46 354 174z" fill="#7f8494"/><path d="M250 62q58 10 84 70" stroke="#a5aabb" stroke-width="6"/>
        <path d="M8 174Q-4 68 62 34Q128 12 156 74Q176 124 150 174z" fill="#9ba0b0"/><path d="M22 96Q30 54 62 44" stroke="#c3c8d6" stroke-width="7"/>
        <path d="M30 92q16 14 32 0M94 88q16 14 32 0" stroke-width="6"/><path d="M28 78q16 -10 32 0M94 74q16 -10 32 0" stroke="#6c7182" stroke-width="7"/><path d="M80 88l-12 34q12 8 26 0z" fill="#858a9a"/><path d="M54 144q26 -14 50 0" stroke-width="6"/>
        <path d="M190 174q-10 -54 50 -56q56 0 56 56z" fill="#9ba0b0"/><path d="M212 174v-18M232 174v-22M252 174v-22M272 174v-18" stroke-width="4"/>
        <path d="M14 64q26 -42 76 -38q44 2 60 36q-16 -6 -24 4q-10 -12 -24 -4q-12 -12 -26 0q-14 -8 -24 6q-16 -12 -38 -4z" fill="#7fae5a"/><path d="M186 70q10 -22 50 -24q40 0 56 18q-14 0 -20 8q-14 -10 -26 0q-14 -10 -28 2q-12 -10 -32 -4z" fill="#7fae5a"/>
        <path d="M322 120l10 16l-8 14M170 128l-10 14" stroke="#5c6171" stroke-width="4"/>)svg",
     {{"💤", 186, 28, 44}, {"🌱", 240, 36, 30}}},
    {"ribs", 10, 4,
     R"svg(<g fill="#efe6d0"><path d="M126 78q-40 80 14 156q8 -4 14 -12q-38 -70 4 -144z"/><path d="M212 70q-46 90 10 168q8 -4 14 -12q-40 -78 6 -156z"/><path d="M300 66q-48 94 10 172q8 -4 14 -12q-40 -82 6 -160z"/><path d="M388 68q-46 90 10 168q8 -4 14 -12q-40 -78 6 -156z"/><path d="M470 76q-40 76 12 146q8 -4 12 -12q-34 -64 6 -134z"/>
        <path d="M100 50h46l10 14l-10 18h-46l-10 -16zM158 44h46l10 14l-10 18h-46l-10 -16zM216 40h46l10 14l-10 18h-46l-10 -16zM274 38h46l10 14l-10 18h-46l-10 -16zM332 38h46l10 14l-10 18h-46l-10 -16zM390 42h46l10 14l-10 18h-46l-10 -16zM448 48h46l10 14l-10 18h-46l-10 -16z"/><path d="M506 60l30 4l4 12l-30 6zM544 72l24 8l2 8l-24 0zM574 88l20 12l-18 0z"/>
        <path d="M4 96Q0 40 52 28Q98 24 104 66Q106 94 84 104L80 130L8 138Q2 120 4 96z"/></g><path d="M10 138l6 12l8 -12l8 12l8 -14l8 12l8 -12l8 10l8 -12" fill="#fffaf0"/><ellipse cx="62" cy="66" rx="15" ry="17" fill="#2b1a1e"/><path d="M14 98l10 -8l2 12z" fill="#2b1a1e"/><path d="M18 60q10 -18 30 -22" stroke="#fffaf0" stroke-width="6"/>
        <path d="M112 56h24M170 50h24M228 46h24M286 44h24M344 44h24M402 48h24M460 54h24" stroke="#fffaf0" stroke-width="5"/>)svg"},
    {"throne", 2, 3,
     R"svg(<path d="M14 120V44L20 10L38 30L60 2L82 30L100 10L106 44V120z" fill="url(#gold)"/><path d="M28 118V56Q30 38 60 36Q90 38 92 56V118z" fill="#b8322b"/><path d="M40 64l40 40M80 64l-40 40" stroke="#8f2320" stroke-width="4"/><g fill="#ffcf4a" stroke-width="2"><circle cx="60" cy="84" r="5"/><circle cx="42" cy="66" r="4"/><circle cx="78" cy="66" r="4"/></g>
        <circle cx="60" cy="20" r="8" fill="#4aa8e8"/><circle cx="20" cy="10" r="5" fill="#f2644b"/><circle cx="100" cy="10" r="5" fill="#f2644b"/>
        <path d="M10 112h100v22h-100z" fill="#e8564a"/><path d="M16 118h70" stroke="#ff9a8a" stroke-width="5"/><path d="M4 92h18v78h-18zM98 92h18v78h-18z" fill="url(#gold)"/><path d="M22 134h76v36h-76z" fill="#c08a2a"/><path d="M34 144h52M34 158h52" stroke="#8a5f18" stroke-width="4"/>)svg"},
    {"treasure",
     4,
     2,
     R"svg(<path d="M4 116Q14 84 44 80Q64 50 100 58Q124 30 160 54Q206 52 214 84Q232 92 236 116z" fill="#ffc838"/>
        <g fill="#ffdf70" stroke="#a8741c" stroke-width="2.5"><ellipse cx="30" cy="108" rx="13" ry="7"/><ellipse cx="58" cy="100" rx="13" ry="7"/><ellipse cx="84" cy="110" rx="13" ry="7"/><ellipse cx="112" cy="98" rx="13" ry="7"/><ellipse cx="138" cy="110" rx="13" ry="7"/><ellipse cx="164" cy="100" rx="13" ry="7"/><ellipse cx="192" cy="110" rx="13" ry="7"/><ellipse cx="88" cy="84" rx="13" ry="7"/><ellipse cx="140" cy="82" rx="13" ry="7"/><ellipse cx="212" cy="100" rx="11" ry="6"/><ellipse cx="44" cy="88" rx="11" ry="6"/></g>
        <path d="M6 70h44v28h-44z" fill="#a8693a" transform="rotate(-8 28 84)"/><path d="M8 62q20 -22 42 -2v8h-42z" fill="#c98d4e" transform="rotate(-8 28 84)"/>)svg",
     {{"👑", 122, 38, 56}, {"💎", 74, 72, 32}, {"🏺", 194, 62, 54}, {"💍", 152, 84, 28}, {"🗡️", 222, 72, 40}}},
    {"cauldron",
     3,
     3,
     R"svg(<path d="M30 176l14 -22h92l14 22z" fill="#8a4a2a"/><path d="M44 172q-4 -18 10 -28q0 12 10 12q2 -22 20 -30q-4 18 12 18q12 -6 10 -20q18 12 16 30q8 -2 10 -12q10 16 2 30z" fill="#ff9a3c"/><path d="M66 172q-2 -14 10 -20q2 12 14 10q10 -4 10 -14q12 10 8 24z" fill="#ffe08a" stroke="none"/>
        <path d="M16 58h148q24 98 -74 102q-98 -4 -74 -102z" fill="#4a4658"/><path d="M30 84q0 42 34 58" stroke="#716c84" stroke-width="8"/><ellipse cx="90" cy="58" rx="76" ry="20" fill="#3a3648"/><ellipse cx="90" cy="58" rx="62" ry="13" fill="#7ec850"/><g fill="#b8ec8a" stroke-width="2"><circle cx="62" cy="58" r="6"/><circle cx="128" cy="56" r="5"/></g>
        <path d="M14 80q-18 18 4 40M166 80q18 18 -4 40" stroke-width="9"/><path d="M60 34q-10 -12 0 -22M112 36q-10 -12 0 -24" stroke="#d8efc8" stroke-opacity=".6" stroke-width="6"/>)svg",
     {{"🥕", 84, 46, 34}, {"🍄", 106, 54, 28}, {"🥄", 146, 28, 60}}},
    {"mammoth", 5, 3,
     R"svg(<path d="M8 172L2 60L40 12L150 2L262 16L298 74L290 176z" fill="#a8d6ec"/>
        <g fill="#7a4a30" stroke-width="3.5"><path d="M70 92Q88 50 140 56Q170 34 204 44Q244 56 240 104V166H214V130H188V166H162V134H122V166H96V126Q66 120 70 92z"/><path d="M200 44Q226 24 252 50Q264 72 252 96L262 134Q268 152 280 142" fill="none" stroke="#2b1a1e" stroke-width="24"/><path d="M200 44Q226 24 252 50Q264 72 252 96L262 134Q268 152 280 142" fill="none" stroke="#7a4a30" stroke-width="17"/></g>
        <path d="M196 50q20 -24 48 -2q14 26 0 46q-28 10 -46 -8z" fill="#8f5a3a" stroke-width="3.5"/><path d="M242 92q36 22 44 -16q-2 46 -36 40q-14 -4 -16 -20z" fill="#fff4dc" stroke-width="3.5"/><circle cx="234" cy="66" r="4" fill="#2b1a1e"/><path d="M196 60q-14 14 -4 34q14 -6 16 -24z" fill="#6a3d26" stroke-width="3.5"/>
        <path d="M84 96l-4 16M104 92l-4 18M126 94l-2 18M148 92l-2 18M170 94v16M88 126l4 10M136 134l4 8" stroke="#57311f" stroke-width="4"/><path d="M72 92q-14 12 -8 32" stroke-width="6"/>
        <path d="M8 172L2 60L40 12L150 2L262 16L298 74L290 176z" fill="#c9ecfa" fill-opacity=".38"/><path d="M30 150L92 20h26L52 160z M150 168L224 22h14L168 168z" fill="#fff" fill-opacity=".34" stroke="none"/><path d="M2 60l46 22l-8 -70M298 74l-36 14l0 -72M48 82l-10 90M262 88l-8 86" stroke="#e9f9ff" stroke-width="4" stroke-opacity=".8"/>)svg"},
    {"tree", 4, 4,
     R"svg(<path d="M84 236Q64 190 84 140Q50 130 30 96L44 90Q66 116 90 112Q92 60 60 26L76 18Q108 46 112 84Q130 50 126 8L142 8Q150 50 136 92Q162 80 178 44L192 52Q182 94 150 118Q152 134 160 150Q186 150 210 122L222 132Q200 172 160 176Q164 210 184 236Q156 224 146 236Q134 226 122 236Q104 224 84 236z" fill="#6d4a30"/>
        <path d="M98 222Q86 180 102 136M132 216Q148 170 132 120" stroke="#8f6544" stroke-width="5"/><path d="M104 158q-14 34 6 52q24 14 36 -8q12 -30 -10 -52q-18 -12 -32 8z" fill="#f09a1a"/><path d="M110 164q-8 24 6 38q16 8 24 -8q6 -22 -10 -38q-12 -6 -20 8z" fill="#ffc23c" stroke="none"/>
        <g fill="#4a2a18" stroke="none"><ellipse cx="124" cy="184" rx="7" ry="11"/><circle cx="124" cy="171" r="5"/></g><path d="M116 178l-8 -4M115 186h-9M117 193l-8 5M132 178l8 -4M133 186h9M131 193l8 5" stroke="#4a2a18" stroke-width="2.5"/><path d="M114 164q4 -8 10 -8" stroke="#fff6d8" stroke-width="5"/>
        <g fill="#f09a1a" stroke-width="2.5"><circle cx="88" cy="122" r="7"/><circle cx="158" cy="162" r="6"/><circle cx="112" cy="102" r="6"/></g>
        <g fill="#d9702c" stroke-width="2.5"><path d="M30 96q-24 -2 -26 -24q24 -2 26 24z"/><path d="M62 26q-22 4 -32 -14q24 -12 32 14z"/><path d="M182 46q2 -26 26 -30q2 24 -26 30z"/><path d="M216 126q4 -22 22 -22q2 22 -22 22z"/></g><g fill="#f0b23c" stroke-width="2.5"><path d="M44 92q-4 -24 16 -30q8 20 -16 30z"/><path d="M134 10q16 -12 26 4q-14 14 -26 -4z"/><path d="M190 54q20 -4 28 12q-20 10 -28 -12z"/><path d="M72 22q4 -20 22 -16q0 18 -22 16z"/></g>)svg"},
    {"dragon", 5, 3,
     R"svg(<g fill="#efe0c4"><path d="M196 60Q236 4 292 16Q256 30 234 82z"/><path d="M170 48Q190 -2 240 2Q206 20 200 62z"/><path d="M6 116Q14 84 70 78Q104 34 160 34Q232 38 238 96Q238 128 206 134L190 160L22 152Q2 138 6 116z"/><path d="M30 154L188 160Q176 178 130 176L40 172Q24 168 30 154z"/></g>
        <path d="M28 152l7 16l8 -15l8 15l9 -14l8 15l9 -14l9 15l9 -14l10 14l9 -13l10 13l9 -12" fill="#fffaf0"/><path d="M122 76q30 -20 58 4q-14 28 -44 22q-14 -8 -14 -26z" fill="#2b1a1e"/><path d="M152 78q-10 10 0 22q10 -10 0 -22z" fill="#ff7a2a" stroke="none"/><path d="M22 108q8 -10 18 -6q-4 12 -18 6z" fill="#2b1a1e"/>
        <path d="M84 82Q112 46 154 46" stroke="#fffaf0" stroke-width="7"/><path d="M208 108l14 8l-4 12M70 100l14 10M92 122l18 4" stroke="#b59c78" stroke-width="4"/><path d="M250 22q-16 10 -24 28M214 12q-12 10 -16 24" stroke="#b59c78" stroke-width="4"/>)svg"},
    {"mushroom", 3, 3,
     R"svg(<path d="M56 174Q66 126 58 92H126Q116 130 128 174z" fill="#f6e3bd"/><path d="M112 98q-8 34 2 72" stroke="#d9bd8a" stroke-width="7"/><path d="M4 96Q8 8 90 6Q174 8 176 96Q132 116 90 112Q46 116 4 96z" fill="#d8443a"/><path d="M22 70Q34 26 76 18" stroke="#f58a78" stroke-width="8"/>
        <g fill="#fff4dc" stroke-width="3"><ellipse cx="66" cy="50" rx="15" ry="11"/><ellipse cx="122" cy="38" rx="13" ry="10"/><ellipse cx="140" cy="78" rx="14" ry="9"/><ellipse cx="88" cy="86" rx="11" ry="7"/><ellipse cx="30" cy="84" rx="10" ry="7"/></g>
        <path d="M76 174V142Q78 128 92 128Q106 128 108 142V174z" fill="#8a5a34"/><circle cx="101" cy="152" r="3" fill="#ffcf4a" stroke-width="2"/>
        <path d="M21 174v-14h12v14zM149 174v-18h12v18z" fill="#f6e3bd"/><path d="M10 162Q12 144 27 144Q42 144 44 162zM138 158Q140 138 155 138Q170 138 172 158z" fill="#f0b23c"/>)svg"},
    {"moonflower", 3, 3,
     R"svg(<circle cx="90" cy="66" r="64" fill="#bfe8ff" fill-opacity=".16" stroke="none"/><path d="M90 90Q98 130 86 176" stroke-width="15"/><path d="M90 90Q98 130 86 176" stroke="#4f9a6a" stroke-width="8"/><path d="M90 148Q50 150 24 120Q70 112 90 148zM92 160Q126 164 158 136Q116 122 92 160z" fill="#5fb07c"/>
        <g fill="#cfd8ff"><path id="p" d="M90 66Q64 30 90 4Q116 30 90 66z"/><path d="M90 66Q64 30 90 4Q116 30 90 66z" transform="rotate(60 90 66)"/><path d="M90 66Q64 30 90 4Q116 30 90 66z" transform="rotate(120 90 66)"/><path d="M90 66Q64 30 90 4Q116 30 90 66z" transform="rotate(180 90 66)"/><path d="M90 66Q64 30 90 4Q116 30 90 66z" transform="rotate(240 90 66)"/><path d="M90 66Q64 30 90 4Q116 30 90 66z" transform="rotate(300 90 66)"/></g>
        <circle cx="90" cy="66" r="19" fill="#fff2a8"/><path d="M98 54a15 15 0 1 0 0 24a12 12 0 0 1 0 -24z" fill="#f0b23c" stroke-width="2"/><g fill="#fff" stroke="none"><circle cx="22" cy="36" r="4"/><circle cx="160" cy="26" r="4"/><circle cx="164" cy="96" r="3"/><circle cx="16" cy="92" r="3"/></g>)svg"},
    {"casks",
     4,
     3,
     R"svg(<g fill="#a8693a"><circle cx="62" cy="120" r="54"/><circle cx="178" cy="120" r="54"/><circle cx="120" cy="48" r="44"/></g><g fill="#c98d4e" stroke="#5a3219"><circle cx="62" cy="120" r="41"/><circle cx="178" cy="120" r="41"/><circle cx="120" cy="48" r="33"/></g><path d="M46 84v72M62 80v80M78 84v72M162 84v72M178 80v80M194 84v72M106 20v56M120 16v64M134 20v56" stroke="#8a5a34" stroke-width="4"/>
        <path d="M22 108h80M138 108h80M88 40h64" stroke="#5a3219" stroke-width="10"/><g fill="#ffcf4a" stroke-width="3"><path d="M56 138h12v14h-12zM50 134h24v8h-24zM172 138h12v14h-12zM166 134h24v8h-24z"/></g><path d="M62 156v10" stroke="#b8322b" stroke-width="5"/><ellipse cx="62" cy="172" rx="18" ry="5" fill="#b8322b" stroke="none"/><path d="M4 176l22 -14M236 176l-22 -14M96 176l24 -12l24 12" stroke-width="11"/><path d="M4 176l22 -14M236 176l-22 -14M96 176l24 -12l24 12" stroke="#7a4524" stroke-width="5"/>)svg",
     {{"🍇", 120, 46, 28}}},
    {"queen", 4, 2,
     R"svg(<path d="M6 116V76H234V116z" fill="#c9a25a"/><path d="M20 88h200M20 104h200" stroke="#a17c3c" stroke-width="4"/><path d="M4 78Q4 44 50 38Q120 16 190 44Q236 50 236 78z" fill="url(#gold)"/><path d="M8 72Q6 30 48 28Q88 32 86 72z" fill="#2f6fb4"/><path d="M18 70V44M30 72V34M72 72V40M82 70V54" stroke="#ffcf4a" stroke-width="6"/><path d="M36 70Q30 40 52 38Q72 40 66 70z" fill="#e8b26a"/><path d="M40 56q5 4 10 0M54 56q5 4 10 0M47 66q5 3 10 0" stroke-width="3"/><path d="M38 50h12M54 50h12" stroke-width="2.5"/>
        <path d="M104 70l22 -30M126 72l22 -32M148 74l22 -30M170 74l18 -26M192 76l14 -20" stroke="#2f6fb4" stroke-width="7"/><path d="M92 62q20 -16 34 -4M96 72l30 -4" stroke-width="4"/><circle cx="48" cy="30" r="6" fill="#f2644b"/>)svg"},
    {"tower",
     4,
     4,
     R"svg(<path d="M58 236L96 44M182 236L144 44M70 180L164 140M170 180L76 140M84 110L152 84M156 110L88 84" stroke-width="17"/><path d="M58 236L96 44M182 236L144 44M70 180L164 140M170 180L76 140M84 110L152 84M156 110L88 84" stroke="#a8693a" stroke-width="9"/>
        <path d="M70 44h100l-12 -20h-76z" fill="#b8322b"/><path d="M90 62v172h60v-172" stroke="#70748a" stroke-width="4"/><circle cx="120" cy="56" r="32" fill="#8f93a3"/><circle cx="120" cy="56" r="22" fill="#3b3144"/><path d="M120 34v44M98 56h44M105 41l30 30M135 41l-30 30" stroke="#b9bcc9" stroke-width="5"/><circle cx="120" cy="56" r="7" fill="#ffcf4a"/>
        <path d="M98 156h44v44h-44z" fill="#8a5a34"/><path d="M98 170h44M98 186h44M120 156v-70" stroke-width="4"/><path d="M40 236h160" stroke-width="14"/><path d="M40 236h160" stroke="#7a4524" stroke-width="7"/>)svg",
     {{"🪨", 112, 152, 22}, {"💎", 130, 150, 20}}},
    {"icicles", 3, 3,
     R"svg(<path d="M14 178L2 112L30 72L60 116L58 178z" fill="#9fd4ee"/><path d="M120 178L118 104L150 60L178 110L166 178z" fill="#9fd4ee"/><path d="M44 178L38 70L90 2L140 70L134 178z" fill="#c9ecfa"/><path d="M90 2V178M38 70L90 92L140 70M30 72V130M150 60V130" stroke="#5f9cc0" stroke-width="4"/><path d="M56 80L84 26M60 100v50" stroke="#fff" stroke-width="8"/>)svg"},
    {"salt", 3, 3, R"svg(<path d="M2 178Q22 120 52 110Q74 52 100 50Q128 66 138 112Q168 128 178 178z" fill="#fff"/><path d="M100 50Q118 100 110 178H178Q168 128 138 112Q128 66 100 50z" fill="#d8d4e6" stroke="none"/><path d="M2 178Q22 120 52 110Q74 52 100 50Q128 66 138 112Q168 128 178 178z"/><path d="M40 176L22 66" stroke-width="13"/><path d="M40 176L22 66" stroke="#a8693a" stroke-width="6"/><path d="M4 66L38 60L30 22Q18 10 6 28z" fill="#b9bcc9"/><path d="M72 130l8 -10l8 10l-8 8zM120 144l7 -9l7 9l-7 7z" fill="#f2c9dc" stroke-width="3"/>)svg"},
    {"horse", 3, 3,
     R"svg(<path d="M10 142Q90 190 170 142" stroke-width="16"/><path d="M10 142Q90 190 170 142" stroke="#b8322b" stroke-width="8"/><path d="M50 156L60 116M130 156L120 116" stroke-width="17"/><path d="M50 156L60 116M130 156L120 116" stroke="#d9b67c" stroke-width="9"/>
        <path d="M32 84Q40 66 74 72L104 70Q112 40 130 22L134 6L146 18Q170 26 172 52L160 62L142 54Q146 92 134 114Q112 130 60 126Q30 120 32 84z" fill="#f0d9ae"/><path d="M34 82Q12 82 12 118Q26 116 30 102z" fill="#8a5a34"/><path d="M130 12Q104 24 100 66L112 66Q114 40 134 26z" fill="#8a5a34"/>
        <path d="M64 70h40l-4 30h-32z" fill="#2f6fb4"/><path d="M60 72q22 -10 46 0" stroke="#ffcf4a" stroke-width="6"/><path d="M148 50L128 78" stroke="#b8322b" stroke-width="5"/><circle cx="148" cy="34" r="4" fill="#2b1a1e"/><path d="M48 100q10 10 22 10M146 20q10 2 16 12" stroke="#fffaf0" stroke-width="5"/>)svg"},
};

// Width and height are the size of the picture, while scale, x and y place the field of the shapes
// inside it, so the field need not fill the picture. saveLandmarks() keeps the scale at 1 and
// leaves a small margin; drawLandmark() works out all three values to fit.
Picture draw(const Landmark& mark, int width, int height, double scale, double x, double y) {
    Picture picture(width, height);
    // The attributes of the group are only defaults: SVG hands them down to the elements, and
    // whatever an element or an inner group sets itself wins. Without this group every shape would
    // need its own dark line, and shapes without a fill would turn black.
    picture.svg("<g fill=\"none\" stroke=\"#2b1a1e\" stroke-width=\"4\" stroke-linejoin=\"round\" "
                "stroke-linecap=\"round\">" +
                    std::string(mark.shapes) + "</g>",
                scale, x, y);
    // Emoji are outside the group, so the scale and the offset are applied by hand, to the size as
    // well. With scale 2, x 0 and y 120 the skull of the ship, at 352, 50 and 34 large, lands at
    // 704, 220 and is 68 large. Leaving out one factor would make it slip off the sail.
    for (const auto& [emoji, left, top, size] : mark.things)
        picture.emoji(emoji, x + left * scale, y + top * scale, size * scale);
    return picture;
}

/// A toothed wheel around its middle.
std::string gear(int teeth, double radius, const std::string& color) {
    // The rim is one closed path with four points for each tooth: two on the outer radius for its
    // top and two further in for the gap after it.
    std::string rim;
    for (int i = 0; i < teeth * 4; ++i) {
        // Of every four points the first two lie at the full radius and the other two at 0.84 of
        // it. With 12 teeth and radius 42 the points are 7.5 degrees apart: at 3.75 and 11.25
        // degrees they are 42 away from the middle, at 18.75 and 26.25 degrees 35.28.
        double angle = 2 * M_PI * (i + 0.5) / (teeth * 4), away = i % 4 < 2 ? radius : radius * 0.84;
        // The first point sets the pen down and the others draw lines to it; the z added below
        // joins the last point to the first.
        rim += (i ? "L" : "M") + text(std::cos(angle) * away) + " " + text(std::sin(angle) * away);
    }
    double hole = radius * 0.52;
    // The hole is not cut out but painted on as a dark disc, and two crossing spokes and a hub lie
    // over it, so the order of the pieces matters. For radius 42 the disc has radius 21.84, the
    // spokes are 8.4 wide and the hub has radius 8.4.
    return path(rim + "z", color) + circle(0, 0, hole, "#2b2030", 0) +
           stroke("M" + text(-hole) + " 0H" + text(hole) + "M0 " + text(-hole) + "V" + text(hole), color, radius / 5) +
           circle(0, 0, radius / 5, "url(#gold)");
}

/// A clip loops for ever; a whole turn needs steps, since it takes the shorter way.
void spin(Puppet::Movement& movement, const std::string& part, double seconds, int way) {
    // Three steps of 120 degrees each stay below 180, where the shorter way would be the other
    // one. For 12 seconds and way 1 the keys are 0 at 0 s, 120 at 4 s, 240 at 8 s and 360 at 12 s.
    // Equal steps keep the speed even, and 360 looks like 0, so the loop closes without a jump.
    // Way gives the direction and has to be a whole number, or the part would not end where it
    // began.
    movement.turn(part, {{0, 0}, {seconds / 3, way * 120.0}, {seconds * 2 / 3, way * 240.0}, {seconds, way * 360.0}});
}

/// It stands on the middle of its lowest row, y upwards.
struct Figure {
    const char* name;
    // Holds the pictures of the parts by name. The fifth argument of Puppet::part() is such a
    // name, so the two must agree, and whoever draws or saves the puppet needs this sheet beside
    // it.
    PartSheet sheet;
    Puppet puppet;
    // Used only for the portrait in drawLandmark(), which passes it to drawPortrait() once as it
    // is and once less 4. Saving a clip does not need it.
    double half; // its largest side
};

// A clock case with its works, pendulum and dial. Every part hangs on root, so none carries
// another along. Pictures are drawn around their own middle with y downwards, as in SVG, but parts
// are placed with y upwards: the case is 176 high and its middle sits at 88, so the picture stands
// on 0.
Figure clockwork() {
    PartSheet sheet;
    // A picture has to hold all that is drawn in it, counted from its middle: the large wheel has
    // radius 42, and 96 gives it 48 on each side, enough for the outline too. The wheels are drawn
    // around 0, 0, so they spin on the spot instead of wobbling.
    sheet
        .picture("case", 176, 176,
                 path("M-84 84V-40Q-84 -84 0 -84Q84 -84 84 -40V84z", "url(#wood)", 4) +
                     path("M-70 72V-34Q-68 -70 0 -70Q68 -70 70 -34V72z", "#2f2233", 3.5) +
                     stroke("M-78 78h156", "#c98d4e", 6))
        .picture("large", 96, 96, gear(12, 42, "#d9a13a"))
        .picture("small", 64, 64, gear(8, 27, "#b9bcc9"))
        .picture("tiny", 44, 44, gear(6, 18, "#c8733a"))
        .picture("face", 76, 76,
                 circle(0, 0, 34, "url(#gold)", 3.5) + circle(0, 0, 27, "#fff4dc", 2.5) +
                     stroke("M0 -22v4M0 22v-4M-22 0h4M22 0h-4", "#2b2030", 4))
        .picture("long", 10, 46, stroke("M0 18V-18", "#2b2030", 5))
        .picture("short", 10, 34, stroke("M0 12V-12", "#c93a2e", 6))
        .picture("bob", 40, 90, stroke("M0 -40V26", "#ffcf4a", 5) + circle(0, 26, 14, "url(#gold)", 3.5));
    Puppet clock;
    // Parts are listed from back to front: the works lie over the case, the dial over the works
    // and the hands over the dial. With the case at the end it would cover everything.
    clock.part("case", "root", 0, 88, "case");
    // Neighbouring wheels reach into each other. Large and small are about 65 apart while their
    // radii, 42 and 27, add up to 69; small and tiny are about 42 apart with 27 and 18, which
    // makes 45. A wheel with another radius needs another place.
    clock.part("large", "root", -28, 118, "large").part("small", "root", 34, 136, "small");
    // The last two numbers shift the picture against the point the part turns around. The picture
    // of the bob hangs 34 below its pivot, so the rod begins 6 above the pivot and the middle of
    // the disc swings 60 below it. The dial, drawn later, hides the pivot.
    clock.part("tiny", "root", 46, 96, "tiny").part("bob", "root", 0, 82, "bob", 0, -34);
    clock.part("face", "root", 0, 98, "face").part("short", "root", 0, 98, "short", 0, 8);
    // Both hands are shifted upwards to turn near their lower end: the long one reaches 30 above
    // the axle and 6 below it, the short one 20 and 4. Their axle is the middle of the dial at 98,
    // so all three must move together.
    clock.part("long", "root", 0, 98, "long", 0, 12);
    clock.bounds(-90, -180, 180, 180);
    constexpr double ROUND = 12;
    // A reference, because the turns added in the loop must go into the movement that the puppet
    // holds. A copy would take them and be lost.
    Puppet::Movement& tick = clock.movement("clockwork", ROUND).swing("bob", -16, 16, 6);
    // The first pair names its type so that the type of the list can be deduced; the others are
    // converted to it. Wheels that touch get opposite ways, as meshing wheels must. Each part
    // makes one whole turn in ROUND, so all are back at their start when the clip repeats. The
    // short hand is not in the list and keeps its place.
    for (auto [part, way] : {std::pair("large", 1), {"small", -1}, {"tiny", 1}, {"long", -1}})
        spin(tick, part, ROUND, way);
    return {"clockwork", sheet, clock, 96};
}

// An oven with a fire in its mouth and smoke above its chimney. It is put together like
// clockwork(), but its parts are stretched, shifted and faded instead of turned.
Figure kiln() {
    PartSheet sheet;
    sheet
        .picture("oven", 176, 176,
                 path("M18 -60V-84H52V-40z", "#8a4a2a", 4) +
                     path("M-84 84V26Q-80 -56 0 -58Q80 -56 84 26V84z", "#c8733a", 4) +
                     stroke("M-76 14H-50M50 14H76M-66 -16H66M-44 -40H44M-20 -58v18M24 -40v24M-30 -40v24M-58 -16v30M58 "
                            "-16v30M-78 48h28M50 48h28M-66 14v34M64 14v34M0 -38v20",
                            "#8f4d24", 3.5) +
                     path("M-46 84V40Q-44 2 0 0Q44 2 46 40V84z", "#2b1a1e", 4) + stroke("M-84 84H84", "#5a3219", 7))
        .picture("flame", 60, 66, path("M-22 30Q-30 0 -10 -12Q-8 2 0 2Q-2 -20 8 -30Q30 0 22 30z", "#ff8a2a", 0))
        .picture("core", 36, 40, path("M-12 18Q-16 0 0 -18Q16 0 12 18z", "#ffe08a", 0))
        .picture("pots", 90, 34,
                 path("M-40 16Q-48 0 -34 -10h16Q-4 0 -12 16z", "#e0a070", 3) +
                     path("M10 16Q0 -2 16 -14h16Q46 -2 36 16z", "#3aa0a8", 3) +
                     stroke("M-42 2h28M6 0h34", "#fff4dc", 4))
        .picture("smoke", 40, 34, path("M-14 10q-8 -12 4 -16q6 -12 18 -4q14 4 6 16q-12 10 -28 4z", "#d8d0d8", 0));
    Puppet kiln;
    // The smoke comes first, so it rises from behind the oven. Its 35 is the middle of the
    // chimney, which is drawn from 18 to 52.
    kiln.part("smoke", "root", 35, 176, "smoke").part("oven", "root", 0, 88, "oven");
    // The shifts put the foot of both pictures 2 above the pivot, 32 - 30 for the flame and 20 -
    // 18 for the core. Stretching works from the pivot, so the fire grows upwards and its foot
    // hardly moves. The tip of the flame is 62 above the pivot; at its tallest, 1.15, that makes
    // about 71, or 77 above the ground, still below the top of the mouth at 88.
    kiln.part("flame", "root", 0, 6, "flame", 0, 32).part("core", "root", 2, 6, "core", 0, 20);
    kiln.part("pots", "root", 0, 20, "pots");
    kiln.bounds(-90, -200, 180, 200);
    // A key is a time in seconds and then its values. Flame and core start and end at 1, 1, so the
    // loop has no jump, and in between their keys fall at different times, so the fire flickers
    // instead of beating. The smoke does jump, from 8, 34 back to 0, -8, but it has faded to 0 at
    // both ends, so nobody sees it. Its shift and its fade must therefore span the same time.
    kiln.movement("kiln", 1.8)
        .scale("flame", {{0, 1, 1}, {0.4, 1.1, 0.85}, {0.9, 0.95, 1.15}, {1.4, 1.08, 0.9}, {1.8, 1, 1}})
        .scale("core", {{0, 1, 1}, {0.5, 0.9, 1.25}, {1, 1.1, 0.85}, {1.8, 1, 1}})
        .shift("smoke", {{0, 0, -8}, {1.8, 8, 34}})
        .fade("smoke", {{0, 0}, {0.4, 70}, {1.8, 0}});
    return {"kiln", sheet, kiln, 102};
}

// A head, a chest and three limbs on each side. The picture leg is arm mirrored, with every x of
// the opposite sign, and serves the left side, so a change to one needs the same change in the
// other.
Figure kraken() {
    PartSheet sheet;
    const std::string skin = "#c4587a", cups = "#f2b0be";
    // A limb is a dark line of 22 under a line of 15 in the colour of the skin, which leaves an
    // outline of 3.5 on either side. The cups are lines only 0.1 long: with round ends such a line
    // shows as a dot as wide as its stroke.
    sheet
        .picture("head", 130, 120,
                 path("M-54 34Q-66 -54 0 -56Q66 -54 54 34Q30 56 0 52Q-30 56 -54 34z", skin, 4) +
                     stroke("M-42 -8Q-38 -40 -10 -44", "#e58aa0", 7) + circle(-20, 12, 14, "#fff4dc", 3.5) +
                     circle(20, 12, 14, "#fff4dc", 3.5) + circle(-17, 15, 6, "#2b2030", 0) +
                     circle(23, 15, 6, "#2b2030", 0) + stroke("M-32 -6l18 6M32 -6l-18 6M-8 36q8 -8 16 0", "#2b2030", 4))
        .picture("arm", 120, 60,
                 stroke("M-54 8Q-10 30 18 4Q36 -18 50 -4", "#2b2030", 22) +
                     stroke("M-54 8Q-10 30 18 4Q36 -18 50 -4", skin, 15) +
                     stroke("M-38 20v.1M-22 22v.1M-6 20v.1M8 14v.1M22 4v.1", cups, 7))
        .picture("leg", 120, 60,
                 stroke("M54 8Q10 30 -18 4Q-36 -18 -50 -4", "#2b2030", 22) +
                     stroke("M54 8Q10 30 -18 4Q-36 -18 -50 -4", skin, 15) +
                     stroke("M38 20v.1M22 22v.1M6 20v.1M-8 14v.1M-22 4v.1", cups, 7))
        .picture("chest", 70, 56,
                 box(-30, -6, 60, 30, 5, "url(#wood)", 3.5) +
                     path("M-30 -6Q-28 -24 0 -24Q28 -24 30 -6z", "#c98d4e", 3.5) +
                     box(-6, -12, 12, 14, 3, "url(#gold)", 3));
    Puppet kraken;
    // The order makes the grip: the upper two pairs lie behind the head, the chest comes before
    // it, and r3 and l3 come last and reach across the chest. An arm begins at x -54 in its
    // picture and is shifted by 52, so it turns around that end and not around its middle. On the
    // left the place, the sideways shift and the angle have the opposite sign.
    kraken.part("r1", "root", 24, 64, "arm", 52, -10, 34).part("l1", "root", -24, 64, "leg", -52, -10, -34);
    kraken.part("r2", "root", 26, 48, "arm", 52, -10, 2).part("l2", "root", -26, 48, "leg", -52, -10, -2);
    kraken.part("head", "root", 0, 96, "head").part("chest", "root", 0, 26, "chest");
    kraken.part("r3", "root", 16, 34, "arm", 52, -8, -10).part("l3", "root", -16, 34, "leg", -52, -8, 10);
    kraken.bounds(-120, -180, 240, 180);
    // The middle pair is a true mirror, -6 to 10 against 6 to -10, and moves in step. The other
    // two pairs are given from the lower number to the higher on both sides: r1 begins at 28, but
    // l1 at -44, the mirror of 44, so one is at its near end while the other is at its far one.
    // The head is broadest and flattest halfway, at 1.8, and back in shape at the end.
    kraken.movement("kraken", 3.6)
        .swing("r1", 28, 44)
        .swing("l1", -44, -28)
        .swing("r2", -6, 10, 2)
        .swing("l2", 6, -10, 2)
        .swing("r3", -16, -6)
        .swing("l3", 6, 16)
        .scale("head", {{0, 1, 1}, {1.8, 1.03, 0.97}, {3.6, 1, 1}});
    return {"kraken", sheet, kraken, 146};
}

// This name hides shapes::star() in spite of the using directive, so the picture of the star has
// to call that one by its full name. A plain star(...) would find this function, which takes no
// arguments, and would not compile.
Figure star() {
    PartSheet sheet;
    // The glow is two see-through ovals, the smaller inside the larger. Where both lie, .14 and .2
    // together cover about .31, so the light is stronger towards the middle without a gradient.
    sheet
        .picture("glow", 230, 170,
                 oval(0, 0, 112, 82, "rgba(190,240,255,.14)", 0) + oval(0, 0, 78, 58, "rgba(220,250,255,.2)", 0))
        .picture("rays", 200, 150,
                 stroke("M-90 -20l-22 -6M-66 -52l-16 -14M66 -52l16 -14M88 -20l22 -6M0 -70v-4", "#d8f6ff", 6))
        .picture("star", 130, 124,
                 shapes::star(0, 4, 58, "#ffe27a", 4) + path("M0 -50L16 -18L-16 -18z", "#fff6c8", 0) +
                     circle(-13, 4, 6, "#2b2030", 0) + circle(13, 4, 6, "#2b2030", 0) +
                     stroke("M-9 17q9 8 18 0", "#2b2030", 4) + circle(-24, 14, 5, "#ff9a7a", 0) +
                     circle(24, 14, 5, "#ff9a7a", 0))
        .picture("crater", 236, 62,
                 path("M-112 28L-96 -6L-74 4L-52 -18L-34 6Q0 20 34 6L54 -20L74 2L98 -8L112 28z", "#8fc3dd", 4) +
                     stroke("M-96 4l10 10M-50 -6l8 16M54 -8l-6 16M96 2l-8 12", "#dff4ff", 5));
    Puppet fallen;
    fallen.part("glow", "root", 0, 88, "glow")
        .part("rays", "root", 0, 88, "rays")
        .part("star", "root", 0, 84, "star", 0, 0, 10);
    // The crater is added last so that its rim hides the lower tips of the star, which then seems
    // to lie in it. The peaks of the rim stand at 52, and the star, with radius 58 around a middle
    // near 80, comes down well below that.
    fallen.part("crater", "root", 0, 32, "crater");
    fallen.bounds(-120, -180, 240, 180);
    // Glow and rays share the keys 0, 1.5 and 3, so the light is largest and brightest at the same
    // moment and ends as it began. Another length of the clip needs other last keys, or the loop
    // would not close.
    fallen.movement("star", 3)
        .scale("glow", {{0, 0.9, 0.9}, {1.5, 1.08, 1.08}, {3, 0.9, 0.9}})
        .fade("rays", {{0, 20}, {1.5, 100}, {3, 20}})
        .swing("star", -3, 3);
    return {"star", sheet, fallen, 122};
}

// Builds every figure anew on each call. Saving and searching both go through this list, so a new
// figure needs to be added only here to be written and found.
std::vector<Figure> figures() { return {clockwork(), kiln(), kraken(), star()}; }

} // namespace

// The path must come without a slash at its end, since one is added to it here.
void saveLandmarks(const std::string& content) {
    // The picture is 2 larger than the field and the shapes begin at 1, 1, which leaves a margin
    // of one pixel on every side for lines close to the edge. The ship becomes 482 by 242.
    for (const Landmark& mark : LANDMARKS)
        draw(mark, mark.columns * 60 + 2, mark.rows * 60 + 2, 1, 1, 1)
            .save(content + "/mobile/graphics/all/mine_" + mark.name + ".png");
    for (const Figure& figure : figures())
        saveClip(figure.puppet, figure.sheet, content + "/mobile/graphics/npc/" + figure.name);
}

// The first match returns. The figures are built only when no still has the name, so asking for a
// still does not pay for them.
Picture drawLandmark(const std::string& name, int width, int height) {
    for (const Landmark& mark : LANDMARKS)
        if (name == mark.name) {
            // The smaller ratio wins, or the other side would stick out. The ship, 480 by 240, in
            // a picture of 960 by 600 gets min(2, 2.5) = 2. The 60.0 keeps the fraction: in whole
            // numbers a picture smaller than the field would get scale 0.
            double scale = std::min(width / (60.0 * mark.columns), height / (60.0 * mark.rows));
            // Spare width is shared by both sides, and spare height is left above. In the 960 by
            // 600 of the ship that gives x 0 and y 600 - 480 = 120. The tower, 240 by 240, in 480
            // by 360 gets scale 1.5, x 60 and y 0.
            return draw(mark, width, height, scale, (width - mark.columns * 60 * scale) / 2,
                        height - mark.rows * 60 * scale);
        }
    // The portrait is a square as wide as the picture, set on the lower edge: in 300 by 400 it
    // begins at y 100. Unlike with the stills, the height has no say in its size, so in a picture
    // wider than high y turns negative and the top falls outside.
    for (const Figure& figure : figures())
        if (name == figure.name)
            return Picture(width, height)
                .picture(figure.puppet.drawPortrait(figure.sheet, 0, figure.half - 4, figure.half, width), 0,
                         height - width, width, width);
    // Reached only when both searches fail, so a misspelt name stops the caller instead of
    // yielding an empty picture.
    throw std::runtime_error("There is no landmark named " + name);
}
