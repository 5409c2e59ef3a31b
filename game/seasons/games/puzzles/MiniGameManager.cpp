/*
 * Builds the puzzles of a mine floor from the table and gives each one finishMiniGame as its
 * callback. When a puzzle ends, that callback records it and opens the reward popup if it pays
 * anything.
 */
#include "game/seasons/games/puzzles/MiniGameManager.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/MiniGamesLoaderCSV.h"
#include "game/backend/records/MiniGameStruct.h"
#include "game/screens/PopupManager.h"
#include "game/seasons/games/puzzles/MiniGameRewardPopup.h"

static const Register<MiniGameManager> registered("MiniGameManager", [](auto& c) {
    c.method("testFunctionStartMinigameByDefId", &MiniGameManager::testFunctionStartMinigameByDefId);
});

void MiniGameManager::init(Core* core) { _core = core; }

std::optional<std::vector<Ref<MiniGameStruct>>>
MiniGameManager::getMinigamesForLocation(int locationId, int floorId, const std::vector<int>& alreadyCompleted) {
    if (!_core || !MINIGAMES_ENABLED) return std::nullopt;
    MiniGamesLoaderCSV* table = _core->getLoadersManager()->getMiniGamesLoader();
    std::vector<int> ids = table->getMiniGamesForLocation(locationId, floorId);
    // A floor without puzzles gives nullopt, while one whose puzzles are all solved or inactive
    // gives an empty list. With ids 1 and 2 both completed, the result is a list of size 0.
    if (ids.empty()) return std::nullopt;
    std::vector<Ref<MiniGameStruct>> games;
    for (int id : ids)
        if (table->getActive(id) && !contains(alreadyCompleted, id))
            games.push_back(
                MiniGameStruct::createMiniGameStruct(id, table, bind(this, &MiniGameManager::finishMiniGame)));
    return games;
}

void MiniGameManager::finishMiniGame(int miniGameId, bool autoSolved) {
    if (!_core || _core->isDisposed()) return;
    // This only warns: the puzzle is still recorded and paid. The test function below doesn't look
    // at the switch, so its games can end here while it is off.
    if (!MINIGAMES_ENABLED)
        MurroError::warning("MinigameManager.finishMiniGame - Minigames disabled!",
                            "minigame id " + formatNumber(miniGameId));
    _core->getDataManager()->finishMiniGame(miniGameId, autoSolved);
    if (_core->getLoadersManager()->getMiniGamesLoader()->hasAnyRewards(miniGameId))
        _core->getPopupManager()->showDialog<MiniGameRewardPopup>(Dynamic::object({{"minigame_def_id", miniGameId}}));
}

void MiniGameManager::testFunctionStartMinigameByDefId(int defId) {
    if (!_core) return;
    // The member keeps the game alive after this call returns; starting another replaces it.
    _tested = MiniGameStruct::createMiniGameStruct(defId, _core->getLoadersManager()->getMiniGamesLoader(),
                                                   bind(this, &MiniGameManager::finishMiniGame));
    // An id that gives no game, such as 0, leaves this null.
    if (_tested) _tested->startGame({}, {});
}

void MiniGameManager::dispose_protected() {
    _tested = nullptr;
    _core = nullptr;
    GameManagerInstance::dispose_protected();
}
