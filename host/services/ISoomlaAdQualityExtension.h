#pragma once
#include "base/Object.h"
#include <string>

/// Watches over the advertisements that players are shown.
class ISoomlaAdQualityExtension : public Object {
public:
    virtual void SetUserId(const std::string& p_pid) = 0;
};

class DummySoomlaAdQualityExtension : public ISoomlaAdQualityExtension {
public:
    void SetUserId(const std::string&) override {}
};
