/*
 * Keeps the one shared chat manager, which finds a room by its id, passes calls on to it and
 * brings its answers back through callbacks. `Init` makes the manager, and rooms can be created
 * once the database service is initialized. `Join` stores a room's three callbacks in
 * `_callbacks`; from then on `Update` ticks the rooms, and what they hand over is split into new
 * and changed messages. The times up to which the player has read are kept beside the rooms and
 * reach the device when `SaveLastSeen` is called.
 */
#include "host/chat/ChatManager.h"
#include "host/chat/FirebaseAuthService.h"
#include "host/chat/FirebaseDBService.h"
#include <algorithm>

namespace chat {

// The holder is allocated and never deleted, so the end of the program doesn't destroy the manager
// along with other statics; it goes when it is disposed.
static Ref<ChatManager>& instance() {
    static auto* manager = new Ref<ChatManager>;
    return *manager;
}

ChatManager* ChatManager::Instance() { return instance().get(); }

// A second call returns the manager that exists already and ignores its environment.
ChatManager* ChatManager::Init(const std::string& environment) {
    if (!instance()) instance() = make<ChatManager>(environment);
    return instance().get();
}

ChatManager::ChatManager(const std::string& environment) : _lastSeenChatKeysData(LastSeenChatKeysData::load()) {
    _firebaseAuthService = make<FirebaseAuthService>();
    _firebaseAuthService->Init();
    _firebaseAuthService->AuthenticateFailed.add(bind(this, &ChatManager::AuthenticateFailedEvent));
    _firebaseAuthService->Authenticated.add(bind(this, &ChatManager::AuthenticatedEvent));
    _firebaseDBService = make<FirebaseDBService>(environment);
    // The users are read through the database service, which therefore has to exist first.
    _chatUser = make<ChatUser>(_firebaseDBService);
}

void ChatManager::onDispose() {
    _firebaseAuthService->dispose();
    _chatUser->dispose();
    for (const Ref<ChatRoom>& room : _chatRooms) room->dispose();
    _chatRooms.clear();
    _callbacks.clear();
    UnseenMessageChanged.removeAll();
    Authenticated.removeAll();
    AuthenticateFailed.removeAll();
    // The constructor is public, so a manager may exist that isn't the shared one; disposing that
    // one must leave the shared one in place.
    if (instance().get() == this) instance() = nullptr;
    Object::onDispose();
}

// Signing in

void ChatManager::SignIn(const std::string& token) { _firebaseAuthService->SetTokenAndSignIn(token); }
void ChatManager::SignOut() {
    _firebaseAuthService->SignOut();
    // The callback hears a third state here, with no user id, as soon as the service's SignOut
    // returns.
    _authorizationStateChangedCallback("signed_out", "");
}
bool ChatManager::IsSigned() const { return _firebaseAuthService->getState() == FirebaseAuthState::Signed; }
std::string ChatManager::GetUid() const { return _firebaseAuthService->getUid(); }

void ChatManager::AuthenticatedEvent() {
    Authenticated.dispatch();
    _authorizationStateChangedCallback("authenticated", GetUid());
}

void ChatManager::AuthenticateFailedEvent() {
    AuthenticateFailed.dispatch();
    _authorizationStateChangedCallback("authenticate_failed", "");
}

// Rooms

ChatRoom* ChatManager::GetChatRoom(const std::string& chatRoomId) const {
    // Ids are unique in this list, because CreateChatRoomIfNotExists refuses one it finds here, so
    // the first match is the only one.
    for (const Ref<ChatRoom>& room : _chatRooms)
        if (room->Id == chatRoomId) return room;
    return nullptr;
}

void ChatManager::CreateChatRoomIfNotExists(const std::string& chatRoomId, int messagesBulkCount) {
    // Nothing reports that the database wasn't ready: the room is simply missing, and the caller
    // has to ask again later. A room that exists keeps its first bulk count.
    if (!_firebaseDBService->isInitialized() || GetChatRoom(chatRoomId)) return;
    Ref<ChatRoom> room = make<ChatRoom>(chatRoomId, _firebaseDBService.get(), messagesBulkCount);
    _chatRooms.push_back(room);
    // What was read in an earlier run must not count as unseen again. This goes straight to the
    // room, so it doesn't mark the times as changed, and an empty time is refused there.
    Timestamp seen = _lastSeenChatKeysData.GetLastSeenMessage(chatRoomId);
    room->SetLatestChatSeenMessage(MessageKey(seen.seconds, seen.nanoseconds));
    room->MessageFailed.add(bind(this, [this](const std::string& text) { MessageFailed.dispatch(text); }));
}

void ChatManager::RemoveChatRoom(const std::string& chatRoomId) {
    if (ChatRoom* room = GetChatRoom(chatRoomId)) room->dispose();
    // Rooms are picked by being disposed, not by id, so one that was disposed elsewhere is swept
    // out as well.
    std::erase_if(_chatRooms, [](const Ref<ChatRoom>& room) { return room->isDisposed(); });
}

void ChatManager::RemoveChatRooms() {
    for (const Ref<ChatRoom>& room : _chatRooms) room->dispose();
    _chatRooms.clear();
}

void ChatManager::Join(const std::string& chatRoomId, const MessagesCallback& initialMessagesCallback,
                       const MessagesCallback& newMessagesCallback, const MessagesCallback& updatedMessagesCallback) {
    _callbacks[chatRoomId] = {initialMessagesCallback, newMessagesCallback, updatedMessagesCallback};
    ChatRoom* room = GetChatRoom(chatRoomId);
    if (!room) return;
    // Both handlers look the callbacks up by room id when messages arrive instead of capturing
    // them, so a later Join for the same room replaces them for everything still to come.
    room->Join(bind(this, [this, chatRoomId](
                              const ChatRoom::Messages& messages) { _callbacks[chatRoomId].initial(messages); }),
               bind(this, [this, chatRoomId](const std::vector<ChatRoom::PendingData>& messages) {
                   OnNewMessagesReceived(chatRoomId, messages);
               }));
}

void ChatManager::OnNewMessagesReceived(const std::string& roomId, const std::vector<ChatRoom::PendingData>& messages) {
    ChatRoom::Messages fresh, updated;
    // Keeps the room's order within both lists: new A, changed B, new C gives A and C as fresh and
    // B as updated.
    for (const ChatRoom::PendingData& message : messages) (message.New ? fresh : updated).push_back(message.Data);
    // A copy, because the fresh callback may call Leave, which erases the entry while the updated
    // one is still to be called.
    Callbacks callbacks = _callbacks[roomId];
    if (!fresh.empty()) callbacks.fresh(fresh);
    if (!updated.empty()) callbacks.updated(updated);
}

void ChatManager::Leave(const std::string& chatRoomId) {
    // The room itself stays in the list, so it can be joined again, and its check for unseen
    // messages goes on.
    _callbacks.erase(chatRoomId);
    if (ChatRoom* room = GetChatRoom(chatRoomId)) room->Leave();
}

/// A room may be removed by whoever gets its messages.
void ChatManager::Update() {
    // The copied list holds a reference to each room, so one that is removed halfway is still
    // alive when its turn comes, and its Tick returns at once because it is disposed.
    for (const Ref<ChatRoom>& room : std::vector(_chatRooms)) room->Tick();
}

// Messages

void ChatManager::SendMessage(const std::string& chatRoomId, const std::string& message) {
    ChatMessageData data{.m = message, .uid = {}, .d = {}, .t = {}, .k = {}, .RoomId = {}};
    // Without a known user the sender is stored as null, not as an empty text. The time and the id
    // are filled in by the room.
    if (!GetUid().empty()) data.uid = GetUid();
    if (ChatRoom* room = GetChatRoom(chatRoomId)) room->SendMessage(data);
}

void ChatManager::DeleteMessage(const std::string& chatRoomId, const std::string& messageId) {
    // Deleting is an update with an empty text and the user's id in `d`. The sender can stay unset
    // because UpdateMessage writes nothing but `m` and `d`.
    if (ChatRoom* room = GetChatRoom(chatRoomId))
        room->UpdateMessage({.m = "", .uid = {}, .d = GetUid(), .t = {}, .k = messageId, .RoomId = {}});
}

void ChatManager::GetOlderMessages(const MessagesCallback& callback, const std::string& chatRoomId, int64_t seconds,
                                   int nanoseconds, int count) {
    // A pointer to this local is enough, since the room copies the key before it starts its query.
    // For an unknown room the callback isn't called at all, not even with an empty page.
    MessageKey key(seconds, nanoseconds);
    if (ChatRoom* room = GetChatRoom(chatRoomId))
        room->GetOlderMessages(seconds || nanoseconds ? &key : nullptr, false, count, callback);
}

void ChatManager::GetLaterMessages(const MessagesCallback& callback, const std::string& chatRoomId, int64_t seconds,
                                   int nanoseconds, int count) {
    // With 0 and 0 the room gets no key and begins at 1970, so the page holds the oldest messages
    // of the room.
    MessageKey key(seconds, nanoseconds);
    if (ChatRoom* room = GetChatRoom(chatRoomId))
        room->GetLaterMessages(seconds || nanoseconds ? &key : nullptr, count, callback);
}

void ChatManager::GetUserInfo(const std::string& uid, const Callback<const ChatUserData&>& callback) {
    _chatUser->GetUserInfo(uid, bind(this, [callback](const ChatUserData* user) {
                               if (user) callback(*user);
                           }));
}

// What the player hasn't read yet

void ChatManager::SetLastSeenMessage(const std::string& chatRoomId, int64_t seconds, int nanoseconds) {
    ChatRoom* room = GetChatRoom(chatRoomId);
    // The room decides whether the time is later than the one it has, so the stored times don't go
    // back: after 100 seconds, a call with 90 changes nothing and causes no saving.
    if (!room || !room->SetLatestChatSeenMessage(MessageKey(seconds, nanoseconds))) return;
    _lastSeenChatKeysData.SetLastSeenMessage(chatRoomId, seconds, nanoseconds);
    _saveTimestamps = true;
}

void ChatManager::SaveLastSeen() {
    // Without a change since the last time nothing is written, so this may be called often.
    if (_saveTimestamps) _lastSeenChatKeysData.save();
    _saveTimestamps = false;
}

bool ChatManager::HasUnseenMessage(const std::string& chatRoomId) const {
    ChatRoom* room = GetChatRoom(chatRoomId);
    return room && room->getHasUnseenMessage();
}

bool ChatManager::HasUnseenMessages() const {
    return std::any_of(_chatRooms.begin(), _chatRooms.end(),
                       [](const Ref<ChatRoom>& room) { return room->getHasUnseenMessage(); });
}

void ChatManager::StartAutoCheckerForNewMessages(const std::string& chatRoomId) {
    ChatRoom* room = GetChatRoom(chatRoomId);
    if (!room) return;
    // The room has already updated its flag when this runs, so a receiver that gets the id can ask
    // HasUnseenMessage for the new state.
    room->StartListenToLatestMessageKey(bind(this, [this](const std::string& id) {
        _unseenMessageChangedCallback(id);
        UnseenMessageChanged.dispatch(id);
    }));
}

void ChatManager::StopAutoCheckerForNewMessages(const std::string& chatRoomId) {
    // The room keeps the flag it has, so HasUnseenMessage goes on answering.
    if (ChatRoom* room = GetChatRoom(chatRoomId)) room->StopListenToLatestMessageKey();
}

} // namespace chat
