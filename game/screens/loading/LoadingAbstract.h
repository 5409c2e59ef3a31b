#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"

class Core;

/// What a loading screen promises: whoever shows or hides it is called back once it is up or gone.
class LoadingAbstract : public AbstractGameObject {
public:
    virtual void init(Core* core, const Callback<>& callback) = 0; // builds it, then calls back
    /// `callback` gets the params a moment later, or at once when it is shown already.
    virtual void show(const Dynamic& callback = {}, const Dynamic& callbackParams = {});
    virtual void hide(const Callback<>& callback = {});
    bool isActive() const { return _isActive; }
    virtual bool isVisible() const = 0;
    virtual void setVisible(bool value) = 0;
    virtual void showContent() = 0; // texts, bar and logo; the background always stays
    virtual void hideContent() = 0;
    virtual void setProgress(double value) = 0; // 0 to 100
    virtual void startPreloginProgress() = 0; // creeps on while nobody knows how long the login takes
    virtual void stopPreloginProgress() = 0;

protected:
    void dispose_protected() override;
    WeakRef<Core> _core;

private:
    void showComplete_handler();
    bool _isActive = false;
    Dynamic _showCallback, _showCallbackParams;
};
