/*
 * Passes the calls of one chat room on to the shared chat service and brings its answers back
 * through signals of its own. What concerns the room goes through hasRoom first, so without an id
 * it is dropped with a warning. Sign-in state and user id are copies, renewed whenever the service
 * reports a change. The id must be set before join, and the room left before another id is set,
 * since leave uses the id of that moment.
 */
#include "game/people/chat/TeamChatExtension.h"
#include "client/log/MurroError.h"
#include "host/services/ChatMessageData.h"
#include "host/services/StaticNativeExtension.h"

static constexpr int PAGE = 10; // messages

TeamChatExtension::TeamChatExtension() : _service(StaticNativeExtension::instance().chatExtension()) {
    // The service is shared and may be signed in before this object exists, so the state is read
    // once here and not only awaited.
    _isAuthenticated = _service->isSigned();
    if (_isAuthenticated) _uid = _service->getUID();
    _service->onAuthorizationStateChanged.add(bind(this, &TeamChatExtension::onAuthorizationStateChangedCallback));
    _service->onMessageFailed.add(bind(this, [this](const std::string& text) { onMessageFailed.dispatch(text); }));
    _service->onUnseenMessageChanged.add(
        bind(this, [this](const std::string& roomId) { onUnseenMessageChanged.dispatch(roomId); }));
}

void TeamChatExtension::dispose_protected() {
    // Leaving and ending the listening both need the room id, so it is cleared only after them.
    leave();
    if (!_roomId.empty()) stopListenForNewMessages();
    removeRooms();
    _isAuthenticated = false;
    _roomId.clear();
    AbstractGameObject::dispose_protected();
}

// Who chats

void TeamChatExtension::login(const std::string& token) {
    _tokenSet = true;
    _service->login(token);
}

void TeamChatExtension::logout() {
    // Only the token's mark falls here; _isAuthenticated keeps its value until the service reports
    // the new state.
    _tokenSet = false;
    if (_service) _service->logout();
}

void TeamChatExtension::onAuthorizationStateChangedCallback(const std::string& state, const std::string& uid) {
    // Set before the dispatch, so that listeners who ask isAuthenticated or getUid get the new
    // values. Any other state counts as signed out.
    _isAuthenticated = state == "authenticated";
    _uid = uid;
    onAuthorizationStateChanged.dispatch(state);
}

void TeamChatExtension::getUserInfo(const std::string& uid) {
    // Listens before it asks, so an answer that comes at once isn't missed.
    _service->onUserInfoReceived.addOnce(
        bind(this, [this](const ChatUserInfo& info) { onUserInfoReceived.dispatch(info); }));
    _service->getUserInfo(uid);
}

// The room

bool TeamChatExtension::hasRoom(const char* operation) const {
    // Only the empty id is logged; a service that is gone gives false silently.
    if (_roomId.empty()) MurroError::warning(std::string("TeamChat.") + operation, "No Room Id");
    return !_roomId.empty() && _service;
}

void TeamChatExtension::removeRooms() {
    if (_service) _service->removeRooms();
}

void TeamChatExtension::createRoomIfNotExists() {
    if (hasRoom("createRoomIfNotExists")) _service->createRoomIfNotExists(_roomId, PAGE);
}

void TeamChatExtension::join() {
    // The room is tested first: a join without one leaves _joined false, and a later one can still
    // succeed.
    if (!hasRoom("join") || std::exchange(_joined, true)) return;
    _service->join(_roomId, passTo(initialMessagesCallback), passTo(newMessagesCallback),
                   passTo(updatedMessagesCallback));
}

void TeamChatExtension::leave() {
    // Here the flag comes first, so leaving a room that was never joined logs nothing.
    if (std::exchange(_joined, false) && hasRoom("leave")) _service->leave(_roomId);
}

// The signal is held by reference until the service answers, so pass a member of this object,
// never a local one.
IChatExtension::Messages TeamChatExtension::passTo(const GCallback1<const Messages&>& signal) {
    return bind(this, [&signal](const Messages& messages) { signal.dispatch(messages); });
}

void TeamChatExtension::sendMessage(const std::string& message) {
    if (hasRoom("sendMessage")) _service->sendMessage(_roomId, message);
}

void TeamChatExtension::deleteMessage(const std::string& messageId) {
    if (hasRoom("deleteMessage")) _service->deleteMessage(_roomId, messageId);
}

void TeamChatExtension::getOlderMessages(const ChatMessageKey& messageKey, int count) {
    if (hasRoom("getOlderMessages"))
        _service->getOlderMessages(_roomId, messageKey, passTo(olderMessagesCallback), count);
}

void TeamChatExtension::getLaterMessages(const ChatMessageKey& messageKey, int count) {
    if (hasRoom("getLaterMessages"))
        _service->getLaterMessages(_roomId, messageKey, passTo(laterMessagesCallback), count);
}

// What he hasn't read yet

void TeamChatExtension::setLastSeenMessage(const ChatMessageKey& messageKey) {
    if (hasRoom("setLastSeenMessage")) _service->setLastSeenMessage(_roomId, messageKey);
}

void TeamChatExtension::saveLastSeen() { _service->saveLastSeen(); }
bool TeamChatExtension::hasUnseenMessage() const {
    return hasRoom("hasUnseenMessage") && _service->hasUnseenMessage(_roomId);
}
bool TeamChatExtension::hasUnseenMessages() const { return _service && _service->hasUnseenMessages(); }

void TeamChatExtension::startListenForNewMessages() {
    if (hasRoom("startListenForNewMessages")) _service->startListenForNewMessages(_roomId);
}

void TeamChatExtension::stopListenForNewMessages() {
    if (hasRoom("stopListenForNewMessages")) _service->stopListenForNewMessages(_roomId);
}
