#pragma once
#include "game/managers/GameManagerInstance.h"
#include <map>
#include <vector>

class Core;
class Dynamic;
class PlayboardCardsLoaderCSV;
class PlayboardLoaderCSV;
class SpecialWeeksManager;

/// The player's board of hidden cards, while a week for it runs. The server has laid the cards out and says what lies
/// under each; this remembers what is known, what each turn costs, and which found pairs are still to be claimed.
class FindThePairManager : public GameManagerInstance {
public:
    static constexpr int REQUIRED_LEVEL = 10;

    void init(Core* core, SpecialWeeksManager* weeks);
    void setPlayerData(const Dynamic& profile);
    bool isFindThePairSpecialWeekActive() const; // and he may play
    int getFindThePairRemainingTime() const; // seconds

    // The board
    int getPlayboardId() const { return _playBoardId; }
    int getPlayboardRows() const;
    int getPlayboardColumns() const;
    int getStartingRegionId() const { return _startingRegion; } // whose rewards it pays
    PlayboardLoaderCSV* getPlayboardLoader() const { return _playboardLoader; }
    PlayboardCardsLoaderCSV* getPlayboardCardsLoader() const;

    // What was turned: the card's id by its place
    using Cell = std::pair<int, int>; // row, column
    const std::map<Cell, int>& getRevealedCards() const { return _revealedCards; }
    int getRevealedCard(int row, int column) const; // 0: not yet
    void addRevealedCardByData(int row, int column, int defId) { _revealedCards.try_emplace({row, column}, defId); }

    // Prices, after so many turns
    int getNextCardFlipPrice(int flipOrder) const; // -1: none is known any more
    int getRemainingFreePrices(int flipOrder) const; // so many in a row cost nothing

    // Pairs found earlier
    int getUnclaimedCardCount() const { return int(_unclaimedCardIds.size()); }
    int getAndRemoveLastUnclaimedReward(); // 0: none left
    void addUnclaimedId(int id);

private:
    void checkUnclaimedReward(const std::string& ids);
    WeakRef<Core> _core;
    WeakRef<PlayboardLoaderCSV> _playboardLoader;
    int _weekFinish = 0; // of the server's clock; 0: it doesn't run
    int _playBoardId = 0, _startingRegion = 0;
    std::map<Cell, int> _revealedCards;
    std::vector<int> _unclaimedCardIds, _flipTheCardPrices;
};
