#include "host/boot/HostApplication.h"
#include "base/Clock.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "engine/Engine.h"
#include "engine/GDebug.h"
#include "engine/context/GLContext.h"
#include "engine/files/GFileSystem.h"
#include "host/boot/MurroRoot.h"
#include "host/device/HostDevice.h"
#include <exception>

HostApplication::HostApplication(const Options& options) {
    GFileSystem::applicationDirectory = options.shippedFiles;
    GFileSystem::storageDirectory = options.storage;
    GFileSystem::cacheDirectory = options.storage + "/cache";
    GFileSystem::createDirectory(GFileSystem::cacheDirectory);
    _window = make<HostWindow>(options.window);
    Engine& engine = Engine::instance();
    engine.setNativeStage(_window);
    engine.resize(0, 0, HostDevice::screen.width, HostDevice::screen.height);
    engine.initialize(make<GLContext>());
    _root = make<MurroRoot>();
}

void HostApplication::start() { _root->start(); }

void HostApplication::frame(double seconds) {
    try {
        _root->update(seconds);
    } catch (const std::exception& error) {
        GDebug::error(std::string("Uncaught: ") + error.what());
        _root->OnUncaughtException(error.what(), AbstractError::currentStack());
    }
    HostDevice::endFrame();
}

void HostApplication::run() {
    double last = Clock::sinceStart();
    while (!HostDevice::isQuitting()) {
        _window->readEvents();
        double now = Clock::sinceStart();
        frame(now - last);
        last = now;
        if (Engine::instance().isAutoUpdateAndRender()) _window->swap();
        else _window->waitForEvents(100);                  // away: nothing to draw
    }
}

void HostApplication::onDispose() {
    if (_root) _root->dispose();
    Engine& engine = Engine::instance();
    engine.disposeAll();
    if (IGContext* context = engine.getContext()) {
        Ref<IGContext> held = context;
        held->dispose();
        engine.initialize(nullptr);
    }
    _root = nullptr;
    Object::sweep();
    _window = nullptr;                                     // the pictures had to go first
    Object::onDispose();
}
