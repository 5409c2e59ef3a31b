#pragma once
#include "base/Dynamic.h"
#include "base/Object.h"
#include "engine/tween/RunningTween.h"
#include <string>
#include <vector>

class AbstractPopup;
class Core;
class ErrorView;
class ILoadingSnapshot;
class LoadingNew;
class LoadingProgressCounterManager;
class MouseLock;
class NoConnectionIndicator;

/// What comes between the player and the game: the loading, the view that says what went wrong, and the locks on his
/// input.
class Curtain : public Object {
public:
    // What is loading, for the log
    static constexpr const char* LOAD_PROGRESS_INIT_ASSETS = "Stashing fish in the toilets...";
    static constexpr const char* LOAD_PROGRESS_INIT_FACEBOOK = "Hiding food and keys in the cupboards...";
    static constexpr const char* LOAD_PROGRESS_LOG = "Accidentally unleashing godly curses...";
    static constexpr const char* LOAD_PROGRESS_XML = "Planting watermelons in a desert (maybe in tundra too)...";
    static constexpr const char* LOAD_PROGRESS_LANG = "Polishing Murro's pickaxe...";
    static constexpr const char* LOAD_PROGRESS_GAME = "Setting up puzzles no one can solve...";
    static constexpr const char* LOAD_PROGRESS_CAMP_NPC = "Implementing cats that bark...";
    static constexpr const char* LOAD_PROGRESS_MINE_ASSETS = "Implementing cats that bark...";

    explicit Curtain(Core& core);

    // The start has a loading screen, with a bar that counts its steps
    void createInitialLoading(const Callback<>& created); // and shows it
    LoadingNew* getInitialLoading() const { return _initialLoading; } // null before that
    void hideLoadingContent(); // its background stays, and a login lies over it
    void showLoadingContent();
    void displayPidInLoading();
    void initializeProgressCounter();
    void addProgress(const std::string& step, int percent);
    void setLoadingProgressStep(const std::string& step); // it begins now
    void hideIntroLoading(); // once the bar is full; the game appears
    void update(double delta);

    // Later a popup covers what takes time. The callback is called once it does. A change of screen has a way back by
    // itself; for others `wayBack` is called when the player is tired of waiting
    void showLoading(const Dynamic& callback = {}, bool isInitial = false, const Dynamic& wayBack = {});
    void hideSwitchLoading();
    bool isShowingLoading() const { return _switchScreenLoading; }
    /// Makes a picture of the game to show instead.
    ILoadingSnapshot* getLoadingSnapshot();

    // What went wrong. From the first of these on the game stands still, and the view's button begins a new session
    ErrorView* showErrorView();
    void error(const std::string& description, const std::string& errorKey, const std::string& developerMessage = "");
    void errorNewServerVersion();
    void errorNewClientVersion();
    void errorSupport();
    void IOError_handler();
    void onMurroErrorHandler(const std::string& errorKey, const std::string& message);
    bool isError() const { return _isError; }
    bool wasError() const { return _wasError; } // since the last restart
    void forgetError() { _wasError = false; }
    static void openSupport();
    void showNoConnectionIndicator();
    void hideNoConnectionIndicator();

    // Input locks, by the kinds of MouseLock; they count from `initializeProgressCounter` on
    void disableMouse(int lockType);
    void enableMouse(int lockType);
    /// Something that covered the game has come or gone: for a quarter of a second taps count for nothing, and so does one
    /// that has begun. Buttons that appear or move need no such call: `GPointer` knows that nobody has seen them yet.
    void rest();
    bool takesInput() const; // nobody holds it back

protected:
    void onDispose() override;

private:
    void hideLoadingIntro_callback();
    void onLoadingProgress(double value, const std::string& step);
    void covered();
    void letTap(bool value);

    Core& _core;
    Ref<LoadingNew> _initialLoading;
    Ref<LoadingProgressCounterManager> _loadingProgress;
    Ref<AbstractPopup> _switchScreenLoading;
    std::vector<Dynamic> _waiting; // for it to cover the screen
    Ref<ILoadingSnapshot> _loadingSnapshot;
    Ref<ErrorView> _errorView;
    Ref<NoConnectionIndicator> _connectionIndicator;
    Ref<MouseLock> _mouseLock;
    RunningTween _rest;
    bool _isError = false, _wasError = false;
};
