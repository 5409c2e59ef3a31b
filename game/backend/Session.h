#pragma once
#include "base/Dynamic.h"
#include "client/signals/EventSignal.h"
#include <string>

/// Who plays, and where the servers are. Filled by each login, kept over a restart.
class Session {
public:
    // Settings of the build; the desk puts its own in their place
    static inline std::string DEV_PASS; // of the developers' login
    static inline std::string CHECKSUM_KEY; // shared with the game server: it signs the packets of actions

    // Pages; the login's reply replaces the first four
    static inline std::string FRESHDESK_URL;
    static std::string EULA_URL, PRIVACY_POLICY_URL, WIKI_URL;
    static inline std::string OTHER_GAME_URL; // "": its page in this platform's store
    static std::string getOtherGameUrl();
    static const std::string TWITTER_PAGE_URL_BROWSER, INSTAGRAM_PAGE_URL_BROWSER, FORUM_PAGE_URL,
        FACEBOOK_PAGE_URL_APP, FACEBOOK_PAGE_URL_BROWSER;

    /// From the login's reply: names and the verification key.
    static void initIdentity(const Dynamic& reply);
    /// From the player's profile.
    static void initGenerator(const Dynamic& profile);

    static const std::string& getUid() { return _uid; }
    static void setUid(const std::string& value);
    static int getUniqueRnd() { return _uid_rnd; } // the id's last six digits: the player's part of shared seeds
    static std::string getName() { return _firstname + " " + _surname; }
    static bool isTester() { return _tester; }
    static void setTester(bool value);
    static event::Signal1<bool>& onTesterChange();

    static inline std::string verification_key; // "" before the login: nothing is sent then
    static inline std::string salt; // the first part of the packets' checksum
    static inline std::string contentVersion;
    static inline std::string path_server; // of the scripts and the JSON API, ending in "/"
    static inline std::string cdn_root, static_root, payment_endpoint;
    static inline std::string currency, country, gender, campaignId;
    static inline std::string testerFakeLogin; // set while a tester plays as somebody else
    static inline int revenue = 0, loginCount = 0, donationCount = 0, is_new = 0;
    static inline double lastAction = 0, lastDonation = 0;
    static inline bool fakeLogin = false, promoEligible = false, local = false, useCrowdin = false;
    static inline bool isEligibleForFreeSkinOnStartup = false;
    static inline bool loadDefinitionsFromZipEnabled = false; // static tables come as one archive
    static inline bool logRequestsEnabled = false;

private:
    static inline std::string _uid, _firstname, _surname;
    static inline int _uid_rnd = 0;
    static inline bool _tester = false;
};
