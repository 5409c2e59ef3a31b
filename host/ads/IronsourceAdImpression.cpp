/*
 * Turns each impression that the network reports into one "ad_impression" event for analytics;
 * without an analytics library nothing is built or sent.
 */
#include "host/ads/IronsourceAdImpression.h"
#include "client/log/MurroError.h"
#include <exception>

/// The network holds a listener once.
void IronsourceAdImpression::Init(IAdMediationSdk& network) {
    network.onImpression.add(bind(this, &IronsourceAdImpression::SendIronSourceAdImpression));
}

/// The player sees his film, whatever becomes of the figures.
void IronsourceAdImpression::SendIronSourceAdImpression(const IAdMediationSdk::Impression& impression) try {
    if (!_analytics) return;
    // An impression without a revenue goes out with the value 0.
    _analytics->logEvent("ad_impression", Dynamic::object({{"ad_platform", "ironSource"},
                                                           {"ad_source", impression.adNetwork},
                                                           {"ad_unit_name", impression.adUnit},
                                                           {"ad_format", impression.instanceName},
                                                           {"currency", "USD"},
                                                           {"value", impression.revenue.value_or(0)}}));
} catch (const std::exception& error) {
    // The `try` spans the whole body, so a std::exception ends here as a warning and doesn't reach
    // the network's signal.
    MurroError::warning("IronsourceAdImpression", error.what());
}
