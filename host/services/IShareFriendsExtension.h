#pragma once
#include "base/Object.h"

/// Sends an invitation to friends by whatever the device has for that.
class IShareFriendsExtension : public Object {
public:
    virtual bool canShareText() const = 0;
    virtual void shareText() = 0;
};

class DummyShareFriendsExtension : public IShareFriendsExtension {
public:
    bool canShareText() const override { return false; }
    void shareText() override {}
};
