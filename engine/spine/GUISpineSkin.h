#pragma once
#include "engine/gui/GUISkin.h"
#include "engine/spine/GSpine.h"

/// Shows a skeleton centred in its element. While it sits there it advances the skeleton, unless `updates` is off.
class GUISpineSkin : public GUISkin {
public:
    explicit GUISpineSkin(const std::string& id = "", GSpine* spine = nullptr, GUISpineSkin* origin = nullptr);
    Ref<GUISkin> clone() override;
    GSpine* getSpine() const { return _spine.get(); }
    double scaleX = 1, scaleY = 1;
    bool updates = true;
    bool render(IGContext& context, double left, double top, double right, double bottom, double red, double green,
                double blue, double alpha) override;

protected:
    void attach(GUIElement* element) override;
    void onDispose() override;

private:
    void update(double deltaMilliseconds);
    Ref<GSpine> _spine;
};
