#include "gui/cameras/CameraDragManager.h"
#include "base/Numbers.h"
#include "engine/Engine.h"
#include "engine/context/IGContext.h"
#include "engine/input/GMouseInput.h"
#include "engine/input/GPointer.h"
#include "engine/node/GNode.h"
#include "gui/cameras/IMurroCameraController.h"
#include <cmath>

std::function<bool()> CameraDragManager::isPopupVisible;

namespace {

Ref<CameraDragManager>& held() {
    static auto* instance = new Ref<CameraDragManager>;
    return *instance;
}

/// Where the lower end lies above the upper one, the upper wins.
double within(double value, double low, double high) {
    if (!std::isfinite(value) || value < low) value = low;
    return value > high ? high : value;
}

double glideStep(double speed) { return roundHalfUp(speed * (1 - std::abs(speed) / 500)); }

} // namespace

CameraDragManager* CameraDragManager::apply(IMurroCameraController* cameraController, const GRectangle& bounds,
                                            double x, double y, IMurroCameraController* cameraDisablingDrag) {
    if (!held()) held() = make<CameraDragManager>();
    CameraDragManager* manager = held();
    manager->_camera = cameraController;
    manager->_autoPan = false;
    manager->_cameraDisablingDrag = cameraDisablingDrag;
    manager->_bounds = bounds;
    if (GNode* node = cameraController ? cameraController->getNode() : nullptr)
        node->setPosition(within(x, bounds.left(), bounds.right()), within(y, bounds.top(), bounds.bottom()));
    return manager;
}

void CameraDragManager::updateBounds(const GRectangle& bounds) {
    if (held()) held()->_bounds = bounds;
}

void CameraDragManager::moveInside() {
    GNode* node = held() && held()->_camera ? held()->_camera->getNode() : nullptr;
    if (node) held()->setPosition(node->getX(), node->getY());
}

void CameraDragManager::disposeInstance() {
    if (Ref<CameraDragManager> last = std::exchange(held(), nullptr)) last->dispose();
}

CameraDragManager::CameraDragManager() {
    if (IGContext* context = Engine::instance().getContext())
        context->onMouseInput.add(bind(this, &CameraDragManager::canvasMouse_handler));
}

void CameraDragManager::onDispose() {
    Engine& engine = Engine::instance();
    engine.onUpdate.remove(bind(this, &CameraDragManager::afterDrag_handler));
    if (IGContext* context = engine.getContext())
        context->onMouseInput.remove(bind(this, &CameraDragManager::canvasMouse_handler));
    _listeningForPositionChangeCallback.removeAll();
    if (GNode* node = _camera ? _camera->getNode() : nullptr) node->setPosition(0, 0);
    _camera = nullptr;
    Object::onDispose();
}

const GCameraController* CameraDragManager::land() const { return dynamic_cast<GCameraController*>(_camera.get()); }

void CameraDragManager::canvasMouse_handler(const GMouseInput& input) {
    bool zooming = _cameraDisablingDrag && _cameraDisablingDrag->isGestureZoomingInProgress();
    if (_camera && input.type == GMouseInput::DOWN) _pressedZoom = _camera->getZoom();
    // Who lifts a finger after a pinch doesn't tap with it.
    if (_camera && input.type == GMouseInput::UP && (zooming || _camera->getZoom() != _pressedZoom))
        GPointer::startDrag(land());
    if (zooming) {
        _mouseDown = _dragging = false;
        _mouseSpeedX = _mouseSpeedY = 0;
        return;
    }
    GNode* node = _camera ? _camera->getNode() : nullptr;
    if (!node) return;
    if (_popupVisibleStopsDrag && isPopupVisible && isPopupVisible()) return handleMouseUp();

    if (input.type == GMouseInput::DOWN && enabled) {
        _movedMouseX = _movedMouseY = 0;
        _mouseDown = true;
        _previousMouseX = input.localX;
        _previousMouseY = input.localY;
        if (_autoPan) {
            GPointer::catchGlide(std::hypot(_mouseSpeedX, _mouseSpeedY), land());
            Engine::instance().onUpdate.remove(bind(this, &CameraDragManager::afterDrag_handler));
            _mouseSpeedX = _mouseSpeedY = 0;
        }
    } else if (input.type == GMouseInput::MOVE) {
        if (_mouseDown) {
            double dx = input.localX - _previousMouseX, dy = input.localY - _previousMouseY;
            _movedMouseX += dx;
            _movedMouseY += dy;
            if (_dragging || std::abs(_movedMouseX) > GPointer::SHAKES || std::abs(_movedMouseY) > GPointer::SHAKES) {
                GPointer::startDrag(land());
                setPosition(node->getX() - dx / _camera->getZoom(), node->getY() - dy / _camera->getZoom());
                _dragging = true;
                _mouseSpeedX = dx;
                _mouseSpeedY = dy;
            }
        }
        _previousMouseX = input.localX;
        _previousMouseY = input.localY;
    } else if (input.type == GMouseInput::UP) {
        handleMouseUp();
    }
}

void CameraDragManager::handleMouseUp() {
    if (_dragging && _autoPan) Engine::instance().onUpdate.add(bind(this, &CameraDragManager::afterDrag_handler));
    _mouseDown = _dragging = false;
}

void CameraDragManager::afterDrag_handler() {
    GNode* node = _camera ? _camera->getNode() : nullptr;
    double zoom = node ? _camera->getZoom() : 1;
    double speedX = _mouseSpeedX / zoom, speedY = _mouseSpeedY / zoom;
    if (std::abs(speedX) < 1) speedX = 0;
    if (std::abs(speedY) < 1) speedY = 0;
    if (!node || (speedX == 0 && speedY == 0)) {
        _mouseSpeedX = _mouseSpeedY = 0;
        Engine::instance().onUpdate.remove(bind(this, &CameraDragManager::afterDrag_handler));
        return;
    }
    double x = node->getX(), y = node->getY();
    setPosition(x - glideStep(speedX), y - glideStep(speedY));
    _mouseSpeedX *= node->getX() == x ? 0 : 0.9; // at the land's edge it rests
    _mouseSpeedY *= node->getY() == y ? 0 : 0.9;
}

void CameraDragManager::setPosition(double x, double y) {
    x = within(x, _bounds.left(), _bounds.right());
    y = within(y, _bounds.top(), _bounds.bottom());
    if (GNode* node = _camera ? _camera->getNode() : nullptr) node->setPosition(x, y);
    double moved = std::abs(x - _lastPositionX) + std::abs(y - _lastPositionY);
    if (_listeningForPositionChangeDiff != 0 && !(moved > _listeningForPositionChangeDiff)) return;
    _lastPositionX = x;
    _lastPositionY = y;
    _listeningForPositionChangeCallback.dispatch();
}
