#include "desk/store/SimulatedOfferWall.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/storage/PersistentStorageService.h"
#include "desk/store/PurchaseDialog.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/managers/GameManagers.h"
#include "game/money/ads/OfferWallManager.h"
#include "game/screens/PopupManager.h"

static const Register<OfferWallBoard, AbstractPopup> registered("OfferWallBoard", [](auto& c) {
    c.method("jobMouseUp_handler", &OfferWallBoard::jobMouseUp_handler);
    c.method("cancelMouseUp_handler", &OfferWallBoard::cancelMouseUp_handler);
});

static int today() { return int(ServerTime::getTimestamp() / 86400); }

void SimulatedOfferWall::InitPlacement(const std::string& placement) {
    if (_prepared.insert(placement).second) onEvent.dispatch({placement, "ready"});
}

void SimulatedOfferWall::ShowOfferWall(const std::string& placement) {
    PopupManager* popups = Core::instance ? Core::instance->getPopupManager() : nullptr;
    if (!popups || !IsPlacementReady(placement))
        return onEvent.dispatch({placement, "not_available", 1, "nobody has prepared it"});
    _shown = placement;
    onEvent.dispatch({placement, "requested"});
    popups->showDialog<OfferWallBoard>(Dynamic::object({{"wall", this}}), {.alwaysOnTop = true});
    onEvent.dispatch({placement, "opened"});
}

int SimulatedOfferWall::getGems(int job) const {
    OfferWallManager* manager = Core::instance->getGameManagers()->getOfferWallManager();
    return GEMS[job] * (manager && manager->isPromotion() ? 2 : 1);
}

/// Sponsors remember on which day.
static std::string keyOf(int job) { return "desk_offer_wall_job" + formatNumber(job + 1); }
bool SimulatedOfferWall::isDone(int job) const {
    return PersistentStorageService::instance().getInt(keyOf(job), 0) == today();
}

void SimulatedOfferWall::doJob(int job) {
    if (isDone(job)) return;
    PersistentStorageService::instance().setInt(keyOf(job), today());
    _pay("job" + formatNumber(job + 1) + "-" + formatNumber(today()), getGems(job));
    Core::instance->getDataManager()->ping(); // the answer brings the news
}

// The board

void OfferWallBoard::show_protected() {
    _prototypeInstance = PurchaseDialog::buildFrom("offer_wall.xml", this, _ui);
    refresh();
    AbstractPopup::show_protected();
}

void OfferWallBoard::hide() {
    AbstractPopup::hide();
    if (auto* wall = _data["wall"].to<SimulatedOfferWall>()) wall->boardClosed();
}

void OfferWallBoard::refresh() {
    auto* wall = _data["wall"].to<SimulatedOfferWall>();
    for (int job = 0; wall && job < SimulatedOfferWall::JOBS; ++job) {
        std::string number = formatNumber(job + 1);
        setText("gems" + number, formatNumber(wall->getGems(job)));
        getElement("job" + number)->setVisible(!wall->isDone(job));
        getElement("done" + number)->setVisible(wall->isDone(job));
    }
}

void OfferWallBoard::jobMouseUp_handler(const GMouseInput& input) {
    auto* button = dynamic_cast<GUIElement*>(input.target.get());
    auto* wall = _data["wall"].to<SimulatedOfferWall>();
    if (!button || !wall) return;
    wall->doJob(button->getName().back() - '1');
    refresh();
}

void OfferWallBoard::cancelMouseUp_handler(const GMouseInput&) { hideDialog(); }
