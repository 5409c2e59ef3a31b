// The player's switches, each stored as soon as it changes, his language, his rating, and the locks on his input.
#include "client/storage/PersistentStorageService.h"
#include "engine/input/GPointer.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/AbstractScreen.h"
#include "game/screens/MouseLock.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/popups/ConfirmGemsSpentPopup.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/tutorial/TutorialManager.h"
#include "game/world/map/MapManager.h"
#include "gui/cameras/CameraDragManager.h"
#include "host/services/IRateBoxExtension.h"
#include "host/services/IVideoManager.h"
#include "host/services/StaticNativeExtension.h"

static PersistentStorageService& settings() { return PersistentStorageService::instance(); }

// Each key must match the one its setter below writes. The switches count as on until the player
// has stored something else.
void Core::readSettings() {
    _gemConfirmation = settings().getBool("settings_gem_confirmation", true);
    _diggingQueueSettings = settings().getBool("settings_digging_queue", true);
    // The field's present value serves as the default, so a missing key leaves it as it was.
    _pairedAccountBonus = settings().getInt("link_account_bonus", _pairedAccountBonus);
    _enableParticleEffects = settings().getBool("effects", true);
    _enableOffScreenIndicator = settings().getBool("offScreenIndicator", true);
}

// Runs callback at once or leaves it to the popup. With a price of 50, a player with 80 gems is
// asked, while one with 30 is not: callback runs and has to deal with the shortage itself.
void Core::checkGemsConfirmation(const std::function<int()>& price, const Callback<>& callback,
                                 const Callback<>& cancelCallback) {
    int gems = price();
    // A price below 1 needs no question, and without the popup or inventory manager none can be
    // put.
    if (gems < 1 || !_gemConfirmation || !_popupManager || !_inventoryManager ||
        _inventoryManager->getItemAmount("material", ConfirmGemsSpentPopup::GEMS) < gems)
        return callback();
    // An older question is closed first, so that two prices never stand open together.
    _popupManager->hideDialogsByClass(Class::of<ConfirmGemsSpentPopup>());
    // The popup gets the price as a function, not as the number read above, so it can ask for it
    // again.
    _popupManager
        ->showDialog<ConfirmGemsSpentPopup>(Dynamic::object({{"cancelCallback", cancelCallback}}),
                                            {.alwaysOnTop = true, .keepOnTop = true})
        ->setPrice(price, callback);
}

// The assignment inside the argument gives the field and the storage the same value in one step;
// the setters below do likewise.
void Core::setGemConfirmation(bool value) { settings().setBool("settings_gem_confirmation", _gemConfirmation = value); }
void Core::setDiggingQueueSettings(bool value) {
    settings().setBool("settings_digging_queue", _diggingQueueSettings = value);
}
void Core::setEnabledParticleEffects(bool value) { settings().setBool("effects", _enableParticleEffects = value); }
void Core::setEnabledOffScreenIndicator(bool value) {
    settings().setBool("offScreenIndicator", _enableOffScreenIndicator = value);
}
void Core::setPairedAccountBonus(int value) { settings().setInt("link_account_bonus", _pairedAccountBonus = value); }

// Input

/// The error view's button must work, whatever still goes on behind it.
void Core::disableMouse(int lockType) {
    if (_isError) return;
    // Input is switched off only when addLock() returns true; the lock types are kept by
    // _mouseLock, not here.
    if (_mouseLock && _mouseLock->addLock(lockType)) setMouseEnabled(false);
}

// Gives back one lock. If rest() ends while VIDEO_MANAGER_LOCK is still held, isLocked() stays
// true and the mouse stays off. A playing video keeps it off even with no lock left.
void Core::enableMouse(int lockType) {
    if (!_mouseLock) return;
    _mouseLock->removeLock(lockType);
    if (!_mouseLock->isLocked() && !(_videoManager && _videoManager->isVideoPlaying())) setMouseEnabled(true);
}

// Asks about the locks alone; a playing video or an error view does not count here.
bool Core::takesInput() const { return !_mouseLock || !_mouseLock->isLocked(); }

// A short pause in which input is ignored. The press under way is forgotten even when there is no
// _mouseLock.
void Core::rest() {
    constexpr double REST = 0.25;
    GPointer::forgetPress();
    if (!_mouseLock) return;
    disableMouse(MouseLock::REST_LOCK);
    // A second rest() drops the first timer, which would otherwise lift the lock before the new
    // pause is over.
    GameHelper::disposeTween(_rest);
    _rest = GTween::delay(REST, bind(this, [this] { enableMouse(MouseLock::REST_LOCK); }));
}

void Core::setMouseEnabled(bool value) {
    if (!_coreNode) return;
    _coreNode->setMouseEnabled(value);
    _coreNode->setMouseChildren(value);
    // Dragging the camera has its own switch, so it must follow the nodes or the view could still
    // be moved while locked.
    CameraDragManager::enabled = value;
}

// Language

/// In the game the texts are fetched and the screen is shown again; before it, the start begins anew.
void Core::changeLang(const std::string& p_lang) {
    if (p_lang == LocalizationManager::getLang()) return;
    hideAllDialogs();
    LocalizationManager::changeLang(p_lang);
    if (!isInGame()) {
        // The language is set once more after clear(), so that the restart begins with the chosen
        // one whatever clear() empties.
        LocalizationManager::clear();
        LocalizationManager::setLang(p_lang);
        return restart();
    }
    // Stays up until changeLang_loaded() shows a screen or hides it.
    showLoading();
    LocalizationManager::load(_loadersManager->getLocalizationLoaders(), LocalizationManager::getLang(),
                              bind(this, &Core::changeLang_loaded), true);
}

void Core::changeLang_loaded() {
    // Has to precede the refreshes below, which read the new texts.
    LocalizationManager::initLangData();
    if (_topMenu) _topMenu->refreshLocalizations();
    if (_bottomMenu) _bottomMenu->refreshLocalizations();
    if (_mapManager) _mapManager->refreshLocalizations();
    AbstractScreen* active = _screenManager ? _screenManager->getActiveScreenComponent() : nullptr;
    // The same screen is opened again with its own id and data. With no active screen nothing else
    // would take the loading view away.
    if (active) showScreen(active->screenId, active->getData(), true, true);
    else hideSwitchLoading();
}

// Rating

void Core::setRated() {
    // Rating also settles the date, so the question is not due any more.
    setRatingDate();
    _dataManager->saveRating();
}

void Core::setRatingDate() {
    _isRateTime = false;
    _dataManager->saveRatingDate();
}

void Core::gotoAppstoreUpdate() { StaticNativeExtension::instance().rateBoxExtension()->gotoAppstoreUpdate(); }
void Core::gotoAppstoreRatings() { StaticNativeExtension::instance().rateBoxExtension()->gotoAppstoreRatings(); }

// Without a tutorial manager the tutorial counts as finished and each element as unlocked.
bool Core::isTutorialFinished() const { return !_tutorialManager || _tutorialManager->isFinished(); }
bool Core::isUnlockedUI(const std::string& element) const {
    return !_tutorialManager || _tutorialManager->isUnlockedUI(element);
}
