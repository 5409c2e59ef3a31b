#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/context/IGContext.h"
#include "engine/files/BackgroundWork.h"
#include "engine/input/GPointer.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include <algorithm>

namespace {
constexpr double LONGEST_FRAME = 100; // milliseconds; after a hang the game goes on where it was
Ref<Engine> made;
} // namespace

Engine& Engine::instance() {
    if (!made) made = make<Engine>();
    return *made;
}

bool Engine::exists() { return made; }

Engine::Engine() = default;

GNode* Engine::root() {
    if (!_root) _root = make<GNode>("root");
    return _root;
}

void Engine::initialize(Ref<IGContext> context) {
    _context = context;
    if (_context) _context->resize(_stage);
    _initialized = true;
    onInitialized.dispatch();
}

bool Engine::isInitialized() const { return _initialized; }
IGContext* Engine::getContext() const { return _context.get(); }

void Engine::resize(double x, double y, double width, double height) {
    // The picture covers the window from its corner; the offset of the safe area moves nothing.
    _stage = {0, 0, width, height};
    if (_context) _context->resize(_stage);
    for (GCameraController* camera : getCameras()) camera->stageResized();
}

std::vector<GCameraController*> Engine::getCameras() const {
    std::vector<GCameraController*> cameras;
    for (const WeakRef<GCameraController>& camera : _cameras)
        if (camera) cameras.push_back(camera);
    return cameras;
}

template<class F> void Engine::wholeFrame(double deltaMilliseconds, F run) {
    if (!_auto) return;
    struct FrameEnd { // also after an error: the next frame runs as usual
        Engine& engine;
        ~FrameEnd() { ++engine._frameId; }
    };
    {
        FrameEnd end{*this};
        _delta = std::clamp(deltaMilliseconds, 0.0, LONGEST_FRAME);
        run();
    }
    Object::sweep();
}

void Engine::frame(double deltaMilliseconds) {
    wholeFrame(deltaMilliseconds, [this] { runFrame(); });
}

void Engine::frameApart(double deltaMilliseconds, const Callback<>& update) {
    wholeFrame(deltaMilliseconds, [&] {
        update();
        render();
    });
}

void Engine::runFrame() {
    BackgroundWork::deliver();
    GTween::update(_delta);
    onUpdate.dispatch(_delta);
    onPreRender.dispatch();
    GPointer::frame();
    render();
    onPostRender.dispatch();
}

void Engine::render() {
    std::erase_if(_cameras, [](const WeakRef<GCameraController>& camera) { return !camera; });
    std::stable_partition(_cameras.begin(), _cameras.end(),
                          [](const WeakRef<GCameraController>& camera) { return !camera->isInFront; });
    if (!_context) return;
    _context->begin();
    for (size_t i = 0, count = _cameras.size(); i < count && i < _cameras.size(); ++i)
        if (GCameraController* camera = _cameras[i]) camera->render();
    _context->end();
}

void Engine::setAutoUpdateAndRender(bool value) { _auto = value; }
bool Engine::isAutoUpdateAndRender() const { return _auto; }
int Engine::getCurrentFrameId() const { return _frameId; }
double Engine::getCurrentFrameDeltaTime() const { return _delta; }
int Engine::getDrawCalls() const { return _context ? _context->getDrawCalls() : 0; }
Object* Engine::getNativeStage() const { return _nativeStage.get(); }
void Engine::setNativeStage(Object* stage) { _nativeStage = stage; }

void Engine::disposeAll() {
    if (_root) _root->dispose();
    _root = nullptr;
    _cameras.clear();
    GTween::disposeAll();
    GPointer::reset();
    for (ListenerList* list :
         std::initializer_list<ListenerList*>{&onUpdate, &onPreRender, &onPostRender, &onInitialized, &onFailed})
        list->removeAll();
    if (_context) _context->onMouseInput.removeAll();
}

void Engine::onDispose() {
    disposeAll();
    _context = nullptr;
    Object::onDispose();
}
