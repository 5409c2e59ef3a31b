#include "game/people/chat/TeamChatMessageText.h"
#include "base/Text.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/text/GTextureTextRenderer.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/people/teams/TeamHelper.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "gui/text/WrittenText.h"
#include <algorithm>
#include <cmath>

static constexpr int PADDING = 170, MIN_WIDTH = 400, SIDES = 80, TIME = 330, ABOVE_AND_BELOW = 108, MIN_HEIGHT = 170;

const char* TeamChatMessageText::getPrototype() const {
    return "assets/team/team_scrollable_text_message_prototype.xml";
}

void TeamChatMessageText::prepareSender() {
    const TeamsManager& teams = *TeamVisuals::getManager(_core);
    showSender(isMine() ? LocalizationManager::trans("GUI3368") : teams.getTeamMemberNameById(getSenderId()),
               teams.getTeamMemberLogoById(getSenderId()));
}

void TeamChatMessageText::invalidate() {
    if (_chatMessageData->isDeleted()) _guiElement->setState("deleted");
    setText("team_message_txt",
            _chatMessageData->isDeleted()
                ? LocalizationManager::trans("CHATDELETED")
                : asWritten(cleanWritten(_chatMessageData->text, TeamHelper::CHAT_MESSAGE_MAX_LEN)));
}

int TeamChatMessageText::getTextMessageWidth(int maxWidth) const {
    int estimate = utf16Length(_chatMessageData->text) * SINGLE_LETTER_WIDTH + PADDING;
    return estimate > maxWidth ? maxWidth : std::max(estimate, MIN_WIDTH);
}

/// Of an element's text if it didn't wrap.
static int getLineWidth(const GUIElement* element) {
    auto& font = dynamic_cast<GUIFontSkin&>(*element->getSkin());
    bool isWrapped = font.isWordWrap(), isAutoSize = font.isAutoSize();
    font.setWordWrap(false);
    font.setAutoSize(true);
    int width = int(std::ceil(font.getMinWidth()));
    font.setAutoSize(isAutoSize);
    font.setWordWrap(isWrapped);
    return width;
}

/// No wider than the text needs, and with room for name and time. A long text makes a higher bubble.
int TeamChatMessageText::getBgWidth(int available) const {
    GUIElement* text = get("team_message_txt");
    int words = std::min(getTextMessageWidth(available), getLineWidth(text) + SIDES),
        head = getLineWidth(get("team_message_sender_name")) + TIME;
    int width = std::max({words, std::min(head, available), MIN_WIDTH});
    GTextureTextRenderer& letters = dynamic_cast<GUIFontSkin&>(*text->getSkin()).getTextRenderer();
    letters.setWidth(width - SIDES);
    _guiElement->setPreferredHeight(std::max(int(letters.getTextHeight()) + ABOVE_AND_BELOW, MIN_HEIGHT));
    return width;
}
