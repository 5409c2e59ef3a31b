#include "game/Core.h"
#include "client/ReflectUtil.h"
#include "client/SystemUtil.h"
#include "client/log/MurroError.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/login/LoginManager.h"
#include "game/backend/storage/LocalStorageService.h"
#include "game/backend/storage/PlayerSettings.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/DownloadManager.h"
#include "game/media/assets/PrototypesCache.h"
#include "game/media/sound/SoundManager.h"
#include "game/media/spines/SpineManager.h"
#include "game/money/payments/PackOffers.h"
#include "game/money/payments/PaymentManager.h"
#include "game/money/payments/PurchaseGrant.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/inventory/TreasureManager.h"
#include "game/player/tasks/TaskManager.h"
#include "game/screens/Curtain.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/PopupManager.h"
#include "game/screens/RatingTime.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/login/LoginScreenManager.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/tutorial/TutorialManager.h"
#include "game/world/hero/OnStartSkinSelectionManager.h"
#include "game/world/map/MapManager.h"
#include "game/world/museum/AchievementManager.h"
#include "gui/scroll/DragController.h"
#include "host/services/IFacebookExtension.h"
#include "host/services/IOfferWallExtension.h"
#include "host/services/IVideoManager.h"
#include "host/services/StaticNativeExtension.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/HostEngineWrapper.h"

bool Core::_restarting = false;

namespace {

template<class T> void end(Ref<T>& manager) {
    if (Ref<T> last = std::exchange(manager, nullptr)) last->dispose();
}

} // namespace

Core::Core()
    : _screenShape(make<ScreenShape>(*this)), _curtain(make<Curtain>(*this)), _playerSettings(make<PlayerSettings>()),
      _purchaseGrant(make<PurchaseGrant>(*this)), _ratingTime(make<RatingTime>(*this)),
      _owedRewards(make<OwedRewards>()) {
    instance = this;
    ReflectUtil::DEFAULT_STRING_TO_INT_VALUE = 0; // from now on a broken number reads as 0
}

/// What uses others goes before them: the order of these lines counts.
void Core::dispose_protected() {
    MurroError::info("Disposing core");
    // These fall silent, but can be asked until the very end.
    for (Object* piece :
         std::initializer_list<Object*>{_packOffers, _purchaseGrant, _ratingTime, _curtain, _screenShape})
        if (piece) piece->dispose();
    end(_videoManager);
    end(_coreNode); // and all that hangs below it
    _container = nullptr;
    _topMenu = nullptr;
    _bottomMenu = nullptr;
    HostEngineWrapper::Dispose();
    for (ListenerList* list :
         std::initializer_list<ListenerList*>{&_changingScreenSignal, &onRestart, &onLastMoment, &onAttachConsole})
        list->removeAll();
    end(_downloadManager);
    end(_dataManager);
    end(_prototypesCache);
    end(_mapManager);
    end(_tutorialManager);
    end(_questManager);
    end(_paymentManager);
    end(_packManager);
    _locationReplacesManager = nullptr;
    end(_treasureManager);
    end(_achievementsManager);
    end(_energyManager);
    end(_inventoryManager);
    end(_globalTaskManager);
    DragController::quickSwipeSound = wrapper::Button::clickSound = {};
    end(_soundManager);
    _assetManager = nullptr; // lives as long as the process
    end(_spineManager);
    end(_loadersManager);
    end(_gameManagers);
    end(_backendManagers);
    end(_loginScreenManager);
    end(_onStartSkinSelectionManager);
    _screenManager = nullptr; // these two went with their nodes
    _popupManager = nullptr;
    StaticNativeExtension::instance().facebookExtension()->setCore(nullptr);
    end(_loginManager);
    end(_eventAggregator);
    end(_owedRewards);
    LocalStorageService::assets()->closeDownloads();
    StaticNativeExtension::instance().offerWallExtension()->onApplicationRestart();
    if (instance == this) instance = nullptr;
    AbstractGameObject::dispose_protected();
}

bool Core::isMemoryCleaned() const {
    ConfigMobilesLoaderCSV* config = _loadersManager ? _loadersManager->getConfigMobileLoader() : nullptr;
    return SystemUtil::instance().isWeakDevice() && config && config->useMemoryCleaning();
}

/// Pushed and turned things follow the newer rules unless the configuration says otherwise.
bool Core::getUseNewDrags() const {
    ConfigMobilesLoaderCSV* config = _loadersManager ? _loadersManager->getConfigMobileLoader() : nullptr;
    return !config || config->getUseNewDrag() == 1;
}

bool Core::isTutorialFinished() const { return !_tutorialManager || _tutorialManager->isOwnFinished(); }
bool Core::isUnlockedUI(const std::string& element) const {
    return !_tutorialManager || _tutorialManager->isUnlockedUI(element);
}

// What the pieces answer

IMurroCameraController* Core::getMineCamera() { return _screenShape->getMineCamera(); }
IMurroCameraController* Core::getCityCamera() const { return _screenShape->getCityCamera(); }
IMurroCameraController* Core::getUiCamera() const { return _screenShape->getUiCamera(); }
IMurroCameraController* Core::getUiCameraNew() const { return _screenShape->getUiCameraNew(); }
IMurroCameraController* Core::getUiCameraTop() const { return _screenShape->getUiCameraTop(); }
IMurroCameraController* Core::getPopupCamera() const { return _screenShape->getPopupCamera(); }
IMurroCameraController* Core::getPopupCameraNew() const { return _screenShape->getPopupCameraNew(); }
IMurroCameraController* Core::getPopupCameraTop() const { return _screenShape->getPopupCameraTop(); }

void Core::rest() { _curtain->rest(); }
bool Core::isError() const { return _curtain->isError(); }
void Core::IOError_handler() { _curtain->IOError_handler(); }
void Core::setLoadingInfo(const std::string& p_info) { MurroError::info("Loading: " + p_info); }
void Core::setLoadingProgressStep(const std::string& p_step_id) { _curtain->setLoadingProgressStep(p_step_id); }
void Core::showNoConnectionIndicator() { _curtain->showNoConnectionIndicator(); }
void Core::hideNoConnectionIndicator() { _curtain->hideNoConnectionIndicator(); }
void Core::errorNewServerVersion() { _curtain->errorNewServerVersion(); }

bool Core::getGemsDirty() const { return _purchaseGrant->areGemsDirty; }
void Core::setGemsDirty(bool value) { _purchaseGrant->areGemsDirty = value; }
