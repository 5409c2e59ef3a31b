#pragma once
#include "game/screens/AbstractPopup.h"

class ButtonBase;

/// The player asks for his account to be deleted: what that means, why, and whether he is sure.
class DeleteAccountPopup : public AbstractPopupNew {
public:
    static constexpr int REASON_MIN = 1, REASON_MAX = 4;

protected:
    std::string getViewResourceId() const override { return "assets/popups/delete_account_popup_prototype.xml"; }
    void show_protected() override;
    bool goBack() override;

private:
    enum class Page { info, reason, confirm }; // named like the view's states
    void showPage(Page page);
    void nextPage();
    void selectReason(int index);
    void requestDelete();

    Page _state = Page::info;
    int _reason = -1; // none yet
    WeakRef<ButtonBase> _reasonSelectionContinueButton;
};

/// While a deletion is due the game doesn't go on: the player may keep his account.
class CancelAccountDeletionPopup : public AbstractPopupNew {
protected:
    std::string getViewResourceId() const override {
        return "assets/popups/cancel_account_delettion_popup_prototype.xml";
    }
    void show_protected() override;
    bool canClose() const override { return false; }

private:
    void cancelAccountDeletion();
};
