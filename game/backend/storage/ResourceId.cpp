/*
 * Turns the shared list in ShippedFiles.inc into lists of paths, and builds the texture packages
 * that other code refers to by constant. The list is included anew for both functions, with
 * PRELOADER and CATALOGUE defined differently, so an entry is written once and lands in the right
 * result. Small helpers derive folders and endings of the packages from a short name. The packages
 * are built during static initialisation, so code in another source file that runs at that stage
 * may still read null pointers.
 */
#include "game/backend/storage/ResourceId.h"

namespace {

// Descriptors live as long as the process: the packages are known by them.
PackageDescriptor* atlas(const std::string& path) {
    // Layout and picture share one path: `hud/hud` becomes `assets/hud/hud.xml` and
    // `assets/hud/hud.png`.
    return PackageDescriptor::createAtlas("assets/" + path + ".xml", "assets/" + path + ".png");
}
// The region names both folder and file, so `egypt` leads to `assets/camp_upper/egypt/camp_egypt`
// with both endings.
PackageDescriptor* campAtlas(const std::string& region) { return atlas("camp_upper/" + region + "/camp_" + region); }

/// A camp's background. Later regions kept the name of Greece's dirt.
PackageDescriptor* campBackground(const std::string& region, const std::string& dirt) {
    std::string folder = "assets/camp_upper/" + region + "/";
    // The texture's name comes first, then its file. `camp_bg.png` is called the same in every
    // region's folder, so the region has to go into the texture's name. Greece, America, Terra and
    // Mars share the name `camp_greece_dirt` though their files lie in different folders, so that
    // name alone does not tell whose dirt it is.
    return PackageDescriptor::createTextures({{"camp_bg_" + region, folder + "camp_bg.png"},
                                              {dirt, folder + dirt + ".png"},
                                              {"camp_balloon_" + region, folder + "camp_balloon_" + region + ".png"}});
}

} // namespace

std::vector<std::string> ResourceId::preloader(bool weakDevice) {
    std::vector<std::string> files;
    auto add = [&](const std::string& path) {
        // A large file with a small twin is known by `loading_new` in its path, or by being the
        // skins file. A new pair that meets neither test would reach a weak device in both sizes.
        bool small = path.find("_small") != std::string::npos,
             hasSmall = path.find("loading_new") != std::string::npos || path == SkinsPreloaderXML;
        // On a weak device a `_small` path is taken (true == true), a large `loading_new` path is
        // left out, and a path with neither mark passes by the second test. On a strong one the
        // first test takes all but the `_small` paths.
        if (small == weakDevice || (!small && !hasSmall)) files.push_back(path);
    };
// The list must have no include guard, or this second expansion, after the one in the header,
// would be empty.
#define PRELOADER(name, path) add(path);
#define CATALOGUE(name, path)
#include "game/backend/storage/ShippedFiles.inc"
#undef PRELOADER
#undef CATALOGUE
    return files;
}

std::vector<std::string> ResourceId::catalogue() {
    // Here the preloader entries expand to nothing and the others to a path with a comma; the
    // comma after the last one is allowed in a braced list.
    return {
#define PRELOADER(name, path)
#define CATALOGUE(name, path) path,
#include "game/backend/storage/ShippedFiles.inc"
#undef PRELOADER
#undef CATALOGUE
    };
}

PackageDescriptor* const ResourceId::GEM_POPUP = atlas("gem_popup/gem_popup");
// Names need not follow the files: `loading-0` is the picture `loading_small.png`.
PackageDescriptor* const ResourceId::COMMON_TEXTURES = PackageDescriptor::createTextures({
    {"no_connection", "assets/login/no_connection.png"},
    {"loading-0", "assets/loading/loading_small.png"},
    {"loading_big", "assets/loading/loading_big.png"},
    {"fog", "assets/common/fog.png"},
    {"dev", "assets/common/dev.png"},
    {"g2d_white", "assets/common/g2d_white.png"},
    {"g2d_anthracite", "assets/common/g2d_anthracite.png"},
    {"g2d_black", "assets/common/g2d_black.png"},
    {"TESTER_beaconMarker_dig_one-way", "assets/common/TESTER_beaconMarker_dig_one-way.png"},
    {"TESTER_beaconMarker_dig_two-way", "assets/common/TESTER_beaconMarker_dig_two-way.png"},
    {"TESTER_beaconMarker_push_one-way", "assets/common/TESTER_beaconMarker_push_one-way.png"},
    {"TESTER_beaconMarker_push_two-way", "assets/common/TESTER_beaconMarker_push_two-way.png"},
    {"TESTER_beaconMarker_use_one-way", "assets/common/TESTER_beaconMarker_use_one-way.png"},
    {"TESTER_beaconMarker_use_two-way", "assets/common/TESTER_beaconMarker_use_two-way.png"},
    {"TESTER_beaconMarker_vision_one-way", "assets/common/TESTER_beaconMarker_vision_one-way.png"},
    {"TESTER_beaconMarker_vision_two-way", "assets/common/TESTER_beaconMarker_vision_two-way.png"},
    {"TESTER_beaconMarker_default_one-way", "assets/common/TESTER_beaconMarker_default_one-way.png"},
    {"TESTER_beaconMarker_default_two-way", "assets/common/TESTER_beaconMarker_default_two-way.png"},
});
PackageDescriptor* const ResourceId::UI_HUD = atlas("hud/hud");
PackageDescriptor* const ResourceId::UI_HUD2 = atlas("hud2/hud2");
PackageDescriptor* const ResourceId::UI_HUD3 = atlas("hud3/hud3");
PackageDescriptor* const ResourceId::UI_MINE = atlas("mine/mine_ui");
PackageDescriptor* const ResourceId::SHADOWS = atlas("shadows/shadows");
PackageDescriptor* const ResourceId::CAMP_EGYPT_BG = campBackground("egypt", "camp_egypt_dirt");
PackageDescriptor* const ResourceId::CAMP_VALHALLA_BG = campBackground("valhalla", "camp_valhalla_dirt");
PackageDescriptor* const ResourceId::CAMP_CHINA_BG = campBackground("china", "camp_china_dirt");
PackageDescriptor* const ResourceId::CAMP_ATLANTIS_BG = campBackground("atlantis", "camp_atlantis_dirt");
PackageDescriptor* const ResourceId::CAMP_GREECE_BG = campBackground("greece", "camp_greece_dirt");
PackageDescriptor* const ResourceId::CAMP_AMERICA_BG = campBackground("america", "camp_greece_dirt");
PackageDescriptor* const ResourceId::CAMP_TERRA_BG = campBackground("terra", "camp_greece_dirt");
PackageDescriptor* const ResourceId::CAMP_MARS_BG = campBackground("mars", "camp_greece_dirt");
PackageDescriptor* const ResourceId::CAMP_EGYPT = campAtlas("egypt");
PackageDescriptor* const ResourceId::CAMP_VALHALLA = campAtlas("valhalla");
PackageDescriptor* const ResourceId::CAMP_CHINA = campAtlas("china");
PackageDescriptor* const ResourceId::CAMP_ATLANTIS = campAtlas("atlantis");
PackageDescriptor* const ResourceId::CAMP_GREECE = campAtlas("greece");
PackageDescriptor* const ResourceId::CAMP_AMERICA = campAtlas("america");
PackageDescriptor* const ResourceId::CAMP_TERRA = campAtlas("terra");
// The folder is `tutorial2`, so this constant's name does not give the path.
PackageDescriptor* const ResourceId::CAMP_TUTORIAL = campAtlas("tutorial2");
PackageDescriptor* const ResourceId::CAMP_MARS = campAtlas("mars");
PackageDescriptor* const ResourceId::CAMP_LOWER = atlas("camp_lower/camp_lower");
PackageDescriptor* const ResourceId::MAP_MANAGER = atlas("map_manager/map_manager");
PackageDescriptor* const ResourceId::MAP_SCREEN = atlas("map/map");
PackageDescriptor* const ResourceId::EVENT_SCREEN = atlas("event/event_map");
PackageDescriptor* const ResourceId::MUSEUM_SCREEN = atlas("museum/museum");
PackageDescriptor* const ResourceId::MYSTERY_BOX = atlas("black_box/black_box");
PackageDescriptor* const ResourceId::TOWER_SCREEN = atlas("tower/tower");
