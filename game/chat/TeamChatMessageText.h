/*
 * A TeamChatMessageBase variant with inherited constructors and its own layout and preparation
 * hooks.
 */
#pragma once
#include "game/chat/TeamChatMessageBase.h"

class TeamChatMessageText : public TeamChatMessageBase {
public:
    using TeamChatMessageBase::TeamChatMessageBase;

private:
    const char* getPrototype() const override;
    void prepareGuiElement() override;
};
