/*
 * A chat line that fills in the two hooks its base demands and inherits its constructor.
 */
#pragma once
#include "game/chat/TeamChatMessageBase.h"

class TeamChatMessageHelpRequest : public TeamChatMessageBase {
public:
    using TeamChatMessageBase::TeamChatMessageBase;

private:
    const char* getPrototype() const override;
    void prepareGuiElement() override;
};
