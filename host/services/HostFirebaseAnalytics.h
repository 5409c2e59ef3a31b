#pragma once
#include "host/services/IAnalyticsSdk.h"
#include "host/services/IFirebaseAnalytics.h"

/// Tells the analytics library what players do, in the words that all its users share: its pages understand them.
class HostFirebaseAnalytics : public IFirebaseAnalytics {
public:
    explicit HostFirebaseAnalytics(Ref<IAnalyticsSdk> sdk) : _sdk(sdk) {}
    void firebaseSetUserId(const std::string& userId) override { _sdk->setUserId(userId); }
    void firebaseSetCurrentScreen(const std::string& screenName) override;
    /// With data: one event for each key.
    void firebaseLogEvent(const std::string& name, const std::map<std::string, std::string>& data = {}) override;
    void firebaseLogAchievementEvent(int id) override;
    void firebaseLogTutorialBeginEvent() override { _sdk->logEvent("tutorial_begin"); }
    void firebaseLogTutorialCompleteEvent() override { _sdk->logEvent("tutorial_complete"); }
    void firebaseLogSpendGemEvent(int amount) override;
    void firebaseLogEarnGemEvent(int amount) override;
    void firebaseLogLevelEvent(int level) override;

private:
    Ref<IAnalyticsSdk> _sdk;
};
