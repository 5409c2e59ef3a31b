#include "desk/server/Cashier.h"
#include "desk/server/Leftovers.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include "desk/server/features/TeamChest.h"
#include <cmath>
#include <iterator>

/// Post for who has left the first level behind: mails from the day after he came, messages of his own from the day
/// after that, and then questions. What he has read, claimed or answered doesn't come again, nor does a question that he has
/// closed, from his next visit on.
namespace {

constexpr int NEXT_VISIT = 2 * 3600;
constexpr double DAY = 20 * 3600; // a little less: people play at about the same hour

struct Mail {
    int id;
    double after;
};
constexpr Mail MAILS[] = {{1, 1}, {2, 1}, {3, 3}, {4, 2}, {5, 5}, {6, 7}, {7, 6}, {8, 4}, {9, 2}, {10, 3}, {32, 3}};
constexpr double MESSAGES[] = {2, 5}, QUESTIONS[] = {4, 6}; // days until each comes
constexpr int TEAM_CHEST_MAIL = 9, BUILDER_SHOP_MAIL = 31;

double daysHere(Player& player) {
    Dynamic news = player.part("news");
    if (player.profile["level"].toInt(1) < 2) return 0;
    if (!news.has("since")) news.set("since", ServerClock::now());
    return (ServerClock::now() - news["since"].toDouble()) / DAY;
}

/// The colossus stands, and its shop takes the badges that are left.
bool isBuilderShopOpen(Player& player) {
    int event = Tables::getInt("mails", BUILDER_SHOP_MAIL, "event_id");
    std::string badge = Tables::getText("global_contracts_regions", 1, "change_material_id");
    return Seasons::findEvent("id", event, true).isRunning && !Seasons::findEvent("id", event).isRunning &&
           player.part("goods")["material"][badge].toInt() > 0;
}

/// Nobody hears of an event that he can't have yet, or of one or a week that isn't now.
bool isFor(Player& player, int mail) {
    int event = Tables::getInt("mails", mail, "event_id"), week = Tables::getInt("mails", mail, "special_week_id");
    int level = event ? Tables::getInt("events", event, "level") : 0;
    if (mail == TEAM_CHEST_MAIL) level = Tables::getInt("configs", 1, "teams_min_level");
    bool isNow = !event || Tables::getInt("events", event, "premium") || Seasons::findEvent("id", event).isRunning;
    return player.profile["level"].toInt(1) >= level && isNow &&
           (!week || Seasons::findWeek(Tables::getText("special_weeks", week, "type")).isRunning);
}

/// The message that he reads next, from 1 on; 0: none is due.
int nextMessage(Player& player) {
    size_t read = size_t(player.part("news")["message"].toInt()); // the last one
    return read < std::size(MESSAGES) && daysHere(player) >= MESSAGES[read] ? int(read) + 1 : 0;
}

Dynamic mailState(Player& player, const std::string& id) {
    Dynamic mails = player.part("mails");
    if (!mails.has(id))
        mails.set(id,
                  Dynamic::object({{"created_at", ServerClock::now()}, {"read_at", 0}, {"is_reward_claimed", false}}));
    return mails[id];
}

} // namespace

static const ServerFeature news({
    .profile =
        [](Player& player, Dynamic& profile) {
            Dynamic mails = Dynamic::array();
            double days = daysHere(player);
            auto send = [&](const std::string& number, int kind, const Dynamic& rewards = {}) {
                Dynamic state = mailState(player, number);
                if (state["is_reward_claimed"].toBool() && !rewards.isNull()) return; // once it is taken, it is gone
                mails.push(Dynamic::object({{"num_id", number},
                                            {"def_id", kind},
                                            {"rewards", rewards},
                                            {"created_at", state["created_at"]},
                                            {"read_at", state["read_at"]},
                                            {"is_reward_claimed", state["is_reward_claimed"]},
                                            {"expires_at", 0}}));
            };
            // A letter with a present goes before new mails on its day.
            int message = nextMessage(player);
            bool hasGift = message && days < MESSAGES[message - 1] + 1 &&
                           Tables::getInt("direct_messages", message, "object_id") > 0;
            for (const Mail& mail : MAILS) {
                std::string number = std::to_string(mail.id);
                if (hasGift && !player.part("mails").has(number)) continue;
                if (days >= mail.after && isFor(player, mail.id)) send(number, mail.id);
            }
            for (const Dynamic& mail : TeamChest::getMails(player).items())
                send(mail["num_id"].toText(), mail["def_id"].toInt());
            if (isBuilderShopOpen(player)) send(std::to_string(BUILDER_SHOP_MAIL), BUILDER_SHOP_MAIL);
            for (const Dynamic& left : player.part(Leftovers::MAILS, true).items())
                send(left["num_id"].toText(), left["def_id"].toInt(), left["rewards"]);
            // Who has paid for something plays without advertising.
            bool hearsOfOtherGame = !player.part("news").has("promotion") && Cashier::getCount(player) < 1;
            if (!profile.has("tessaly_promo_reward_gems"))
                profile.set("tessaly_promo_reward_gems", hearsOfOtherGame ? 1 : 0);
            if (!profile.has("mail")) profile.set("mail", mails);
        },
    .actions =
        {{"Mail:ReadMail", [](Player& player, const ServerTask& task,
                              Dynamic&) { mailState(player, task.text("num_id")).set("read_at", ServerClock::now()); }},
         {"Mail:ClaimRewards", [](Player& player, const ServerTask& task,
                                  Dynamic&) { mailState(player, task.text("num_id")).set("is_reward_claimed", true); }},
         {"mark_direct_message_as_read",
          [](Player& player, const ServerTask& task, Dynamic&) {
              player.part("news").set("message", task.number("direct_message_def_id"));
          }},
         {"question_view",
          [](Player& player, const ServerTask&, Dynamic&) { player.part("news").set("viewed", ServerClock::now()); }},
         {"question_answer",
          [](Player& player, const ServerTask& task, Dynamic&) {
              player.part("news").set("question", task.number("question_id")).remove("viewed");
          }},
         {"add_tessaly_promo_reward", [](Player& player, const ServerTask&,
                                         Dynamic&) { player.part("news").set("promotion", ServerClock::now()); }}},
    .calls = {{"direct-messages/unread/*",
               [](Player& player, const ServerCall&, Dynamic& reply) {
                   Dynamic records = Dynamic::array();
                   if (int message = nextMessage(player))
                       records.push(Dynamic::object({{"direct_message_def_id", message}}));
                   reply.set("records", records);
               }},
              {"valid-inquiry-question/*",
               [](Player& player, const ServerCall&, Dynamic& reply) {
                   Dynamic records = Dynamic::array(), seen = player.part("news");
                   if (seen.has("viewed") && ServerClock::now() - seen["viewed"].toInt() > NEXT_VISIT)
                       seen.set("question", seen["question"].toInt() + 1).remove("viewed");
                   size_t next = size_t(seen["question"].toInt());
                   if (next < std::size(QUESTIONS) && daysHere(player) >= QUESTIONS[next])
                       records.push(Dynamic::object({{"question_id", int(next) + 1},
                                                     {"viewed_at", seen["viewed"].toInt()},
                                                     {"answered_at", 0},
                                                     {"first", next || seen.has("viewed") ? "false" : "true"}}));
                   reply.set("records", records);
               }}},
});
