#pragma once
#include "base/Object.h"
#include <map>
#include <string>

/// Counts what players do.
class IFirebaseAnalytics : public Object {
public:
    virtual void firebaseSetUserId(const std::string& userId) = 0;
    virtual void firebaseSetCurrentScreen(const std::string& screenName) = 0;
    // The empty default lets a caller send a name alone. Defaults follow the type used for the
    // call, so an override that wants one must repeat it.
    virtual void firebaseLogEvent(const std::string& name, const std::map<std::string, std::string>& data = {}) = 0;
    virtual void firebaseLogAchievementEvent(int id) = 0;
    virtual void firebaseLogTutorialBeginEvent() = 0;
    virtual void firebaseLogTutorialCompleteEvent() = 0;
    virtual void firebaseLogSpendGemEvent(int amount) = 0;
    virtual void firebaseLogEarnGemEvent(int amount) = 0;
    virtual void firebaseLogLevelEvent(int level) = 0;
};

class DummyFirebaseAnalytics : public IFirebaseAnalytics {
public:
    void firebaseSetUserId(const std::string&) override {}
    void firebaseSetCurrentScreen(const std::string&) override {}
    // Has no default for the map: called through this class, it needs both arguments.
    void firebaseLogEvent(const std::string&, const std::map<std::string, std::string>&) override {}
    void firebaseLogAchievementEvent(int) override {}
    void firebaseLogTutorialBeginEvent() override {}
    void firebaseLogTutorialCompleteEvent() override {}
    void firebaseLogSpendGemEvent(int) override {}
    void firebaseLogEarnGemEvent(int) override {}
    void firebaseLogLevelEvent(int) override {}
};
