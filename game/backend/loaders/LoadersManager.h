#pragma once
#include "client/AbstractGameObject.h"
#include "client/signals/BaseSignal.h"
#include "engine/GCallback.h"
#include "game/backend/loaders/IBaseLoader.h"
#include <string>
#include <vector>

class FloorsManager;
class GTweenStep;
class ILocalizationsLoader;
class IObjectLoader;
class ZIPLoader;
class AchievementsLoaderCSV;
class AddonsLoaderCSV;
class ArtifactsLoaderCSV;
class AtlasLoaderCSV;
class BackgroundsLoaderCSV;
class BuildingsLoaderCSV;
class CampsLoaderCSV;
class ChildsLoaderCSV;
class ChinaConstraintsLoaderCSV;
class CitiesLoaderCSV;
class CityDecorationLoaderCSV;
class CitySlotsLoaderCSV;
class ConfigMobilesLoaderCSV;
class ConfigsLoaderCSV;
class CookingEventLoaderCSV;
class CraftingEventLoaderCSV;
class CrossPromoLoaderCSV;
class DailyRewardsLoaderCSV;
class DailyTasksLoaderCSV;
class DialogueLoaderCSV;
class DirectMessagesLoaderCSV;
class DraggablesLoaderCSV;
class EnergyLoaderCSV;
class EventMaterialTotalsLoaderCSV;
class EventPassLevelRewardsLoaderCSV;
class EventPassLevelsLoaderCSV;
class EventPassLoaderCSV;
class EventPassPricesLoaderCSV;
class ExtrasLoaderCSV;
class GMysteryBoxesLoaderCSV;
class GPacksLoaderCSV;
class GamePassEventLoaderCSV;
class GamePassLoaderCSV;
class GlobalContractsLoaderCSV;
class IdfaPopupLoaderCSV;
class InfoContentLoaderCSV;
class InquiryQuestionsLoaderCSV;
class LeaderBoardsLoaderCSV;
class LevelupsLoaderCSV;
class LinesLoaderCSV;
class LocationReplacesLoaderCSV;
class LocationsLoaderCSV;
class MailLoaderCSV;
class MapFiltersLoaderCSV;
class MaterialsLoaderCSV;
class MiniGamesLoaderCSV;
class MurroSkinsLoaderCSV;
class MysteryBoxLoaderCSV;
class NewsPopupForcedLoaderCSV;
class NewsPopupsLoaderCSV;
class NpcLoaderCSV;
class OfferWallNpcLoaderCSV;
class OfferWallPromotionLoaderCSV;
class OffersLoaderCSV;
class PacksLoaderCSV;
class PassiveExtensionsLoaderCSV;
class PlayboardLoaderCSV;
class PopupHintContentLoaderCSV;
class PopupLoaderCSV;
class ProductionSlotsLoaderCSV;
class ProductionsLoaderCSV;
class ProductsLoaderCSV;
class PushNotificationsLoaderCSV;
class QuestsLoaderCSV;
class RandomRewardLoaderCSV;
class RegionsLoaderCSV;
class RizavidLoaderCSV;
class SalesLoaderCSV;
class SpecialWeeksLoaderCSV;
class StoriesLoaderCSV;
class TabletsLoaderCSV;
class TeamChestsLoaderCSV;
class TeamLogosLoaderCSV;
class TeamRequestHelpsLoaderCSV;
class TeamRequestsLoaderCSV;
class TieredOffersLoaderCSV;
class TilesLoaderCSV;
class TokenMechanicsLoaderCSV;
class TokensLoaderCSV;
class TowersLoaderCSV;
class TreasuresLoaderCSV;
class TutorialEventsLoaderCSV;
class TutorialsLoaderCSV;
class UsablesLoaderCSV;
class VideoAdsLoaderCSV;

// Features ask for tables by what they can do
using IAchievementsLoader = AchievementsLoaderCSV;
using IAddonsLoader = AddonsLoaderCSV;
using IArtifactsLoader = ArtifactsLoaderCSV;
using IAtlasLoader = AtlasLoaderCSV;
using IBackgroundsLoader = BackgroundsLoaderCSV;
using IBuildingsLoader = BuildingsLoaderCSV;
using ICampsLoader = CampsLoaderCSV;
using IChildsLoader = ChildsLoaderCSV;
using IChinaConstraintsLoader = ChinaConstraintsLoaderCSV;
using ICitiesLoader = CitiesLoaderCSV;
using ICityDecorationLoader = CityDecorationLoaderCSV;
using ICitySlotsLoader = CitySlotsLoaderCSV;
using IConfigMobilesLoader = ConfigMobilesLoaderCSV;
using IConfigsLoader = ConfigsLoaderCSV;
using ICookingEventLoader = CookingEventLoaderCSV;
using ICraftingEventLoader = CraftingEventLoaderCSV;
using ICrossPromoLoader = CrossPromoLoaderCSV;
using IDailyRewardsLoader = DailyRewardsLoaderCSV;
using IDailyTasksLoader = DailyTasksLoaderCSV;
using IDialogueLoader = DialogueLoaderCSV;
using IDirectMessagesLoader = DirectMessagesLoaderCSV;
using IDraggablesLoader = DraggablesLoaderCSV;
using IEnergyLoader = EnergyLoaderCSV;
using IEventMaterialTotalsLoader = EventMaterialTotalsLoaderCSV;
using IEventPassLevelRewardsLoader = EventPassLevelRewardsLoaderCSV;
using IEventPassLevelsLoader = EventPassLevelsLoaderCSV;
using IEventPassLoader = EventPassLoaderCSV;
using IEventPassPricesLoader = EventPassPricesLoaderCSV;
using IExtrasLoader = ExtrasLoaderCSV;
using IGMysteryBoxesLoader = GMysteryBoxesLoaderCSV;
using IGPacksLoader = GPacksLoaderCSV;
using IGlobalContractsLoader = GlobalContractsLoaderCSV;
using IIdfaPopupLoader = IdfaPopupLoaderCSV;
using IInfoContentLoader = InfoContentLoaderCSV;
using IInquiryQuestionsLoader = InquiryQuestionsLoaderCSV;
using ILeaderBoardsLoader = LeaderBoardsLoaderCSV;
using ILevelupsLoader = LevelupsLoaderCSV;
using ILinesLoader = LinesLoaderCSV;
using ILocationReplacesLoader = LocationReplacesLoaderCSV;
using ILocationsLoader = LocationsLoaderCSV;
using IMailLoader = MailLoaderCSV;
using IMapFiltersLoader = MapFiltersLoaderCSV;
using IMaterialsLoader = MaterialsLoaderCSV;
using IMinigamesLoader = MiniGamesLoaderCSV;
using IMurroSkinsLoader = MurroSkinsLoaderCSV;
using IMysteryBoxLoader = MysteryBoxLoaderCSV;
using INewsPopupForcedLoader = NewsPopupForcedLoaderCSV;
using INewsPopupsLoader = NewsPopupsLoaderCSV;
using INpcsLoader = NpcLoaderCSV;
using IOfferWallNpcLoader = OfferWallNpcLoaderCSV;
using IOfferWallPromotionLoader = OfferWallPromotionLoaderCSV;
using IOffersLoader = OffersLoaderCSV;
using IPacksLoader = PacksLoaderCSV;
using IPassiveExtensionsLoader = PassiveExtensionsLoaderCSV;
using IPlayboardLoader = PlayboardLoaderCSV;
using IPopupHintContentLoader = PopupHintContentLoaderCSV;
using IPopupLoader = PopupLoaderCSV;
using IProductionSlotsLoader = ProductionSlotsLoaderCSV;
using IProductionsLoader = ProductionsLoaderCSV;
using IProductsLoader = ProductsLoaderCSV;
using IPushNotificationsLoader = PushNotificationsLoaderCSV;
using IQuestsLoader = QuestsLoaderCSV;
using IRandomRewardLoader = RandomRewardLoaderCSV;
using IRegionsLoader = RegionsLoaderCSV;
using IRizavidLoader = RizavidLoaderCSV;
using ISalesLoader = SalesLoaderCSV;
using ISpecialWeeksLoader = SpecialWeeksLoaderCSV;
using IStoriesLoader = StoriesLoaderCSV;
using ITabletsLoader = TabletsLoaderCSV;
using ITeamChestsLoader = TeamChestsLoaderCSV;
using ITeamLogosLoader = TeamLogosLoaderCSV;
using ITeamRequestHelpsLoader = TeamRequestHelpsLoaderCSV;
using ITeamRequestsLoader = TeamRequestsLoaderCSV;
using ITieredOffersLoader = TieredOffersLoaderCSV;
using ITilesLoader = TilesLoaderCSV;
using ITokenMechanicsLoader = TokenMechanicsLoaderCSV;
using ITokensLoader = TokensLoaderCSV;
using ITowersLoader = TowersLoaderCSV;
using ITreasuresLoader = TreasuresLoaderCSV;
using IUsablesLoader = UsablesLoaderCSV;
using IVideoAdsLoader = VideoAdsLoaderCSV;

/// The static data of the game: fetches all tables, one after the other, reads them, and hands each to those who ask.
/// A table whose loader is not part of this build is fetched all the same; its getter gives null.
class LoadersManager : public AbstractGameObject {
public:
    static inline const std::string CSV_ROOT = "quarn/", CSV_EXTENSION = ".quarn";
    static inline const std::string EXP_ASSET_ID = "loot_exp_webgl", ENERGY_ASSET_ID = "loot_energy_new";

    void init(int disableStrict);
    /// Calls back once every table has been read.
    void load(const Callback<>& callback);
    void stopLoading();                            // for good
    /// All files with the first line that each must have, before they are loaded.
    std::vector<std::pair<std::string, std::string>> describeFiles() const;
    int getLoadersLoadedCnt() const { return int(_loaders.size()); }
    GCallback0& onAllLoadersLoaded() { return _onAllLoadersLoaded; }    // fetched, not yet read
    GCallback1<IBaseLoader*>& onLoaderLoaded() { return _onLoaderLoaded; }
    Signal0 onZipLoaded;                           // the archive is here, or is not needed

    FloorsManager* getFloorsManager();             // the plans of the mines; made on first use

    /// The loader of the texts, in a list of one.
    std::vector<ILocalizationsLoader*> getLocalizationLoaders();

    // Things that can be owned or given, by id and kind (ItemType)
    std::string getObjectNameLoc(int id, const std::string& type, const std::string& msg = "");
    std::string getObjectNameLoc2(int id, const std::string& type); // of the whole kind, where it has one
    std::string getObjectMobileAsset(int id, const std::string& type, const std::string& msg = "", int amount = 0);
    std::string getObjectMobileAssetSmall(int id, const std::string& type);
    std::string getObjectValue(int id, const std::string& type);
    std::string getObjectStringAmount(int id, const std::string& type, int amount);
    int getObjectBadgeMark(int id, const std::string& type, const std::string& msg = "");
    IObjectLoader* getObjectLoader(const std::string& type) const; // null for kinds without a table

    // One table each, in the order in which they are fetched; null before init
    TutorialsLoaderCSV* getTutorialsLoader() const { return get<TutorialsLoaderCSV>(0); }
    TutorialEventsLoaderCSV* getTutorialEventsLoader() const { return get<TutorialEventsLoaderCSV>(1); }
    NpcLoaderCSV* getNpcLoader() const { return get<NpcLoaderCSV>(2); }
    AddonsLoaderCSV* getAddonsLoader() const { return get<AddonsLoaderCSV>(3); }
    QuestsLoaderCSV* getQuestsLoader() const { return get<QuestsLoaderCSV>(4); }
    TokensLoaderCSV* getTokensLoader() const { return get<TokensLoaderCSV>(5); }
    TilesLoaderCSV* getTilesLoader() const { return get<TilesLoaderCSV>(6); }
    SalesLoaderCSV* getSalesLoader() const { return get<SalesLoaderCSV>(7); }
    PacksLoaderCSV* getPacksLoader() const { return get<PacksLoaderCSV>(8); }
    GPacksLoaderCSV* getGPacksLoader() const { return get<GPacksLoaderCSV>(9); }
    OffersLoaderCSV* getOffersLoader() const { return get<OffersLoaderCSV>(10); }
    UsablesLoaderCSV* getUsablesLoader() const { return get<UsablesLoaderCSV>(11); }
    DraggablesLoaderCSV* getDraggablesLoader() const { return get<DraggablesLoaderCSV>(12); }
    ArtifactsLoaderCSV* getArtifactLoader() const { return get<ArtifactsLoaderCSV>(13); }
    BuildingsLoaderCSV* getBuildingsLoader() const { return get<BuildingsLoaderCSV>(14); }
    ConfigsLoaderCSV* getConfigsLoader() const { return get<ConfigsLoaderCSV>(15); }
    TreasuresLoaderCSV* getCollectionsLoader() const { return get<TreasuresLoaderCSV>(16); }
    AchievementsLoaderCSV* getAchievementsLoader() const { return get<AchievementsLoaderCSV>(17); }
    BackgroundsLoaderCSV* getBackgroundsLoader() const { return get<BackgroundsLoaderCSV>(18); }
    CityDecorationLoaderCSV* getCityDecorationLoader() const { return get<CityDecorationLoaderCSV>(19); }
    CitiesLoaderCSV* getCitiesLoader() const { return get<CitiesLoaderCSV>(20); }
    AtlasLoaderCSV* getAtlasLoader() const { return get<AtlasLoaderCSV>(21); }
    ExtrasLoaderCSV* getExtrasLoader() const { return get<ExtrasLoaderCSV>(22); }
    CraftingEventLoaderCSV* getCraftingEventLoader() const { return get<CraftingEventLoaderCSV>(23); }
    CookingEventLoaderCSV* getCookingEventLoader() const { return get<CookingEventLoaderCSV>(24); }
    EventPassLoaderCSV* getEventPassLoader() const { return get<EventPassLoaderCSV>(25); }
    EventPassPricesLoaderCSV* getEventPassPricesLoader() const { return get<EventPassPricesLoaderCSV>(26); }
    EventPassLevelsLoaderCSV* getEventPassLevelsLoader() const { return get<EventPassLevelsLoaderCSV>(27); }
    EventPassLevelRewardsLoaderCSV* getEventPassLevelRewardsLoader() const {
        return get<EventPassLevelRewardsLoaderCSV>(28);
    }
    TeamLogosLoaderCSV* getTeamLogosLoader() const { return get<TeamLogosLoaderCSV>(29); }
    TeamRequestsLoaderCSV* getTeamRequestsLoader() const { return get<TeamRequestsLoaderCSV>(30); }
    TeamRequestHelpsLoaderCSV* getTeamRequestHelpsLoader() const { return get<TeamRequestHelpsLoaderCSV>(31); }
    MaterialsLoaderCSV* getMaterialsLoader() const { return get<MaterialsLoaderCSV>(32); }
    RizavidLoaderCSV* getRizavidLoader() const { return get<RizavidLoaderCSV>(33); }
    TabletsLoaderCSV* getTabletsLoader() const { return get<TabletsLoaderCSV>(34); }
    CampsLoaderCSV* getCampLoader() const { return get<CampsLoaderCSV>(35); }
    ChildsLoaderCSV* getChildsLoader() const { return get<ChildsLoaderCSV>(36); }
    CitySlotsLoaderCSV* getCitySlotsLoader() const { return get<CitySlotsLoaderCSV>(37); }
    LevelupsLoaderCSV* getLevelupsLoader() const { return get<LevelupsLoaderCSV>(38); }
    StoriesLoaderCSV* getStoriesLoader() const { return get<StoriesLoaderCSV>(39); }
    ProductionsLoaderCSV* getProductionLoader() const { return get<ProductionsLoaderCSV>(40); }
    ProductsLoaderCSV* getProductsLoader() const { return get<ProductsLoaderCSV>(41); }
    ProductionSlotsLoaderCSV* getProductionSlotLoader() const { return get<ProductionSlotsLoaderCSV>(42); }
    LinesLoaderCSV* getLinesLoader() const { return get<LinesLoaderCSV>(43); }
    ConfigMobilesLoaderCSV* getConfigMobileLoader() const { return get<ConfigMobilesLoaderCSV>(44); }
    SpecialWeeksLoaderCSV* getSpecialWeeksLoader() const { return get<SpecialWeeksLoaderCSV>(45); }
    DailyRewardsLoaderCSV* getDailyRewardsLoader() const { return get<DailyRewardsLoaderCSV>(46); }
    MysteryBoxLoaderCSV* getMysteryBoxLoader() const { return get<MysteryBoxLoaderCSV>(47); }
    RandomRewardLoaderCSV* getRandomRewardLoader() const { return get<RandomRewardLoaderCSV>(48); }
    MapFiltersLoaderCSV* getMapFiltersLoader() const { return get<MapFiltersLoaderCSV>(49); }
    RegionsLoaderCSV* getRegionsLoader() const { return get<RegionsLoaderCSV>(50); }
    PopupLoaderCSV* getPopupLoader() const { return get<PopupLoaderCSV>(51); }
    InfoContentLoaderCSV* getInfoContentLoader() const { return get<InfoContentLoaderCSV>(52); }
    PopupHintContentLoaderCSV* getPopupHintContentLoader() const { return get<PopupHintContentLoaderCSV>(53); }
    DialogueLoaderCSV* getDialogueLoader() const { return get<DialogueLoaderCSV>(54); }
    DirectMessagesLoaderCSV* getDirectMessagesLoader() const { return get<DirectMessagesLoaderCSV>(55); }
    NewsPopupsLoaderCSV* getNewsPopupsLoader() const { return get<NewsPopupsLoaderCSV>(56); }
    TeamChestsLoaderCSV* getTeamChestsLoader() const { return get<TeamChestsLoaderCSV>(57); }
    DailyTasksLoaderCSV* getDailyTasksLoader() const { return get<DailyTasksLoaderCSV>(58); }
    NewsPopupForcedLoaderCSV* getNewsPopupForcedLoader() const { return get<NewsPopupForcedLoaderCSV>(59); }
    MailLoaderCSV* getMailLoader() const { return get<MailLoaderCSV>(60); }
    PushNotificationsLoaderCSV* getPushNotificationsLoader() const { return get<PushNotificationsLoaderCSV>(61); }
    LocationsLoaderCSV* getLocationLoader() const { return get<LocationsLoaderCSV>(62); }
    InquiryQuestionsLoaderCSV* getInquiryQuestionLoader() const { return get<InquiryQuestionsLoaderCSV>(63); }
    CrossPromoLoaderCSV* getCrossPromoLoader() const { return get<CrossPromoLoaderCSV>(64); }
    GlobalContractsLoaderCSV* getGlobalContractsLoader() const { return get<GlobalContractsLoaderCSV>(65); }
    TieredOffersLoaderCSV* getTieredOffersLoader() const { return get<TieredOffersLoaderCSV>(66); }
    VideoAdsLoaderCSV* getVideoRewardsLoader() const { return get<VideoAdsLoaderCSV>(67); }
    TokenMechanicsLoaderCSV* getTokenMechanisLoader() const { return get<TokenMechanicsLoaderCSV>(68); }
    PassiveExtensionsLoaderCSV* getPassiveExtensionsLoader() const { return get<PassiveExtensionsLoaderCSV>(69); }
    LocationReplacesLoaderCSV* getLocationReplacesLoader() const { return get<LocationReplacesLoaderCSV>(70); }
    MurroSkinsLoaderCSV* getMurroSkinsLoader() const { return get<MurroSkinsLoaderCSV>(71); }
    PlayboardLoaderCSV* getPlayboardLoader() const { return get<PlayboardLoaderCSV>(72); }
    GMysteryBoxesLoaderCSV* getGMysteryBoxesLoader() const { return get<GMysteryBoxesLoaderCSV>(73); }
    IdfaPopupLoaderCSV* getIdfaPopupLoader() const { return get<IdfaPopupLoaderCSV>(74); }
    OfferWallPromotionLoaderCSV* getOfferWallPromotionLoader() const { return get<OfferWallPromotionLoaderCSV>(75); }
    OfferWallNpcLoaderCSV* getOfferWallNpcLoader() const { return get<OfferWallNpcLoaderCSV>(76); }
    ChinaConstraintsLoaderCSV* getChinaConstraintsLoader() const { return get<ChinaConstraintsLoaderCSV>(77); }
    EventMaterialTotalsLoaderCSV* getEventMaterialTotals() const { return get<EventMaterialTotalsLoaderCSV>(78); }
    MiniGamesLoaderCSV* getMiniGamesLoader() const { return get<MiniGamesLoaderCSV>(79); }
    TowersLoaderCSV* getTowersLoader() const { return get<TowersLoaderCSV>(80); }
    EnergyLoaderCSV* getEnergyLoader() const { return get<EnergyLoaderCSV>(81); }
    LeaderBoardsLoaderCSV* getLeaderBoardsLoader() const { return get<LeaderBoardsLoaderCSV>(82); }
    GamePassEventLoaderCSV* getGamePassEventLoader() const { return get<GamePassEventLoaderCSV>(83); }
    GamePassLoaderCSV* getGamePassLoader() const { return get<GamePassLoaderCSV>(84); }

protected:
    void dispose_protected() override;

private:
    struct Table {
        Ref<Object> object;
        void* loader = nullptr; // as the class that its getter names
    };
    template<class T> T* get(size_t number) const {
        return number < _tables.size() ? static_cast<T*>(_tables[number].loader) : nullptr;
    }
    void loadNext();
    void onLoaderFinished(IBaseLoader* loader);
    void process();
    void loadZip();
    void zipLoadTimeout();
    void loadZip_complete(ZIPLoader* loader);
    void loadZip_failed(ZIPLoader* loader);
    void disposeDelayTween();
    void disposeZipLoader();

    std::vector<Table> _tables;
    std::vector<Ref<IBaseLoader>> _queue, _loaders;
    Ref<IBaseLoader> _currentLoading;
    bool _stopped = false;
    GCallback0 _onAllLoadersParsed, _onAllLoadersLoaded;
    GCallback1<IBaseLoader*> _onLoaderLoaded;
    Table _floorsManager;
    Ref<ZIPLoader> _zipLoader;
    WeakRef<GTweenStep> _zipLoadTimeoutTween;
    Ref<IBaseLoader> _localizationsLoader, _localizationsLoaderCSV;
};
