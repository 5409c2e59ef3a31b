#pragma once
#include "engine/GCallback.h"
#include "game/managers/GameManagerInstance.h"
#include "game/player/unlocks/SpecialWeeks.h"
#include <optional>
#include <string>
#include <vector>

class SpecialWeeksLoaderCSV;

/// One special week of this player. What its `info` and `coefficient` mean depends on its type.
class SpecialWeeksInstance {
public:
    int id = 0;
    std::string type, info;
    int time_start = 0, time_finish = 0; // first and last second, of the server's clock
    int priority = 0;
    double coefficient = 0;

    const std::vector<int>& getInfoArr() const; // the info as numbers; -1 where it isn't one
    // A gem sale lists packs; which of them are cheaper depends on what the player's country pays
    std::vector<int> getInfoByPriceCategory(int p_priceCategory) const;
    bool HasSaleOnGemPack(int p_packId, int p_priceCategory) const;

private:
    mutable std::optional<std::vector<int>> info_arr;
};

/// Special weeks: times in which production doubles, gems are on sale, a merchant stands in the camp. Each feature asks
/// whether its week runs, and reads from it what it needs; what it multiplies by is told by `SpecialWeeks`. A pointer to
/// a week is good for the frame.
class SpecialWeeksManager : public GameManagerInstance, public SpecialWeeks {
public:
    static constexpr const char *SPECIAL_WEEK_DISCOUNT_SO = "discount_so", *SPECIAL_WEEK_REFRESH_DROP = "refresh_drop",
                                *SPECIAL_WEEK_DOUBLE_USABLE_SO = "double_usable_so",
                                *SPECIAL_WEEK_PROD_TIME = "prod_time", *SPECIAL_WEEK_PRODUCTION = "production",
                                *SPECIAL_WEEK_FREE_PREMIUM_EVENT = "free_premium_event",
                                *SPECIAL_WEEK_POSTCARDS = "postcards",
                                *SPECIAL_WEEK_DEBRIS_DISCOUNT = "debris_discount",
                                *SPECIAL_WEEK_MYSTERY_BOX = "mystery_box",
                                *SPECIAL_WEEK_CAMP_PARTICLE_EFFECT = "camp_particle_effect",
                                *SPECIAL_WEEK_CAMP_SNOW_SKIN = "camp_snow_skin",
                                *SPECIAL_WEEK_MATERIAL_SELLER = "material_seller", *SPECIAL_WEEK_GEM_SALE = "gem_sale",
                                *SPECIAL_WEEK_FIND_THE_PAIR = "find_the_pair", *SPECIAL_WEEK_TEAMS_CHEST = "team_chest",
                                *SPECIAL_WEEK_OFFERWALL_PROMOTION = "offerwall_promotion";

    void init(SpecialWeeksLoaderCSV& table);
    void begin() override { onWeeksChanged.dispatch(); }
    void update() override; // some begin or end while he plays
    GCallback0 onWeeksChanged; // read yours: also once when all managers stand

    // The running week of a type; null: none
    const SpecialWeeksInstance* getSpecialWeekInstance(const std::string& p_type) const;
    const SpecialWeeksInstance* getSpecialWeekMaterialSeller() const {
        return getSpecialWeekInstance(SPECIAL_WEEK_MATERIAL_SELLER);
    }
    const SpecialWeeksInstance* getFreePremiumEvent() const {
        return getSpecialWeekInstance(SPECIAL_WEEK_FREE_PREMIUM_EVENT);
    }
    const SpecialWeeksInstance* getSpecialWeekGemSale() const { return getSpecialWeekInstance(SPECIAL_WEEK_GEM_SALE); }
    const SpecialWeeksInstance* getSpecialWeekFindThePair() const {
        return getSpecialWeekInstance(SPECIAL_WEEK_FIND_THE_PAIR);
    }
    const SpecialWeeksInstance* getSpecialWeekTeamChest() const {
        return getSpecialWeekInstance(SPECIAL_WEEK_TEAMS_CHEST);
    }
    const SpecialWeeksInstance* getSpecialWeekOfferWallPromotion() const {
        return getSpecialWeekInstance(SPECIAL_WEEK_OFFERWALL_PROMOTION);
    }
    std::vector<const SpecialWeeksInstance*> getMysteryBox() const; // all of them

    // Does it run?
    bool isActive(int p_id) const; // the week of that id
    bool isSpecialWeekProdTime() const { return getSpecialWeekInstance(SPECIAL_WEEK_PROD_TIME); }
    bool isSpecialWeekProduction() const { return getSpecialWeekInstance(SPECIAL_WEEK_PRODUCTION); }
    bool isSpecialWeekDoubleDrop() const { return getSpecialWeekInstance(SPECIAL_WEEK_REFRESH_DROP); }
    bool isSpecialWeekDebrisDiscount(bool p_has_debris) const {
        return p_has_debris && getSpecialWeekInstance(SPECIAL_WEEK_DEBRIS_DISCOUNT);
    }
    bool isSpecialWeekCampSnow() const { return getSpecialWeekInstance(SPECIAL_WEEK_CAMP_SNOW_SKIN); }
    bool isSpecialWeekMaterialSeller() const { return getSpecialWeekMaterialSeller(); }
    bool isSpecialWeekFindThePair() const { return getSpecialWeekFindThePair(); }
    bool isSpecialWeekOfferWallPromotion() const { return getSpecialWeekOfferWallPromotion(); }
    bool isSpecialWeekMysteryBox() const { return getSpecialWeekInstance(SPECIAL_WEEK_MYSTERY_BOX); }
    bool isSpecialWeekDoubleUsableSo(int p_offer_id) const; // with that offer of the shop
    bool isSpecialWeekOfferDiscountSo(int p_offer_id) const;

    // What it says
    int getMaterialSeller() const; // the person who buys materials this week; 0: nobody
    std::string getCampParticleEffect() const; // "": none
    int getPostcardId() const; // 0: none
    int getPostcardsFinishTime() const;
    int getDoubleDropFinishTime() const;

    std::vector<Week> getWeeks(const std::string& type) const override; // running, then past

    // Running or past, at that time
    const SpecialWeeksInstance* getSpecialWeekInstanceAtTime(const std::string& p_type, double p_time) const;
    bool isSpecialWeekProductionAtTime(double p_time) const {
        return getSpecialWeekInstanceAtTime(SPECIAL_WEEK_PRODUCTION, p_time);
    }
    bool isSpecialWeekProdTimeAtTime(double p_time) const {
        return getSpecialWeekInstanceAtTime(SPECIAL_WEEK_PROD_TIME, p_time);
    }

protected:
    void dispose_protected() override;

private:
    bool lists(const char* type, int id) const;
    std::vector<SpecialWeeksInstance> _comingInstances, _instances, _pastInstances;
};
