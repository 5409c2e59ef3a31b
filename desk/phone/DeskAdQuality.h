#pragma once
#include "desk/phone/Told.h"
#include "host/services/IAdQualitySdk.h"

/// The desk's one film needs no watching over; scripts ask what it was told.
class DeskAdQuality : public IAdQualitySdk {
public:
    void setUserConsent(bool value) override { Told::add(std::string("ad quality consent ") + (value ? "yes" : "no")); }
    void initialize(const std::string&, const Configuration& configuration) override {
        Told::add("ad quality start " + configuration.userId);
    }
    void changeUserId(const std::string& userId) override { Told::add("ad quality user " + userId); }
};
