/*
 * Offers typed getters over a single row of the mobile configuration table. dataLoaded() chooses
 * that row and keeps its id, so the getters take no id. Numbers and switches go through integer()
 * or number(), which answer 0 while no row is chosen. A switch is on only when its column holds
 * exactly 1. The offer wall switches also depend on a static flag that all instances share.
 */
#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Switches and numbers of the game for one kind of device: the row that fits this build.
class ConfigMobilesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // Set by A/B tests
    static inline bool OFERWALL_ENABLED = true, OFERWALL_TAPJOY_ENABLED = false;

    /// The client version that is required: "1.6.2". "" when the table has no row for this build.
    std::string getMobileVersion() {
        // Checked here by hand, since the helpers at the end cover only numbers, and NONE must not
        // be looked up as a row.
        return _config_id == NONE ? "" : getValueString(_config_id, _index_mobile_version);
    }
    // These getters hand out the plain integer and leave its meaning to the caller. A 0 may stand
    // in the table or come from a missing row.
    int getSound() { return integer(_index_sounds); }
    int getMusic() { return integer(_index_music); }
    int getInappUpdate() { return integer(_index_inapp_update); }
    int getInappRating() { return integer(_index_inapp_rating); }
    int getInappRatingQuest() { return integer(_index_inapp_rating_quest); }
    int getGameCenter() { return integer(_index_game_center); }
    int getVideoReward() { return integer(_index_video_reward); }
    int getMysteryBox() { return integer(_index_mystery_box); }
    int getConnectPopup() { return integer(_index_connect_popup); }
    int getUseNewStaminaRegen() { return integer(_index_use_new_stamina_regen); }
    int getUseNewDrag() { return integer(_index_use_new_drag); }
    int getVideoRewardAutoSuccess() { return integer(_index_video_reward_auto_success); }
    int getDefaultMurroSkin() { return integer(_index_default_murro_skin); }
    int getInterstitialCooldown() { return integer(_index_interstitial_cooldown); }
    int getInterstitialCooldownAfterVideo() { return integer(_index_interstitial_cooldown_after_video); }

    // Switches; off without a row
    bool isVideoRewardUnavailabilitySuccess() { return integer(_index_video_reward_unavailability_success) == 1; }
    // A column that holds 2 reads as off, just like one that holds 0.
    bool getMurroSkinsEnabled() { return integer(_index_murro_skins) == 1; }
    bool useMemoryCleaning() { return integer(_index_use_memory_cleaning) == 1; }
    bool isEventScreenEnabled() { return integer(_index_event_screen) == 1; }
    bool isQuestFinderEnabled() { return integer(_index_quest_finder) == 1; }
    bool isLuckyCardsReworkEnabled() { return integer(_index_lucky_cards_rework) == 1; }
    bool isAccountDeletionAllowed() { return integer(_index_account_deletion) == 1; }
    bool isPP2Supported() { return integer(_index_pps2_support) == 1; }
    // Needs the static flag and the row's column together. With the flag off, the column is not
    // even read.
    bool isOfferWallEnabled() { return OFERWALL_ENABLED && integer(_index_offer_wall) == 1; }
    // Builds on the general switch, so turning the offer wall off turns this one off as well.
    bool isRevuOfferWallEnabled() { return isOfferWallEnabled() && integer(_index_revu_offerwall) == 1; }
    // The exception among the switches: without a row it is on. A build that has no row therefore
    // makes dataLoaded() return early and write no denial to storage.
    bool isLowMemoryHandlingAllowed() { return _config_id == NONE || integer(_index_low_memory_handling) == 1; }

    // Without a row both zooms are 0, which a caller has to expect.
    double getMobileDefaultZoom() { return number(_index_mobile_default_zoom); }
    double getTabletDefaultZoom() { return number(_index_tablet_default_zoom); }

protected:
    // Sets _config_id. Until it has run, the getters answer as if the table had no row for this
    // build.
    void dataLoaded() override;

private:
    // These two columns serve only to choose the row.
    Column _index_environment{this, "environment"};
    Column _index_platform{this, "platform"};
    Column _index_mobile_version{this, "mobile_version"};
    Column _index_sounds{this, "sounds"};
    Column _index_music{this, "music"};
    Column _index_inapp_update{this, "inapp_update"};
    Column _index_inapp_rating{this, "inapp_rating"};
    Column _index_inapp_rating_quest{this, "inapp_rating_quest"};
    Column _index_game_center{this, "game_center"};
    Column _index_video_reward{this, "video_reward"};
    Column _index_mystery_box{this, "mystery_box"};
    Column _index_connect_popup{this, "connect_popup"};
    Column _index_use_new_stamina_regen{this, "use_new_stamina_regen"};
    Column _index_use_new_drag{this, "use_new_drag"};
    Column _index_video_reward_auto_success{this, "video_reward_auto_success"};
    Column _index_default_murro_skin{this, "default_murro_skin"};
    Column _index_interstitial_cooldown{this, "interstitial_cooldown"};
    Column _index_interstitial_cooldown_after_video{this, "interstitial_cooldown_after_video"};
    Column _index_video_reward_unavailability_success{this, "video_reward_unavailability_success"};
    Column _index_murro_skins{this, "murro_skins"};
    Column _index_use_memory_cleaning{this, "use_memory_cleaning"};
    Column _index_event_screen{this, "event_screen"};
    Column _index_quest_finder{this, "quest_finder"};
    Column _index_lucky_cards_rework{this, "lucky_cards_rework"};
    Column _index_account_deletion{this, "account_deletion"};
    Column _index_pps2_support{this, "pps2_support"};
    Column _index_offer_wall{this, "offer_wall"};
    Column _index_revu_offerwall{this, "revu_offerwall"};
    Column _index_low_memory_handling{this, "low_memory_handling"};
    Column _index_mobile_default_zoom{this, "mobile_default_zoom"};
    Column _index_tablet_default_zoom{this, "tablet_default_zoom"};

    // Marks that no row is chosen. It has to differ from every real row id, or the checks against
    // it would hide a real row.
    static constexpr int NONE = -1;
    // Turns a missing row into 0, as number() does for fractions. A new numeric getter should go
    // through one of the two, so that NONE does not reach the table lookup.
    int integer(int column) { return _config_id == NONE ? 0 : getValueInt(_config_id, column); }
    double number(int column) { return _config_id == NONE ? 0 : getValueNumber(_config_id, column); }
    // Written in dataLoaded() and read again on each getter call.
    int _config_id = NONE;
};
