#pragma once
#include "game/people/chat/TeamChatMessageBase.h"

/// A member asks for something. The others give with a tap, and get coins and experience for it.
class TeamChatMessageHelpRequest : public TeamChatMessageBase {
public:
    using TeamChatMessageBase::TeamChatMessageBase;
    std::string getSenderId() const override;

private:
    const char* getPrototype() const override;
    void prepareGuiElement() override;
    void prepareSender() override;
    void invalidate() override;
    int getBgWidth(int available) const override;
    void onTeamHelpRequestBtn_handler();
    void prepareRewardItemsForHelpingAndDispatchThem();
};
