/*
 * Keeps a plain pointer that it never deletes, so the host's object must outlive its use. After a
 * registration, only reset allows another init.
 */
#include "client/capabilities/ICapabilities.h"
#include <stdexcept>

namespace {
ICapabilities* registered = nullptr;
}

void Capabilities::init(ICapabilities* capabilities) {
    if (registered) throw std::logic_error("Capabilities already initialized!");
    registered = capabilities;
}

ICapabilities* Capabilities::instance() { return registered; }
void Capabilities::reset() { registered = nullptr; }
