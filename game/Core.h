#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "engine/geom/GPoint.h"
#include "engine/geom/GRectangle.h"
#include "game/backend/IBackendCore.h"
#include <functional>
#include <string>
#include <vector>

class ABTestManager;
class AbstractPopup;
class AchievementManager;
class AssetManager;
class BackendManagers;
class BottomMenu;
class CampUpperScreen;
class DataManager;
class DecalContainer;
class DecalContainerHD;
class DownloadDataFormat;
class DownloadManager;
class EmbeddedData;
class EnergyManagers;
class ErrorView;
class EventAggregator;
class FirebaseTracking;
class GDPRFormat;
class GNode;
class GTweenStep;
class GameManagers;
class GlobalTaskManager;
class IBaseLoader;
class ILoadingSnapshot;
class IMurroCameraController;
class IPackManager;
class IVideoManager;
class InventoryManager;
class LoadersManager;
class LoadingNew;
class LoadingProgressCounterManager;
class LocationReplacesManager;
class LoginManager;
class LoginScreenManager;
class MapManager;
class MouseLock;
class NoConnectionIndicator;
class OwedRewards;
class OnStartSkinSelectionManager;
class PaymentManager;
struct HeroActed;
class PopupManager;
class PrototypesCache;
class QuestDef;
class QuestManager;
class ScreenManager;
class SoundManager;
class SpineManager;
class StoriesManager;
class TopMenu;
class TreasureManager;
class TutorialManager;
class UserAgreementManager;

/// The centre of a session. It starts the game step by step, owns every manager, runs the frame, changes screens and
/// shows what went wrong. A restart disposes it and the host builds a new one.
///
/// Its sources follow its concerns, in the order in which a session meets them: Core.cpp (life), CoreStart.cpp (from the
/// shipped files to the tables), CoreLogin.cpp, CoreInitialization.cpp (the managers, in their order),
/// CoreFirstScreen.cpp, CoreUpdate.cpp (frame, activity, back key, restart), CoreScreens.cpp (screens, loading, errors),
/// CoreCameras.cpp, CoreSettings.cpp.
///
/// What the floors call is virtual: so they, and their tests, are linked without this roof.
class Core : public AbstractGameObject, public IBackendCore {
public:
    /// The newest core; null before the first one and after the last one's disposal.
    static inline Core* instance = nullptr;

    static const char* const LOAD_PROGRESS_INIT_ASSETS;
    static const char* const LOAD_PROGRESS_INIT_FACEBOOK;
    static const char* const LOAD_PROGRESS_LOG;
    static const char* const LOAD_PROGRESS_XML;
    static const char* const LOAD_PROGRESS_LANG;
    static const char* const LOAD_PROGRESS_GAME;
    static const char* const LOAD_PROGRESS_CAMP_NPC;
    static const char* const LOAD_PROGRESS_MINE_ASSETS;
    static constexpr bool DECORATIONS_DISABLED = true;
    static constexpr bool ROPE_DISABLED = true;
    static constexpr int NATIVE_SCREEN_WIDTH = 2048;
    static constexpr int NATIVE_FULL_HD_SCREEN_WIDTH = 1920;
    static constexpr int NATIVE_FULL_HD_SCREEN_HEIGHT = 1080;
    static constexpr int GREEN_RINGS_ID = 32;
    static constexpr int GREEN_RINGS_2X_SALE_ID = 305;
    static constexpr int GREEN_RINGS_10X_SALE_ID = 307;
    static constexpr int INACTIVE_SECONDS_TO_RESTART = 3600;
    static constexpr bool CONSOLE_ON_ERROR = false;
    static inline bool MOBILE_SCREEN = false; // a small screen, at most 3.5 inches wide

    Core();
    /// Starts the chain of start-up steps under the engine's root node and returns at once.
    virtual Core* init(GNode* gnode);

    // Signals
    GCallback0 onNotchChanged;
    GCallback0 onCleanMemoryRequest;
    GCallback0 onRestart;
    GCallback0 onLastMoment; // hand over now what would wait: frames may never come again
    GCallback0 onAttachConsole;
    GCallback0 onAttachConsoleAfterError;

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
    LoadingNew* getInitialLoading() const { return _initialLoading.get(); }
    EmbeddedData* getEmbeddedAssets() const { return embededAssets.get(); }

    // Cameras, in the order of their drawing
    virtual IMurroCameraController* getMineCamera();
    virtual IMurroCameraController* getCityCamera() const;
    virtual IMurroCameraController* getUiCamera() const;
    virtual IMurroCameraController* getUiCameraNew() const;
    virtual IMurroCameraController* getUiCameraTop() const;
    virtual IMurroCameraController* getPopupCamera() const;
    virtual IMurroCameraController* getPopupCameraNew() const;
    virtual IMurroCameraController* getPopupCameraTop() const; // for older popups over newer ones

    // Screen shape
    virtual void refreshResolution(const GPoint& size, const GPoint& safeSize, const GPoint& safePosition,
                                   bool isOrientationLeft);
    virtual void testNotch(bool p_notch, bool p_orientationLeft);
    bool hasNotch() const { return _hasNotch && !_isOrientationLeft; }
    bool hasRightNotch() const { return _hasNotch && _isOrientationLeft; }
    virtual bool hasIosHomeButton() const;

    // Frame and activity
    virtual void update(double p_delta); // milliseconds
    virtual void addUpdateListener(const Callback<>& p_callback, bool p_once = false);
    virtual void removeUpdateListener(const Callback<>& p_callback);
    virtual void onStageActivate();
    virtual void onStageDeactivate();
    virtual void onAppActivateChange(bool p_active);
    bool isAppActive() const { return _isAppActive; }
    virtual bool onSystemBackButton();
    virtual void hideAllDialogs();
    void restart() override;
    /// The app leaves, or the session ends: pays what popups owe, asks everybody for what he holds back, and sends it.
    void sayGoodbye();
    OwedRewards* getOwedRewards() const { return _owedRewards.get(); }

    // Screens
    virtual void showScreen(const std::string& p_id, const Dynamic& p_data, bool p_loading = true, bool p_force = false,
                            bool p_initialLoading = false, bool p_addCurrentScreenToScreenStack = true);
    virtual void showScreenByScreenId(const Dynamic& p_screenId, const Dynamic& p_data, bool p_loading = true,
                                      bool p_force = false, bool p_initialLoading = false);
    virtual void showCityScreen(const Dynamic& p_data, bool p_loading = true);
    virtual void showMapScreen(int p_region_id, const std::string& p_filter, int p_story_id,
                               const std::string& p_scroll_mobile_filter, int p_locationId = 0);
    virtual void showGemScreen();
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
    GCallback1<bool>& getShowingLoadingSignal() { return _showingLoadingSignal; }

    // Loading overlays
    virtual void showLoading(const Dynamic& p_callback = {}, const Dynamic& p_callbackParams = {},
                             bool p_initialLoading = false);
    virtual void hideSwitchLoading();
    virtual void hideIntroLoading();
    virtual bool isShowingLoading() const;
    virtual void setLoadingInfo(const std::string& p_info);
    void setLoadingProgressStep(const std::string& p_step_id) override;
    virtual void onLoadingProgress(double p_value, const std::string& p_text);
    virtual void displayPidInLoading();
    virtual ILoadingSnapshot* getLoadingSnapshot();
    virtual void hideLoadingContent();
    virtual void showLoadingContent();

    // Errors and warnings
    virtual ErrorView* showErrorView();
    void serverError(const std::string& p_msg_for_player, const std::string& p_msg_for_console,
                     const Dynamic& p_error = {}, const std::string& p_errorKey = "",
                     const std::string& p_overridenLogName = "") override;
    virtual void error(const std::string& p_desc, const std::string& p_errorKey,
                       const std::string& p_developerMessage = "");
    void errorNewServerVersion() override;
    virtual void errorNewClientVersion();
    virtual void errorSupport();
    void errorTeamsServerWarning() override;
    virtual void onMurroErrorHandler(const std::string& p_errorKey, const std::string& p_msg);
    virtual void IOError_handler();
    bool isError() const { return _isError; }
    bool wasError() const { return _wasError; }
    virtual void openSupport(bool p_resetGame = true);
    virtual void openSupportCallback();
    void showNoConnectionIndicator() override;
    void hideNoConnectionIndicator() override;
    virtual void showWarning(const std::string& p_text, const Dynamic& p_callback = {});

    // Input locks, by the kinds of MouseLock
    virtual void disableMouse(int lockType);
    virtual void enableMouse(int lockType);
    /// What lies under the finger has just changed: for a quarter of a second taps count for nothing, and so does one
    /// that has begun. Popups and screens call it when they come and go, and whoever moves or swaps buttons.
    virtual void rest();
    virtual bool takesInput() const; // nobody holds it back

    // Settings; a setter stores its value at once
    bool isGemConfirmation() const { return _gemConfirmation; }
    virtual void setGemConfirmation(bool value);
    /// Asks before gems are spent, if the player wants that; the callback spends them, and finds out whether there are
    /// enough. `price` tells what it costs now: the question may wait for long. 0 means that there is nothing to pay for
    /// any more. It is asked only while the callback's owner lives.
    virtual void checkGemsConfirmation(const std::function<int()>& price, const Callback<>& callback,
                                       const Callback<>& cancelCallback = {});
    bool isDiggingQueueSettings() const { return _diggingQueueSettings; }
    virtual void setDiggingQueueSettings(bool value);
    bool isEnabledParticleEffects() const { return _enableParticleEffects; }
    virtual void setEnabledParticleEffects(bool value);
    bool isEnabledOffScreenIndicator() const { return _enableOffScreenIndicator; }
    virtual void setEnabledOffScreenIndicator(bool value);
    int getPairedAccountBonus() const { return _pairedAccountBonus; }
    virtual void setPairedAccountBonus(int value);
    bool getMysteryBoxShown() const { return _mysteryBoxShown; }
    void setMysteryBoxShown(bool value) { _mysteryBoxShown = value; }
    bool getUseNewDrags() const { return _useNewDragMethods; }
    bool getGemsDirty() const override { return _gemsDirty; }
    void setGemsDirty(bool value) override { _gemsDirty = value; }
    int gemsFromPayments = 0; // bought, not yet shown
    // a purchase was granted; with the product's or the pack's id
    GCallback1<int> onGemsConfirmed, onPackConfirmed;
    GCallback1<const std::string&> onPassConfirmed; // "E" and an event pass, "H" and the row of a story pass
    virtual void showNewPacks(); // if there are any
    void changeLang(const std::string& p_lang) override;

    // Rating the game
    bool isRateTime() const { return _isRateTime; }
    virtual void setRated();
    virtual void setRatingDate();
    virtual void gotoAppstoreUpdate();
    virtual void gotoAppstoreRatings();

    // Questions other parts ask
    bool isInGame() const override; // logged in and the profile is here
    virtual bool isTutorialFinished() const;
    virtual bool isUnlockedUI(const std::string& element) const; // has the tutorial come that far?
    virtual bool consoleAllowed() const;
    virtual bool isMemoryCleaned() const; // weak devices let go of hidden screens' textures
    std::string getLoginScreenLanguage() const override;
    virtual void hideLoginScreen();

    // The road to the server asks, and tells what it got
    void showLoginScreen() override;
    std::string getText(const std::string& key) override;
    std::string getSocialAccessToken() override;
    std::string getCdnVersion(const std::string& contentVersion) override;
    IUserAgreements* getUserAgreements() override;
    void setLoginLanguage(const std::string& language) override;
    void loginAccepted(const Dynamic& reply) override;
    void profileArrived(const Dynamic& profile) override;
    void deviceLoggedOut() override;

protected:
    void dispose_protected() override;

private:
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
    void initializeProgressCounter();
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
    void localizationLoaded();
    void loaderManagerInit();
    void onZipLoaded();
    void loaderLoaded(IBaseLoader* p_loader);
    void allLoaderLoaded();

    void initializeGame();
    bool checkClientVersion();
    bool checkRegionContent() const;
    void checkRateTime();
    void initializeGame_update();
    void createTasksAndSound(); // these follow each other, one a frame
    void storyIsOver(int storyId);
    void createQuests();
    void showQuest(QuestDef* quest);
    void questFinished(int id);
    void createInventory();
    void createScreens();
    void createPopups();
    void createBackendManagers();
    void createFeatureManagers();
    void createLayers();
    void createMenus();
    void screenChanged();
    template<class T> DecalContainer* createDecals(int cameraGroup);

    void gameManagersInitialized();
    void createPayments();
    void onPaymentCompleted_handler(const std::string& p_confirmed_ids);
    void grantPurchase(const std::string& p_id);
    void grantPack(int p_id);
    void grantGems(int p_id);
    void onPaymentFailure_handler();
    void packsEvaluated();
    void offerEnergy(const HeroActed& event);
    void checkPacks();
    void chooseSkin();
    void skinChosen();
    void showFirstScreenAfterSkinSelect();
    void initAppsFlyer();
    void setFirstScreen();
    void playIntro();
    void checkNewsPopup();
    void checkAutoQuests();
    void onShowEnd();
    void getAdvertisingID();

    void handleAppActivateChange();
    void hideLoadingIntro_callback();
    void changeLang_loaded();
    static Dynamic dataModelCallback(const Dynamic& p_value);
    void createCameras();
    void fitCameras();
    void evaluateMineZoom();
    void readSettings();
    void setMouseEnabled(bool value);

    Ref<EmbeddedData> embededAssets;
    Ref<NoConnectionIndicator> _connectionIndicator;
    Ref<LoginManager> _loginManager;
    int _initializeGameStep = 0;
    Ref<TopMenu> _topMenu;
    Ref<BottomMenu> _bottomMenu;
    Ref<DecalContainer> _decalManagerUI, _decalManagerPopup, _decalManagerPopupHD;
    Ref<DecalContainerHD> _decalManagerUIHD;
    Ref<TutorialManager> _tutorialManager;
    Ref<ScreenManager> _screenManager;
    Ref<PopupManager> _popupManager;
    Ref<LoadersManager> _loadersManager;
    Ref<PaymentManager> _paymentManager;
    Ref<AssetManager> _assetManager;
    Ref<SoundManager> _soundManager;
    Ref<DataManager> _dataManager;
    Ref<InventoryManager> _inventoryManager;
    Ref<QuestManager> _questManager;
    Ref<StoriesManager> _storiesManager;
    Ref<LocationReplacesManager> _locationReplacesManager;
    Ref<MapManager> _mapManager;
    Ref<DownloadManager> _downloadManager;
    Ref<ABTestManager> _abTestManager;
    Ref<OnStartSkinSelectionManager> _onStartSkinSelectionManager;
    Ref<GlobalTaskManager> _globalTaskManager;
    Ref<BackendManagers> _backendManagers;
    Ref<GameManagers> _gameManagers;
    Ref<IMurroCameraController> _mineCamera, _uiCamera, _uiCameraNew, _uiCameraTop, _cityCamera, _popupCamera,
        _popupCameraNew, _popupCameraTop;
    Ref<IPackManager> _packManager;
    Ref<AchievementManager> _achievementsManager;
    Ref<TreasureManager> _treasureManager;
    Ref<EnergyManagers> _energyManager;
    Ref<LoadingNew> _initialLoading;
    Ref<AbstractPopup> _switchScreenLoading;
    Ref<GNode> _container;
    Ref<LoginScreenManager> _loginScreenManager;
    bool _isError = false, _isRateTime = false, _isChangingScreen = false;
    GCallback1<bool> _changingScreenSignal, _showingLoadingSignal;
    Ref<LoadingProgressCounterManager> _loadingProgress;
    bool _canUpdateLogic = false, _canUpdateScreen = false, _localizationLoaded = false;
    bool _firstScreenReadyToBeShown = false, _wantToShowOnStartSkinSelectPopupButLocaNotLoaded = false;
    Ref<SpineManager> _spineManager;
    Ref<IVideoManager> _videoManager;
    Ref<FirebaseTracking> _firebaseTracking;
    Ref<MouseLock> _mouseLock;
    WeakRef<GTweenStep> _rest;
    Ref<PrototypesCache> _prototypesCache;
    bool _gemConfirmation = false, _diggingQueueSettings = false;
    Ref<ErrorView> _errorView;
    GCallback0 _onUpdate;
    double _updateOncePerSecond = 0;
    Ref<ILoadingSnapshot> _loadingSnapshot;
    std::vector<int> _packs_shown;
    bool _isAppActive = false, _enableParticleEffects = false, _enableOffScreenIndicator = true;
    Ref<GNode> _coreNode;
    int _pairedAccountBonus = 0;
    bool _mysteryBoxShown = false;
    Ref<EventAggregator> _eventAggregator;
    Ref<OwedRewards> _owedRewards;
    GPoint _size, _safeSize, _safePosition;
    GRectangle _uiBounds, _uiBoundsNew; // of views that fill the screen
    bool _isOrientationLeft = false, _hasNotch = false, _hasBottomNotch = false, _useNewDragMethods = true;
    bool _isNewPack = false;
    bool _wasError = false, _mineCameraEvaluated = false, _was_fetch = false, _was_pack_api = false;
    bool _gemsDirty = false;
    static bool _firstInitialization, _restarting;
};
