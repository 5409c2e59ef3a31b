/*
 * Gives the shipped files and texture packages fixed names that the compiler can check. The path
 * constants are generated from ShippedFiles.inc, while the packages are declared here by hand and
 * built in the source file, so a new package needs a line in both places.
 */
#pragma once
#include "game/backend/storage/PackageDescriptor.h"
#include <string>
#include <vector>

/// The files and texture packages shipped with the game, by name.
class ResourceId {
public:
// Both kinds of entry become constants of this one class, so a name may occur only once in the
// whole list. They are plain character pointers: compare them as `std::string`, since `==` between
// two of them compares addresses.
#define PRELOADER(name, path) static constexpr const char* name = path;
#define CATALOGUE(name, path) static constexpr const char* name = path;
#include "game/backend/storage/ShippedFiles.inc"
#undef PRELOADER
#undef CATALOGUE
    // The same path that the SHADOWS package derives for its picture; the two have to change
    // together.
    static constexpr const char* SHADOWS_TEXTURE_ID = "assets/shadows/shadows.png";

    /// The loading screen's files come small on a weak device.
    static std::vector<std::string> preloader(bool weakDevice);
    // Just the entries marked CATALOGUE; those of the loading screen come from `preloader`.
    static std::vector<std::string> catalogue();

    // The pointers cannot be reassigned, but what they point to is not const.
    static PackageDescriptor* const GEM_POPUP;
    static PackageDescriptor* const COMMON_TEXTURES;
    static PackageDescriptor* const UI_HUD;
    static PackageDescriptor* const UI_HUD2;
    static PackageDescriptor* const UI_HUD3;
    static PackageDescriptor* const UI_MINE;
    static PackageDescriptor* const SHADOWS;
    static PackageDescriptor* const CAMP_EGYPT_BG;
    static PackageDescriptor* const CAMP_VALHALLA_BG;
    static PackageDescriptor* const CAMP_CHINA_BG;
    static PackageDescriptor* const CAMP_ATLANTIS_BG;
    static PackageDescriptor* const CAMP_GREECE_BG;
    static PackageDescriptor* const CAMP_AMERICA_BG;
    static PackageDescriptor* const CAMP_TERRA_BG;
    static PackageDescriptor* const CAMP_MARS_BG;
    static PackageDescriptor* const CAMP_EGYPT;
    static PackageDescriptor* const CAMP_VALHALLA;
    static PackageDescriptor* const CAMP_CHINA;
    static PackageDescriptor* const CAMP_ATLANTIS;
    static PackageDescriptor* const CAMP_GREECE;
    static PackageDescriptor* const CAMP_AMERICA;
    static PackageDescriptor* const CAMP_TERRA;
    static PackageDescriptor* const CAMP_TUTORIAL;
    static PackageDescriptor* const CAMP_MARS;
    static PackageDescriptor* const CAMP_LOWER;
    static PackageDescriptor* const MAP_MANAGER;
    static PackageDescriptor* const MAP_SCREEN;
    static PackageDescriptor* const EVENT_SCREEN;
    static PackageDescriptor* const MUSEUM_SCREEN;
    static PackageDescriptor* const MYSTERY_BOX;
    static PackageDescriptor* const TOWER_SCREEN;
};
