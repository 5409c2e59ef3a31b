#include "host/boot/HostApplication.h"
#include "base/Clock.h"
#include "client/log/ThrownStack.h"
#include "engine/Engine.h"
#include "engine/GDebug.h"
#include "engine/context/GLContext.h"
#include "engine/files/GFileSystem.h"
#include "host/boot/MurroRoot.h"
#include "host/device/HostDevice.h"
#include "host/storage/HostPreferences.h"
#include <chrono>
#include <exception>
#include <filesystem>
#include <thread>

// seconds; a little less than a sixtieth, so that a display of 60 Hz misses none
static constexpr double SHORTEST_FRAME = 0.0155;

/// What was being written when the system ended the app the last time.
static void removeHalfWritten(const std::string& folder) {
    auto isAside = [](const std::string& name) { // see `writeWhole`
        size_t mark = name.rfind(".new");
        return mark != std::string::npos && mark + 4 < name.size() &&
               name.find_first_not_of("0123456789", mark + 4) == std::string::npos;
    };
    std::error_code error;
    std::vector<std::filesystem::path> left;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, error))
        if (isAside(entry.path().filename().string())) left.push_back(entry.path());
    for (const std::filesystem::path& file : left) std::filesystem::remove(file, error);
}

HostApplication::HostApplication(const Options& options) {
    GFileSystem::applicationDirectory = options.shippedFiles;
    GFileSystem::storageDirectory = options.storage;
    GFileSystem::cacheDirectory = options.storage + "/cache";
    GFileSystem::createDirectory(GFileSystem::cacheDirectory);
    removeHalfWritten(options.storage);
    if (!options.device.empty()) HostPreferences::set("machine", options.device);
    _window = make<HostWindow>(options.window);
    Engine& engine = Engine::instance();
    engine.setNativeStage(_window);
    engine.resize(0, 0, HostDevice::screen.width, HostDevice::screen.height);
    Ref<GLContext> context = make<GLContext>();
    engine.initialize(context);
    HostDevice::onGraphicsLost().add(bind(context.get(), &GLContext::renew));
    _root = make<MurroRoot>();
}

void HostApplication::start() { _root->start(); }

/// False after an error, which the game has been told of.
bool HostApplication::attempt(const std::function<void()>& step) {
    try {
        step();
        return true;
    } catch (const std::exception& error) {
        GDebug::error(std::string("Uncaught: ") + error.what());
        _root->OnUncaughtException(error.what(), getThrownStack(error));
        return false;
    }
}

bool HostApplication::frame(double seconds) {
    bool isWhole = attempt([&] { _root->update(seconds); });
    HostDevice::endFrame();
    return isWhole;
}

void HostApplication::run() {
    auto* context = static_cast<GLContext*>(Engine::instance().getContext());
    context->skipsStill = true;
    double last = Clock::sinceStart();
    while (!HostDevice::isQuitting()) {
        attempt([this] { _window->readEvents(); }); // the game hears that it is left, and may fail at that
        bool isUncovered = _window->takeUncovered();
        if (isUncovered) context->redraw();
        double now = Clock::sinceStart();
        bool isWhole = frame(now - last);
        last = now;
        if (!Engine::instance().isAutoUpdateAndRender()) {
            if (isUncovered && context->repeat()) _window->swap();
            _window->waitForEvents(100); // away: nothing to draw
            continue;
        }
        if (!isWhole) context->redraw(); // half a picture would flicker: the next one is shown
        else if (context->hasNewPicture()) _window->swap();
        // Displays may be quicker than the game, and some drivers don't wait for them at all.
        double left = SHORTEST_FRAME - (Clock::sinceStart() - now);
        if (left > 0) std::this_thread::sleep_for(std::chrono::duration<double>(left));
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
    _window = nullptr; // the pictures had to go first
    Object::onDispose();
}
