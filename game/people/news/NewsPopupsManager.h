#pragma once
#include "client/signals/BaseSignal.h"
#include "game/managers/GameManagerInstance.h"
#include "game/people/news/NewsMessageData.h"

class Core;
class NewsPopupsLoaderCSV;

/// The player's mails, and news that open by themselves: one some seconds after the start, others with a new level.
class NewsPopupsManager : public GameManagerInstance {
public:
    static constexpr const char* LEVEL_UP = "level_up"; // a placement of forced news

    void readProfile(const Dynamic& profile) override;
    void init(Core* core);
    Signal1<const std::string&> onChangeMail; // the id of a mail that was read or claimed

    // News
    void showActiveNewsPopup(); // an unread mail goes first
    void showNewsPopup(int news_def_id);
    void triggerForcedNewsPopup(const std::string& placement, int level = 0); // 0: the player's

    bool takePromotion(); // the other game's gems; false: he has had them

    // Mails
    std::vector<NewsMessageData*> getUnExpiredMails() const; // the newest first
    bool hasAnyMail() const { return !getUnExpiredMails().empty(); }
    int numberOfUnreadOrUnclaimedMails() const;
    bool showUnreadMail(); // opens the box with it; false: there is none
    void readMail(NewsMessageData* mail);
    bool claimMail(NewsMessageData* mail); // false: it was claimed before

protected:
    void dispose_protected() override;

private:
    struct Forced {
        int start, end, minLevel, maxLevel, newsId;
        std::string placement;
    };
    void evaluatePlatform();
    void parseNewsPopup();
    bool isEligible(NewsPopupsLoaderCSV& table, int id) const;
    bool isPromotionOpen(NewsPopupsLoaderCSV& table, int id) const;
    bool isEventEligible(int event, int region) const;
    void parseNewsPopupForced();
    void parseMails();
    void claimRewards(const std::vector<ItemDef>& rewards, int eventId);

    WeakRef<Core> _core;
    std::string _myPlatform; // as the table of news names it
    bool _isPromotionOpen = false;
    int _activeNewsPopupsID = 0; // picked for this session
    std::vector<Forced> _activeNewsPopupForcedList;
    std::vector<Ref<NewsMessageData>> _mails;
};
