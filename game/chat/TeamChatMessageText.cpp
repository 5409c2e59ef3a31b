/*
 * Returns one layout path to the base and prepares nothing further.
 */
#include "game/chat/TeamChatMessageText.h"

const char* TeamChatMessageText::getPrototype() const { return "assets/team/team_scrollable_text_message_prototype.xml"; }
void TeamChatMessageText::prepareGuiElement() {}
