#pragma once
#include "host/ads/IAdMediationSdk.h"
#include "host/services/IAnalyticsSdk.h"

/// Tells the analytics library of each advertisement that somebody has seen, and what it has earned.
class IronsourceAdImpression : public Object {
public:
    explicit IronsourceAdImpression(Ref<IAnalyticsSdk> analytics) : _analytics(analytics) {}
    void Init(IAdMediationSdk& network); // once, however often it is called

private:
    void SendIronSourceAdImpression(const IAdMediationSdk::Impression& impression);
    Ref<IAnalyticsSdk> _analytics; // null: there is none
};
