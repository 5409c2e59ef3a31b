#pragma once
#include "engine/tween/RunningTween.h"
#include "game/backend/records/CookingEventDefs.h"
#include "game/screens/templates/MurroBehaviour.h"
#include "host/wrapper/Prefab.h"
#include <map>

class Image;
class ScrollView;
class Text;
namespace wrapper {
class Button;
}

/// A tile of the road: what came out of the sack there, and at the end of each row a bonus.
class CookingEventMapElement : public MurroBehaviour {
public:
    WeakRef<Image> BgImage, IngredientImage;
    WeakRef<Text> NumberText, BonusText;
    WeakRef<RectTransform> CurrentImage, BonusPanel, RoadImage;

    void Set(int number, int bonus); // 0: no checkpoint
    void setRoad(int x, int y); // the side on which the tile before it lies; 0 0: it is the first
    void setCurrent(bool value);
    void Reveal(const CookingEventItemDef& item, MurroBehaviour& parent);
    void Clear(); // what lay there is back in the sack
    void fadeBonus(double alpha);
    int getItem() const { return _item; } // 0: nothing lies there

private:
    int _bonus = 0, _item = 0;
    RunningTween _bonusFade, _roadFade;
};

/// The game: tile after tile the server draws something out of the sack. Equal things count more and more, burnt pots
/// spoil the dish: with the third one it ends, or costs gems.
class CookingRoadGame : public MurroBehaviour {
public:
    static constexpr int MAX_DEATH_TOKENS = 3;
    WeakRef<ScrollView> RoadScroll;
    WeakRef<RectTransform> Road, SackImage, Banner, BannerRow, DeathPanel, DeathLine, StopPanel, ResultPanel, SackPanel,
        SackItems;
    std::vector<WeakRef<RectTransform>> DeathTokens; // those that were found
    std::vector<WeakRef<Image>> BannerImages; // one for each equal thing
    WeakRef<Text> ScoreText, SackText, BannerText, DeathCostText, StopText, ResultText, CombosText;
    WeakRef<Text> DeathWholeText, DeathScoreText, FlyingScore;
    WeakRef<wrapper::Button> AddButton, FinishButton;
    Ref<Prefab> TilePrefab, IngredientPrefab, FlyingPrefab;
    Callback<> onFinished; // the points are in

    void listen(); // for the server; a game may wait already
    void leave(); // the screen goes
    bool goBack(); // the back key; false: nobody plays
    void OnAddClicked();
    void OnFinishClicked();
    void OnSackClicked(); // what is left in it, and what combos pay
    void OnContinueClicked(); // he goes on after all
    void OnStopClicked();
    void OnPayClicked(); // for the last burnt pot
    void OnCollectClicked();
    void Update(double deltaMilliseconds) override;

private:
    /// What is going on, in the order of a game.
    enum class State {
        IDLE,
        INTRO,
        READY,
        ASKED, // for the next thing out of the sack
        DRAWING, // it is on its way to the road, or back
        DEATH, // three burnt pots: he pays, or stops
        CONFIRM_STOP,
        ENDING, // asked for the result
        RESULT,
        COLLECTING
    };
    /// What he taps, and what the server says.
    enum class Event { ADD, FINISH, GO_ON, STOP, PAY, COLLECT, ITEM, SCORE, SILENCE };
    bool lets(Event event) const; // the state lets it in; all others change nothing
    void setState(State state);

    const CookingEventDef& event() const;
    void begin();
    void createRoad();
    void showTile(); // where he stands is in view
    void itemAdded(int itemId, int score);
    void takeOut(const CookingEventItemDef& item, int score);
    void reveal(const CookingEventItemDef& item, int score);
    void flyScore(int score, GUIElement& from);
    void scoreLanded(int score);
    void potBurnt(); // one more, or the last one
    void drawn(); // all has landed
    void gameEnded(int gameScore, int totalScore);
    void afterPayment();
    void showBanner(double fadeIn, const std::string& text, const CookingEventItemDef* item, int images,
                    const Callback<>& gone);
    void showPicture(Image& image, const CookingEventItemDef& item);
    void fly(RectTransform& thing, GUIElement& from, GUIElement& to, double endAlpha);
    void fly(const CookingEventItemDef& item, GUIElement& from, GUIElement& to);
    std::string describeCombos() const;
    void noAnswer();
    void end(); // the server counts
    void close();
    void refresh();
    int getRemovalCost() const;
    void showLoss();
    CookingEventItemDef* findInSack(int itemId);

    std::vector<WeakRef<CookingEventMapElement>> _mapTiles; // along the road
    std::vector<WeakRef<CookingEventMapElement>> _grid; // the same, row after row
    std::vector<CookingEventItemDef> _itemsInIngredientSack;
    std::map<int, int> _revealedIngredientsFromSack; // how many of each
    int _currentMapPosition = 0, _totalCookingScore = 0, _foundDeathTokens = 0, _returnedDeathTokens = 0, _lastItem = 0;
    int _unseen = 0; // things that the server has drawn without a word
    State _state = State::IDLE, _stoppedIn = State::READY; // where he goes on after all
    double _sinceChange = 0; // milliseconds in this state
};
