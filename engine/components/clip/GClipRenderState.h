#pragma once
#include "base/Object.h"
#include <string>

/// One more copy of a clip, drawn in the same frame at a place of its own.
class GClipRenderState : public Object {
public:
    GClipRenderState(std::string id, double x, double y, double scaleX = 1, double scaleY = 1, double rotation = 0,
                     double alpha = 1)
        : scaleX(scaleX), scaleY(scaleY), x(x), y(y), rotation(rotation), alpha(alpha), _id(std::move(id)) {}
    const std::string& getId() const { return _id; }

    double scaleX, scaleY;
    double x, y;
    double rotation; // radians
    double alpha; // 0 skips the copy

protected:
    void onDispose() override {
        _id.clear();
        Object::onDispose();
    }

private:
    std::string _id;
};
