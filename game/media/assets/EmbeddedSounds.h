/*
 * Maps the sound names used in code to paths of .ogg files under assets/sounds/, as compile-time
 * constants with no state or logic. Several names share one file, so changing a file's content is
 * heard under all the names that point to it, while changing a path here affects one name alone.
 */
#pragma once

/// Paths of the sounds shipped with the game.
struct EmbeddedSounds {
    // A static constexpr member is implicitly inline since C++17, so the header can be included
    // anywhere without a definition in a .cpp file. These are plain pointers: compare two paths by
    // their text, since equal literals need not share an address.
    static constexpr const char* _snd_btn = "assets/sounds/ui_button.ogg";
    static constexpr const char* _snd_tab = "assets/sounds/ui_tab.ogg";
    static constexpr const char* _snd_mirror = "assets/sounds/mirror_rotate.ogg";
    // The file name doesn't follow the constant's name here, so search by path as well before
    // replacing the file.
    static constexpr const char* _snd_loot_token = "assets/sounds/snd_beacon.ogg";
    static constexpr const char* _snd_popup_level_up = "assets/sounds/ui_level.ogg";
    // Quest and mine completion share ui_celebrate.ogg with SND_CELEBRATE; to give one of them its
    // own sound, change its path and leave the file.
    static constexpr const char* _snd_popup_quest_completed = "assets/sounds/ui_celebrate.ogg";
    static constexpr const char* _snd_popup_mine_completed = "assets/sounds/ui_celebrate.ogg";
    static constexpr const char* _snd_building_placed = "assets/sounds/ui_construction.ogg";
    static constexpr const char* _snd_consume_usable = "assets/sounds/ui_usable_eat.ogg";
    static constexpr const char* _snd_shop_buy = "assets/sounds/ui_buy.ogg";
    static constexpr const char* _snd_teleport_in = "assets/sounds/tele_in.ogg";
    static constexpr const char* _snd_teleport_out = "assets/sounds/tele_out.ogg";
    static constexpr const char* SND_MAP = "assets/sounds/ui_map.ogg";
    // Same file as _snd_tile_basic below.
    static constexpr const char* SND_DEBRIS = "assets/sounds/tile_basic.ogg";
    static constexpr const char* SND_BTN_2 = "assets/sounds/ui_button_2.ogg";
    static constexpr const char* SND_CELEBRATE = "assets/sounds/ui_celebrate.ogg";
    static constexpr const char* _snd_tile_basic = "assets/sounds/tile_basic.ogg";
    static constexpr const char* _snd_walk_solid = "assets/sounds/walk_solid.ogg";
    // Same path as SND_BTN_2; _snd_ui_tab after it likewise repeats _snd_tab.
    static constexpr const char* _snd_ui_button_2 = "assets/sounds/ui_button_2.ogg";
    static constexpr const char* _snd_ui_tab = "assets/sounds/ui_tab.ogg";
    static constexpr const char* _snd_ui_pop = "assets/sounds/ui_pop.ogg";
    static constexpr const char* _snd_museum_enter = "assets/sounds/museum_enter.ogg";
    static constexpr const char* _snd_museum_done = "assets/sounds/museum_done.ogg";
    static constexpr const char* _snd_kitchen_enter = "assets/sounds/kitchen_enter.ogg";
    static constexpr const char* _snd_caravan_enter = "assets/sounds/caravan_enter.ogg";
    static constexpr const char* _snd_metallurg_enter = "assets/sounds/workshop_enter.ogg";
    // The first of seven numbered claim sounds carries no number and the rest run from 2 to 7, so
    // a path built from an index needs its own case for 1.
    static constexpr const char* _snd_ui_claim = "assets/sounds/ui_claim.ogg";
    static constexpr const char* _snd_ui_claim2 = "assets/sounds/ui_claim_2.ogg";
    static constexpr const char* _snd_ui_claim3 = "assets/sounds/ui_claim_3.ogg";
    static constexpr const char* _snd_ui_claim4 = "assets/sounds/ui_claim_4.ogg";
    static constexpr const char* _snd_ui_claim5 = "assets/sounds/ui_claim_5.ogg";
    static constexpr const char* _snd_ui_claim6 = "assets/sounds/ui_claim_6.ogg";
    static constexpr const char* _snd_ui_claim7 = "assets/sounds/ui_claim_7.ogg";
    static constexpr const char* SND_ui_claimItem = "assets/sounds/ui_claimItem.ogg";
    // Same file as _snd_popup_level_up.
    static constexpr const char* SND_ui_level = "assets/sounds/ui_level.ogg";
    static constexpr const char* SND_caravan_done = "assets/sounds/caravan_done.ogg";
    static constexpr const char* SND_kitchen_done = "assets/sounds/kitchen_done.ogg";
    static constexpr const char* SND_workshop_done = "assets/sounds/workshop_done.ogg";
    static constexpr const char* SND_ui_buy_gems = "assets/sounds/ui_buy_gems.ogg";
    static constexpr const char* SND_ENTER_FLOOR = "assets/sounds/enter_location.ogg";
    static constexpr const char* SND_RIZAVID_PIECE = "assets/sounds/whoosh.ogg";
    static constexpr const char* SND_RIZAVID_COMPLETE = "assets/sounds/puzzle_done.ogg";
};
