#pragma once
#include "game/screens/AbstractPopup.h"
#include "host/ads/IIronSourceWall.h"
#include "host/ads/ITapjoySdk.h"
#include <set>

/// The board of the desk's sponsors: three small jobs, each done by a tap, once a day. They tell the game server, which
/// prepares the gems.
class OfferWallBoard : public AbstractPopup {
public:
    static bool open(const Callback<>& closed); // false: nobody plays
    static inline bool hasJobs = true; // by the scripts' word `sponsors`
    void hide() override;
    void jobMouseUp_handler(const GMouseInput& input);
    void cancelMouseUp_handler(const GMouseInput& input);

protected:
    void show_protected() override;
    void update_protected(double deltaMs) override;

private:
    void refresh();
    int _shownGems = 0; // of the first job
};

/// The board as the advertising network's own wall.
class SimulatedIronSourceWall : public IIronSourceWall {
public:
    void setListener(Listener* listener) override { _listener = listener; }
    bool isOfferwallAvailable() const override { return OfferWallBoard::hasJobs; }
    void showOfferwall(const std::string& placement) override;
    void jobsChanged();

private:
    WeakRef<Listener> _listener;
};

/// The board as Tapjoy's, where each place has a content that takes a moment to come.
class SimulatedTapjoy : public ITapjoySdk {
public:
    void setListener(Listener* listener) override { _listener = listener; }
    void setUserConsent(bool) override {}
    void connect(const std::string& sdkKey, const std::string& userId) override;
    void setUserId(const std::string& userId) override;
    void createPlacement(const std::string&) override {}
    void requestContent(const std::string& placement) override;
    bool isContentAvailable(const std::string&) const override { return OfferWallBoard::hasJobs; }
    bool isContentReady(const std::string& placement) const override { return _loaded.contains(placement); }
    void showContent(const std::string& placement) override;

private:
    WeakRef<Listener> _listener;
    std::set<std::string> _loaded; // placements
};
