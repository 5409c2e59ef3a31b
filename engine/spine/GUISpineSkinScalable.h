#pragma once
#include "engine/spine/GUISpineSkin.h"

/// A figure in a layout that keeps its own colours, whatever its element is tinted with. Only the first skin advances the
/// skeleton, its clones don't.
class GUISpineSkinScalable : public GUISpineSkin {
public:
    explicit GUISpineSkinScalable(const std::string& id = "", GSpine* spine = nullptr,
                                  GUISpineSkinScalable* origin = nullptr, bool updatable = true);
    Ref<GUISkin> clone() override;
    bool render(IGContext& context, double left, double top, double right, double bottom, double red, double green,
                double blue, double alpha) override;
};
