#pragma once
#include "game/screens/popups/YesNoPopup.h"
#include <functional>

/// Asks whether to spend gems, see `Core::checkGemsConfirmation`. It takes no other price than the one that it shows, and
/// goes when there is nothing left to pay for. Its data: "cancelCallback".
class ConfirmGemsSpentPopup : public YesNoPopup {
public:
    void setPrice(const std::function<int()>& price, const Callback<>& callback);

protected:
    void onClose() override;
    std::string getViewResourceId() const override { return "assets/popups/confirm_gem_spent_popup_prototype.xml"; }
    void show_protected() override;
    void update_protected(double deltaMs) override;
    void onConfirmButton_handler() override;

private:
    bool isStillRight(); // what it shows; it changes or goes when it isn't
    std::function<int()> _price;
    Callback<> _callback;
    int _shown = 0;
    double _sinceLook = 0; // milliseconds
};
