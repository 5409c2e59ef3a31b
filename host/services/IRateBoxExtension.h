#pragma once
#include "base/Object.h"

/// Leads to the game's page in its store.
class IRateBoxExtension : public Object {
public:
    virtual void gotoAppstoreUpdate() = 0;
    virtual void gotoAppstoreRatings() = 0;
    virtual void initRatingBox() = 0;
};

class DummyRateBoxExtension : public IRateBoxExtension {
public:
    void gotoAppstoreUpdate() override {}
    void gotoAppstoreRatings() override {}
    void initRatingBox() override {}
};
