/*
 * Reads the time of a pending account deletion out of the main data and converts it to days. This
 * happens in init alone, so data that arrives later is not noticed until init is called again. A
 * request for deletion is handed to the data manager and does not change the stored time.
 */
#include "game/backend/login/DeleteAccountManager.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include <algorithm>
#include <cmath>

static const Register<DeleteAccountManager> registered("DeleteAccountManager");

void DeleteAccountManager::init(DataManager* dataManager, ConfigMobilesLoaderCSV* mobileConfigLoader) {
    _dataManager = dataManager;
    _mobileConfigLoader = mobileConfigLoader;
    parseData();
}

void DeleteAccountManager::parseData() {
    if (!_dataManager || _dataManager->getMainXml().isNull()) {
        MurroError::warning("DeleteAccountManager.parseData",
                            std::string("DataManager or data null. _dataManager == null: ") +
                                (_dataManager ? "false" : "true"));
        return;
    }
    // Without a time in the record the field keeps its value, at first 0, which means that no
    // deletion is pending.
    Dynamic deletion = _dataManager->getMainXml()[DELETED_ACCOUNT_GENERATOR_DATA_NODE_NAME];
    if (deletion.has(DELETED_AT_GENERATOR_DATA_NODE_NAME))
        _accountDeleteAt = readInt(deletion[DELETED_AT_GENERATOR_DATA_NODE_NAME]);
}

bool DeleteAccountManager::isAccountDeletionAllowed() const {
    return _mobileConfigLoader && _mobileConfigLoader->isAccountDeletionAllowed();
}

int DeleteAccountManager::getRemainingDaysToDeleteAccount() const {
    // 90000 seconds left are 1.04 days and give 2; exactly 86400 give 1. A past time gives 0, and
    // so does no deletion at all, so isAccountDeletionInProgress has to tell these apart.
    double seconds = std::round(_accountDeleteAt - ServerTime::getTimestamp());
    return std::max(0, int(std::ceil(seconds / 86400)));
}

void DeleteAccountManager::requestAccountDelete(int reasonId) {
    if (_dataManager) _dataManager->requestAccountDeletion(reasonId);
}
