#pragma once
#include "desk/server/Player.h"
#include <atomic>

/// What the desk's server knows of purchases for real money. A receipt counts once, whoever sends it how often.
///
/// A purchase goes through three states here. Verified: the store's receipt is good. Granted: the game server has heard
/// of it, and the player owns the goods. Settled: his game knows that, since it got the answer or the profile; from then
/// on the receipt is "already claimed", and the game only has to confirm it at the store.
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
    /// What the game server confirms to this player now, "P3,12". `isHeard`: the answer will reach him.
    static std::string confirm(Player& player, bool isHeard);
    /// The profile that he gets holds all that he has paid for.
    static void settle(Player& player);

    /// His game counts `payments` purchases: what came after them is missing in the amounts that it reports.
    static int getMissing(Player& player, int payments, const std::string& type, int id);
    static int getCount(Player& player); // of granted purchases
    // "P": the packs' ids, each as often as it was bought
    static std::vector<std::string> getBought(Player& player, char letter);
    static void addPasses(Player& player, Dynamic& profile); // once the rest of it stands
    static inline std::atomic<bool> offersPacks = true;
    static std::string account(const std::string& playerId);
};
