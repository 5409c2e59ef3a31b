/*
 * Keeps the environment's name as the root of all document paths; it counts as initialized only if
 * a database was installed before Init.
 */
#include "host/chat/FirebaseDBService.h"
#include "engine/GDebug.h"
#include "host/chat/CloudDatabase.h"

namespace chat {

void FirebaseDBService::Init(const std::string& environment) {
    _environmentNode = environment;
    Initialized = getDatabase() != nullptr;
    GDebug::info("FirebaseDBService: env = " + environment);
}

CloudDatabase* FirebaseDBService::getDatabase() const { return CloudDatabase::instance(); }

} // namespace chat
