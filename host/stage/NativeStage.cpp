#include "host/stage/NativeStage.h"
#include "engine/Engine.h"

namespace {
WeakRef<INativeStage> stage;
}

INativeStage* NativeStageWrapper::setInstance(INativeStage* value) {
    stage = value;
    return value;
}

INativeStage* NativeStageWrapper::instance() { return stage; }

NativeStage::NativeStage(Object* native) : _native(native) {}

void NativeStage::dispatchResize() {
    onResize.dispatch(GPoint{double(_width), double(_height)}, GPoint{double(_safeWidth), double(_safeHeight)},
                      GPoint{double(_x), double(_y)});
}

void NativeStage::onStageResize() {
    if (!_isStageReady) {
        _isStageReady = true;
        initializeGenome2D(_native);
    }
    if (!_isGenomeReady) return;
    Engine::instance().resize(_x, _y, _width, _height);
    dispatchResize();
}

void NativeStage::initializeGenome2D(Object* nativeStage) {
    Engine& engine = Engine::instance();
    engine.setNativeStage(nativeStage);
    engine.setAutoUpdateAndRender(true);
    if (engine.isInitialized()) return onGenome2DInitialized();
    engine.onInitialized.addOnce(bind(this, &NativeStage::onGenome2DInitialized));
    engine.onFailed.addOnce(bind(this, &NativeStage::onGenome2DError));
}

void NativeStage::onGenome2DInitialized() {
    Engine::instance().onFailed.remove(bind(this, &NativeStage::onGenome2DError));
    _isGenomeReady = true;
    Engine::instance().resize(_x, _y, _width, _height);
    onGenomeReady.dispatch();
    dispatchResize();
}

void NativeStage::onGenome2DError(const std::string& error) {
    Engine::instance().onInitialized.remove(bind(this, &NativeStage::onGenome2DInitialized));
    onGenomeFailed.dispatch(error);
}
