// Stands in for what the core does around a change of screens, until its own sources are there: these are weak, so the
// real ones win. Delete this file with them.
#include "game/Core.h"
#include "game/screens/ScreenManager.h"

#define UNTIL_THEN __attribute__((weak))

UNTIL_THEN void Core::showLoading(const Dynamic& callback, const Dynamic& params, bool) { callback(params); }
UNTIL_THEN void Core::hideSwitchLoading() {}
UNTIL_THEN void Core::hideIntroLoading() {}
UNTIL_THEN void Core::setLoadingTitle(const std::string&) {}
UNTIL_THEN void Core::setTitle(const std::string&) {}
UNTIL_THEN void Core::setChangingScreen(bool value) { _changingScreenSignal.dispatch(_isChangingScreen = value); }
UNTIL_THEN bool Core::back(bool loading) { return _screenManager && _screenManager->back(loading); }
