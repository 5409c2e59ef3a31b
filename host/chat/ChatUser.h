#pragma once
#include "base/Callback.h"
#include "host/chat/ChatDocuments.h"
#include <map>
#include <vector>

namespace chat {

class FirebaseDBService;
struct Document;

/// Reads who somebody is: each user once, however many ask at the same time.
class ChatUser : public Object {
public:
    using Info = Callback<const ChatUserData*>; // null when nobody knows

    explicit ChatUser(FirebaseDBService* firebaseDBService);
    void GetUserInfo(const std::string& uid, const Info& callback);

private:
    bool IsSessionInvalid() const;
    void read(const std::string& uid, const Document& document, const std::string& error);

    int _applicationValidatorToken;
    WeakRef<FirebaseDBService> _firebaseDBService;
    std::map<std::string, ChatUserData> _userInfoCache;
    std::map<std::string, std::vector<Info>> _tasks; // who waits for a user that is being read
};

} // namespace chat
