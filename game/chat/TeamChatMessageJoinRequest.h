/*
 * A TeamChatMessageBase that inherits the constructors and overrides two private hooks.
 */
#pragma once
#include "game/chat/TeamChatMessageBase.h"

class TeamChatMessageJoinRequest : public TeamChatMessageBase {
public:
    using TeamChatMessageBase::TeamChatMessageBase;

private:
    const char* getPrototype() const override;
    void prepareGuiElement() override;
};
