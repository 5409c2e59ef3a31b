#include "game/Core.h"
#include "client/ReflectUtil.h"
#include "game/backend/DataManager.h"
#include "game/backend/Session.h"

Core* Core::instance = nullptr;
bool Core::MOBILE_SCREEN = false;
bool Core::_firstInitialization = true;
bool Core::_restarting = false;

const char* const Core::LOAD_PROGRESS_INIT_ASSETS = "Stashing fish in the toilets...";
const char* const Core::LOAD_PROGRESS_INIT_FACEBOOK = "Hiding food and keys in the cupboards...";
const char* const Core::LOAD_PROGRESS_LOG = "Accidentally unleashing godly curses...";
const char* const Core::LOAD_PROGRESS_XML = "Planting watermelons in a desert (maybe in tundra too)...";
const char* const Core::LOAD_PROGRESS_LANG = "Polishing Murro's pickaxe...";
const char* const Core::LOAD_PROGRESS_GAME = "Setting up puzzles no one can solve...";
const char* const Core::LOAD_PROGRESS_CAMP_NPC = "Implementing cats that bark...";
const char* const Core::LOAD_PROGRESS_MINE_ASSETS = "Implementing cats that bark...";

Core::Core() {
    instance = this;
    ReflectUtil::DEFAULT_STRING_TO_INT_VALUE = 0;   // from now on a broken number reads as 0
}

void Core::dispose_protected() {
    if (instance == this) instance = nullptr;
    AbstractGameObject::dispose_protected();
}

bool Core::isInGame() const { return !Session::getUid().empty() && Session::getUid() != "0" && _dataManager && _dataManager->wasGenerator(); }
bool Core::isMemoryCleaned() const { return false; }
