#pragma once
#include "client/AbstractGameObject.h"
#include "game/managers/GameManagerInstance.h"
#include <vector>

class AppTrackingTransparencyPopupManager;
class BuilderEventManager;
class CookingEventManager;
class Core;
class CraftingEventManager;
class CrossPromoManager;
class DailyRewardsManager;
class DailyTasksManager;
class DeleteAccountManager;
class DirectMessagesManager;
class EventPassManager;
class FindThePairManager;
class InquiryQuestionsManager;
class MiniGameManager;
class MurroSkinManager;
class MysteryBoxManager;
class NewsPopupsManager;
class OfferWallManager;
class OffersManager;
class ParticlesManager;
class PassiveEffectsManager;
class PriceLevelManager;
class ProductionManager;
class PushNotificationsManager;
class RegionsManager;
class RizavidManager;
class SpecialWeeksManager;
class StoryPassManager;
class TeamChestManager;
class TeamsManager;
class TieredOffersManager;
class TileFinderManager;
class TowerEventManager;

/// Makes the managers that run one feature each, in a fixed order, and keeps them as long as the game. Features find
/// their neighbours through it. First each reads what is its own; when all stand they begin, and may ask each other.
///
/// A new one is named in one place: in `init`, where it belongs in the order that stands there.
class GameManagers : public AbstractGameObject {
public:
    void init(Core* p_core);
    void update(); // twice a second while the game runs
    event::Signal0& onManagersInitialized() { return _onManagersInitialized; }

    /// `managers->get<TeamsManager>()`, of which only the name must be known; null until it is made.
    template<class T> T* get() const { return static_cast<T*>(find(&mark<T>)); }

    MurroSkinManager* getMurroSkinManager() const { return get<MurroSkinManager>(); }
    SpecialWeeksManager* getSpecialWeeksManager() const { return get<SpecialWeeksManager>(); }
    RizavidManager* getRizavidManager() const { return get<RizavidManager>(); }
    RegionsManager* getRegionsManager() const { return get<RegionsManager>(); }
    ParticlesManager* getParticlesManager() const { return get<ParticlesManager>(); }
    TileFinderManager* getTileFinderManager() const { return get<TileFinderManager>(); }
    EventPassManager* getEventPassManager() const { return get<EventPassManager>(); }
    StoryPassManager* getStoryPassManager() const { return get<StoryPassManager>(); }
    TeamChestManager* getTeamChestManager() const { return get<TeamChestManager>(); }
    TowerEventManager* getTowerEventManager() const { return get<TowerEventManager>(); }
    CookingEventManager* getCookingEventManager() const { return get<CookingEventManager>(); }
    CraftingEventManager* getCraftingEventManager() const { return get<CraftingEventManager>(); }
    NewsPopupsManager* getNewsPopupsManager() const { return get<NewsPopupsManager>(); }
    DirectMessagesManager* getDirectMessagesManager() const { return get<DirectMessagesManager>(); }
    InquiryQuestionsManager* getInquiryQuestionsManager() const { return get<InquiryQuestionsManager>(); }
    DailyRewardsManager* getDailyRewardsManager() const { return get<DailyRewardsManager>(); }
    DailyTasksManager* getDailyTasksManager() const { return get<DailyTasksManager>(); }
    ProductionManager* getProductionManager() const { return get<ProductionManager>(); }
    AppTrackingTransparencyPopupManager* getAppTrackingTransparencyPopupManager() const {
        return get<AppTrackingTransparencyPopupManager>();
    }
    PushNotificationsManager* getPushNotificationsManager() const { return get<PushNotificationsManager>(); }
    TeamsManager* getTeamsManager() const { return get<TeamsManager>(); }
    BuilderEventManager* getBuilderEventManager() const { return get<BuilderEventManager>(); }
    DeleteAccountManager* getDeleteAccountManager() const { return get<DeleteAccountManager>(); }
    CrossPromoManager* getCrossPromoManager() const { return get<CrossPromoManager>(); }
    OfferWallManager* getOfferWallManager() const { return get<OfferWallManager>(); }
    OffersManager* getOffersManager() const { return get<OffersManager>(); }
    TieredOffersManager* getTieredOffersManager() const { return get<TieredOffersManager>(); }
    PriceLevelManager* getPriceLevelManager() const { return get<PriceLevelManager>(); }
    FindThePairManager* getFindThePairManager() const { return get<FindThePairManager>(); }
    MysteryBoxManager* getMysteryBoxManager() const { return get<MysteryBoxManager>(); }
    MiniGameManager* getMinigamesManager() const { return get<MiniGameManager>(); }
    PassiveEffectsManager* getPassiveEffectManager() const { return get<PassiveEffectsManager>(); }

protected:
    void dispose_protected() override;

private:
    template<class T> T* addManager() {
        Ref<T> manager = make<T>();
        _managers.push_back({&mark<T>, manager.get(), manager});
        join(manager);
        return manager;
    }

    template<class T> static inline char mark = 0; // its place tells the classes apart
    struct Entry {
        const void* mark;
        void* address; // as its own class: the base may lie elsewhere in it
        Ref<GameManagerInstance> manager;
    };
    void* find(const void* mark) const {
        for (const Entry& entry : _managers)
            if (entry.mark == mark) return entry.manager->isDisposed() ? nullptr : entry.address;
        return nullptr;
    }
    void join(GameManagerInstance* manager);
    WeakRef<Core> _core;
    std::vector<Entry> _managers; // in the order of making
    event::Signal0 _onManagersInitialized;
};
