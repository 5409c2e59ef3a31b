/*
 * Finds out who a uid belongs to, from a cache or by one database read that serves everyone
 * waiting for it. GetUserInfo queues the callback under the uid and read() later empties that
 * queue, fills the cache and answers. All of it depends on the session token copied at
 * construction: once a newer session raises the shared counter, this object answers null and reads
 * nothing more.
 */
#include "host/chat/ChatUser.h"
#include "engine/GDebug.h"
#include "host/chat/CloudDatabase.h"
#include "host/chat/FirebaseDBService.h"

namespace chat {

ChatUser::ChatUser(FirebaseDBService* firebaseDBService)
    : _applicationValidatorToken(SessionCounter::ValidatorToken), _firebaseDBService(firebaseDBService) {}

bool ChatUser::IsSessionInvalid() const {
    return isDisposed() || _applicationValidatorToken != SessionCounter::ValidatorToken || !_firebaseDBService ||
           !_firebaseDBService->isInitialized();
}

void ChatUser::GetUserInfo(const std::string& uid, const Info& callback) {
    if (IsSessionInvalid() || uid.empty()) return callback(nullptr);
    auto known = _userInfoCache.find(uid);
    if (known != _userInfoCache.end()) return callback(&known->second);
    // The queue also marks a read as running: the first caller makes its size 1 and starts the
    // read, a second makes it 2 and just waits.
    std::vector<Info>& waiting = _tasks[uid];
    waiting.push_back(callback);
    if (waiting.size() > 1) return;
    _firebaseDBService->getDatabase()->read(
        _firebaseDBService->getUser(uid),
        bind(this, [this, uid](const Document& document, const std::string& error) { read(uid, document, error); }));
}

void ChatUser::read(const std::string& uid, const Document& document, const std::string& error) {
    // The queue is taken out and erased before anyone is called, so a callback that asks for the
    // same uid again doesn't change the list being walked.
    std::vector<Info> waiting = std::move(_tasks[uid]);
    _tasks.erase(uid);
    // Stays null after an error or for a missing document. Neither is cached, so the next request
    // reads again.
    const ChatUserData* found = nullptr;
    if (!error.empty()) GDebug::info("ChatUser.GetUserInfo(" + uid + ") failed - " + error);
    else if (IsSessionInvalid()) return;
    else if (!document.exists()) GDebug::warning("Document " + document.id + " does not exist!");
    else {
        const Dynamic& fields = document.fields;
        ChatUserData user{.n = fields["n"].toText(),
                          .id = fields["id"].toText(),
                          .name = fields["name"].toText(),
                          .a = fields["a"].toInt(),
                          .uid = uid};
        // Points into the map, whose entries keep their address when others are added.
        found = &(_userInfoCache[uid] = user);
    }
    for (const Info& callback : waiting) callback(found);
}

} // namespace chat
