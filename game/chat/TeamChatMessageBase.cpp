/*
 * Holds a chat message's data together with the element and buttons that show it. The data can be
 * replaced at any time, while the element may be thrown away and leave the message itself usable.
 */
#include "game/chat/TeamChatMessageBase.h"
#include "base/Text.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/utils/ButtonBase.h"

TeamChatMessageBase::TeamChatMessageBase(Core* core, ChatMessageData* data) : _core(core), _chatMessageData(data) {}

GUIElement* TeamChatMessageBase::getGuiElement() { return _guiElement; }

void TeamChatMessageBase::updateMessage(ChatMessageData* data) {
    _chatMessageData = data;
    // Without an element there is nothing to redraw.
    if (_guiElement) invalidate();
}

void TeamChatMessageBase::disposeGuiElement() {
    // The list is emptied before the buttons are disposed, so a second call finds none.
    for (const Ref<ButtonBase>& button : std::exchange(_buttons, {})) button->dispose();
    if (_guiElement) _guiElement->dispose();
    _guiElement = nullptr;
}

/// Chat users are called "environment_player".
std::string TeamChatMessageBase::getSenderId() const {
    std::vector<std::string> parts = split(_chatMessageData->uid, "_");
    // `live_123` gives `123`; an id without an underscore is returned whole.
    return parts.size() > 1 ? parts[1] : _chatMessageData->uid;
}

bool TeamChatMessageBase::isMine() const { return getSenderId() == Session::getUid(); }

void TeamChatMessageBase::dispose_protected() {
    disposeGuiElement();
    AbstractGameObject::dispose_protected();
}
