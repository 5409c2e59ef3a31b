#include "game/world/mine/BeaconActionsManager.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "engine/tween/GTween.h"
#include <algorithm>

bool BeaconActionsManager::init(const Dynamic& actions) {
    BeaconActionInstance* lastFocus = nullptr;
    for (const Dynamic& raw : actions.items()) {
        BeaconActionInstance& action = _actions.emplace_back();
        action.layer = raw["layer"].toText();
        for (const std::string& cell : split(raw["tiles"].toText(), ";"))
            if (size_t comma = cell.find(','); comma != std::string::npos)
                action.tiles.emplace_back(ReflectUtil::stringToInt(cell.substr(0, comma)),
                                          ReflectUtil::stringToInt(cell.substr(comma + 1)));
        action.values = split(raw["values"].toText(), ",");
        if (action.isFocus()) lastFocus = &action;
    }
    if (lastFocus) lastFocus->is_last_focus = true;
    return std::any_of(_actions.begin(), _actions.end(),
                       [](const BeaconActionInstance& action) { return action.layer == "delay"; });
}

bool BeaconActionsManager::hasFocusOrFoceFocus() const {
    return std::any_of(_actions.begin(), _actions.end(),
                       [](const BeaconActionInstance& action) { return action.isFocus(); });
}

void BeaconActionsManager::start(bool ignoreDelay) {
    _ignoreDelay = ignoreDelay;
    if (ignoreDelay) _timer.stop();
    processAll();
}

void BeaconActionsManager::processAll() {
    _timer = nullptr;
    while (!_actions.empty() && !isDisposed()) {
        BeaconActionInstance action = std::move(_actions.front());
        _actions.pop_front();
        onActionExecute.dispatch(*this, action);
        double wait = getWait(action);
        if (wait <= 0) continue;
        onFlushChangingTiles.dispatch(*this);
        _timer = GTween::delay(wait, bind(this, &BeaconActionsManager::processAll));
        return;
    }
    if (!isDisposed()) onActionsFinished.dispatch(*this);
}

double BeaconActionsManager::getWait(const BeaconActionInstance& action) const {
    if (_ignoreDelay) return 0;
    if (action.layer == "delay") return action.values.empty() ? 0 : ReflectUtil::stringToFloat(action.values[0]);
    return action.layer == "focus" || action.layer == "force_focus" ? 1 : 0;
}

void BeaconActionsManager::onDispose() {
    _timer.stop();
    _actions.clear();
    Object::onDispose();
}
