#pragma once
#include "game/screens/AbstractPopup.h"
#include "host/chat/ChatRoom.h"
#include <map>
#include <set>

class Button;
class ChatDebugMessage;
class TeamList;
class TextInputWrapper;

/// Where testers drive the chat by hand, without the game in between: sign in with a token, enter one of two rooms, page
/// through it, write, and take back a message whose id they type. New messages flash when they are first seen.
class ChatDebugScreen : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;
    void hideTextInputs() override;
    void restoreTextInputs() override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/chat_debug_screen_prototype.xml"; }
    void show_protected() override;
    bool closesBeside() const override { return false; }
    void showReady() override;
    void update_protected(double deltaMs) override;

private:
    using Messages = chat::ChatRoom::Messages;
    using Handler = void (ChatDebugScreen::*)(const Messages&);

    // Signing in
    void OnLoginClicked();
    void OnLogoutClicked();
    void OnAuthenticated();
    void OnAuthenticateFailed();
    void ShowLoginPanel();

    // Rooms
    void InitRooms();
    void OnJoinClicked(const std::string& room);
    void Join(const std::string& room);
    void Leave();
    void ShowLoading();
    void HideLoading();
    void OnUnseenMessageChanged();

    // Messages
    void OnInitialMessagesReceived(const Messages& messages);
    void OnNewMessagesReceived(const Messages& messages);
    void OnUpdatedMessagesReceived(const Messages& messages);
    void OnOlderMessagesReceived(const Messages& messages);
    void OnLaterMessagesReceived(const Messages& messages);
    void GetOlderMessages();
    void GetLaterMessages();
    struct Place {
        bool toBegin = false, seen = false;
    };
    void AddMessage(const chat::ChatMessageData& message, const Place& place);
    void CheckSeenMessages();
    void ClearScroll();
    void SendMessage();
    void DeleteMessage();
    void ToggleAutoScroll();

    std::string _currentRoomId;
    std::set<std::string> _joined;
    std::map<std::string, Ref<ChatDebugMessage>> _messagesDictionary; // by the messages' ids
    chat::Timestamp _firstMessage, _lastMessage; // the oldest and the newest that are shown
    int _checkUnseen = 0, _scrollBottom = 0, _cooldownToNextLoad = 0; // frames until then
    bool _autoscroll = false, _waitingForLoad = false;
    Ref<TeamList> _list;
    Ref<TextInputWrapper> _token, _message;
};
