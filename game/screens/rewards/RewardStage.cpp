#include "game/screens/rewards/RewardStage.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUILayout.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/tween/GTween.h"
#include "game/screens/AbstractPopup.h"
#include <algorithm>
#include <numbers>

namespace {

constexpr double FIRST = 0.2, EACH = 0.12; // seconds until a gift moves

void turn(GUIElement* glow) {
    constexpr double RAYS = 12, TIME = 2.5; // seconds from one ray to the next
    if (!glow || !glow->getSkin()) return;
    GTween::create(glow->getSkin(), TIME)
        ->name("start")
        ->from("rotation", 0)
        ->to("rotation", 2 * std::numbers::pi / RAYS)
        ->repeat("start");
}

void jump(GUIElement* picture, double after) {
    constexpr double HIGHER = 1.35;
    auto* skin = picture ? dynamic_cast<GUITextureSkin*>(picture->getSkin()) : nullptr;
    if (!skin) return;
    double x = skin->getScaleX(), y = skin->getScaleY();
    GTween::delay(after, bind(skin, [skin, x, y] {
                      if (skin->getScaleX() != x) return; // its picture has only just come
                      GTween::create(skin, 0.12)
                          ->to("scaleX", x * HIGHER)
                          ->to("scaleY", y * HIGHER)
                          ->ease(GQuad::easeOut)
                          ->next(0.45)
                          ->to("scaleX", x)
                          ->to("scaleY", y)
                          ->ease(GBack::easeOut);
                  }));
}

/// Many gifts move closer together, so that all lie in the box around their row.
void fit(GUIElement& row) {
    GUILayout* layout = row.getLayout();
    double room = row.getParent() ? row.getParent()->getPreferredWidth() : 0;
    if (!layout || room <= 0) return;
    int gaps = -1;
    for (int i = 0; i < row.getChildCount(); ++i) {
        if (!row.getChildAt(i)->isVisible()) continue;
        room -= row.getChildAt(i)->getPreferredWidth();
        ++gaps;
    }
    if (gaps > 0) layout->setGap(std::min(layout->getGap(), room / gaps));
}

} // namespace

void RewardStage::lightTiles(GUIElement& row) {
    double after = FIRST;
    for (int i = 0; i < row.getChildCount(); ++i) {
        turn(row.getChildAt(i)->getChildByName("rewardShine", true));
        jump(row.getChildAt(i)->getChildByName("rewardImage", true), after);
        after += EACH;
    }
}

void RewardStage::light(AbstractPopup& popup, GUIElement& row) {
    constexpr int STARS = 18;
    constexpr double A_LOOK = 0.35, RADIUS = 430;
    fit(row);
    lightTiles(row);
    GTween::delay(A_LOOK, bind(&popup, [&popup, row = WeakRef<GUIElement>(&row)] {
                      if (row) popup.firework(row, "hviezda_zlta", STARS, RADIUS);
                  }));
}
