#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/records/ScreenOptions.h"
#include <functional>
#include <string>

class ABTestManager;
class AchievementManager;
class AssetManager;
class BackendManagers;
class BottomMenu;
class Curtain;
class DataManager;
class DecalContainer;
class DecalContainerHD;
class DownloadDataFormat;
class DownloadManager;
class EnergyManagers;
class EventAggregator;
class GDPRFormat;
class GNode;
class GameManagers;
class GlobalTaskManager;
class IBaseLoader;
class IMurroCameraController;
class IPackManager;
class IVideoManager;
class InventoryManager;
class LoadersManager;
class LocationReplacesManager;
class LoginManager;
class LoginScreenManager;
class MapManager;
class OnStartSkinSelectionManager;
class OwedRewards;
class PackOffers;
class PaymentManager;
class PlayerSettings;
class PopupManager;
class PrototypesCache;
class PurchaseGrant;
class QuestManager;
class RatingTime;
class ScreenManager;
class ScreenShape;
class SoundManager;
class SpineManager;
class StoriesManager;
class TopMenu;
class TreasureManager;
class TutorialManager;
class UserAgreementManager;

/// The centre of a session. It starts the game step by step, owns every manager, runs the frame and changes screens. A
/// restart disposes it and the host builds a new one.
///
/// Beside the managers stand `ScreenShape` (cameras, notch), `Curtain` (loading, errors, input locks), `PlayerSettings`,
/// `PurchaseGrant` and `PackOffers`, `RatingTime`: ask these for what they are about.
///
/// Its sources follow its life: Core.cpp (the first and the last moment, and questions), CoreStart.cpp (from the shipped
/// files to the tables), CoreLogin.cpp, CoreInitialization.cpp (the managers, in their order), CoreFirstScreen.cpp,
/// CoreUpdate.cpp (frame, activity, back key, restart), CoreScreens.cpp (screens, warnings, language).
///
/// What the floors call is virtual: so they, and their tests, are linked without this roof.
class Core : public AbstractGameObject, public IBackendCore {
public:
    /// The newest core; null before the first one and after the last one's disposal.
    static inline Core* instance = nullptr;

    Core();
    /// Starts the chain of start-up steps under the engine's root node and returns at once.
    virtual Core* init(GNode* gnode);

    // Signals
    GCallback0 onRestart;
    GCallback0 onLastMoment; // hand over now what would wait: frames may never come again
    GCallback0 onAttachConsole;

    // What stands beside the managers, from the first moment on
    ScreenShape* getScreenShape() const { return _screenShape; }
    Curtain* getCurtain() const { return _curtain; }
    PlayerSettings* getPlayerSettings() const { return _playerSettings; }
    PurchaseGrant* getPurchaseGrant() const { return _purchaseGrant; }
    RatingTime* getRatingTime() const { return _ratingTime; }
    OwedRewards* getOwedRewards() const { return _owedRewards; }

    // Managers; each is null until the start-up has made it
    LoginManager* getLoginManager() const { return _loginManager.get(); }
    TopMenu* getTopMenu() const { return _topMenu.get(); }
    BottomMenu* getBottomMenu() const { return _bottomMenu.get(); }
    DecalContainer* getDecalManagerUI() const { return _decalManagerUI.get(); }
    DecalContainerHD* getDecalManagerUIHD() const { return _decalManagerUIHD.get(); }
    DecalContainer* getDecalManagerPopup() const { return _decalManagerPopup.get(); }
    DecalContainer* getDecalManagerPopupHD() const { return _decalManagerPopupHD.get(); }
    PaymentManager* getPaymentManager() const { return _paymentManager.get(); }
    AssetManager* getAssetManager() const { return _assetManager.get(); }
    SpineManager* getSpineManager() const { return _spineManager.get(); }
    SoundManager* getSoundManager() const { return _soundManager.get(); }
    DataManager* getDataManager() const override { return _dataManager.get(); }
    DownloadManager* getDownloadManager() const { return _downloadManager.get(); }
    InventoryManager* getInventoryManager() const { return _inventoryManager.get(); }
    QuestManager* getQuestManager() const { return _questManager.get(); }
    StoriesManager* getStoriesManager() const { return _storiesManager.get(); }
    MapManager* getMapManager() const { return _mapManager.get(); }
    LoadersManager* getLoadersManager() const { return _loadersManager.get(); }
    ScreenManager* getScreenManager() const { return _screenManager.get(); }
    PopupManager* getPopupManager() const { return _popupManager.get(); }
    IVideoManager* getVideoManager() const { return _videoManager.get(); }
    IPackManager* getPackManager() const { return _packManager.get(); }
    TutorialManager* getTutorialManager() const { return _tutorialManager.get(); }
    AchievementManager* getAchievementManager() const { return _achievementsManager.get(); }
    TreasureManager* getTreasureManager() const { return _treasureManager.get(); }
    EnergyManagers* getEnergyManager() const { return _energyManager.get(); }
    GameManagers* getGameManagers() const { return _gameManagers.get(); }
    LocationReplacesManager* getReplacesManager() const { return _locationReplacesManager.get(); }
    BackendManagers* getBackendManagers() const { return _backendManagers.get(); }
    GlobalTaskManager* getGlobalTaskManager() const { return _globalTaskManager.get(); }
    PrototypesCache* getPrototypesCache() const { return _prototypesCache.get(); }
    ABTestManager* getABTestManager() const { return _abTestManager.get(); }
    EventAggregator* getEventAggregator() const { return _eventAggregator.get(); }
    GNode* getCoreNode() const { return _coreNode.get(); }
    GNode* getCointainer() const { return _container.get(); }
    virtual LoginScreenManager* getLoginScreenManagerInstance(); // made on first use
    virtual OnStartSkinSelectionManager* getOnStartSkinSelectManagerInstance(); // made on first use
    OnStartSkinSelectionManager* getOnStartSkinSelectionManager() { return getOnStartSkinSelectManagerInstance(); }
    virtual PopupManager* getOnStartSkinSelectPopupManager() const;
    virtual UserAgreementManager* getUserAgreementsManager();
    virtual PopupManager* getLoginScreenPopupManager() const;

    // Cameras, in the order of their drawing
    virtual IMurroCameraController* getMineCamera();
    virtual IMurroCameraController* getCityCamera() const;
    virtual IMurroCameraController* getUiCamera() const;
    virtual IMurroCameraController* getUiCameraNew() const;
    virtual IMurroCameraController* getUiCameraTop() const;
    virtual IMurroCameraController* getPopupCamera() const;
    virtual IMurroCameraController* getPopupCameraNew() const;
    virtual IMurroCameraController* getPopupCameraTop() const; // for older popups over newer ones

    // Frame and activity
    virtual void update(double p_delta); // milliseconds
    bool isAppActive() const { return _isAppActive; }
    virtual bool onSystemBackButton();
    virtual void hideAllDialogs();
    void restart() override;
    /// The app leaves, or the session ends: pays what popups owe, asks everybody for what he holds back, and sends it.
    void sayGoodbye();
    /// The error view comes: nothing of the game does any more work.
    virtual void giveUp();

    // Screens
    virtual void showScreen(const std::string& p_id, const Dynamic& p_data, const ScreenOptions& options = {});
    virtual void showCityScreen(const Dynamic& p_data, bool p_loading = true);
    virtual void showMapScreen(int p_region_id, const std::string& p_filter, int p_story_id,
                               const std::string& p_scroll_mobile_filter, int p_locationId = 0);
    virtual void showGemScreen();
    virtual void showWarning(const std::string& p_text, const Dynamic& p_callback = {});
    /// Asks whether he wants to be reminded, if it is time to ask; `text` is one of `PushNotificationText`.
    virtual bool displayPushDialog(bool p_forced, int p_text);
    virtual std::string getActiveScreen() const;
    virtual std::string getShowingScreen() const;
    virtual bool back(bool p_loading = true);
    virtual bool isBackPossible() const;
    virtual bool hasCampUpperInScreenStack() const;
    virtual void setTitle(const std::string& p_title);
    bool isChangingScreen() const { return _isChangingScreen; }
    virtual void setChangingScreen(bool value);
    GCallback1<bool>& getChangingScreenSignal() { return _changingScreenSignal; }

    // Gems
    /// Asks before gems are spent, if the player wants that; the callback spends them, and finds out whether there are
    /// enough. `price` tells what it costs now: the question may wait for long. 0 means that there is nothing to pay for
    /// any more. It is asked only while the callback's owner lives.
    virtual void checkGemsConfirmation(const std::function<int()>& price, const Callback<>& callback,
                                       const Callback<>& cancelCallback = {});
    bool getGemsDirty() const override; // bought, and the server hasn't answered since
    void setGemsDirty(bool value) override;

    // Shortcuts to the curtain
    virtual void rest(); // something that covered the game has come or gone
    virtual bool isError() const;
    virtual void IOError_handler();
    virtual void setLoadingInfo(const std::string& p_info);
    void setLoadingProgressStep(const std::string& p_step_id) override;
    void showNoConnectionIndicator() override;
    void hideNoConnectionIndicator() override;

    // Questions other parts ask
    bool isInGame() const override; // logged in and the profile is here
    virtual bool isTutorialFinished() const;
    virtual bool isUnlockedUI(const std::string& element) const; // has the tutorial come that far?
    virtual bool consoleAllowed() const;
    virtual bool isMemoryCleaned() const; // weak devices let go of hidden screens' textures
    virtual bool getUseNewDrags() const; // things are pushed and turned by the newer rules
    std::string getText(const std::string& key) override;
    void showLoginScreen() override;
    virtual void hideLoginScreen();
    void changeLang(const std::string& p_lang) override;

protected:
    void dispose_protected() override;

private:
    // The road to the server asks, and tells what it got
    void serverError(const std::string& p_msg_for_player, const std::string& p_msg_for_console, const Dynamic& p_error,
                     const std::string& p_errorKey, const std::string& p_overridenLogName) override;
    void errorNewServerVersion() override;
    void errorTeamsServerWarning() override;
    std::string getLoginScreenLanguage() const override;
    std::string getSocialAccessToken() override;
    std::string getCdnVersion(const std::string& contentVersion) override;
    IUserAgreements* getUserAgreements() override;
    void setLoginLanguage(const std::string& language) override;
    void loginAccepted(const Dynamic& reply) override;
    void profileArrived(const Dynamic& profile) override;
    void deviceLoggedOut() override;

    // The start: each step calls the next, or waits for what does
    void onPreloaderAssetsLoaded(bool success, const std::string& error);
    void initDevConsole();
    void createFonts();
    void loadFont(const std::string& p_fontName);
    void createLoginServices();
    void createPreloader();
    void loadAssets();
    void onEmbeddedAssetsLoaded(bool success, const std::string& error);
    void setup();
    void initializeAssets();
    void initializeTutorialAssets();
    void loadEmbeddedNpcs(bool success, const std::string& error);

    void initializeLoginScreen();
    void initializeFacebookManager();
    void onFacebookManagerInitialized();
    void initializeLogin();
    void loginInitialized_handler(int p_bonus);
    void gdprProblem_handler(GDPRFormat* format, int pairedAccountBonus);
    void downloadProblem_handler(DownloadDataFormat* format, int pairedAccountBonus);
    void continueLoadingAfterUserAgreement(int pairedAccountBonus);
    void loginConflict_handler(const Dynamic& p_data);
    void invalidLogin_handler(const Dynamic& p_reply);
    void invalidLoginApple_handler();
    void inGameLoginSuccessful_handler(int p_bonus);

    void initializeLoaders();
    void loaderManagerInit();
    void onZipLoaded();
    void loaderLoaded(IBaseLoader* p_loader);
    void allLoaderLoaded();

    void initializeGame();
    bool checkClientVersion();
    bool checkRegionContent() const;
    void initializeGame_update();
    void createTasksAndSound(); // these follow each other, one a frame
    void createQuests();
    void createInventory();
    void createScreens();
    void createPopups();
    void createBackendManagers();
    void createFeatureManagers();
    void createLayers();
    void startFilms();
    void createMenus();
    void screenChanged();
    template<class T> DecalContainer* createDecals(int cameraGroup);

    void gameManagersInitialized();
    void createPayments();
    void chooseSkin();
    void skinChosen();
    void showFirstScreenAfterSkinSelect();
    void initAppsFlyer();
    void setFirstScreen();
    void playIntro();
    void checkAutoQuests();
    void onShowEnd();
    void getAdvertisingID();

    void addUpdateListener(const Callback<>& p_callback); // in each frame, until an error
    void removeUpdateListener(const Callback<>& p_callback);
    void onStageActivate();
    void onStageDeactivate();
    void onAppActivateChange(bool p_active);
    void handleAppActivateChange();
    void changeLang_loaded();
    static Dynamic dataModelCallback(const Dynamic& p_value);

    Ref<ScreenShape> _screenShape;
    Ref<Curtain> _curtain;
    Ref<PlayerSettings> _playerSettings;
    Ref<PurchaseGrant> _purchaseGrant;
    Ref<PackOffers> _packOffers;
    Ref<RatingTime> _ratingTime;
    Ref<OwedRewards> _owedRewards;
    Ref<GNode> _coreNode, _container; // the whole game, and what is on the screen once it stands
    Ref<LoginManager> _loginManager;
    Ref<LoginScreenManager> _loginScreenManager;
    Ref<DataManager> _dataManager;
    Ref<BackendManagers> _backendManagers;
    Ref<LoadersManager> _loadersManager;
    Ref<ABTestManager> _abTestManager;
    Ref<AssetManager> _assetManager;
    Ref<DownloadManager> _downloadManager;
    Ref<PrototypesCache> _prototypesCache;
    Ref<SpineManager> _spineManager;
    Ref<SoundManager> _soundManager;
    Ref<IVideoManager> _videoManager;
    Ref<ScreenManager> _screenManager;
    Ref<PopupManager> _popupManager;
    Ref<EventAggregator> _eventAggregator;
    Ref<DecalContainer> _decalManagerUI, _decalManagerPopup, _decalManagerPopupHD;
    Ref<DecalContainerHD> _decalManagerUIHD;
    Ref<TopMenu> _topMenu;
    Ref<BottomMenu> _bottomMenu;
    Ref<InventoryManager> _inventoryManager;
    Ref<EnergyManagers> _energyManager;
    Ref<GlobalTaskManager> _globalTaskManager;
    Ref<StoriesManager> _storiesManager;
    Ref<AchievementManager> _achievementsManager;
    Ref<TreasureManager> _treasureManager;
    Ref<QuestManager> _questManager;
    Ref<TutorialManager> _tutorialManager;
    Ref<LocationReplacesManager> _locationReplacesManager;
    Ref<MapManager> _mapManager;
    Ref<OnStartSkinSelectionManager> _onStartSkinSelectionManager;
    Ref<GameManagers> _gameManagers;
    Ref<IPackManager> _packManager;
    Ref<PaymentManager> _paymentManager;

    GCallback1<bool> _changingScreenSignal;
    GCallback0 _onUpdate;
    int _initializeGameStep = 0;
    double _updateOncePerSecond = 0; // milliseconds since managers had their turn
    bool _isAppActive = false, _isChangingScreen = false;
    bool _canUpdateLogic = false; // the first screen has been asked for: the game runs
    bool _firstScreenReadyToBeShown = false; // all managers are here
    static bool _restarting;
};
