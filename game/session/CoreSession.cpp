/*
 * Hands the host's calls on to a single Core, which the session makes at its own construction and
 * holds for good. install() has to come first, since it sets the factory and the console that the
 * host works with. The one part with a strict order is the end: follow-ups are cut off, the hero
 * is reported, dialogs close, the core says goodbye, and its disposal comes last.
 */
#include "game/session/CoreSession.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/console/HostDevConsole.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenShape.h"
#include "game/world/mine/MineScreen.h"

void CoreSession::install() {
    create = []() -> Ref<IGameSession> { return make<CoreSession>(); };
    DevConsoleFactory::setDevConsole(make<HostDevConsole>());
}

CoreSession::CoreSession() : _core(make<Core>()) {}
void CoreSession::init(GNode* root) { _core->init(root); }
void CoreSession::update(double milliseconds) { _core->update(milliseconds); }
// A disposed core is not asked, and the answer is false.
bool CoreSession::onSystemBackButton() { return !_core->isDisposed() && _core->onSystemBackButton(); }
GCallback0& CoreSession::onRestart() { return _core->onRestart; }
GCallback0& CoreSession::onAttachConsole() { return _core->onAttachConsole; }
// The data manager is made in createLoginServices(); until then the answer is 0.
int CoreSession::getLastMine() { return _core->getDataManager() ? _core->getDataManager()->getLastMine() : 0; }
int CoreSession::getLastRegion() { return _core->getDataManager() ? _core->getDataManager()->getLastRegion() : 0; }

void CoreSession::refreshResolution(const GPoint& size, const GPoint& safeSize, const GPoint& safePosition,
                                    bool isOrientationLeft) {
    if (!_core->isDisposed())
        _core->getScreenShape()->refreshResolution(size, safeSize, safePosition, isOrientationLeft);
}

/// Nothing that the player did is lost. What would follow an answer, such as a mine that opens, has nowhere to go.
void CoreSession::onDispose() {
    if (DataManager* data = _core->getDataManager()) data->endFollowUps();
    ScreenManager* screens = _core->getScreenManager();
    // The cast gives null for any other screen, so only an open mine reports its hero.
    if (auto* mine = screens ? dynamic_cast<MineScreen*>(screens->getActiveScreenComponent()) : nullptr)
        mine->reportHero();
    if (!_core->isDisposed()) {
        _core->hideAllDialogs(); // while all that their ends may ask for is still there
        _core->sayGoodbye();
    }
    _core->dispose();
    IGameSession::onDispose();
}
