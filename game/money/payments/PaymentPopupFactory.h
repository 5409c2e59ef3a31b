#pragma once
#include <string>

class Core;

/// Tells the player how a purchase ended. Gems are handed over by the popup that shows them.
class PaymentPopupFactory {
public:
    static void openPaymentErrorPopup(Core* core, const std::string& error);
    static void closeErrors(Core* core); // what they promise has come
    static void openPaymentGemReceivedPopup(Core* core);
    static void openPaymentPassOverPopup(Core* core, const std::string& why, int gems); // that he gets for it
    static void openPaymentPackReceivedPopup(Core* core);
    static void openPaymentLinkAccountPopup(Core* core, int gemReward); // a present for linking the account
    /// The present for who has linked his account, and the invitation that an update asked for, once.
    static void openWaitingForAccount(Core* core);
    static void openPaymentEventpassReceivedPopup(Core* core, int eventpassId);
    static void openPaymentStorypassReceivedPopup(Core* core, int storypassId);
};
