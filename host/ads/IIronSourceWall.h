#pragma once
#include "engine/GCallback.h"
#include <string>

/// What the game uses of the wall of offers that comes with the advertising network's library (`IAdMediationSdk`). It tells
/// everything on the main thread.
class IIronSourceWall : public Object {
public:
    struct Listener {
        virtual ~Listener() = default;
        virtual void onOfferwallOpened() = 0;
        virtual void onOfferwallClosed() = 0;
        virtual void onOfferwallAvailable(bool isAvailable) = 0;
        virtual void onOfferwallShowFailed(int code, const std::string& description) = 0;
    };
    virtual void setListener(Listener* listener) = 0; // null: nobody
    virtual bool isOfferwallAvailable() const = 0;
    virtual void showOfferwall(const std::string& placement) = 0;
};
