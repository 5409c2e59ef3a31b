/*
 * Holds the texts, sizes and switches of two consent popups and answers with a default where
 * nothing was given. The getters that differ between the two are virtual, so code that holds a
 * GDPRFormat pointer gets the download's own defaults from a DownloadDataFormat.
 */
#pragma once
#include "base/Dynamic.h"
#include <string>

/// Texts and switches of the popup that asks for consent to the privacy policy. The login's reply fills them; what it
/// leaves out has a text of its own.
class GDPRFormat : public Object {
public:
    // Without a reply the result is a disabled format that still answers with complete default
    // texts.
    explicit GDPRFormat(const Dynamic& reply = {});

    bool isEnabled() const { return _enabled; }
    virtual std::string getTitle() const;
    virtual std::string getText() const;
    virtual std::string getConfirmText() const;
    std::string getLaterText() const;
    std::string getPrivacyLink() const;
    std::string getPrivacyText() const;
    std::string getEulaText() const;
    // A size of 0 means that none was given, so a reply cannot ask for 0; it gets the default
    // instead.
    virtual double getFontSize() const { return _fontSize ? _fontSize : 18; }
    virtual int getTitleFontSize() const { return _titleFontSize ? _titleFontSize : 24; }
    int getWindowSize() const { return _windowSize ? _windowSize : 1000; }
    bool isDisplayedCloseButton() const { return _displayedCloseButton; }
    bool isDisplayedLaterButton() const { return _displayedLaterButton; }
    bool isPrivacyBold() const { return _privacyBold; }
    bool isTitleBold() const { return _titleBold; }
    bool isRedMarkVisible() const { return _redMarkVisible; }

protected:
    std::string _title, _text, _confirmText, _laterText, _privacyLink, _privacyText, _eulaText;
    // These values hold wherever the reply has no number for the switch: the later button is shown
    // and the close button is not.
    bool _enabled = false, _displayedCloseButton = false, _displayedLaterButton = true, _privacyBold = true;
    int _fontSize = 0, _titleFontSize = 0, _windowSize = 0;
    bool _titleBold = true, _redMarkVisible = false;
};

/// The same for an additional download.
class DownloadDataFormat : public GDPRFormat {
public:
    explicit DownloadDataFormat(const Dynamic& reply = {});
    std::string getTitle() const override;
    std::string getText() const override;
    std::string getConfirmText() const override;
    double getFontSize() const override { return _fontSize ? _fontSize : 24; }
    // Unlike the other texts, these two have no fallback and are empty if the reply lacks them.
    const std::string& getRejectOptionBodyText() const { return _rejectOptionBodyText; }
    const std::string& getRejectOptionButtonText() const { return _rejectOptionButtonText; }
    double getDownloadSize() const { return _downloadSize; } // megabytes

private:
    std::string _rejectOptionBodyText, _rejectOptionButtonText;
    double _downloadSize = 0;
};
