/*
 * A chat row that owns its GUI element, together with the message last set and a seen flag that
 * can go from false to true but not back.
 */
#pragma once
#include "host/chat/ChatDocuments.h"

class GUIElement;

/// One line of the testers' chat.
class ChatDebugMessage : public Object {
public:
    ChatDebugMessage(const Ref<GUIElement>& element, const std::string& uid, bool seen);
    // The row keeps the owning reference and disposes the element with itself.
    GUIElement* getElement() const { return _element; }
    void SetData(const chat::ChatMessageData& message);
    const chat::ChatMessageData& getData() const { return Data; }
    bool isSeen() const { return Seen; }
    void SetSeen(); // it flashes, once

protected:
    void onDispose() override;

private:
    Ref<GUIElement> _element;
    chat::ChatMessageData Data;
    bool Seen;
};
