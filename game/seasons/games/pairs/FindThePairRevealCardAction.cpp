/*
 * Sends a card reveal to the server at once, or first synchronizes and tries again while gems are
 * marked dirty.
 */
#include "game/seasons/games/pairs/FindThePairRevealCardAction.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/http/ServerApi.h"

FindThePairRevealCardAction::FindThePairRevealCardAction(Core* core, const Dynamic& data, const Reply& callback,
                                                         const Failure& failCallback)
    : _core(core), _data(data), _callback(callback), _failCallback(failCallback) {}

void FindThePairRevealCardAction::callServerApi() {
    if (!_core || _core->isDisposed()) return;
    if (!_core->getGemsDirty())
        return _core->getBackendManagers()->getServerApi()->revealFindThePairCard(_data, _callback, _failCallback);
    // Listen before pinging, so the reply can't be missed. It runs the whole method again, so gems
    // dirtied meanwhile cause another round.
    _core->getDataManager()->onSynchronizeReply.addOnce(bind(this, &FindThePairRevealCardAction::callServerApi));
    _core->getDataManager()->ping();
}
