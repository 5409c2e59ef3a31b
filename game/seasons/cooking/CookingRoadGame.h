#pragma once
#include "game/backend/records/CookingEventDefs.h"
#include "game/screens/templates/MurroBehaviour.h"
#include "host/wrapper/Prefab.h"
#include <map>

class Text;
namespace wrapper {
class Button;
}

/// A tile of the road: what came out of the sack there, and at the end of each row a bonus.
class CookingEventMapElement : public MurroBehaviour {
public:
    WeakRef<Image> BgImage, IngredientImage;
    WeakRef<Text> NumberText, BonusText;
    WeakRef<RectTransform> CurrentImage, BonusPanel;

    void Set(int number, int bonus);                       // 0: no checkpoint
    void setCurrent(bool value);
    void Reveal(const CookingEventItemDef& item, MurroBehaviour& parent);
    void Clear();                                          // what lay there is back in the sack
    int getCheckpointBonusScore() const { return _bonus; }

private:
    int _bonus = 0;
};

/// The game: tile after tile the server draws something out of the sack. Equal things count more and more, burnt pots
/// spoil the dish: with the third one it ends, or costs gems.
class CookingRoadGame : public MurroBehaviour {
public:
    static constexpr int MAX_DEATH_TOKENS = 3;
    WeakRef<RectTransform> Road, SackImage, Banner, DeathPanel, StopPanel, ResultPanel;
    std::vector<WeakRef<RectTransform>> DeathTokens;       // those that were found
    WeakRef<Text> ScoreText, SackText, BannerText, DeathCostText, DeathScoreText, StopText, ResultText;
    WeakRef<wrapper::Button> AddButton, FinishButton;
    Ref<Prefab> TilePrefab;
    Callback<> onFinished;                                 // the points are in

    void listen();                                         // for the server's start
    bool askToStop();                                      // false: nobody plays
    void OnAddClicked();
    void OnFinishClicked();
    void OnContinueClicked();                              // he goes on after all
    void OnStopClicked();
    void OnPayClicked();                                   // for the last burnt pot
    void OnCollectClicked();

private:
    const CookingEventDef& event() const;
    void begin();
    void createRoad();
    void itemAdded(int itemId, int score);
    void reveal(const CookingEventItemDef& item, int score);
    void gameEnded(int gameScore, int totalScore);
    void afterPayment();
    void addScore(int score);
    void showBanner(const std::string& text);
    void setBusy(bool value);
    void refresh();
    int getRemovalCost() const;
    CookingEventItemDef* findInSack(int itemId);

    std::vector<WeakRef<CookingEventMapElement>> _mapTiles;
    std::vector<CookingEventItemDef> _itemsInIngredientSack;
    std::map<int, int> _revealedIngredientsFromSack;       // how many of each
    int _currentMapPosition = 0, _totalCookingScore = 0, _foundDeathTokens = 0, _returnedDeathTokens = 0, _lastItem = 0;
    bool _isRunning = false, _busy = false;
};
