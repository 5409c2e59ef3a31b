#pragma once
#include "host/services/IAdQualitySdk.h"
#include "host/services/ISoomlaAdQualityExtension.h"

/// Starts the ad-quality library with the first player who logs in, and tells it of each that comes after him.
class SoomlaAdQualityExtension : public ISoomlaAdQualityExtension {
public:
    static inline std::string APP_KEY; // a setting of the build
    explicit SoomlaAdQualityExtension(Ref<IAdQualitySdk> sdk) : _sdk(sdk) {}
    void SetUserId(const std::string& p_pid) override;

private:
    Ref<IAdQualitySdk> _sdk;
    std::string _userId; // "": it hasn't started
};
