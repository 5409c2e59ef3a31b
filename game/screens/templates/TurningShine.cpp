#include "game/screens/templates/TurningShine.h"
#include "base/Register.h"
#include "game/screens/templates/Turning.h"

static const Register<TurningShine, MurroBehaviour> registered("TurningShine");

void TurningShine::Update(double deltaMilliseconds) {
    constexpr double WHOLE_TURN = 4000;
    MurroBehaviour::Update(deltaMilliseconds);
    if (auto* rays = getUiObject()->GetComponent<Image>()) turn(*rays, deltaMilliseconds, WHOLE_TURN);
}
