#include "base/Class.h"
#include "desk/driver/Driver.h"
#include "host/IGameSession.h"
#include <stdexcept>

namespace {

Ref<Object>& shown() {
    static auto* scene = new Ref<Object>;
    return *scene;
}

/// `scene engine` shows an `EngineScene`, and so on; `scene none` takes it away.
const bool hasWord = [] {
    Driver::addWord("scene", [](Driver& driver, const Driver::Words& words) {
        std::string name = words.size() < 2 ? "" : words[1];
        if (IGameSession* game = IGameSession::instance()) game->dispose(); // a scene has the engine to itself
        if (Ref<Object> last = std::exchange(shown(), nullptr)) last->dispose();
        if (name != "none") {
            if (!name.empty()) name[0] = char(std::toupper(name[0]));
            const Class* scene = Class::find(name + "Scene");
            if (!scene) throw std::runtime_error("there is no " + name + "Scene");
            shown() = scene->create();
        }
        driver.frame();
    });
    return true;
}();

} // namespace
