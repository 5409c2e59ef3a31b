/*
 * Adds the script word `services`, which asks the shared extension object for one service after
 * another and looks at the dynamic type of what it gets. Where a do-nothing class answers, the
 * service's name is put on a list, and a list that isn't empty ends in one exception. The word is
 * registered while static objects are set up; the check itself runs when a script calls it, after
 * the program has put its services in place.
 */
#include "base/Text.h"
#include "billing/IInAppPurchaseService.h"
#include "desk/driver/Driver.h"
#include "host/services/IAppleExtension.h"
#include "host/services/IAppsFlyerExtension.h"
#include "host/services/IAtTrackingExtension.h"
#include "host/services/IChatExtension.h"
#include "host/services/IFacebookExtension.h"
#include "host/services/IFirebaseAnalytics.h"
#include "host/services/IMiniGamesExtension.h"
#include "host/services/IOfferWallExtension.h"
#include "host/services/IPushNotificationExtension.h"
#include "host/services/IRateBoxExtension.h"
#include "host/services/IShareFriendsExtension.h"
#include "host/services/ISoomlaAdQualityExtension.h"
#include "host/services/IVideoRewardsExtension.h"
#include "host/services/StaticNativeExtension.h"
#include <stdexcept>

/// `services`: fails unless the device has all of them. The game itself never notices when a twin that does nothing answers
/// in the place of one. Only the further advertising network isn't there yet.
static void checkServices(Driver&, const Driver::Words&) {
    StaticNativeExtension& all = StaticNativeExtension::instance();
    std::vector<std::string> missing;
    // A cast gives a non-null pointer, and so true, when the object is the dummy or derives from
    // it. Names are gathered instead of failing at the first, so that one run shows the whole
    // list.
    auto check = [&](const char* name, bool isDummy) {
        if (isDummy) missing.push_back(name);
    };
    check("Facebook", dynamic_cast<DummyFacebookExtension*>(all.facebookExtension()));
    check("Apple", dynamic_cast<DummyAppleExtension*>(all.appleExtension()));
    // This getter hands out an owning handle, not a bare pointer. The temporary lives until the
    // end of the statement, so the pointer from get() is good for the cast.
    check("purchases", dynamic_cast<DummyIAPService*>(all.getInappPurchaseService("").get()));
    check("films", dynamic_cast<DummyVideoRewardsExtension*>(all.videoRewardsExtension()));
    check("rating", dynamic_cast<DummyRateBoxExtension*>(all.rateBoxExtension()));
    check("attribution", dynamic_cast<DummyAppsflyerExtension*>(all.appsflyerExtension()));
    check("reminders", dynamic_cast<DummyPushNotificationExtension*>(all.pushNotificationExtension()));
    check("chat", dynamic_cast<DummyChatExtension*>(all.chatExtension()));
    check("tracking consent", dynamic_cast<DummyAtTrackingExtension*>(all.attrackingExtension()));
    check("offer wall", dynamic_cast<DummyOfferWallExtension*>(all.offerWallExtension()));
    check("analytics", dynamic_cast<DummyFirebaseAnalytics*>(all.firebaseTrackingExtension()));
    check("ad quality", dynamic_cast<DummySoomlaAdQualityExtension*>(all.soomlaAdQualityExtension()));
    check("sharing", dynamic_cast<DummyShareFriendsExtension*>(all.shareFriendExtension()));
    check("puzzles", dynamic_cast<DummyMiniGamesExtension*>(all.miniGamesExtension()));
    // With dummies for films and chat the script stops with "Nothing answers for: films, chat".
    if (!missing.empty()) throw std::runtime_error("Nothing answers for: " + join(missing, ", "));
}

// The comma drops what addWord returns and leaves true: the constant exists so that its
// initialiser runs at startup.
static const bool worded = (Driver::addWord("services", checkServices), true);
