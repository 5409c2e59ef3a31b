#pragma once
#include "game/people/chat/TeamChatMessageBase.h"

/// Somebody applies to the closed team. Its leader takes him, or doesn't.
class TeamChatMessageJoinRequest : public TeamChatMessageBase {
public:
    using TeamChatMessageBase::TeamChatMessageBase;
    std::string getSenderId() const override { return ""; } // not one of the team

private:
    const char* getPrototype() const override;
    void prepareGuiElement() override;
    void invalidate() override {}
    int getBgWidth(int available) const override { return available; }
    int getCooldown() const; // seconds until the applicant may join a team again
    void onTeamJoinRequestPlayerDetail_handler();
    void onTeamJoinRequestDenyBtn_handler();
    void onTeamJoinRequestAcceptBtn_handler();
};
