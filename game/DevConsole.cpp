/*
 * Builds and runs an on-screen panel of test buttons, switches and text fields. The entries are
 * created once and outlive the panel; build() lays them out and gives them fresh elements each
 * time it opens. readInput() turns pointer releases into clicks and keystrokes into field text,
 * then refresh() redraws labels and switch colours. Presses act on the core, on static switches of
 * the mine code or on the session. Several of them close the panel before they restart the game or
 * change the screen.
 */
#include "game/DevConsole.h"
#include "base/Text.h"
#include "client/Config.h"
#include "engine/Engine.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "game/Core.h"
#include "game/CoreSession.h"
#include "game/backend/DataManager.h"
#include "game/backend/Session.h"
#include "game/hud/BottomMenu.h"
#include "game/hud/TopMenu.h"
#include "game/map/MapManager.h"
#include "game/mine/AStarLib.h"
#include "game/mine/MineLoader.h"
#include "game/mine/MineScreen.h"
#include "game/mine/MineTile.h"
#include "game/quests/QuestDef.h"
#include "game/quests/QuestManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenType.h"
#include "gui/cameras/IMurroCameraController.h"
#include "host/device/HostDevice.h"
#include <algorithm>

namespace {

// A bit above the camera groups 1 to 64 that Core uses, so those cameras do not draw the panel and
// this one draws nothing of theirs.
constexpr int CAMERA = 1 << 19;
constexpr double HEIGHT = 1536, CELL_WIDTH = 440, CELL_HEIGHT = 150, GAP = 28, TOP = 180, LEFT = 60;
constexpr const char *OFF = "btn_grey1", *ON = "btn_green1", *FIELD = "btn_blue1", *LETTERS = "oswald_36_white_center_middle";

// Panel units per screen pixel. The panel is always 1536 units high, so on a screen 768 pixels
// high this is 2, and a release at x = 100 counts as 200.
double pixel() { return HEIGHT / HostDevice::screen.height; }

Ref<GUIElement> makeElement(const char* skin, double x, double y, double width, double height) {
    Ref<GUIElement> element = make<GUIElement>(GUISkinManager::getSkin(skin));
    element->setAnchorX(x);
    element->setAnchorY(y);
    element->setPreferredWidth(width);
    element->setPreferredHeight(height);
    return element;
}

} // namespace

// On a live build a fake login also counts, so the panel remains available after login() whatever
// account is then played.
bool DevConsole::isTester() { return !Config::isLive() || Session::isTester() || !Session::testerFakeLogin.empty(); }

void DevConsole::init(Object* session) {
    auto* game = dynamic_cast<CoreSession*>(session);
    // Any other kind of object leaves _core null, and then switchActive() opens nothing.
    _core = game ? game->getCore() : nullptr;
    // A later init only replaces the core. The entries capture this and read _core when pressed,
    // so they need not be made again.
    if (_entries.empty()) createEntries();
}

void DevConsole::createEntries() {
    // The braces fill Entry by position: text, press, isSelected, enter, element, label. A change
    // to the order of its fields must be followed in all three helpers.
    auto button = [this](const char* text, std::function<void()> press) { _entries.push_back({text, std::move(press), {}, {}, {}, {}}); };
    auto toggle = [this](const char* text, std::function<void()> press, std::function<bool()> isSelected) {
        _entries.push_back({text, std::move(press), std::move(isSelected), {}, {}, {}});
    };
    auto field = [this](const char* text, std::function<void(const std::string&)> enter) { _entries.push_back({text, {}, {}, std::move(enter), {}, {}}); };

    toggle("PAUSE SYNC", [this] { pauseSync(); }, [this] { return _syncPaused; });
    toggle("GHOST WALK", [this] { setTESTER_ghostwalk(!_flags[GHOST_WALK]); }, [this] { return _flags[GHOST_WALK]; });
    toggle("REVEAL FOG", [this] { setTESTER_reveal_fog(!_flags[REVEAL_FOG]); }, [this] { return _flags[REVEAL_FOG]; });
    toggle("SPEED", [this] { _flags[SPEED] = !_flags[SPEED]; }, [this] { return _flags[SPEED]; });
    toggle("LOCA CODES", [this] { onLocaCodes(); }, [this] { return _flags[LOCA_CODES]; });
    button("FIND TILE", [this] { findTile(); });
    button("RESET LAST MINE", [this] { resetLastMine(); });
    button("QUEST JUMP", [this] { jumpQuest(); });
    button("REGION -", [this] { changeRegion(-1); });
    button("REGION +", [this] { changeRegion(1); });
    // The offset is counted in hours, so a press moves it by one day. It is changed before
    // onChange() runs, so that the new value is seen there.
    button("TIME -", [this] { timeOffset -= 24, onChange(); });
    button("TIME +", [this] { timeOffset += 24, onChange(); });
    // Steps through four states: no notch with left orientation, no notch without it, notch with
    // left, notch without. _notch holds the state that the next press will show.
    button("NOTCH", [this] { _core->testNotch(_notch >= 2, _notch % 2 == 0), _notch = (_notch + 1) % 4; });
    // These run from a press, when the panel is open, so switchActive() closes it before the core
    // restarts.
    button("RELOAD", [this] { switchActive(), _core->restart(); });
    button("LOGOUT", [this] { switchActive(), _core->getDataManager()->fakeLogout(::bind(_core.get(), &Core::restart)); });
    field("MINE ID", [this](const std::string& text) { switchActive(), enterMine(Dynamic(text).toInt()); });
    field("FAKE LOGIN", [this](const std::string& text) { login(text); });
}

// The panel

void DevConsole::switchActive() {
    if (!isTester()) return;
    // Opening and closing both drop a half-typed field. The index must not survive into a panel
    // where nothing was chosen.
    _editing = -1;
    if (_panel) {
        _panel->dispose();
        _panel = nullptr;
    } else if (GUISkinManager::getSkin(OFF) && _core) build();
}

void DevConsole::build() {
    _panel = make<GNode>("devConsole");
    _panel->setCameraGroup(CAMERA);
    Engine::instance().root()->addChild(_panel);
    double width = HostDevice::screen.width * pixel();
    auto* camera = GNode::createWithComponent<DummyMurroCameraController>("devConsoleCamera");
    camera->getContextCamera().mask = CAMERA;
    _panel->addChild(camera->getNode());
    camera->setViewport(width, HEIGHT, true);
    auto* gui = GNode::createWithComponent<GUI>("devConsoleGui");
    gui->setBounds({0, 0, width, HEIGHT});
    _panel->addChild(gui->getNode());
    gui->getRoot()->addChild(makeElement("shade_black", 0, 0, width, HEIGHT));
    // The last column needs no gap after it, so one GAP is added before dividing. A width of 2048
    // gives (2048 - 120 + 28) / 468 = 4.17, so 4 columns. At least one is kept, since the loop
    // divides by this number.
    size_t columns = std::max<size_t>(1, size_t((width - 2 * LEFT + GAP) / (CELL_WIDTH + GAP)));
    for (size_t i = 0; i < _entries.size(); ++i) {
        Entry& entry = _entries[i];
        // The position is kept in the entry because click() tests against it and does not ask the
        // element.
        entry.x = LEFT + double(i % columns) * (CELL_WIDTH + GAP);
        entry.y = TOP + double(i / columns) * (CELL_HEIGHT + GAP);
        Ref<GUIElement> element = makeElement(entry.enter ? FIELD : OFF, entry.x, entry.y, CELL_WIDTH, CELL_HEIGHT), label = makeElement(LETTERS, 0, 10, CELL_WIDTH, CELL_HEIGHT);
        element->addChild(label);
        gui->getRoot()->addChild(element);
        // The entry keeps only weak references; the panel's node tree owns the elements and takes
        // them along when it is disposed.
        entry.element = element;
        entry.label = label;
    }
    refresh();
}

void DevConsole::refresh() {
    // Elements exist only while the panel does, so a closed panel ends the loop at once.
    // readInput() relies on this when a click has just closed it.
    for (size_t i = 0; i < _entries.size() && _panel; ++i) {
        Entry& entry = _entries[i];
        // Only switches change their skin; buttons and fields keep the one from build().
        if (entry.isSelected) entry.element->setSkin(GUISkinManager::getSkin(entry.isSelected() ? ON : OFF));
        std::string text = entry.text;
        if (int(i) == _editing) text = _typed + "_";
        else if (text.starts_with("TIME") && timeOffset) text += " (" + std::to_string(timeOffset) + " h)";
        entry.label->setModel(text);
    }
}

bool DevConsole::readInput() {
    if (!_panel) return false;
    // Taken before the clicks. Keystrokes that arrive together with the click that opens a field
    // are therefore not typed into it, and the Return that ends a field is still reported as
    // typing.
    bool typing = _editing >= 0;
    // A copy, so that whatever a press sets off cannot change the list under the loop. The panel
    // is tested again for each event, because an earlier click may have closed it.
    const std::vector<HostDevice::PointerEvent> events = HostDevice::pointer;
    for (const HostDevice::PointerEvent& event : events)
        if (event.action == HostDevice::PointerEvent::RELEASE && _panel) click(event.x * pixel(), event.y * pixel());
    for (const HostDevice::Keystroke& stroke : HostDevice::keys) {
        if (!typing || _editing < 0) break;
        if (stroke.key == "return") {
            // The handler is copied and the editing state ended before the call, since it may
            // close the panel or restart the game. It receives _typed by reference, which
            // switchActive() leaves untouched.
            auto enter = _entries[size_t(_editing)].enter;
            _editing = -1;
            enter(_typed);
        } else if (stroke.key == "backspace") {
            if (!_typed.empty()) _typed.pop_back();
        } else _typed += stroke.text;
    }
    refresh();
    return typing;
}

void DevConsole::click(double x, double y) {
    for (size_t i = 0; i < _entries.size(); ++i) {
        const Entry& entry = _entries[i];
        if (x < entry.x || x > entry.x + CELL_WIDTH || y < entry.y || y > entry.y + CELL_HEIGHT) continue;
        // Any click on an entry ends the current input; a click on a field starts it anew with
        // empty text.
        _editing = entry.enter ? int(i) : -1;
        _typed.clear();
        if (entry.press && _core && !_core->isDisposed()) entry.press();
        return;
    }
    switchActive();                                        // beside the buttons: closes
}

// What the buttons do

MineScreen* DevConsole::mine() const {
    // Null as well for anyone who is not a tester, so callers need only one test before they touch
    // the mine.
    ScreenManager* screens = _core && isTester() ? _core->getScreenManager() : nullptr;
    return screens ? dynamic_cast<MineScreen*>(screens->getActiveScreenComponent()) : nullptr;
}

// Path finding reads its own static switch, so both are set together.
void DevConsole::setTESTER_ghostwalk(bool value) { _flags[GHOST_WALK] = AStarLib::ghostwalk = value; }

void DevConsole::setTESTER_reveal_fog(bool value) {
    _flags[REVEAL_FOG] = MineTile::revealed = value;
    // The switch alone does not redraw tiles that already exist, so they are all updated now.
    updateMineRenderer();
}

void DevConsole::updateMineRenderer() {
    MineLoader* floor = mine() ? mine()->getMineLoader() : nullptr;
    if (!floor) return;
    // Walks the whole grid; cells without a tile are skipped.
    for (int y = 0; y < floor->getMineHeight(); ++y)
        for (int x = 0; x < floor->getMineWidth(); ++x)
            if (MineTile* tile = floor->getTileAt(x, y)) tile->updateRenderers(true);
}

void DevConsole::findTile() {
    if (MineLoader* floor = mine() ? mine()->getMineLoader() : nullptr) floor->findTile();
}

// The flag takes over the state that switchServerFlush() returns, so the switch on the panel shows
// what the data manager reports.
bool DevConsole::pauseSync() { return _syncPaused = _core->getDataManager()->switchServerFlush(); }

/// The texts that stand on the screen change with the next screen; those that always stay change now.
void DevConsole::onLocaCodes() {
    // Flipped first, so that the texts refreshed below are made with the new setting.
    _flags[LOCA_CODES] = !_flags[LOCA_CODES];
    if (_core->getTopMenu()) _core->getTopMenu()->refreshLocalizations();
    if (_core->getBottomMenu()) _core->getBottomMenu()->refreshLocalizations();
    if (_core->getMapManager()) _core->getMapManager()->refreshLocalizations();
    ScreenManager* screens = _core->getScreenManager();
    // Shows the active screen again with its own data, so that its texts are built anew.
    if (AbstractScreen* screen = screens ? screens->getActiveScreenComponent() : nullptr) screens->showScreen(screens->getActiveScreen(), screen->getData(), true, true);
}

void DevConsole::enterMine(int id) { _core->showScreen(ScreenType::MINE, Dynamic::object({{"mineId", id}})); }

void DevConsole::resetLastMine() {
    // Read before the reset and used again to enter the same mine. Outside a mine only the reset
    // takes place and the panel stays open.
    int id = _core->getDataManager()->getLastMine();
    _core->getDataManager()->resetMine(id);
    if (!mine()) return;
    switchActive();
    enterMine(id);
}

/// The first quest he is at goes one step on.
void DevConsole::jumpQuest() {
    QuestManager* quests = _core->getQuestManager();
    // The Ref keeps the quest alive while finishStep() runs, even if that takes it off the active
    // list.
    if (quests && !quests->getActiveQuests().empty()) Ref<QuestDef>(quests->getActiveQuests().front())->finishStep(*quests, true);
}

void DevConsole::changeRegion(int by) {
    DataManager* data = _core->getDataManager();
    data->setLastRegion(data->getLastRegion() + by);
    onChange();
}

void DevConsole::login(const std::string& player) {
    // switchActive() toggles, so it is called only when the panel is open; otherwise it would open
    // it.
    if (_panel) switchActive();
    // Must be set before the restart, which is to start with this name.
    Session::testerFakeLogin = player;
    _core->restart();
}
