#pragma once
#include "game/backend/login/GDPRFormat.h"
#include "game/screens/login/AbstractLoginLanguagePopup.h"

class UserAgreementManager;

/// Asks for consent to the privacy policy. Either answer goes to the server, and the start goes on.
class GDPRPopup : public AbstractLoginLanguagePopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    /// Line breaks, and the link to the policy where the text wants it.
    std::string processText(const std::string& value) const;

protected:
    std::string getViewResourceId() const override { return "assets/loading_new/gdpr_popup_prototype.xml"; }
    void show_protected() override;
    bool closeByNativeBackButton() override { return false; }
    virtual void refresh();
    virtual void handleAccept();
    virtual void handleLater();
    void setBody(const std::string& markup);
    bool answer() { return !std::exchange(_disabledButtons, true); } // only the first one counts
    void finish();
    UserAgreementManager* getAgreements() const;
    Ref<GDPRFormat> _format;

private:
    bool _disabledButtons = false;
};

/// The same for an additional download, which can't be refused: a refusal only explains why.
class DownloadDataPopup : public GDPRPopup {
protected:
    void refresh() override;
    void handleAccept() override;
    void handleLater() override;

private:
    bool _rejectionWindowSetup = false;
};
