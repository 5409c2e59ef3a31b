#pragma once
#include "game/backend/login/ConflictAccountData.h"
#include "game/screens/login/AbstractLoginLanguagePopup.h"
#include <optional>

/// A login fits two accounts: the player chooses the one to go on with.
class ConflictAccountPopup : public AbstractLoginLanguagePopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/loading_new/conflict_account_popup_prototype.xml"; }
    void show_protected() override;
    bool closeByNativeBackButton() override { return false; }

private:
    void resolve(CONFLICT_RESOLUTION resolution, const std::optional<ConflictAccountData>& account);
    std::optional<ConflictAccountData> _firstAccount, _secondAccount;
};
