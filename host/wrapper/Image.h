#pragma once
#include "engine/GCallback.h"
#include "host/wrapper/Component.h"
#include <string>

class GMouseInput;
class GUITextureSkin;

enum class MouseEvents { MouseClick, MouseOver, MouseOut, MouseDown, MouseUp, MouseClickWithInput };

/// A picture in the rectangle of its object, behind all else that the object shows. It takes input for other
/// components; `raycastTarget` has to be set for that.
class Image : public UIBehaviour, public IRenderable {
public:
    // The picture
    std::string getSprite() const; // id of the texture; "" for none
    void setSprite(const std::string& value);
    double getR() const;
    double getG() const;
    double getB() const;
    double getA() const;
    void setR(double value);
    void setG(double value);
    void setB(double value);
    void setA(double value);
    int getColor() const; // 0xRRGGBB
    void setColor(int value);
    double getRotation() const; // radians
    void setRotation(double value);

    // How it fills the rectangle. It shrinks a texture that is larger, and never enlarges one unless the aspect is kept
    bool isPreserveAspect() const { return _preserveAspect; }
    void setPreserveAspect(bool value);
    bool isNativeSize() const { return _nativeSize; } // the rectangle takes the texture's size
    void setNativeSize(bool value);
    double getScaleX() const { return _scaleX; } // negative mirrors
    double getScaleY() const { return _scaleY; }
    void setScaleX(double value);
    void setScaleY(double value);
    bool isTiled() const;
    void setTiled(bool value);
    // Borders that keep their width: x left, y bottom, z right, w top, of a texture of `rectW` by `rectH`
    int getBorderX() const;
    int getBorderY() const;
    int getBorderZ() const;
    int getBorderW() const;
    void setBorderX(int value);
    void setBorderY(int value);
    void setBorderZ(int value);
    void setBorderW(int value);
    int getRectW() const { return _rectW; }
    int getRectH() const { return _rectH; }
    void setRectW(int value);
    void setRectH(int value);

    // Input
    bool isRaycastTarget() const { return _raycastTarget; }
    void setRaycastTarget(bool value);
    void AddCallback(MouseEvents mouseEvent, const Callback<>& callback);
    void AddCallbackWithInput(const Callback<const GMouseInput&>& callback); // on a click, after the others
    void RemoveCallback(MouseEvents mouseEvent, const Callback<>& callback);
    void RemoveCallbackWithInput(const Callback<const GMouseInput&>& callback);
    bool isOverTint() const { return _overTint; } // brightens while the pointer is on it
    void setOverTint(bool value);
    void ShowTint();
    void HideTint();

    bool isFlushBatch() const;
    void setFlushBatch(bool value);
    GUITextureSkin* getTextureSkin() const { return _skin; }
    GUIElement* getImageElement() const { return _imageElement; }

    void renderableChanged() override { SetDirty(); }
    bool isRendering() const override { return isEnabled(); }
    double getMinWidth() const override;
    double getMinHeight() const override;
    void Invalidate() override;
    void InvalidateEnabledStatus() override;
    std::vector<const char*> prototypeValues() const override;

protected:
    void Init() override;
    void OnDestroy() override;

private:
    void MouseEventFromGenome(const GMouseInput& input);
    void takeInput();

    Ref<GUIElement> _imageElement;
    Ref<GUITextureSkin> _skin;
    int _rectW = 0, _rectH = 0;
    double _scaleX = 1, _scaleY = 1, _overR = 0, _overG = 0, _overB = 0;
    bool _preserveAspect = false, _raycastTarget = false, _nativeSize = false, _overTint = false, _isTint = false;
    std::vector<Callback<>> _callbacks[5];
    std::vector<Callback<const GMouseInput&>> _clicksWithInput;
};
