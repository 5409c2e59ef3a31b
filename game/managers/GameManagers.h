#pragma once
#include "client/AbstractGameObject.h"
#include "game/managers/GameManagerInstance.h"
#include <vector>

class AppTrackingTransparencyPopupManager;
class BuilderEventManager;
class Core;
class CrossPromoManager;
class DailyRewardsManager;
class DailyTasksManager;
class DeleteAccountManager;
class DirectMessagesManager;
class CookingEventManager;
class CraftingEventManager;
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
class TeamsManager;
class TeamChestManager;
class TowerEventManager;
class TieredOffersManager;
class TileFinderManager;

/// Makes the managers that run one feature each, in a fixed order, and keeps them as long as the game. Features find
/// their neighbours through it.
///
/// A feature adds its manager in `init`, where it belongs in the order that stands there, with a getter here.
class GameManagers : public AbstractGameObject {
public:
    void init(Core* p_core);
    void update();                                         // twice a second while the game runs
    event::Signal0& onManagersInitialized() { return _onManagersInitialized; }

    MurroSkinManager* getMurroSkinManager() const { return _murroSkinManager; }
    SpecialWeeksManager* getSpecialWeeksManager() const { return _specialWeeksManager; }
    RizavidManager* getRizavidManager() const { return _rizavidManager; }
    RegionsManager* getRegionsManager() const { return _regionsManager; }
    ParticlesManager* getParticlesManager() const { return _particlesManager; }
    TileFinderManager* getTileFinderManager() const { return _tileFinderManager; }
    EventPassManager* getEventPassManager() const { return _eventPassManager; }
    StoryPassManager* getStoryPassManager() const { return _storyPassManager; }
    TeamChestManager* getTeamChestManager() const { return _teamChestManager; }
    TowerEventManager* getTowerEventManager() const { return _towerEventManager; }
    CookingEventManager* getCookingEventManager() const { return _cookingEventManager; }
    CraftingEventManager* getCraftingEventManager() const { return _craftingEventManager; }
    NewsPopupsManager* getNewsPopupsManager() const { return _newsPopupsManager; }
    DirectMessagesManager* getDirectMessagesManager() const { return _directMessagesManager; }
    InquiryQuestionsManager* getInquiryQuestionsManager() const { return _inquiryQuestionsManager; }
    DailyRewardsManager* getDailyRewardsManager() const { return _dailyRewardsManager; }
    DailyTasksManager* getDailyTasksManager() const { return _dailyTasksManager; }
    ProductionManager* getProductionManager() const { return _productionManager; }
    AppTrackingTransparencyPopupManager* getAppTrackingTransparencyPopupManager() const { return _appTrackingManager; }
    PushNotificationsManager* getPushNotificationsManager() const { return _pushNotificationsManager; }
    TeamsManager* getTeamsManager() const { return _teamsManager; }
    BuilderEventManager* getBuilderEventManager() const { return _builderEventManager; }
    DeleteAccountManager* getDeleteAccountManager() const { return _deleteAccountManager; }
    CrossPromoManager* getCrossPromoManager() const { return _crossPromoManager; }
    OfferWallManager* getOfferWallManager() const { return _offerWallManager; }
    OffersManager* getOffersManager() const { return _offersManager; }
    TieredOffersManager* getTieredOffersManager() const { return _tieredOffersManager; }
    PriceLevelManager* getPriceLevelManager() const { return _priceLevelManager; }
    FindThePairManager* getFindThePairManager() const { return _findThePairManager; }
    MysteryBoxManager* getMysteryBoxManager() const { return _mysteryBoxManager; }
    MiniGameManager* getMinigamesManager() const { return _minigamesManager; }
    PassiveEffectsManager* getPassiveEffectManager() const { return _passiveEffectsManager; }

protected:
    void dispose_protected() override;

private:
    template<class T> T* addManager() {
        Ref<T> manager = make<T>();
        _managers.push_back(manager);
        return manager;
    }
    WeakRef<Core> _core;
    std::vector<Ref<GameManagerInstance>> _managers;       // in the order of making
    event::Signal0 _onManagersInitialized;
    WeakRef<MurroSkinManager> _murroSkinManager;
    WeakRef<SpecialWeeksManager> _specialWeeksManager;
    WeakRef<RegionsManager> _regionsManager;
    WeakRef<RizavidManager> _rizavidManager;
    WeakRef<ParticlesManager> _particlesManager;
    WeakRef<TileFinderManager> _tileFinderManager;
    WeakRef<EventPassManager> _eventPassManager;
    WeakRef<StoryPassManager> _storyPassManager;
    WeakRef<PushNotificationsManager> _pushNotificationsManager;
    WeakRef<TeamsManager> _teamsManager;
    WeakRef<TeamChestManager> _teamChestManager;
    WeakRef<TowerEventManager> _towerEventManager;
    WeakRef<CookingEventManager> _cookingEventManager;
    WeakRef<CraftingEventManager> _craftingEventManager;
    WeakRef<NewsPopupsManager> _newsPopupsManager;
    WeakRef<DirectMessagesManager> _directMessagesManager;
    WeakRef<InquiryQuestionsManager> _inquiryQuestionsManager;
    WeakRef<DailyRewardsManager> _dailyRewardsManager;
    WeakRef<DailyTasksManager> _dailyTasksManager;
    WeakRef<ProductionManager> _productionManager;
    WeakRef<AppTrackingTransparencyPopupManager> _appTrackingManager;
    WeakRef<BuilderEventManager> _builderEventManager;
    WeakRef<DeleteAccountManager> _deleteAccountManager;
    WeakRef<FindThePairManager> _findThePairManager;
    WeakRef<MiniGameManager> _minigamesManager;
    WeakRef<CrossPromoManager> _crossPromoManager;
    WeakRef<OfferWallManager> _offerWallManager;
    WeakRef<MysteryBoxManager> _mysteryBoxManager;
    WeakRef<OffersManager> _offersManager;
    WeakRef<PassiveEffectsManager> _passiveEffectsManager;
    WeakRef<PriceLevelManager> _priceLevelManager;
    WeakRef<TieredOffersManager> _tieredOffersManager;
};
