/*
 * Waits for the engine's start with a pair of one-time listeners, then passes the host's frames on
 * to it in milliseconds.
 */
#include "engine/GProject.h"
#include "engine/Engine.h"
#include "engine/GDebug.h"

void GProject::start() {
    Engine& engine = Engine::instance();
    engine.onInitialized.addOnce(bind(this, &GProject::genomeInitialized_handler));
    engine.onFailed.addOnce(bind(this, &GProject::genomeFailed_handler));
    // An engine that is already up is not waited for. The handler takes both listeners away before
    // init, so a later dispatch can't run init twice.
    if (engine.isInitialized()) genomeInitialized_handler();
}

void GProject::update(double seconds) { Engine::instance().frame(seconds * 1000); }

void GProject::postRender() {}

void GProject::genomeInitialized_handler() {
    Engine& engine = Engine::instance();
    engine.onInitialized.remove(bind(this, &GProject::genomeInitialized_handler));
    engine.onFailed.remove(bind(this, &GProject::genomeFailed_handler));
    engine.onPostRender.add(bind(this, &GProject::postRender));
    init();
}

void GProject::genomeFailed_handler(const std::string& reason) {
    Engine::instance().onInitialized.remove(bind(this, &GProject::genomeInitialized_handler));
    GDebug::error("The engine did not start: " + reason);
}
