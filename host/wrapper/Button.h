#pragma once
#include "host/wrapper/Component.h"
#include <string>

class GMouseInput;
class Image;
class Text;

// The game's screens that are built in code have a `Button` too.
namespace wrapper {

/// Makes an image clickable: a click calls a method of the controller, found by its name, or one of that name with
/// "_withInput" behind it, which gets the input. While pressed it brightens and sinks.
class Button : public Component {
public:
    WeakRef<::Text> Text; // half transparent while disabled
    // shown in place of the image while disabled; none: it turns grey
    WeakRef<Image> UnactiveImg;
    WeakRef<RectTransform> ContentHolder; // what sinks; none: the image

    Image* getImage() const { return _image; }
    void setImage(Image* value);
    HostObject* getController() const { return _controller; }
    void setController(HostObject* value);
    const std::string& getMethod() const { return _method; }
    void setMethod(const std::string& value);
    static Callback<> clickSound; // set by whoever plays sounds; for a press that counts
    bool overTint = true; // templates carry it

    void Invalidate() override;
    void InvalidateEnabledStatus() override;
    std::vector<const char*> prototypeValues() const override;

private:
    void CheckIfCallbackExists();
    void onMouseDown();
    void onMouseUp();
    void onClick(const GMouseInput& input); // a disabled one does nothing
    void sink(double by);

    WeakRef<Image> _image;
    WeakRef<HostObject> _controller;
    std::string _method;
    bool _callbackAdded = false, _repositionedAfterDown = false, _isGrey = false;
};

} // namespace wrapper
