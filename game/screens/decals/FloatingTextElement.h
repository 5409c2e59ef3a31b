#pragma once
#include "base/Object.h"
#include "engine/tween/RunningTween.h"
#include <string>

class GUIElement;
class PrototypesCache;

/// A text that rises and fades inside an element. It can be shown again before it has gone. Its owner keeps it.
class FloatingTextElement : public Object {
public:
    explicit FloatingTextElement(PrototypesCache* prototypesCache);
    void setSize(int width = 0, int height = 0); // 0 keeps what is
    /// Afterwards it ends itself, unless it shall be used again.
    void animate(GUIElement* holder, const std::string& text, bool disposeAfterAnimate = true);
    void hideFloatingText();

protected:
    void onDispose() override;

private:
    void disposeTween();
    WeakRef<PrototypesCache> _prototypesCache;
    Ref<GUIElement> _element;
    int _width = 500, _height = 140;
    RunningTween _floatingTextTween, _floatingTextAlphaTween;
};
