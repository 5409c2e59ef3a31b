#pragma once
#include "base/Object.h"
#include <string>

namespace chat {

class CloudDatabase;

/// Where the chat's documents lie: live players and developers each have a world of their own.
class FirebaseDBService : public Object {
public:
    explicit FirebaseDBService(const std::string& environment) { Init(environment); }
    void Init(const std::string& environment);
    bool isInitialized() const { return Initialized; }
    const std::string& GetRootCollection() const { return _environmentNode; }
    std::string getRoom(const std::string& id) const { return _environmentNode + "/chat/rooms/" + id; }
    std::string getUser(const std::string& id) const { return _environmentNode + "/chat/users/" + id; }
    CloudDatabase* getDatabase() const;

private:
    bool Initialized = false;
    std::string _environmentNode;
};

} // namespace chat
