/*
 * Keeps the installed maker and remembers the newest session weakly, without keeping it alive.
 */
#include "host/IGameSession.h"

IGameSession::Maker IGameSession::create = nullptr;

namespace {
WeakRef<IGameSession> newest;
}

IGameSession::IGameSession() { newest = this; }
IGameSession* IGameSession::instance() { return newest; }
