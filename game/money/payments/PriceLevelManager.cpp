#include "game/money/payments/PriceLevelManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/http/ServerApi.h"

void PriceLevelManager::setDependencies(ServerApi* serverApi) {
    _serverApi = serverApi;
    checkPriceLevel();
}

void PriceLevelManager::checkPriceLevel() {
    if (!isDisposed() && _serverApi)
        _serverApi->getPriceLevel(bind(this, &PriceLevelManager::checkPriceLevel_complete));
}

void PriceLevelManager::checkPriceLevel_complete(const Dynamic& reply) {
    for (const Dynamic& record : readList(reply["records"])) {
        if (record["price_level"].toText().empty()) continue;
        _priceLevel = readInt(record["price_level"]);
        _dataReceived = true;
    }
    onPriceLevelChangeSignal.dispatch(_priceLevel);
}
