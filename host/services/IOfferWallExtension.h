#pragma once
#include "client/Config.h"
#include "engine/GCallback.h"
#include <string>

/// A wall of offers by other companies that pay in gems. The server credits them; this only shows the wall.
class IOfferWallExtension : public Object {
public:
    GCallback0 onIsReady;
    GCallback1<const std::string&> onIsPlacementReady;

    virtual void initService(const std::string& playerId, const std::string& provider,
                             const std::string& environment) = 0;
    virtual void initPlacement(const std::string& placement) = 0;
    // told when it fails
    virtual void showOfferWall(const std::string& placement, const Callback<const std::string&>& callback = {}) = 0;
    virtual void onApplicationRestart() = 0;
    virtual std::string getProvider() const = 0;
    virtual bool isEnabled() const = 0;
    virtual bool isPromotionSupported() const = 0;
    virtual bool isOfferWallReady() const = 0;
    virtual bool isPlacementReady(const std::string& placement) const = 0;
};

/// In the editor it claims to be ready, so that the screens around it can be tried.
class DummyOfferWallExtension : public IOfferWallExtension {
public:
    void initService(const std::string&, const std::string& provider, const std::string&) override {
        _provider = provider;
    }
    void initPlacement(const std::string& placement) override {
        if (isEditor()) onIsPlacementReady.dispatch(placement);
    }
    void showOfferWall(const std::string&, const Callback<const std::string&>&) override {}
    void onApplicationRestart() override {}
    std::string getProvider() const override { return isEditor() ? _provider : ""; }
    bool isEnabled() const override { return isEditor(); }
    bool isPromotionSupported() const override { return isEditor(); }
    bool isOfferWallReady() const override { return isEditor(); }
    bool isPlacementReady(const std::string&) const override { return isEditor(); }

private:
    static bool isEditor() { return Config::isPlatform(Config::PLATFORM_EDITOR); }
    std::string _provider;
};
