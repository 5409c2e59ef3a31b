#include "desk/server/Cashier.h"
#include "base/Lists.h"
#include "base/Text.h"
#include "desk/server/Leftovers.h"
#include "desk/server/ServerClock.h"
#include "desk/server/Tables.h"
#include "desk/server/features/Goods.h"
#include "desk/server/features/Passes.h"
#include "desk/store/SimulatedStore.h"
#include <algorithm>

namespace {

constexpr int ALREADY_CLAIMED = 10020, BAD_RECEIPT = 10001, UNKNOWN_PRODUCT = 10002;

Dynamic refuse(int code, const std::string& message) {
    return Dynamic::object({{"status", false}, {"error", Dynamic::object({{"message", message}, {"code", code}})}});
}
Dynamic accept() { return Dynamic::object({{"status", true}}); }

/// What is sold under this id of the store. The receipt says what was paid for, not the game.
std::string findReference(const std::string& storeId) {
    for (const auto& [table, letter] :
         {std::pair("products", ""), {"packs", "P"}, {"eventpasss", "E"}, {"game_passs_rows", "H"}})
        for (int id : Tables::getIds(table))
            if (!storeId.empty() && Tables::getText(table, id, "google_inapp_id") == storeId)
                return letter + std::to_string(id);
    return "";
}

/// The three products that the running sale makes better at a price level.
bool isOnSale(int product, int priceLevel, double time) {
    for (int week : Tables::getIds("special_weeks")) {
        double start = Dynamic(Tables::getText("special_weeks", week, "start")).toDouble(),
               finish = Dynamic(Tables::getText("special_weeks", week, "finish")).toDouble();
        if (Tables::getText("special_weeks", week, "type") != "gem_sale" || time < start || time > finish) continue;
        std::vector<int> all = Tables::getList("special_weeks", week, "info");
        size_t first = priceLevel >= 0 && priceLevel <= 20 ? 0 : priceLevel >= 21 && priceLevel <= 99 ? 1 : 2;
        for (size_t i = first; i < all.size() && i < first + 3; ++i)
            if (all[i] == product) return true;
    }
    return false;
}

Dynamic item(const std::string& type, int id, int amount) {
    return Dynamic::object({{"type", type}, {"id", id}, {"amount", amount}});
}

/// What is paid is worth what the button said, also when the store answers after the sale's end.
double getOrderTime(Player& player, const std::string& reference) {
    constexpr double LONGEST = 3 * 86400;
    double now = ServerClock::utcSeconds(), ordered = player.part("orders")[reference].toDouble();
    return now - ordered < LONGEST ? ordered : now;
}

bool isTower(const std::string& pass) {
    for (int event : Tables::getIds("events"))
        if (pass == "E" + Tables::getText("events", event, "eventpass_id"))
            return Tables::getInt("events", event, "tower_id");
    return false;
}

/// The pass that a payment buys. One that is over by now, or his already since an earlier payment came late, stands for
/// the one that runs instead; "": there is none.
std::string findPass(Player& player, const std::string& reference) {
    bool isStory = reference[0] == 'H';
    std::vector<std::string> bought = Cashier::getBought(player, reference[0]);
    bool isOwned = contains(bought, reference.substr(1));
    if (!isOwned && Passes::getEnd(reference)) return reference;
    for (int id : Tables::getIds(isStory ? "game_passs_rows" : "eventpasss")) {
        std::string other = reference[0] + std::to_string(id);
        bool isForSale =
            isStory ? Tables::getInt("game_passs_rows", id, "premium") : isTower(other) == isTower(reference);
        bool isHis = contains(bought, std::to_string(id));
        if (isForSale && !isHis && Passes::getEnd(other)) return other;
    }
    return "";
}

/// For a pass that can't be had any more. The game counts the same.
int getPaidBack() {
    for (int product : Tables::getIds("products"))
        if (Tables::getInt("products", product, "selected") == 1) return Tables::getInt("products", product, "gems");
    return 0;
}

Dynamic findGoods(Player& player, const Dynamic& purchase) {
    std::string reference = purchase["reference"].toText();
    Dynamic goods = Dynamic::array();
    if (bool isStory = reference.starts_with("H"); isStory || reference.starts_with("E")) {
        std::string pass = findPass(player, reference);
        purchase.set("pass", pass).set("until", Passes::getEnd(pass));
        if (pass.empty()) goods.push(item("material", 2, getPaidBack()));
        return goods;
    }
    if (reference.starts_with("P")) {
        for (int row : Tables::getList("packs", Dynamic(reference.substr(1)).toInt(), "items"))
            goods.push(item(Tables::getText("packs_items", row, "type"),
                            Tables::getInt("packs_items", row, "object_id"),
                            Tables::getInt("packs_items", row, "amount")));
    } else if (int product = Dynamic(reference).toInt()) {
        int gems = Tables::getInt("products", product, "gems"),
            present = Tables::getInt("products", product, "bonus_usable");
        if (isOnSale(product, player.state["price_level"].toInt(), getOrderTime(player, reference)))
            gems += Tables::getInt("products", product, "mobile_bonus");
        goods.push(item("material", 2, gems));
        if (present && Cashier::getCount(player) == 0) goods.push(item("usable", present, 1));
    }
    return goods;
}

/// Some passes come with quick boots until they end.
bool hasBoots(const std::string& pass) {
    int id = Dynamic(pass.substr(1)).toInt();
    if (pass[0] == 'E') return Tables::getInt("eventpasss", id, "speed_bonus");
    return std::ranges::any_of(Tables::getIds("game_passs"), [id](int story) {
        return contains(Tables::getList("game_passs", story, "rows"), id) &&
               Tables::getInt("game_passs", story, "speed_bonus");
    });
}

/// Bought and confirmed, but his game hasn't got it yet.
std::vector<Dynamic> getWaiting(Player& player) {
    std::vector<Dynamic> waiting = player.part("purchases").items();
    std::erase_if(waiting, [](const Dynamic& one) { return !one.has("number") || one["settled"].toBool(); });
    return waiting;
}

} // namespace

std::string Cashier::account(const std::string& playerId) { return sha256Hex(playerId); }
int Cashier::getCount(Player& player) { return player.state["payments"].toInt(); }

Dynamic Cashier::refuseClaimed() { return refuse(ALREADY_CLAIMED, "This receipt has been used"); }

static Dynamic readReceipt(const Dynamic& message) {
    std::string error;
    return Dynamic::fromJson(base64Decode(message["receipt"].toText()), &error);
}

std::string Cashier::readAccount(const Dynamic& message) { return readReceipt(message)["account"].toText(); }

std::string Cashier::readToken(const Dynamic& message) {
    std::string storeId = message["store_id"].toText();
    Dynamic receipt = readReceipt(message);
    std::string token = receipt["token"].toText();
    bool isGenuine = receipt["product"].toText() == storeId &&
                     receipt["signature"].toText() == SimulatedStore::sign(token, storeId, receipt["account"].toText());
    return isGenuine ? token : "";
}

bool Cashier::release(Player& former, const std::string& token) {
    Dynamic purchases = former.part("purchases");
    if (purchases[token].has("number")) return false;
    purchases.remove(token);
    return true;
}

Dynamic Cashier::answer(Player& player, const Dynamic& message) {
    std::string storeId = message["store_id"].toText(), reference = findReference(storeId);
    if (reference.empty()) return refuse(UNKNOWN_PRODUCT, "Nobody sells " + storeId);
    if (message["message_type"].toText() == "create") {
        player.part("orders").set(reference, ServerClock::utcSeconds());
        return accept();
    }
    std::string token = readToken(message);
    if (token.empty()) return refuse(BAD_RECEIPT, "The receipt is not good");
    Dynamic purchases = player.part("purchases");
    if (!purchases.has(token)) purchases.set(token, Dynamic::object({{"reference", reference}}));
    return purchases[token]["settled"].toBool() ? refuseClaimed() : accept();
}

std::string Cashier::confirm(Player& player, int count) {
    for (const Dynamic& purchase : player.part("purchases").items()) {
        if (purchase.has("number")) continue;
        purchase.set("goods", findGoods(player, purchase)).set("number", std::max(getCount(player), count) + 1);
        purchase.set("unread", true);
        player.state.set("payments", purchase["number"]);
    }
    std::string ids;
    for (const Dynamic& purchase : getWaiting(player))
        if (purchase["number"].toInt() > count) ids += (ids.empty() ? "" : ",") + purchase["reference"].toText();
    return ids;
}

void Cashier::hear(Player& player, int count) {
    for (const Dynamic& purchase : getWaiting(player))
        if (purchase["number"].toInt() <= count) purchase.set("settled", true);
}

void Cashier::deliver(Player& player) {
    confirm(player, getCount(player)); // also what is paid, and no game has asked for
    markPasses(player);
    Leftovers mails(player);
    for (const Dynamic& purchase : getWaiting(player)) {
        bool isPaidBack =
            purchase.has("pass") && purchase["pass"].toText().empty(); // he reads why he gets something else
        for (const Dynamic& good : purchase["goods"].items()) {
            std::string type = good["type"].toText();
            int id = good["id"].toInt(), amount = good["amount"].toInt();
            if (isPaidBack) mails.of(Leftovers::PAID_BACK, 0, 1).add(type, id, amount);
            else Goods::add(player, type, id, amount);
        }
        double left = purchase["until"].toDouble() - ServerClock::utcSeconds();
        if (left > 0 && hasBoots(purchase["pass"].toText())) Goods::add(player, Goods::BOOTS, 0, int(left));
        purchase.set("settled", true);
    }
    mails.send();
}

Dynamic Cashier::getUnread(Player& player) {
    std::string ids;
    int gems = 0;
    for (const Dynamic& purchase : player.part("purchases").items()) {
        bool isOver = purchase.has("pass") && purchase["until"].toDouble() < ServerClock::utcSeconds();
        if (!purchase["unread"].toBool() || isOver) continue; // or paid back, of which a mail tells
        ids += (ids.empty() ? "" : ",") + purchase[purchase.has("pass") ? "pass" : "reference"].toText();
        for (const Dynamic& good : purchase["goods"].items())
            if (good["type"].toText() == "material" && good["id"].toInt() == 2) gems += good["amount"].toInt();
    }
    return Dynamic::object({{"ids", ids}, {"gems", gems}});
}

void Cashier::markRead(Player& player, int count) {
    for (const Dynamic& purchase : player.part("purchases").items())
        if (purchase.has("number") && purchase["number"].toInt() <= count) purchase.remove("unread");
}

std::vector<std::string> Cashier::getBought(Player& player, char letter) {
    std::vector<std::string> ids;
    for (const Dynamic& purchase : player.part("purchases").items()) {
        std::string reference = purchase[purchase.has("pass") ? "pass" : "reference"].toText();
        bool isOver = purchase.has("until") && purchase["until"].toDouble() < ServerClock::utcSeconds();
        if (purchase.has("number") && reference[0] == letter && !isOver) ids.push_back(reference.substr(1));
    }
    return ids;
}

void Cashier::markPasses(Player& player) {
    Dynamic known = player.part("events");
    for (const Dynamic& purchase : getWaiting(player)) {
        std::string pass = purchase["pass"].toText();
        if (pass.empty()) continue;
        int id = Dynamic(pass.substr(1)).toInt();
        bool isOver = purchase["until"].toDouble() < ServerClock::utcSeconds();
        if (pass[0] == 'E') {
            if (!known["event_pass"].isArray()) known.set("event_pass", Dynamic::array());
            std::vector<Dynamic> passes = known["event_pass"].items();
            auto own =
                std::ranges::find_if(passes, [id](const Dynamic& one) { return one["eventpass_id"].toInt() == id; });
            if (own != passes.end()) own->set("eventpass_premium", 1);
            else if (!isOver)
                known["event_pass"].push(
                    Dynamic::object({{"eventpass_id", id}, {"eventpass_xp", 0}, {"eventpass_premium", 1}}));
        } else if (Dynamic rows = known["game_pass"]["rows"];
                   rows.isArray() &&
                   contains(Tables::getList("game_passs", known["game_pass"]["id"].toInt(), "rows"), id)) {
            std::vector<Dynamic> all = rows.items();
            if (std::ranges::none_of(all, [id](const Dynamic& row) { return row["game_pass_row_id"].toInt() == id; }))
                rows.push(Dynamic::object({{"game_pass_row_id", id}, {"claimed_rewards", Dynamic::array()}}));
        }
    }
}
