#pragma once
#include <string>

/// On which occasion the player is asked whether he wants notifications.
struct PushNotificationText {
    static constexpr int TYPE_DAILY_REWARD = 1, TYPE_NO_ENERGY = 2, TYPE_TUTORIAL = 3;
    int type = TYPE_DAILY_REWARD;
    // key of the question
    std::string getText() const { return type == TYPE_NO_ENERGY ? "QVNT16" : "QVNT17"; }
    std::string getPlacementForTracking() const {
        return type == TYPE_NO_ENERGY ? "out_of_energy" : type == TYPE_TUTORIAL ? "tutorial" : "daily_reward";
    }
};
