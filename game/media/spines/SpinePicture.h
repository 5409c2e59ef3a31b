#pragma once
#include "client/AbstractGameObject.h"
#include <string>

class GSpine;
class GUIElement;
class SpineManager;

/// A figure in an element. Its files load when it is first shown; until they are there the element is hidden.
class SpinePicture : public AbstractGameObject {
public:
    SpinePicture(GUIElement* holder, SpineManager* spines, double scale);
    /// `ready` may choose a skin and what it plays; "idle" does, if there is that.
    void show(const std::string& id, const std::string& mobileAsset, const Callback<GSpine&>& ready);

protected:
    void dispose_protected() override;

private:
    void loaded();

    WeakRef<GUIElement> _holder;
    WeakRef<SpineManager> _spines;
    Ref<GSpine> _spine;
    std::string _id; // that is shown, or will be
    Callback<GSpine&> _ready;
    double _scale;
};
