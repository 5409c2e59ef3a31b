/*
 * Keeps the active flag of a loading screen and answers show and hide a tenth of a second later
 * through delayed calls.
 */
#include "game/screens/loading/LoadingAbstract.h"
#include "engine/tween/GTween.h"

static constexpr double DELAY = 0.1;

void LoadingAbstract::show(const Dynamic& callback, const Dynamic& callbackParams) {
    if (_isActive) return callback(callbackParams);
    _isActive = true;
    _showCallback = callback;
    _showCallbackParams = callbackParams;
    GTween::delay(DELAY, bind(this, &LoadingAbstract::showComplete_handler));
}

void LoadingAbstract::showComplete_handler() {
    // Both members are emptied before the call, so a callback that hides and shows the screen
    // again keeps the values it has just stored.
    Dynamic callback = std::exchange(_showCallback, {}), params = std::exchange(_showCallbackParams, {});
    callback(params);
}

void LoadingAbstract::hide(const Callback<>& callback) {
    _isActive = false;
    if (callback) GTween::delay(DELAY, callback);
}

void LoadingAbstract::dispose_protected() {
    _showCallback = {};
    _showCallbackParams = {};
    AbstractGameObject::dispose_protected();
}
