#pragma once
#include "base/Object.h"

/// A further advertising network, which no build has yet.
class IChartboostExtension : public Object {
public:
    virtual void init() = 0;
};

class DummyChartboostExtension : public IChartboostExtension {
public:
    void init() override {}
};
