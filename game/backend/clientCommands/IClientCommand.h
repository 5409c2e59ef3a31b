#pragma once
#include "base/Dynamic.h"

/// Carries out one kind of command that the server sends on its own. The class named in ClientCommandsManager.cpp
/// registers itself and is made with the core.
class IClientCommand : public Object {
public:
    virtual void process(const Dynamic& data) = 0;
};
