#pragma once
#include "base/Callback.h"
#include <map>
#include <string>

class MiniGamesLoaderCSV;

enum class MinigameType { PUZZLE, SLIDING_PUZZLE };
/// What starts it: the hero steps on its cell, digs its tile, or talks to whoever stands there.
enum class MinigameTriggerType { STEP, TILE, NPC };

/// A small puzzle that waits on one cell of a mine. It is played in a scene of its own, which the device's service for
/// mini-games shows; until it is solved it can be begun again and again.
class MiniGameStruct : public Object {
public:
    /// The record for a row of the table; null and a warning when there can't be one. `solved` hears the row, and
    /// whether the game solved it for the player.
    static Ref<MiniGameStruct> createMiniGameStruct(int id, MiniGamesLoaderCSV* loader,
                                                    const Callback<int, bool>& solved);

    int getDefId() const { return _def_id; }
    int getX() const { return _x; } // column
    int getY() const { return _y; } // row
    bool isActive() const { return _active && !_alreadyFinished; }
    bool isStepTrigger() const { return _triggerType == MinigameTriggerType::STEP; }
    bool isTileTrigger() const { return _triggerType == MinigameTriggerType::TILE; }
    bool isNpcTrigger() const { return _triggerType == MinigameTriggerType::NPC; }
    int getTriggerId() const { return _triggerId; } // the tile or the person that it puts there

    /// One of the callbacks comes when the player has left the scene.
    void startGame(const Callback<>& successCallback, const Callback<>& cancelCallback);
    void gameFinished() { gameSuccess(false); }
    void gameAutoSolved() { gameSuccess(true); }
    void gameCanceled();
    std::string typeToString() const; // the scene's name, and that of the kind in the table

    static MinigameType stringToType(const std::string& value);
    static MinigameTriggerType stringToTriggerType(const std::string& value);

protected:
    using Config = std::map<std::string, std::string>;
    virtual void parseConfig(const Config& config);
    virtual int getRows() const { return 0; }
    virtual int getColumns() const { return 0; }
    static std::string getStringValueFromConfig(const Config& config, const std::string& key,
                                                const std::string& fallback);
    static int getIntValueFromConfig(const Config& config, const std::string& key, int fallback);

private:
    void parseDataFromLoader(MiniGamesLoaderCSV* loader);
    void gameSuccess(bool autoSolved);

    int _def_id = 0, _triggerId = 0, _x = 0, _y = 0, _locationId = 0, _floorId = 0, _difficulty = 0;
    int _autoSolveTImer = 0; // seconds until the scene offers to solve it; below 0: never
    std::string _name;
    MinigameType _type = MinigameType::PUZZLE;
    MinigameTriggerType _triggerType = MinigameTriggerType::STEP;
    std::string _mobileAsset, _headerLoca, _solveButtonLoca, _finishedPopupInfoLoca, _finishedPopupContinueLoca,
        _skipMiniGameTextLoca, _skipMiniGameConfirmLoca, _skipMiniGameCancelLoca;
    bool _alreadyFinished = false, _active = false;
    Callback<> _successCallback, _cancelCallback;
    Callback<int, bool> _solved;
};

/// Pieces that lie beside a picture go back into it.
class PuzzleMiniGameStruct : public MiniGameStruct {};

/// The blocks of a picture are pushed around one hole until it is whole.
class SlidingPuzzleMiniGameStruct : public MiniGameStruct {
protected:
    void parseConfig(const Config& config) override;
    int getRows() const override { return _puzzleRows; }
    int getColumns() const override { return _puzzleColumns; }

private:
    int _puzzleRows = 0, _puzzleColumns = 0;
};
