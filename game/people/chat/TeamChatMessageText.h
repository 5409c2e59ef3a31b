#pragma once
#include "game/people/chat/TeamChatMessageBase.h"

/// What a member wrote.
class TeamChatMessageText : public TeamChatMessageBase {
public:
    static constexpr int SINGLE_LETTER_WIDTH = 30;
    using TeamChatMessageBase::TeamChatMessageBase;
    int getTextMessageWidth(int maxWidth) const;

private:
    const char* getPrototype() const override;
    void prepareGuiElement() override {}
    void prepareSender() override;
    void invalidate() override;
    int getBgWidth(int available) const override;
};
