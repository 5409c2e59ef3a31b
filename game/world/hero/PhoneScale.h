#pragma once
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/screens/ScreenShape.h"
#include <initializer_list>

/// People stand larger on phones. This brings those below the nodes to the size for the device that it is now, after a
/// phone was folded or unfolded.
inline void scaleForPhone(std::initializer_list<GNode*> parents) {
    constexpr double LARGER = 1.65;
    double by = ScreenShape::MOBILE_SCREEN ? LARGER : 1 / LARGER;
    for (GNode* parent : parents)
        for (int i = 0; parent && i < parent->getChildCount(); ++i) {
            GNode* person = parent->getChildAt(i);
            person->setScale(person->getScaleX() * by, person->getScaleY() * by);
        }
}
