#include "game/Core.h"
#include "client/ReflectUtil.h"
#include "client/SystemUtil.h"
#include "client/log/MurroError.h"
#include "engine/components/clip/GClip.h"
#include "engine/node/GNode.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/login/LoginManager.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/backend/storage/LocalStorageService.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetManager.h"
#include "game/media/assets/DownloadManager.h"
#include "game/media/assets/PrototypesCache.h"
#include "game/media/sound/SoundManager.h"
#include "game/media/spines/SpineManager.h"
#include "game/money/payments/PaymentManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/NoConnectionIndicator.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/inventory/TreasureManager.h"
#include "game/player/tasks/TaskManager.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/MouseLock.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/loading/LoadingNew.h"
#include "game/screens/loading/LoadingProgressCounterManager.h"
#include "game/screens/login/LoginScreenManager.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/tutorial/TutorialManager.h"
#include "game/world/hero/OnStartSkinSelectionManager.h"
#include "game/world/map/MapManager.h"
#include "game/world/museum/AchievementManager.h"
#include "gui/scroll/DragController.h"
#include "host/services/IFacebookExtension.h"
#include "host/services/INativeStage.h"
#include "host/services/IOfferWallExtension.h"
#include "host/services/IVideoManager.h"
#include "host/services/StaticNativeExtension.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/HostEngineWrapper.h"

bool Core::_firstInitialization = true;
bool Core::_restarting = false;

const char* const Core::LOAD_PROGRESS_INIT_ASSETS = "Stashing fish in the toilets...";
const char* const Core::LOAD_PROGRESS_INIT_FACEBOOK = "Hiding food and keys in the cupboards...";
const char* const Core::LOAD_PROGRESS_LOG = "Accidentally unleashing godly curses...";
const char* const Core::LOAD_PROGRESS_XML = "Planting watermelons in a desert (maybe in tundra too)...";
const char* const Core::LOAD_PROGRESS_LANG = "Polishing Murro's pickaxe...";
const char* const Core::LOAD_PROGRESS_GAME = "Setting up puzzles no one can solve...";
const char* const Core::LOAD_PROGRESS_CAMP_NPC = "Implementing cats that bark...";
const char* const Core::LOAD_PROGRESS_MINE_ASSETS = "Implementing cats that bark...";

namespace {

template<class T> void end(Ref<T>& manager) {
    if (Ref<T> last = std::exchange(manager, nullptr)) last->dispose();
}

} // namespace

Core::Core() : _owedRewards(make<OwedRewards>()) {
    instance = this;
    ReflectUtil::DEFAULT_STRING_TO_INT_VALUE = 0;   // from now on a broken number reads as 0
}

/// What uses others goes before them. A feature's manager ends where it stands in this order: data, quests, payments,
/// map, menus, inventory, energy, tasks, sound; figures, tables, tutorial, skin choice, features, backend, screens.
void Core::dispose_protected() {
    MurroError::info("Disposing core");
    end(_videoManager);
    end(_coreNode);                                     // and all that hangs below it
    _container = nullptr;
    _topMenu = nullptr;
    _bottomMenu = nullptr;
    HostEngineWrapper::Dispose();
    end(_initialLoading);
    for (ListenerList* list : std::initializer_list<ListenerList*>{
             &_changingScreenSignal, &_showingLoadingSignal, &onNotchChanged, &onCleanMemoryRequest, &onRestart,
             &onLastMoment, &onGemsConfirmed, &onPackConfirmed, &onPassConfirmed, &onAttachConsole,
             &onAttachConsoleAfterError})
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
    _assetManager = nullptr;                            // lives as long as the process
    end(_spineManager);
    end(_loadersManager);
    end(_gameManagers);
    end(_backendManagers);
    end(_loginScreenManager);
    end(_onStartSkinSelectionManager);
    _screenManager = nullptr;                           // these two went with their nodes
    _popupManager = nullptr;
    StaticNativeExtension::instance().facebookExtension()->setCore(nullptr);
    end(_loginManager);
    end(_eventAggregator);
    end(_owedRewards);
    end(_loadingProgress);
    LocalStorageService::assets()->closeDownloads();
    _onUpdate.removeAll();
    StaticNativeExtension::instance().offerWallExtension()->onApplicationRestart();
    _connectionIndicator = nullptr;
    if (instance == this) instance = nullptr;
    AbstractGameObject::dispose_protected();
}

bool Core::isMemoryCleaned() const {
    ConfigMobilesLoaderCSV* config = _loadersManager ? _loadersManager->getConfigMobileLoader() : nullptr;
    return SystemUtil::instance().isWeakDevice() && config && config->useMemoryCleaning();
}
