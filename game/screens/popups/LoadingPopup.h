#pragma once
#include "engine/GCallback.h"
#include "game/screens/AbstractPopup.h"

class GNode;

/// Covers the game while it changes screens or waits for the server. Once it is up it calls "callback" with
/// "callbackParams" from its data. Only whoever opened it closes it. When it takes long, it says why and leads back: to
/// the screen before, or by calling "wayBack".
class LoadingPopup : public AbstractPopup {
public:
    static void setLoadingText(const std::string& text); // on the one shown last, if it is still there
    /// The menus hide while one is up: true when it comes, false when it goes.
    static GCallback1<bool>& onShownChanged();

protected:
    std::string getViewResourceId() const override { return "assets/popups/loading_popup_prototype.xml"; }
    void show_protected() override;
    void showReady() override;
    void update_protected(double deltaMs) override;
    void dispose_protected() override;
    void onClose() override;
    bool isSoundEnabled() const override { return false; }
    bool isFadedIn() const override { return false; }

private:
    void createPictures();
    bool isWayBack() const;
    WeakRef<GNode> _loadingSandGlass;
    bool _told = false, _isSlow = false;
    double _age = 0; // seconds
};
