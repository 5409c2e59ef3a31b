/*
 * Gives the base class a layout path and an empty preparation step.
 */
#include "game/chat/TeamChatMessageJoinRequest.h"

const char* TeamChatMessageJoinRequest::getPrototype() const { return "assets/team/team_scrollable_text_message_prototype.xml"; }
void TeamChatMessageJoinRequest::prepareGuiElement() {}
