#include "desk/driver/Driver.h"
#include "game/Core.h"
#include "game/managers/GameManagers.h"
#include "game/screens/PopupManager.h"
#include "game/seasons/games/puzzles/MiniGameManager.h"
#include <stdexcept>

/// `go campLowerScreen {"objectId":3,"actionType":"storage"}` shows a screen, as the game itself would.
static const bool worded = [] {
    Driver::addWord("go", [](Driver& driver, const Driver::Words& w) {
        if (!Core::instance || w.size() < 2) throw std::runtime_error("go SCREEN DATA, while somebody plays");
        Core::instance->showScreen(w[1], w.size() > 2 ? Dynamic::fromJson(w[2]) : Dynamic::object());
        driver.frame();
    });
    // `popup NoenergyPopup {"lastMineId":1}` opens one by the name of its class, or of its template.
    Driver::addWord("popup", [](Driver& driver, const Driver::Words& w) {
        if (!Core::instance || !Core::instance->getPopupManager() || w.size() < 2)
            throw std::runtime_error("popup CLASS DATA, while somebody plays");
        Dynamic data = w.size() > 2 ? Dynamic::fromJson(w[2]) : Dynamic::object();
        if (w[1].ends_with("Prefab")) Core::instance->getPopupManager()->showDialogByPopupId(w[1], data);
        else Core::instance->getPopupManager()->showDialog(w[1], data);
        driver.frame();
    });
    Driver::addWord("minigame", [](Driver& driver, const Driver::Words& w) {
        if (!Core::instance || !Core::instance->getGameManagers() || w.size() < 2)
            throw std::runtime_error("minigame ID, while somebody plays");
        Core::instance->getGameManagers()->getMinigamesManager()->testFunctionStartMinigameByDefId(
            Dynamic(w[1]).toInt());
        driver.frame();
    });
    return true;
}();
