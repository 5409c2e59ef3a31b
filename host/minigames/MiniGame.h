#pragma once
#include "engine/GCallback.h"
#include "engine/geom/GPoint.h"
#include "engine/gui/GUIElement.h"
#include <string>
#include <vector>

class GNode;
class GSprite;
class GUI;
class GUITextLabel;
class GBitmap;

/// One kind of puzzle, played on a table of its own: what all of them share. A picture in a frame, a title, a way out, a
/// button that solves it once the player has tried for long enough, a question before that, and a word at the end.
///
/// The table is 2048 by 1536 units; longer screens show more at its sides, higher ones above and below.
class MiniGame : public Object {
public:
    enum GameState { Solved = 0, Playing = 1, Starting = 2, Canceled = 3 };
    static constexpr double WIDTH = 2048, HEIGHT = 1536;
    static constexpr GPoint BOARD{1024, 804}; // its middle
    static constexpr double BOARD_SIZE = 1000;

    const std::string& getGameName() const { return _gameName; }

    // Before a start
    void ConfigureUI(const std::string& solveButtonText, const std::string& topTitleText,
                     const std::string& finishedGameInfoText, const std::string& finishedGamePopupContinueText);
    void ConfigureSkipDialogTexts(const std::string& solveGameConfirmPopupText,
                                  const std::string& solveGameConfirmPopupOkButtonText,
                                  const std::string& solveGameConfirmPopupCancelButtonText);
    void ConfigureGame(int difficulty, int rows, int columns, int autoSolveTimer, const std::string& imageURL);
    // They come with the last piece, while the picture is still shown: who has solved it may never touch "Continue"
    GCallback0 OnFinishedCallback, OnAutoSolvedCallback, OnCancelledCallback;

    void StartGame(GNode* table);
    void InvokeFinishedCallback(); // of a solved game, or of one that solved itself
    void InvokeCancelledCallback() { OnCancelledCallback.dispatch(); }
    void OnGameFinished(); // it goes; whoever wanted to hear how it ended has

    // Each frame
    void Update(double seconds);
    void resize(const GRectangle& seen, const GRectangle& safeArea); // the corner's buttons stay in the latter
    void press(const GPoint& point);
    void move(const GPoint& point);
    void release(const GPoint& point);
    bool back(); // the back key

    // What the buttons do
    void OpenSolveConfirmPopup();
    void CloseSolveConfirmPopup();
    void AutoSolvePuzzle();
    void CloseGame() { OnGameFinished(); } // it is solved
    void CancelGame();

    GameState getState() const { return state; }
    bool isSolveButtonUsable() const { return _hasAutoSolve && _currentAutoSolveTime < 0; }

protected:
    explicit MiniGame(std::string gameName) : _gameName(std::move(gameName)) {}
    virtual void setupBoard(GNode& board) = 0; // lays everything out, and ends in `Playing`
    virtual void clearBoard() {} // the game ends, however that came
    virtual void solveBoard() = 0; // puts all into place
    virtual void updateBoard(double /*seconds*/) {}
    virtual void pressBoard(const GPoint& /*point*/) {} // in the board's units, from its middle
    virtual void moveBoard(const GPoint& /*point*/) {}
    virtual void releaseBoard(const GPoint& /*point*/) {}
    void GameIsFinished();
    void onDispose() override;

    int _difficulty = 0, _rows = 0, _columns = 0;
    Ref<GBitmap> _picture; // square
    GameState state = Starting;

private:
    struct Control {
        WeakRef<GUIElement> element;
        WeakRef<GUIElement> popup; // that it stands in; null: on the table
        void (MiniGame::*click)();
    };
    GUI* addLayer(const char* name, GNode* table);
    GUIElement* element(const char* name) const;
    void setText(const char* name, const std::string& text);
    void addControl(const char* name, const char* popup, void (MiniGame::*click)());
    Control* controlAt(const GPoint& point);
    bool isOpen(const char* popup) const;
    void open(const char* popup, bool value);
    void showCountdown();
    void animatePopups(double seconds);

    std::string _gameName, _imageURL;
    bool _hasAutoSolve = false, _autoSolved = false;
    double _maxAutoSolveTimer = 0, _currentAutoSolveTime = 5, _popupTime = 0;
    std::vector<std::pair<std::string, std::string>> _texts; // for the elements of that name
    Ref<GNode> _scene;
    WeakRef<GSprite> _table;
    WeakRef<GNode> _board;
    WeakRef<GUI> _tableUi, _cornerUi, _popupUi;
    std::vector<Ref<GUITextLabel>> _labels;
    std::vector<Control> _controls;
    WeakRef<GUIElement> _pressed;
};
