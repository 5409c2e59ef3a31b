/*
 * Names its layout file and has nothing to prepare on the element.
 */
#include "game/chat/TeamChatMessageHelpRequest.h"

const char* TeamChatMessageHelpRequest::getPrototype() const { return "assets/team/team_scrollable_text_message_prototype.xml"; }
void TeamChatMessageHelpRequest::prepareGuiElement() {}
