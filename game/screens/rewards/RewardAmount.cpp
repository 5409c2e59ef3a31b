#include "game/screens/rewards/RewardAmount.h"
#include "base/Numbers.h"
#include "engine/tween/GTween.h"
#include "game/screens/utils/GameHelper.h"

RewardAmount::RewardAmount(int amount) : _amount(amount), _shown(Dynamic::object({{"amount", double(amount)}})) {}

std::string RewardAmount::getText() const {
    return GameHelper::formatNumber(truncToInt(_shown["amount"].toDouble())) + postfix;
}

int RewardAmount::multiply() {
    _amount = truncToInt(coefficient * _amount);
    _counting =
        GTween::createOn(_shown, 0.3)->next(1)->to("amount", _amount, GQuad::easeIn)->onUpdate(bind(this, [this] {
            onStep.dispatch();
        }));
    return _amount;
}

void RewardAmount::onDispose() {
    _counting.stop();
    Object::onDispose();
}
