#include "game/world/hero/OnStartSkinSelectionManager.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/screens/PopupManager.h"
#include "game/screens/popups/ExitGamePopup.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/hero/SkinPopups.h"

static constexpr double BACKGROUND_CHANGES = 0.6; // seconds in which the loading screen fades

static std::string getSetting() { return "start_skin_" + Session::getUid(); }

OnStartSkinSelectionManager::OnStartSkinSelectionManager(Core* core, GNode* node)
    : _core(core), _selected(PersistentStorageService::instance().getInt(getSetting())) {
    _popups = GNode::createWithComponent<PopupManager>("skinSelectionPopups");
    node->addChild(_popups->getNode());
    _popups->setup(core);
}

void OnStartSkinSelectionManager::show() {
    _hidden = false;
    _core->hideAllDialogs();
    _opening = GTween::delay(BACKGROUND_CHANGES, bind(this, [this] {
                                 _popups->showDialog<OnStartSkinSelectionPopup>(
                                     Dynamic::object(), {.alwaysOnTop = true, .multiInstance = false});
                             }));
}

void OnStartSkinSelectionManager::hide() {
    _hidden = true;
    hideAllDialogs();
}

void OnStartSkinSelectionManager::hideAllDialogs() {
    _opening.stop();
    if (_popups) _popups->hideAllDialogs();
}

void OnStartSkinSelectionManager::update(double deltaMs) {
    if (_popups) _popups->update(deltaMs);
}

void OnStartSkinSelectionManager::select(int skinId) {
    if (skinAlreadySelected()) return;
    _selected = skinId;
    PersistentStorageService::instance().setInt(getSetting(), skinId);
    onSkinSelect.dispatch();
}

void OnStartSkinSelectionManager::forget() { PersistentStorageService::instance().setInt(getSetting(), 0); }

bool OnStartSkinSelectionManager::back() {
    if (_hidden || !_popups) return false;
    for (const Class* open : {&Class::of<OnStartSkinSelectionConfirmPopup>(), &Class::of<ExitGamePopup>()})
        if (std::vector<AbstractPopup*> popups = _popups->getDialogsByClass(*open); !popups.empty()) {
            _popups->hideDialog(popups.front());
            return true;
        }
    _popups->showDialog<ExitGamePopup>(Dynamic::object(), {.alwaysOnTop = true});
    return true;
}

void OnStartSkinSelectionManager::dispose_protected() {
    if (_popups) _popups->getNode()->dispose();
    AbstractGameObject::dispose_protected();
}
