#pragma once
#include "game/backend/IBackendCore.h"

/// The other end of a DataManager in tests that look at something else: it takes everything and does nothing.
class QuietCore : public Object, public IBackendCore {
public:
    void showNoConnectionIndicator() override {}
    void hideNoConnectionIndicator() override {}
    void serverError(const std::string&, const std::string&, const Dynamic&, const std::string&,
                     const std::string&) override {}
    void errorNewServerVersion() override {}
    void errorTeamsServerWarning() override {}
    void restart() override {}
    void loginAccepted(const Dynamic&) override {}
};
