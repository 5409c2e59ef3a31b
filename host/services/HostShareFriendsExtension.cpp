/*
 * Joins the translated invitation and the build's link with a space and passes them to the
 * device's share handler; without a handler nothing happens.
 */
#include "host/services/HostShareFriendsExtension.h"
#include "host/device/HostDevice.h"

std::string HostShareFriendsExtension::INVITE_LINK;
std::function<std::string(const std::string&)> HostShareFriendsExtension::translate;

bool HostShareFriendsExtension::canShareText() const { return bool(HostDevice::handlers.shareText); }

void HostShareFriendsExtension::shareText() {
    if (!canShareText()) return;
    HostDevice::shareText((translate ? translate("WGL084") : "") + " " + INVITE_LINK);
}
