#pragma once
#include "engine/GCallback.h"
#include <string>

/// What the game uses of Tapjoy's own library. Phones bring it, the desk has a stand-in (`desk/store/`). It tells everything
/// on the main thread.
class ITapjoySdk : public Object {
public:
    struct Listener {
        virtual ~Listener() = default;
        virtual void onConnectSuccess() = 0;
        virtual void onConnectFailure() = 0;
        virtual void onRequestSuccess(const std::string& placement) = 0; // there may be nothing for it
        virtual void onRequestFailure(const std::string& placement, const std::string& error) = 0;
        virtual void onContentReady(const std::string& placement) = 0;
        virtual void onContentShown(const std::string& placement) = 0;
        virtual void onContentDismissed(const std::string& placement) = 0;
    };
    virtual void setListener(Listener* listener) = 0; // null: nobody
    virtual void setUserConsent(bool value) = 0;
    virtual void connect(const std::string& sdkKey, const std::string& userId) = 0; // once in a process
    virtual void setUserId(const std::string& userId) = 0;

    virtual void createPlacement(const std::string& placement) = 0;
    virtual void requestContent(const std::string& placement) = 0;
    virtual bool isContentAvailable(const std::string& placement) const = 0; // there is something to show
    virtual bool isContentReady(const std::string& placement) const = 0; // and it has loaded
    virtual void showContent(const std::string& placement) = 0;
};
