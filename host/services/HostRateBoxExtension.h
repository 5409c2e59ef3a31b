#pragma once
#include "host/services/IRateBoxExtension.h"
#include <string>

/// Opens the game's page in the store that this build comes from.
class HostRateBoxExtension : public IRateBoxExtension {
public:
    // Settings of a build: the game's numbers and names in the stores, and their addresses
    static std::string APPLE_ID_DEV, APPLE_ID_LIVE, GOOGLE_ID, HUAWEI_ID, WEB_PAGE, templateAppURL;
    // APP_ID stands for the number
    static std::string templateReviewURL, templateReviewURLiOS7, templateReviewURLiOS8;

    void initRatingBox() override {}
    void gotoAppstoreUpdate() override;
    void gotoAppstoreRatings() override { gotoAppstoreUpdate(); }
    static std::string getUrl(const std::string& platform);
    static std::string getAppleStoreURL(); // by the version of the device's system
};
