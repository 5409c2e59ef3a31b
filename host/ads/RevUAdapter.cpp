/*
 * Opens the player's page of offers in the browser and tells "requested"; no other event follows,
 * since nothing here listens to the page.
 */
#include "host/ads/RevUAdapter.h"
#include "base/Text.h"
#include "client/http/ExtendedLoaderLogic.h"
#include <random>

/// A new id in the usual form: "1b9d6bcd-bbfd-4b2d-9b5d-ab8dfbbd4bed".
static std::string makeGuid() {
    std::random_device random;
    std::string bytes;
    for (int i = 0; i < 16; ++i) bytes += char(random());
    bytes[6] = char((bytes[6] & 0x0f) | 0x40); // made at random
    bytes[8] = char((bytes[8] & 0x3f) | 0x80);
    std::string guid = toHex(bytes);
    // From back to front, so an inserted dash doesn't shift the places still to come.
    for (size_t place : {20, 16, 12, 8}) guid.insert(place, "-");
    return guid;
}

void RevUAdapter::ShowOfferWall(const std::string& placement) {
    GetUrlUtil::getUrl(SITE + "/mobile/" + placement + "/offers?uid=" + urlEncode(_playerId) + "&sid3=" + makeGuid());
    onEvent.dispatch({placement, "requested"});
}
