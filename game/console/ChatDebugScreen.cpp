/*
 * Drives the chat service by hand from a popup. showReady makes the list and the text fields; a
 * signed-in user then leads to InitRooms and Join, whose three callbacks feed the rows. Rows are
 * kept in _messagesDictionary by message key, while _firstMessage and _lastMessage are the cursors
 * for paging in either direction. Scrolling to the end and the check for seen rows are put off by
 * frame counters that update_protected runs down. hide leaves the room, drops the list and the
 * fields and has the team chat reset its room.
 */
#include "game/console/ChatDebugScreen.h"
#include "base/Register.h"
#include "engine/GDebug.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/console/ChatDebugMessage.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/chat/TeamChat.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamList.h"
#include "game/screens/utils/ButtonBase.h"
#include "host/chat/ChatManager.h"
#include "host/chat/FirebaseAuthService.h"
#include "host/services/TextInputWrapper.h"

static const Register<ChatDebugScreen, AbstractPopup> registered("ChatDebugScreen");

namespace {

constexpr const char* ROOMS[] = {"team_1_general", "team_1_private"};
constexpr int PAGE = 10, SOON = 20, BETWEEN_PAGES = 120; // messages; frames

chat::ChatManager* chats() { return chat::ChatManager::Instance(); }

} // namespace

void ChatDebugScreen::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void ChatDebugScreen::show_protected() {
    auto button = [this](const char* name, auto action) {
        addButton(Button::create(getElement(name), bind(this, action), _core));
    };
    button("btn_close", [this] { close(); });
    button("btn_login", [this] { OnLoginClicked(); });
    button("btn_logout", [this] { OnLogoutClicked(); });
    button("btn_general", [this] { OnJoinClicked(ROOMS[0]); });
    button("btn_private", [this] { OnJoinClicked(ROOMS[1]); });
    button("btn_older", [this] { GetOlderMessages(); });
    button("btn_later", [this] { GetLaterMessages(); });
    button("btn_send", [this] { SendMessage(); });
    button("btn_delete", [this] { DeleteMessage(); });
    button("btn_autoscroll", [this] { ToggleAutoScroll(); });
    AbstractPopup::show_protected();
}

/// The game's own rooms are closed as long as this is open.
void ChatDebugScreen::showReady() {
    AbstractPopup::showReady();
    auto field = [this](const char* name) {
        Ref<TextInputWrapper> made = make<TextInputWrapper>(make<TextInput>(getElement(name)));
        made->setRgbColor(0.35, 0.2, 0.1);
        return made;
    };
    _token = field("token_txt");
    _message = field("message_txt");
    _list = make<TeamList>(getElement("messages_area"), getElement("messages"), getPopupCamera(), _assetWrapper);
    _list->onScrolled.add(bind(this, &ChatDebugScreen::CheckSeenMessages));
    _currentRoomId = ROOMS[0];
    // _autoscroll starts as false, so this first toggle turns it on and sets the button to match.
    ToggleAutoScroll();
    if (!chats()) return;
    chats()->RemoveChatRooms();
    chats()->Authenticated.add(bind(this, &ChatDebugScreen::OnAuthenticated));
    chats()->AuthenticateFailed.add(bind(this, &ChatDebugScreen::OnAuthenticateFailed));
    chats()->UnseenMessageChanged.add(bind(this, [this](const std::string&) { OnUnseenMessageChanged(); }));
    // Someone already signed in takes the same path as the Authenticated event, without waiting
    // for one.
    if (chats()->IsSigned()) OnAuthenticated();
    else ShowLoginPanel();
}

void ChatDebugScreen::hide() {
    if (chats()) {
        // Ends the checkers that InitRooms started, for both rooms and not just the joined one.
        for (const char* room : ROOMS) chats()->StopAutoCheckerForNewMessages(room);
        chats()->SaveLastSeen();
    }
    Leave();
    // Pointers, because the loop has to clear the members themselves. Each is emptied before its
    // dispose, so hideTextInputs and restoreTextInputs find null from then on.
    for (Ref<TextInputWrapper>* field : {&_token, &_message})
        if (Ref<TextInputWrapper> gone = std::exchange(*field, nullptr)) gone->dispose();
    if (_list) _list->dispose();
    _list = nullptr;
    TeamsManager* teams = _core && _core->getGameManagers() ? _core->getGameManagers()->getTeamsManager() : nullptr;
    if (teams && teams->getTeamChat()) teams->getTeamChat()->resetRoom();
    AbstractPopup::hide();
}

void ChatDebugScreen::hideTextInputs() {
    for (const Ref<TextInputWrapper>& field : {_token, _message})
        if (field) field->setVisible(false);
}

void ChatDebugScreen::restoreTextInputs() {
    for (const Ref<TextInputWrapper>& field : {_token, _message})
        if (field) field->setVisible(true);
}

void ChatDebugScreen::update_protected(double) {
    // A counter acts once, on the update that takes it from 1 to 0, and 0 means idle. Set to SOON,
    // it acts on the 20th update; setting it again meanwhile starts the wait anew, so a burst of
    // messages leads to one scroll.
    if (_checkUnseen > 0 && --_checkUnseen == 0) CheckSeenMessages();
    if (_scrollBottom > 0 && --_scrollBottom == 0 && _list) _list->scrollToEnd();
    // Counts updates, not milliseconds: after a page request 120 of them must pass before the
    // next.
    if (_cooldownToNextLoad > 0) --_cooldownToNextLoad;
}

// Signing in

void ChatDebugScreen::OnLoginClicked() {
    // A placeholder until Join or OnAuthenticateFailed writes the outcome over it.
    setText("state_txt", "...");
    if (chats()) chats()->getFirebaseAuthService()->SetTokenAndSignIn(_token->getText());
}

void ChatDebugScreen::OnLogoutClicked() {
    // The rooms are left before SignOut, while the user is still signed in.
    Leave();
    if (chats()) chats()->SignOut();
    ShowLoginPanel();
}

void ChatDebugScreen::OnAuthenticated() {
    // Rooms are created before one is joined. The room may have been picked before signing in:
    // OnJoinClicked stores it even when Join then turns back.
    InitRooms();
    Join(_currentRoomId);
}

void ChatDebugScreen::OnAuthenticateFailed() {
    GDebug::info("ChatDebug: authenticate failed");
    setText("state_txt", "authenticate failed");
}

void ChatDebugScreen::ShowLoginPanel() { setText("state_txt", "not signed in"); }

// Rooms

void ChatDebugScreen::InitRooms() {
    // Reached through OnAuthenticated, which showReady hooks up only behind its null check, so
    // chats() isn't tested again.
    for (const char* room : ROOMS) {
        chats()->CreateChatRoomIfNotExists(room, PAGE);
        chats()->StartAutoCheckerForNewMessages(room);
    }
}

void ChatDebugScreen::OnJoinClicked(const std::string& room) {
    // Comes before the switch, so that rows and running counters of the former room don't carry
    // over.
    Leave();
    _currentRoomId = room;
    Join(room);
}

void ChatDebugScreen::Join(const std::string& room) {
    // insert tells whether the room was new, so a second Join without a Leave in between does
    // nothing, for example when Authenticated fires again. It is tested last: an attempt while
    // signed out leaves _joined untouched.
    if (!chats() || !chats()->IsSigned() || !_joined.insert(room).second) return;
    ShowLoading();
    setText("state_txt", chats()->GetUid() + " in " + room);
    chats()->Join(room, bind(this, &ChatDebugScreen::OnInitialMessagesReceived),
                  bind(this, &ChatDebugScreen::OnNewMessagesReceived),
                  bind(this, &ChatDebugScreen::OnUpdatedMessagesReceived));
}

// Drops what belongs to the joined room: counters, loading text, rows and the subscription.
// _joined is emptied before the loop, so a room can be joined again; with nothing joined the loop
// has no work.
void ChatDebugScreen::Leave() {
    _checkUnseen = _scrollBottom = 0;
    HideLoading();
    ClearScroll();
    for (const std::string& room : std::exchange(_joined, {}))
        if (chats()) chats()->Leave(room);
}

void ChatDebugScreen::ShowLoading() {
    // Blocks both pagers until a reply, or Leave, calls HideLoading.
    _waitingForLoad = true;
    if (GUIElement* text = getElement("loading_txt")) text->setVisible(true);
}

void ChatDebugScreen::HideLoading() {
    _waitingForLoad = false;
    if (GUIElement* text = getElement("loading_txt")) text->setVisible(false);
}

void ChatDebugScreen::OnUnseenMessageChanged() { getElement("unseen")->setVisible(chats()->HasUnseenMessages()); }

// Messages

void ChatDebugScreen::OnInitialMessagesReceived(const Messages& messages) {
    // Comes before the test for empty, or a room without messages would show the loading text for
    // good.
    HideLoading();
    if (messages.empty()) return;
    // History counts as seen: these rows don't flash, and CheckSeenMessages passes over them.
    for (const chat::ChatMessageData& message : messages) AddMessage(message, {.seen = true});
    // Messages run from oldest to newest, so front and back give the two paging cursors.
    _firstMessage = chat::Timestamp::of(messages.front().t);
    _lastMessage = chat::Timestamp::of(messages.back().t);
    chats()->SetLastSeenMessage(_currentRoomId, _lastMessage.seconds, _lastMessage.nanoseconds);
    _scrollBottom = SOON;
}

void ChatDebugScreen::OnNewMessagesReceived(const Messages& messages) {
    for (const chat::ChatMessageData& message : messages) {
        AddMessage(message, {});
        // The tester's own message scrolls into view even with autoscroll off.
        if (_autoscroll || message.uid == chats()->GetUid()) _scrollBottom = SOON;
    }
    _lastMessage = chat::Timestamp::of(messages.back().t);
    _checkUnseen = SOON;
}

void ChatDebugScreen::OnUpdatedMessagesReceived(const Messages& messages) {
    // Only rows already on show are rewritten; an update for another message is dropped.
    for (const chat::ChatMessageData& message : messages)
        if (auto shown = _messagesDictionary.find(message.k); shown != _messagesDictionary.end())
            shown->second->SetData(message);
}

void ChatDebugScreen::GetOlderMessages() {
    // Without rows the cursors may still hold times from the room shown before, as Leave doesn't
    // reset them. The other two tests keep requests from overlapping or following too closely.
    if (_messagesDictionary.empty() || _waitingForLoad || _cooldownToNextLoad > 0) return;
    _cooldownToNextLoad = BETWEEN_PAGES;
    ShowLoading();
    chats()->GetOlderMessages(bind(this, &ChatDebugScreen::OnOlderMessagesReceived), _currentRoomId,
                              _firstMessage.seconds, _firstMessage.nanoseconds, 0);
}

void ChatDebugScreen::GetLaterMessages() {
    if (_messagesDictionary.empty() || _waitingForLoad || _cooldownToNextLoad > 0) return;
    _cooldownToNextLoad = BETWEEN_PAGES;
    ShowLoading();
    chats()->GetLaterMessages(bind(this, &ChatDebugScreen::OnLaterMessagesReceived), _currentRoomId,
                              _lastMessage.seconds, _lastMessage.nanoseconds, 0);
}

void ChatDebugScreen::OnOlderMessagesReceived(const Messages& messages) {
    // Goes backwards because each row is put at index 0: a page 1, 2, 3 is added as 3, then 2,
    // then 1, and so reads 1, 2, 3 above the older rows.
    for (auto message = messages.rbegin(); message != messages.rend(); ++message)
        AddMessage(*message, {.toBegin = true, .seen = true});
    if (!messages.empty()) _firstMessage = chat::Timestamp::of(messages.front().t);
    HideLoading();
}

void ChatDebugScreen::OnLaterMessagesReceived(const Messages& messages) {
    // Added as unseen, unlike older pages; the delayed check below then marks those in view.
    for (const chat::ChatMessageData& message : messages) AddMessage(message, {});
    if (!messages.empty()) _lastMessage = chat::Timestamp::of(messages.back().t);
    if (_autoscroll) _scrollBottom = SOON;
    HideLoading();
    _checkUnseen = SOON;
}

void ChatDebugScreen::AddMessage(const chat::ChatMessageData& message, const Place& place) {
    // An unknown key gets a null entry here, which is filled at once. A known key keeps its row,
    // place and seen state and takes only the new data, so a message that comes both by page and
    // by live callback shows once.
    Ref<ChatDebugMessage>& row = _messagesDictionary[message.k];
    if (!row) {
        row = make<ChatDebugMessage>(_assetWrapper->createGUIElement("assets/popups/chat_debug_message_prototype.xml"),
                                     message.uid.value_or(""), place.seen);
        GUIElement* list = _list->getElement();
        list->addChildAt(row->getElement(), place.toBegin ? 0 : list->getChildCount());
        _list->refresh();
    }
    row->SetData(message);
}

void ChatDebugScreen::CheckSeenMessages() {
    // _list is null before showReady and after hide.
    if (!_list) return;
    for (const auto& [id, row] : _messagesDictionary) {
        // SetSeen makes later passes skip the row, so it flashes and reports at most once.
        if (row->isSeen() || !_list->isInView(row->getElement())) continue;
        row->SetSeen();
        chat::Timestamp time = chat::Timestamp::of(row->getData().t);
        chats()->SetLastSeenMessage(_currentRoomId, time.seconds, time.nanoseconds);
    }
}

void ChatDebugScreen::ClearScroll() {
    // The map is emptied before the first dispose, so it holds no disposed row.
    for (const auto& [id, row] : std::exchange(_messagesDictionary, {})) row->dispose();
}

void ChatDebugScreen::SendMessage() {
    if (chats()) chats()->SendMessage(_currentRoomId, _message->getText());
    _message->setText("");
}

/// The field holds the message's id.
void ChatDebugScreen::DeleteMessage() {
    if (chats()) chats()->DeleteMessage(_currentRoomId, _message->getText());
    _message->setText("");
}

void ChatDebugScreen::ToggleAutoScroll() {
    _autoscroll = !_autoscroll;
    getElement("btn_autoscroll")->setState(_autoscroll ? "on" : "default");
}
