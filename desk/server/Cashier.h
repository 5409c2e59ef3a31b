#pragma once
#include "desk/server/Player.h"
#include <atomic>

/// What the desk's server knows of purchases for real money. A receipt counts once, whoever sends it how often.
///
/// Nobody knows whether an answer arrives. So a purchase lies here until his game has it, in one of two ways:
/// - each report and each question of the game says how many purchases it counts (`hear`). Those it has put among his
///   goods by itself; of all others it is told again (`confirm`).
/// - with a new profile the server hands over the rest (`deliver`): he may have ended the game, or changed the device.
/// From then on it is settled: the receipt is "already claimed", and the game only has to confirm it at the store.
class Cashier {
public:
    /// The payment server's answer to `create` and `verify`.
    static Dynamic answer(Player& player, const Dynamic& message);
    /// What tells the receipt of a `verify` from all others; empty when the store didn't write it for what it is shown for.
    static std::string readToken(const Dynamic& message);
    static std::string readAccount(const Dynamic& message); // who has paid, as `account` names him
    /// Whoever changes the account between paying and getting takes the purchase along, unless the former player has it.
    static bool release(Player& former, const std::string& token);
    static Dynamic refuseClaimed();
    /// His game, which counts so many purchases, asks for what is new: "P3,12".
    static std::string confirm(Player& player, int count);
    static void hear(Player& player, int count);
    static void deliver(Player& player); // before his profile is written
    /// Confirmed purchases of which he hasn't read yet: "5,P1" and their gems. His game tells how many he knows of.
    static Dynamic getUnread(Player& player);
    static void markRead(Player& player, int count);

    static int getCount(Player& player); // of confirmed purchases
    // "P": the packs' ids, each as often as it was bought
    static std::vector<std::string> getBought(Player& player, char letter);
    /// The premium track of a pass is his, also while his game doesn't know yet.
    static void markPasses(Player& player);
    static inline std::atomic<bool> offersPacks = true;
    static std::string account(const std::string& playerId);
};
