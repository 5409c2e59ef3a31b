#include "host/wrapper/Image.h"
#include "base/Lists.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/input/GMouseInput.h"
#include "engine/textures/GTextureManager.h"
#include "host/wrapper/RectTransform.h"
#include <algorithm>
#include <cmath>

static const Register<Image, UIBehaviour> registered("Image", [](auto& c) {
    c.property("sprite", &Image::getSprite, &Image::setSprite);
    c.property("r", &Image::getR, &Image::setR);
    c.property("g", &Image::getG, &Image::setG);
    c.property("b", &Image::getB, &Image::setB);
    c.property("a", &Image::getA, &Image::setA);
    c.property("color", &Image::getColor, &Image::setColor);
    c.property("rotation", &Image::getRotation, &Image::setRotation);
    c.property("preserveAspect", &Image::isPreserveAspect, &Image::setPreserveAspect);
    c.property("nativeSize", &Image::isNativeSize, &Image::setNativeSize);
    c.property("scaleX", &Image::getScaleX, &Image::setScaleX);
    c.property("scaleY", &Image::getScaleY, &Image::setScaleY);
    c.property("tiled", &Image::isTiled, &Image::setTiled);
    c.property("borderX", &Image::getBorderX, &Image::setBorderX);
    c.property("borderY", &Image::getBorderY, &Image::setBorderY);
    c.property("borderZ", &Image::getBorderZ, &Image::setBorderZ);
    c.property("borderW", &Image::getBorderW, &Image::setBorderW);
    c.property("rectW", &Image::getRectW, &Image::setRectW);
    c.property("rectH", &Image::getRectH, &Image::setRectH);
    c.property("raycastTarget", &Image::isRaycastTarget, &Image::setRaycastTarget);
    c.property("overTint", &Image::isOverTint, &Image::setOverTint);
    c.property("flushBatch", &Image::isFlushBatch, &Image::setFlushBatch);
});

namespace {

constexpr const char* MISSING_SPRITE = "shop_bg_white";
constexpr double TINT = 1.2;

template<class C> void addOnce(std::vector<C>& list, const C& callback) { addUnique(list, callback); }

int byte(double channel) { return int(channel * 255) & 255; }

} // namespace

std::vector<const char*> Image::prototypeValues() const {
    return {"enabled",
            "a",
            "b",
            "g",
            "r",
            "rotation",
            "tiled",
            "preserveAspect",
            "rectH",
            "rectW",
            "borderW",
            "borderX",
            "borderY",
            "borderZ",
            "scaleX",
            "scaleY",
            "sprite",
            "flushBatch",
            "raycastTarget"};
}

void Image::Init() {
    _imageElement = make<GUIElement>();
    getRectTransform()->GetGUIElement()->addChildAt(_imageElement, 0);
    _skin = make<GUITextureSkin>();
    _imageElement->setSkin(_skin);
    _imageElement->setPivotX(0.5);
    _imageElement->setPivotY(0.5);
    _imageElement->setMouseEnabled(false);
    _imageElement->setMouseChildren(false);
    setSprite("g2d_white");
}

void Image::OnDestroy() {
    if (_imageElement) _imageElement->dispose();
    for (std::vector<Callback<>>& list : _callbacks) list.clear();
    _clicksWithInput.clear();
    UIBehaviour::OnDestroy();
}

void Image::InvalidateEnabledStatus() { _imageElement->setVisible(isEnabledAndActive()); }

// The picture

std::string Image::getSprite() const {
    GTexture* texture = _skin->getTexture();
    return texture ? texture->getId() : "";
}

void Image::setSprite(const std::string& value) {
    std::string id = value.empty() ? MISSING_SPRITE : value;
    if (id == getSprite()) return;
    _skin->setTexture(GTextureManager::getTexture(id));
    SetDirty();
}

double Image::getR() const { return _skin->getRed(); }
double Image::getG() const { return _skin->getGreen(); }
double Image::getB() const { return _skin->getBlue(); }
double Image::getA() const { return _skin->getAlpha(); }
void Image::setR(double value) { _skin->setRed(value); }
void Image::setG(double value) { _skin->setGreen(value); }
void Image::setB(double value) { _skin->setBlue(value); }
void Image::setA(double value) { _skin->setAlpha(value); }
double Image::getRotation() const { return _skin->getRotation(); }
void Image::setRotation(double value) { _skin->setRotation(value); }

int Image::getColor() const { return byte(getR()) << 16 | byte(getG()) << 8 | byte(getB()); }

void Image::setColor(int value) {
    setR((value >> 16 & 255) / 255.0);
    setG((value >> 8 & 255) / 255.0);
    setB((value & 255) / 255.0);
}

// The skin counts its lines from the left and from the top.

int Image::getBorderX() const { return int(_skin->sliceLeft); }
int Image::getBorderW() const { return int(_skin->sliceTop); }
int Image::getBorderZ() const { return int(_rectW - _skin->sliceRight); }
int Image::getBorderY() const { return int(_rectH - _skin->sliceBottom); }
void Image::setBorderX(int value) { _skin->sliceLeft = value; }
void Image::setBorderW(int value) { _skin->sliceTop = value; }
void Image::setBorderZ(int value) { _skin->sliceRight = _rectW - value; }
void Image::setBorderY(int value) { _skin->sliceBottom = _rectH - value; }

void Image::setRectW(int value) {
    int border = getBorderZ();
    _rectW = value;
    setBorderZ(border);
}

void Image::setRectH(int value) {
    int border = getBorderY();
    _rectH = value;
    setBorderY(border);
}

// How it fills the rectangle

void Image::setPreserveAspect(bool value) {
    _preserveAspect = value;
    SetDirty();
}

void Image::setNativeSize(bool value) {
    if (value == _nativeSize) return;
    _nativeSize = value;
    SetDirty();
}

void Image::setScaleX(double value) {
    _scaleX = value;
    SetDirty();
}

void Image::setScaleY(double value) {
    _scaleY = value;
    SetDirty();
}

bool Image::isTiled() const { return _skin->tiled; }
void Image::setTiled(bool value) { _skin->tiled = value; }
bool Image::isFlushBatch() const { return _imageElement->isFlushBatch(); }
void Image::setFlushBatch(bool value) { _imageElement->setFlushBatch(value); }
double Image::getMinWidth() const { return getRectTransform()->getRectW(); }
double Image::getMinHeight() const { return getRectTransform()->getRectH(); }

void Image::Invalidate() {
    RectTransform& rectangle = *getRectTransform();
    double w = rectangle.getRectW(), h = rectangle.getRectH(); // a layout that they need makes this dirty again
    UIBehaviour::Invalidate();
    GUIElement& element = *_imageElement;
    element.setAnchorTop(0);
    element.setAnchorLeft(0);
    element.setAnchorBottom(1);
    element.setAnchorRight(1);
    element.setMouseEnabled(_raycastTarget);
    element.setMouseChildren(_raycastTarget);

    if (_nativeSize) {
        if (rectangle.getAnchorMinX() != rectangle.getAnchorMaxX())
            rectangle.setAnchorMaxX(0.5), rectangle.setAnchorMinX(0.5);
        if (rectangle.getAnchorMinY() != rectangle.getAnchorMaxY())
            rectangle.setAnchorMaxY(0.5), rectangle.setAnchorMinY(0.5);
        rectangle.setSizeDeltaX(_skin->getMinWidth());
        rectangle.setSizeDeltaY(_skin->getMinHeight());
        return;
    }
    _skin->setScaleX(_scaleX);
    _skin->setScaleY(_scaleY);
    double minW = std::abs(_skin->getMinWidth()), minH = std::abs(_skin->getMinHeight());
    if ((w == 0 && h == 0) || minW == 0 || minH == 0) return; // nothing to fit, or nothing to fit into
    double fx = std::abs(w) / minW, fy = std::abs(h) / minH, signX = _scaleX < 0 ? -1 : 1, signY = _scaleY < 0 ? -1 : 1;
    if (_preserveAspect) fx = fy = std::min(fx, fy);
    if (_preserveAspect || fx < 1) _skin->setScaleX(fx * signX);
    if (_preserveAspect || fy < 1) _skin->setScaleY(fy * signY);
    if (_skin->getScaleX() < 1 || _preserveAspect) {
        element.setAnchorLeft(0.5);
        element.setAnchorRight(0.5);
        element.setPreferredWidth(std::abs(_skin->getMinWidth()));
    }
    if (_skin->getScaleY() < 1 || _preserveAspect) {
        element.setAnchorTop(0.5);
        element.setAnchorBottom(0.5);
        element.setPreferredHeight(std::abs(_skin->getMinHeight()));
    }
}

// Input

void Image::setRaycastTarget(bool value) {
    _raycastTarget = value;
    SetDirty();
}

void Image::takeInput() {
    _imageElement->setMouseEnabled(true);
    _imageElement->setMouseChildren(true);
    GUIElement& holder = *getRectTransform()->GetGUIElement();
    holder.setMouseEnabled(false);
    holder.setMouseChildren(true);
    Callback<const GMouseInput&> listener = bind(this, &Image::MouseEventFromGenome);
    for (auto* list : {&_imageElement->onMouseClick(), &_imageElement->onMouseOver(), &_imageElement->onMouseOut(),
                       &_imageElement->onMouseDown(), &_imageElement->onMouseUp()})
        list->add(listener);
}

void Image::AddCallback(MouseEvents mouseEvent, const Callback<>& callback) {
    if (isDestroyed()) return;
    takeInput();
    if (mouseEvent != MouseEvents::MouseClickWithInput) addOnce(_callbacks[int(mouseEvent)], callback);
}

void Image::AddCallbackWithInput(const Callback<const GMouseInput&>& callback) {
    if (isDestroyed()) return;
    takeInput();
    addOnce(_clicksWithInput, callback);
}

void Image::RemoveCallback(MouseEvents mouseEvent, const Callback<>& callback) {
    if (mouseEvent != MouseEvents::MouseClickWithInput) std::erase(_callbacks[int(mouseEvent)], callback);
}

void Image::RemoveCallbackWithInput(const Callback<const GMouseInput&>& callback) {
    std::erase(_clicksWithInput, callback);
}

void Image::MouseEventFromGenome(const GMouseInput& input) {
    static const char* const types[] = {GMouseInput::CLICK, GMouseInput::OVER, GMouseInput::OUT, GMouseInput::DOWN,
                                        GMouseInput::UP};
    auto takesInput = [&] { return !isDestroyed() && isEnabled(); };
    // Over copies: a callback may remove itself or others, or end this image.
    for (int i = 0; i < 5; ++i) {
        if (input.type != types[i]) continue;
        for (const Callback<>& callback : std::vector(_callbacks[i]))
            if (takesInput()) callback();
    }
    if (input.type != GMouseInput::CLICK) return;
    for (const Callback<const GMouseInput&>& callback : std::vector(_clicksWithInput))
        if (takesInput()) callback(input);
}

void Image::setOverTint(bool value) {
    _overTint = value;
    Callback<> show = bind(this, &Image::ShowTint), hide = bind(this, &Image::HideTint);
    if (value) {
        AddCallback(MouseEvents::MouseOver, show);
        AddCallback(MouseEvents::MouseOut, hide);
    } else {
        RemoveCallback(MouseEvents::MouseOver, show);
        RemoveCallback(MouseEvents::MouseOut, hide);
    }
}

void Image::ShowTint() {
    if (std::exchange(_isTint, true) || isDestroyed()) return;
    GUIElement& holder = *getRectTransform()->GetGUIElement();
    _overR = holder.getRed(), _overG = holder.getGreen(), _overB = holder.getBlue();
    holder.setRed(_overR * TINT);
    holder.setGreen(_overG * TINT);
    holder.setBlue(_overB * TINT);
}

void Image::HideTint() {
    if (!std::exchange(_isTint, false) || isDestroyed()) return;
    GUIElement& holder = *getRectTransform()->GetGUIElement();
    holder.setRed(_overR);
    holder.setGreen(_overG);
    holder.setBlue(_overB);
}
