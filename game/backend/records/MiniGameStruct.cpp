/*
 * Builds the record of a mini-game from its table row and runs it in the device's scene. The
 * factory picks the subclass by the type's name, then reads the columns and the key-value config,
 * where a subclass can add keys of its own. startGame registers the handlers, sends texts and
 * settings, and only then starts the scene. The scene answers through those handlers: a solution
 * is recorded once and closes the game for good, while a cancel leaves it open for another try.
 */
#include "game/backend/records/MiniGameStruct.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/backend/loaders/csv_loaders/MiniGamesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "host/services/IMiniGamesExtension.h"
#include "host/services/StaticNativeExtension.h"

namespace {

/// The scenes' names, and who fills them in.
constexpr struct {
    MinigameType type;
    // Serves twice: as the word in the table's type column and as the name under which the scene
    // is addressed. A change has to be made in all these places.
    const char* name;
    // The lambdas capture nothing, so they convert to plain function pointers and the table can
    // stay constexpr.
    Ref<MiniGameStruct> (*create)();
} MINIGAMES[] = {
    {MinigameType::PUZZLE, "PuzzleGame", [] { return Ref<MiniGameStruct>(make<PuzzleMiniGameStruct>().get()); }},
    {MinigameType::SLIDING_PUZZLE, "SlidingPuzzleGame",
     [] { return Ref<MiniGameStruct>(make<SlidingPuzzleMiniGameStruct>().get()); }},
};

} // namespace

// From the table

Ref<MiniGameStruct> MiniGameStruct::createMiniGameStruct(int id, MiniGamesLoaderCSV* loader,
                                                         const Callback<int, bool>& solved) {
    if (id <= 0 || !loader) {
        MurroError::warning("MiniGameStruct.createMiniGameStruct",
                            "invalid input data p_id: " + formatNumber(id) +
                                " p_loader == null: " + (loader ? "false" : "true"));
        return nullptr;
    }
    // An unknown name comes back as PUZZLE with a warning, so such a row still yields a playable
    // record, not null.
    MinigameType type = stringToType(loader->getType(id));
    for (const auto& kind : MINIGAMES) {
        if (kind.type != type) continue;
        Ref<MiniGameStruct> game = kind.create();
        // The id has to be set before parsing, which looks up each column by it.
        game->_def_id = id;
        game->_solved = solved;
        // Called on the finished object, not from a constructor, so that the virtual parseConfig
        // reaches the subclass.
        game->parseDataFromLoader(loader);
        return game;
    }
    return nullptr;
}

void MiniGameStruct::parseDataFromLoader(MiniGamesLoaderCSV* loader) {
    _locationId = loader->getLocation(_def_id);
    _floorId = loader->getFloor(_def_id);
    _x = loader->getColumnX(_def_id);
    _y = loader->getRowY(_def_id);
    _name = loader->getName(_def_id);
    _difficulty = loader->getDifficulty(_def_id);
    _autoSolveTImer = loader->getAutoSolve(_def_id);
    _type = stringToType(loader->getType(_def_id));
    _triggerType = stringToTriggerType(loader->getShowObjectType(_def_id));
    _triggerId = loader->getShowObjectId(_def_id);
    _active = loader->getActive(_def_id);
    parseConfig(loader->getConfig(_def_id));
}

// The defaults apply only to missing keys; a key with an empty value keeps the empty text.
void MiniGameStruct::parseConfig(const Config& config) {
    _headerLoca = getStringValueFromConfig(config, "header_loc", "GUI3357");
    _solveButtonLoca = getStringValueFromConfig(config, "solve_button_loc", "GUI0039");
    _finishedPopupInfoLoca = getStringValueFromConfig(config, "finished_popup_info_loc", "GUI0026");
    _finishedPopupContinueLoca = getStringValueFromConfig(config, "finished_popup_continue_loc", "GUI3679");
    _mobileAsset = getStringValueFromConfig(config, "mobile_asset", "puzzle_obrazok_egypt_kluc");
    _skipMiniGameTextLoca = getStringValueFromConfig(config, "skip_mini_game_text_loc", "GUI0085");
    _skipMiniGameConfirmLoca = getStringValueFromConfig(config, "skip_mini_game_confirm_loc", "GUI0014");
    _skipMiniGameCancelLoca = getStringValueFromConfig(config, "skip_mini_game_cancel_loc", "GUI0015");
}

void SlidingPuzzleMiniGameStruct::parseConfig(const Config& config) {
    // The base reads the texts and the picture that both kinds share; without this call they would
    // stay empty.
    MiniGameStruct::parseConfig(config);
    _puzzleRows = getIntValueFromConfig(config, "puzzle_rows", 5);
    _puzzleColumns = getIntValueFromConfig(config, "puzzle_columns", 5);
}

std::string MiniGameStruct::getStringValueFromConfig(const Config& config, const std::string& key,
                                                     const std::string& fallback) {
    auto found = config.find(key);
    return found != config.end() ? found->second : fallback;
}

int MiniGameStruct::getIntValueFromConfig(const Config& config, const std::string& key, int fallback) {
    auto found = config.find(key);
    // Two defaults are at work: a missing key gives the caller's fallback, while text that is no
    // number gives 0. For "puzzle_rows" that is 5 against 0.
    return found != config.end() ? ReflectUtil::stringToIntDef(found->second, 0) : fallback;
}

MinigameType MiniGameStruct::stringToType(const std::string& value) {
    // The comparison is case-sensitive, unlike that of the trigger types below.
    for (const auto& kind : MINIGAMES)
        if (value == kind.name) return kind.type;
    MurroError::warning("MiniGameStruct.stringToType", "invalid _p_value " + value);
    return MinigameType::PUZZLE;
}

MinigameTriggerType MiniGameStruct::stringToTriggerType(const std::string& value) {
    // Lower case first, so "NPC" and "npc" are the same. Empty and unknown words end as STEP, each
    // with its own warning.
    std::string type = toLowerCase(value);
    if (type == "npc") return MinigameTriggerType::NPC;
    if (type == "tile") return MinigameTriggerType::TILE;
    if (type != "step")
        MurroError::warning("MiniGameStruct.stringToTriggerType",
                            type.empty() ? "p_value is null!" : "invalid _p_value " + type);
    return MinigameTriggerType::STEP;
}

std::string MiniGameStruct::typeToString() const {
    for (const auto& kind : MINIGAMES)
        if (kind.type == _type) return kind.name;
    return MINIGAMES[0].name;
}

// Playing

void MiniGameStruct::startGame(const Callback<>& successCallback, const Callback<>& cancelCallback) {
    // Each start replaces the callbacks of the one before, so a retry answers to its latest
    // caller.
    _successCallback = successCallback;
    _cancelCallback = cancelCallback;
    IMiniGamesExtension& scene = *StaticNativeExtension::instance().miniGamesExtension();
    const std::string game = typeToString();
    // The handlers are registered before the scene starts, so that no ending can come without a
    // receiver.
    scene.gameFinishedCallback(game, bind(this, &MiniGameStruct::gameFinished));
    scene.gameAutoSolvedCallback(game, bind(this, &MiniGameStruct::gameAutoSolved));
    scene.gameCancelledCallback(game, bind(this, &MiniGameStruct::gameCanceled));
    DWHEvents::sendMinigameStart(_def_id);

    auto trans = [](const std::string& key) { return LocalizationManager::trans(key); };
    scene.configureUI(game, trans(_solveButtonLoca), trans(_headerLoca), trans(_finishedPopupInfoLoca),
                      trans(_finishedPopupContinueLoca));
    // The scene's cancel button is the one that solves the puzzle: it says "yes" to the question.
    scene.configureSkipDialogTexts(game, trans(_skipMiniGameTextLoca), trans(_skipMiniGameCancelLoca),
                                   trans(_skipMiniGameConfirmLoca));
    // Rows and columns come from virtual getters: the plain puzzle sends 0 for both, the sliding
    // one what its config says.
    scene.configureGame(game, _difficulty, getRows(), getColumns(), _autoSolveTImer, _mobileAsset);
    scene.startGame(game);
}

/// It counts from this moment on, though the scene still shows the picture: the player may put his phone away now. The
/// hero goes on when the game is back on.
void MiniGameStruct::gameSuccess(bool autoSolved) {
    // Only the first report of a solution counts, whether by the player or by the scene. The flag
    // is set before the callback runs, so isActive is already false for anybody who asks from
    // there.
    if (std::exchange(_alreadyFinished, true)) return;
    _solved(_def_id, autoSolved);
    GTween::delay(0, _successCallback);
}

void MiniGameStruct::gameCanceled() {
    // The finished flag stays untouched here, so isActive can remain true and the game can be
    // started again.
    _cancelCallback();
    // The id is copied into the lambda, so the delayed event doesn't need this record to exist any
    // more.
    GTween::delay(0, bind([id = _def_id] { DWHEvents::sendMinigameCanceled(id); }));
}
