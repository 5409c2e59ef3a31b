#pragma once
#include "client/AbstractGameObject.h"
#include "host/services/ChatMessageData.h"

class ButtonBase;
class Core;
class GUIElement;
class ScreenAssetWrapper;

/// One line of the chat. Its element is made when it is first shown, and again after `disposeGuiElement`.
class TeamChatMessageBase : public AbstractGameObject {
public:
    TeamChatMessageBase(Core* core, ChatMessageData* data);
    ChatMessageData* getChatMessageData() const { return _chatMessageData; }
    void updateMessage(ChatMessageData* data);             // it says something else now
    GUIElement* getGuiElement();
    void disposeGuiElement();
    virtual std::string getSenderId() const;               // the player's id
    bool isMine() const;

protected:
    virtual const char* getPrototype() const = 0;
    virtual void prepareGuiElement() = 0;                  // all that never changes
    virtual void invalidate() {}                           // what does
    void setText(const char* element, const std::string& text);
    void showPicture(const char* element, const std::string& asset);
    void showSender(const std::string& name, int logoId);
    void addButton(const char* element, const Callback<>& action);
    void dispose_protected() override;

    WeakRef<Core> _core;
    Ref<ChatMessageData> _chatMessageData;
    Ref<GUIElement> _guiElement;

private:
    void showTime();
    std::vector<Ref<ButtonBase>> _buttons;
};
