/*
 * Leads what the game opens or shares to places that a desk has. It points the invitation, rating
 * and sponsor links at pages under the gateway address, then wraps the device's handlers for
 * opening an address and sharing a text, so that both leave a trace for scripts. The word `shared`
 * checks the last text against that trace, and `device` changes what kind of device the game
 * believes it runs on.
 */
#include "desk/phone/DeskSharing.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/SystemUtil.h"
#include "desk/driver/Driver.h"
#include "desk/phone/DeskApple.h"
#include "desk/phone/DeskHuawei.h"
#include "desk/phone/DeskNotifications.h"
#include "desk/phone/Told.h"
#include "desk/store/SimulatedOfferWall.h"
#include "game/Core.h"
#include "host/ads/RevUAdapter.h"
#include "host/device/HostDevice.h"
#include "host/device/HostDeviceInfo.h"
#include "host/services/HostRateBoxExtension.h"
#include "host/services/HostShareFriendsExtension.h"
#include <stdexcept>

// Config::GATEWAY_URL is read here once, so a server chosen later wouldn't change the links. Call
// it once, after the plain handlers are set: a second call would wrap the wrappers, and each
// address would be noted twice.
void DeskSharing::install() {
    std::string pages = Config::GATEWAY_URL + "pages/";
    HostShareFriendsExtension::INVITE_LINK = pages + "invitation";
    HostRateBoxExtension::WEB_PAGE = pages + "store";
    RevUAdapter::SITE = pages + "sponsors";
    // The capture copies the present handler before the assignment replaces it; without that copy
    // there would be nothing left to open a page with.
    HostDevice::handlers.openUrl = bind([open = HostDevice::handlers.openUrl](const std::string& url) {
        Told::add("browser " + url);
        bool isSponsors = url.starts_with(RevUAdapter::SITE); // a page like any company's wall
        // Other addresses go straight to the browser. A sponsors' address is offered to the board
        // first, and the browser gets it only if the board returns false.
        if (!isSponsors || !OfferWallBoard::open({})) open(url);
    });
    HostDevice::handlers.shareText = bind([copy = HostDevice::handlers.shareText](const std::string& text) {
        // The text is kept before it is handed on, so `shared` compares with just what was copied.
        copy(lastText = text);
        // Without a running Core the notice is left out, but the text has been copied already.
        if (Core* core = Core::instance) core->showWarning(core->getText("DESK01") + "\n\n" + text);
    });
}

static const bool worded = (Driver::addWord("shared",
                                            [](Driver&, const Driver::Words& words) {
                                                std::string wanted =
                                                    words.size() > 1 ? replaceAll(words[1], "\"", "") : "";
                                                // Part of the text is enough. Without an argument
                                                // the word fails on purpose of this test, and its
                                                // message shows the last text.
                                                if (wanted.empty() || !contains(DeskSharing::lastText, wanted))
                                                    throw std::runtime_error("Shared was: " + DeskSharing::lastText);
                                            }),
                            Driver::addWord("device",
                                            [](Driver&, const Driver::Words& words) {
                                                std::string kind = words.size() > 1 ? words[1] : "";
                                                DeskNotifications* reminders = DeskNotifications::instance;
                                                // A kind whose condition isn't fully met falls
                                                // through to the error: `device speaks` without a
                                                // language ends there, and so does `device allows`
                                                // while no reminders exist.
                                                if (kind == "partner")
                                                    HostDeviceInfo::instance().buildProperties = R"({"pb":"Partner"})";
                                                else if (kind == "speaks" && words.size() > 2)
                                                    HostDeviceInfo::instance().language = words[2];
                                                else if (kind == "apple") DeskApple::become();
                                                else if (kind == "weak") SystemUtil::instance().setForcedWeakDevice();
                                                else if (kind == "huawei") DeskHuawei::become();
                                                else if (kind == "allows" && reminders) reminders->isAllowed = true;
                                                else throw std::runtime_error("Which device?");
                                            }),
                            true);
