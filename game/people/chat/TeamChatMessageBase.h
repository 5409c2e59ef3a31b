#pragma once
#include "client/AbstractGameObject.h"
#include "host/services/ChatMessageData.h"
#include <vector>

class ButtonBase;
class Core;
class GUIElement;
class ScreenAssetWrapper;

/// Kinds of messages.
struct TeamChatMessageType {
    static constexpr const char *TEXT = "text", *HELP_REQUEST = "help_request", *JOIN_REQUEST = "join_request";
};

/// One message of the team's chat. Its element is built when it is first shown, and again after `disposeGuiElement`.
class TeamChatMessageBase : public AbstractGameObject {
public:
    TeamChatMessageBase(Core* core, ChatMessageData* data);
    ChatMessageData* getChatMessageData() const { return _chatMessageData; }
    void updateMessage(ChatMessageData* data); // it says something else now
    void nameSender(); // the team is known only now, or has changed
    virtual std::string getSenderId() const; // the player's id
    bool isMine() const;

    GUIElement* getGuiElement();
    void disposeGuiElement();
    void setElementWidth(); // by the width of the screen

protected:
    virtual const char* getPrototype() const = 0;
    virtual void prepareGuiElement() = 0; // all that never changes
    virtual void prepareSender() {} // shows who it is from
    virtual void invalidate() = 0; // what does
    virtual int getBgWidth(int available) const = 0; // of the bubble
    GUIElement* get(const char* element) const;
    void setText(const char* element, const std::string& text);
    void showSender(const std::string& name, int logoId);
    void showPicture(const char* element, const std::string& asset);
    void addButton(const char* element, const Callback<>& action); // not while a list is dragged
    ScreenAssetWrapper* getAssetWrapper() const; // of the team screen
    void dispose_protected() override;

    WeakRef<Core> _core;
    Ref<ChatMessageData> _chatMessageData;
    Ref<GUIElement> _guiElement;

private:
    std::string getTime() const;
    std::string _sender; // as shown
    std::vector<Ref<ButtonBase>> _buttons;
};
