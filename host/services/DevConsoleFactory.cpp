#include "host/services/IDevConsole.h"

namespace {
Ref<IDevConsole>& registered() {
    static auto* console = new Ref<IDevConsole>;
    return *console;
}
} // namespace

IDevConsole* DevConsoleFactory::getDevConsole() {
    if (!registered()) registered() = make<DummyDevConsole>();
    return registered();
}

void DevConsoleFactory::setDevConsole(Ref<IDevConsole> console) { registered() = console; }
