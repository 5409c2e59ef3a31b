#include "desk/store/SimulatedOfferWall.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/Config.h"
#include "client/storage/PersistentStorageService.h"
#include "desk/driver/Driver.h"
#include "desk/phone/Told.h"
#include "desk/server/ServerLine.h"
#include "desk/store/PurchaseDialog.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/managers/GameManagers.h"
#include "game/money/ads/OfferWallManager.h"
#include "game/screens/PopupManager.h"
#include "host/services/DeviceLibraries.h"

static const Register<OfferWallBoard, AbstractPopup> registered("OfferWallBoard", [](auto& c) {
    c.method("jobMouseUp_handler", &OfferWallBoard::jobMouseUp_handler);
    c.method("cancelMouseUp_handler", &OfferWallBoard::cancelMouseUp_handler);
});

// The jobs

namespace {

constexpr int GEMS[] = {2, 4, 6};

int today() { return int(ServerTime::getTimestamp() / 86400); }

int getGems(int job) { // more while a promotion runs
    OfferWallManager* manager = Core::instance->getGameManagers()->getOfferWallManager();
    return GEMS[job] * (manager && manager->isPromotion() ? 2 : 1);
}

/// Sponsors remember on which day.
std::string keyOf(int job) { return "desk_offer_wall_job" + formatNumber(job + 1); }
bool isDone(int job) { return PersistentStorageService::instance().getInt(keyOf(job), 0) == today(); }

void doJob(int job) {
    if (isDone(job)) return;
    std::string id = "job" + formatNumber(job + 1) + "-" + formatNumber(today());
    Dynamic reward = Dynamic::object({{"id", id}, {"amount", getGems(job)}});
    std::string answer =
        ServerLine::ask(Config::GATEWAY_URL, "server-api/desk-sponsor", reward.toJson()).value_or("{}");
    if (Dynamic::fromJson(answer)["status"].toText() != "success") return; // he can do it again
    PersistentStorageService::instance().setInt(keyOf(job), today());
    Core::instance->getDataManager()->ping(); // the answer brings the news
}

} // namespace

// The board

bool OfferWallBoard::open(const Callback<>& closed) {
    PopupManager* popups = Core::instance ? Core::instance->getPopupManager() : nullptr;
    if (popups) popups->showDialog<OfferWallBoard>(Dynamic::object({{"closed", closed}}), {.alwaysOnTop = true});
    return popups;
}

void OfferWallBoard::show_protected() {
    _prototypeInstance = PurchaseDialog::buildFrom("offer_wall.xml", this, _ui);
    refresh();
    AbstractPopup::show_protected();
}

void OfferWallBoard::hide() {
    AbstractPopup::hide();
    _data["closed"]();
}

void OfferWallBoard::refresh() {
    _shownGems = getGems(0);
    for (int job = 0; job < int(std::size(GEMS)); ++job) {
        std::string number = formatNumber(job + 1);
        setText("gems" + number, formatNumber(getGems(job)));
        getElement("job" + number)->setVisible(!isDone(job));
        getElement("done" + number)->setVisible(isDone(job));
    }
}

/// The doubling may end over it.
void OfferWallBoard::update_protected(double deltaMs) {
    AbstractPopup::update_protected(deltaMs);
    if (_shownGems != getGems(0)) refresh();
}

void OfferWallBoard::jobMouseUp_handler(const GMouseInput& input) {
    auto* button = dynamic_cast<GUIElement*>(input.target.get());
    if (!button) return;
    doJob(button->getName().back() - '1');
    refresh();
}

void OfferWallBoard::cancelMouseUp_handler(const GMouseInput&) { hideDialog(); }

// As the network's wall

void SimulatedIronSourceWall::showOfferwall(const std::string&) {
    bool isOpen = OfferWallBoard::open(bind(this, [this] {
        if (_listener) _listener->onOfferwallClosed();
    }));
    if (isOpen) _listener->onOfferwallOpened();
    else _listener->onOfferwallShowFailed(1, "nobody plays");
}

void SimulatedIronSourceWall::jobsChanged() {
    if (_listener) _listener->onOfferwallAvailable(isOfferwallAvailable());
}

// As Tapjoy's

void SimulatedTapjoy::connect(const std::string&, const std::string& userId) {
    Told::add("tapjoy user " + userId);
    GTween::delay(0, bind(this, [this] {
                      if (_listener) _listener->onConnectSuccess();
                  }));
}

void SimulatedTapjoy::setUserId(const std::string& userId) { Told::add("tapjoy user " + userId); }

void SimulatedTapjoy::requestContent(const std::string& placement) {
    GTween::delay(1, bind(this, [this, placement] {
                      if (isContentAvailable(placement)) _loaded.insert(placement);
                      if (_listener) _listener->onRequestSuccess(placement);
                      if (_listener && isContentReady(placement)) _listener->onContentReady(placement);
                  }));
}

void SimulatedTapjoy::showContent(const std::string& placement) {
    bool isOpen = OfferWallBoard::open(bind(this, [this, placement] {
        if (_listener) _listener->onContentDismissed(placement);
    }));
    if (!isOpen) return;
    _loaded.erase(placement);
    _listener->onContentShown(placement);
}

static const bool worded = (Driver::addWord("sponsors",
                                            [](Driver&, const Driver::Words& words) {
                                                OfferWallBoard::hasJobs = words.size() < 2 || words[1] != "gone";
                                                if (auto* wall = dynamic_cast<SimulatedIronSourceWall*>(
                                                        DeviceLibraries::get().ironSourceWall.get()))
                                                    wall->jobsChanged();
                                            }),
                            true);
