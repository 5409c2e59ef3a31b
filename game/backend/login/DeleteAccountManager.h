#pragma once
#include "game/managers/GameManagerInstance.h"

class ConfigMobilesLoaderCSV;
class DataManager;

/// Knows whether the player's account is about to be deleted.
class DeleteAccountManager : public GameManagerInstance {
public:
    static constexpr const char *DELETED_ACCOUNT_GENERATOR_DATA_NODE_NAME = "deletion",
                                *DELETED_AT_GENERATOR_DATA_NODE_NAME = "delete_at";

    void init(DataManager* dataManager, ConfigMobilesLoaderCSV* mobileConfigLoader);
    bool isAccountDeletionAllowed() const; // the settings offer it
    bool isAccountDeletionInProgress() const { return _accountDeleteAt > 0; }
    int getRemainingDaysToDeleteAccount() const; // a part of a day counts as one
    void requestAccountDelete(int reasonId);

private:
    void parseData();
    WeakRef<DataManager> _dataManager;
    WeakRef<ConfigMobilesLoaderCSV> _mobileConfigLoader;
    int _accountDeleteAt = 0; // of the server's clock; 0: it stays
};
