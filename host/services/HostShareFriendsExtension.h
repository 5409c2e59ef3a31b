#pragma once
#include "host/services/IShareFriendsExtension.h"
#include <functional>
#include <string>

/// Hands an invitation in the player's language to the system.
class HostShareFriendsExtension : public IShareFriendsExtension {
public:
    static std::string INVITE_LINK; // a setting of the build
    static std::function<std::string(const std::string& key)> translate; // the game's texts

    bool canShareText() const override;
    void shareText() override;
};
