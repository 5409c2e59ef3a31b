#include "game/seasons/games/pairs/FindThePairManager.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/PlayboardLoaderCSV.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/SpecialWeeksManager.h"

static const Register<FindThePairManager> registered("FindThePairManager");

void FindThePairManager::init(Core* core, SpecialWeeksManager* weeks) {
    _core = core;
    _playboardLoader = core->getLoadersManager()->getPlayboardLoader();
    weeks->onWeeksChanged.add(bind(this, [this, weeks] {
        const SpecialWeeksInstance* week = weeks->getSpecialWeekFindThePair();
        if (!week) return;
        _weekFinish = week->time_finish;
        if (!_playBoardId) setPlayerData(_core->getDataManager()->getMainXml());
    }));
}

/// Read once: a board that the server lays out later comes with the next start of the game.
void FindThePairManager::setPlayerData(const Dynamic& profile) {
    Dynamic data = profile["find_the_pair"];
    _playBoardId = readInt(data["playboard_id"]);
    if (_playBoardId <= 0) {
        MurroError::warning("FindThePairManager",
                            "Id is invalid: " + formatNumber(_playBoardId) + ". Setting as not running");
        _weekFinish = 0;
        return;
    }
    for (const Dynamic& card : readList(data["flipped_cards"]))
        addRevealedCardByData(readInt(card["row"]), readInt(card["column"]), readInt(card["def_id"]));
    checkUnclaimedReward(readText(data["rewards_to_claim"]));
    _startingRegion = readInt(data["region_id"]);
    _flipTheCardPrices.clear();
    for (int price : _playboardLoader->getPrices(_playBoardId))
        _flipTheCardPrices.push_back(_playboardLoader->getPricesLoader()->getGemsPrice(price));
}

void FindThePairManager::checkUnclaimedReward(const std::string& ids) {
    for (const std::string& id : split(ids, ","))
        if (!id.empty()) addUnclaimedId(ReflectUtil::stringToIntDef(id, 0));
}

void FindThePairManager::addUnclaimedId(int id) {
    if (id > 0) addUnique(_unclaimedCardIds, id);
}

int FindThePairManager::getAndRemoveLastUnclaimedReward() {
    if (_unclaimedCardIds.empty()) return 0;
    int last = _unclaimedCardIds.back();
    _unclaimedCardIds.pop_back();
    return last;
}

bool FindThePairManager::isFindThePairSpecialWeekActive() const {
    return _weekFinish && _core->getInventoryManager()->getLevel() >= REQUIRED_LEVEL &&
           ServerTime::getTimestamp() < _weekFinish;
}

int FindThePairManager::getFindThePairRemainingTime() const { return _weekFinish - ServerTime::now(); }
int FindThePairManager::getPlayboardRows() const { return _playboardLoader->getRows(_playBoardId); }
int FindThePairManager::getPlayboardColumns() const { return _playboardLoader->getColumns(_playBoardId); }
PlayboardCardsLoaderCSV* FindThePairManager::getPlayboardCardsLoader() const {
    return _playboardLoader->getCardsLoader();
}

int FindThePairManager::getRevealedCard(int row, int column) const {
    auto found = _revealedCards.find({row, column});
    return found != _revealedCards.end() ? found->second : 0;
}

int FindThePairManager::getNextCardFlipPrice(int flipOrder) const {
    return flipOrder >= 0 && flipOrder < int(_flipTheCardPrices.size()) ? _flipTheCardPrices[size_t(flipOrder)] : -1;
}

int FindThePairManager::getRemainingFreePrices(int flipOrder) const {
    int free = 0;
    while (getNextCardFlipPrice(flipOrder + free) == 0) ++free;
    return free;
}
