/*
 * Draws the testers' figures, log lines, tile position and button in a layer above the game. The
 * setters mainly store what is wanted; `update`, called each frame, creates the layer when
 * something is to be seen, removes it when nothing is, and shows or hides the parts. Figures and
 * log are written once a second, the tile position each frame. `makeLayer`, `pixel` and `width`
 * also serve the panel, so both use the same units.
 */
#include "game/console/TesterOverlay.h"
#include "base/Numbers.h"
#include "engine/Engine.h"
#include "engine/GDebug.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "gui/cameras/IMurroCameraController.h"
#include "host/boot/MurroRoot.h"
#include "host/device/HostDevice.h"
#include "host/device/HostDeviceInfo.h"
#include <ctime>
#include <malloc.h>

namespace {

constexpr int CAMERA = 1 << 18, LINES = 7, LETTERS_A_LINE = 100;
// The same place and size as "tester_button" in VIEW. The two have to change together, or taps
// miss the button that is seen.
constexpr double BUTTON_LEFT = 10, BUTTON_TOP = 340, BUTTON_SIZE = 90;
constexpr double MEGABYTE = 1024 * 1024;

constexpr const char* VIEW = R"(
    <element name="tester_overlay" anchorRight="1" anchorBottom="1" mouseEnabled="false" mouseChildren="false">
      <element name="tester_stats" skin="@solid_black" alpha="0.65" anchorRight="1" anchorTop="1" anchorBottom="1" anchorY="-40" preferredHeight="40">
        <element name="tester_stats_text" skin="@oswald_32_white_left_middle" anchorRight="1" anchorBottom="1" left="16"/>
      </element>
      <element name="tester_log" skin="@solid_black" alpha="0.55" anchorTop="1" anchorBottom="1" anchorRight="0.6" anchorY="-560" preferredHeight="300">
        <element name="tester_log_text" skin="@oswald_32_white_left_middle" anchorRight="1" anchorBottom="1" left="16" top="8"/>
      </element>
      <element name="tester_tile" skin="@solid_black" alpha="0.65" anchorLeft="0.5" anchorRight="0.5" anchorY="250" preferredWidth="300" preferredHeight="70" pivotX="0.5">
        <element name="tester_tile_text" skin="@oswald_36_white_center_middle" anchorRight="1" anchorBottom="1"/>
      </element>
      <element name="tester_button" skin="@btn_grey1" alpha="0.75" anchorX="10" anchorY="340" preferredWidth="90" preferredHeight="90" expand="false">
        <element skin="@oswald_36_white_center_middle" anchorRight="1" anchorBottom="1" model="T"/>
      </element>
    </element>)";

} // namespace

// Units for one pixel: a screen 1024 x 768 gives 1536 / 768 = 2, and so a width of 2048 units.
double TesterOverlay::pixel() { return HEIGHT / HostDevice::screen.height; }
double TesterOverlay::width() { return HostDevice::screen.width * pixel(); }

// The camera's mask is the layer's own group, so it draws that layer alone. `gui` is an output and
// only weak: the layer holds the GUI, and the caller has to dispose the layer, which also hangs on
// the engine's root.
Ref<GNode> TesterOverlay::makeLayer(const char* name, int cameraGroup, WeakRef<GUI>& gui) {
    Ref<GNode> layer = make<GNode>(name);
    layer->setCameraGroup(cameraGroup);
    Engine::instance().root()->addChild(layer);
    auto* camera = GNode::createWithComponent<DummyMurroCameraController>("testerCamera");
    camera->getContextCamera().mask = cameraGroup;
    layer->addChild(camera->getNode());
    camera->setViewport(width(), HEIGHT, true);
    gui = GNode::createWithComponent<GUI>("testerGui");
    gui->setBounds({0, 0, width(), HEIGHT});
    layer->addChild(gui->getNode());
    return layer;
}

void TesterOverlay::setStatsVisible(bool value) {
    _stats = value;
    // Lets the next `update` write the figures at once instead of up to a second later.
    _timer = 0;
}

// Without a layer nothing is seen, so nothing can be hit. At 2 units a pixel, pixel (20, 200)
// becomes (30, 60) within the button, which is inside its 90 x 90.
bool TesterOverlay::isOnButton(double x, double y) const {
    x = x * pixel() - BUTTON_LEFT;
    y = y * pixel() - BUTTON_TOP;
    return _layer && _button && x >= 0 && y >= 0 && x < BUTTON_SIZE && y < BUTTON_SIZE;
}

// Only takes the layer away; the next `update` builds it again if something is still switched on.
void TesterOverlay::rebuild() {
    if (_layer) _layer->dispose();
    _layer = nullptr;
}

void TesterOverlay::onDispose() {
    rebuild();
    Object::onDispose();
}

void TesterOverlay::build() {
    _layer = makeLayer("testerOverlay", CAMERA, _gui);
    static const Ref<GPrototype> prototype = GXmlPrototypeParser::fromXml(VIEW);
    Ref<GUIElement> view = GPrototypeFactory::create<GUIElement>(*prototype);
    _gui->getRoot()->addChild(view);
    _statsLabel = view->getChildByName("tester_stats_text", true);
    _logLabel = view->getChildByName("tester_log_text", true);
    _tileLabel = view->getChildByName("tester_tile_text", true);
    _buttonElement = view->getChildByName("tester_button");
}

void TesterOverlay::update(double seconds) {
    if (!_stats && !_log && !_tilePosition && !_button) return rebuild();
    // The height is the same 1536 units on each screen, so a new shape shows in the width alone.
    if (_layer && _gui->getBoundsRectangle().width != width()) rebuild(); // the screen has another shape
    // Until the skins are loaded it tries again each frame.
    if (!_layer && !GUISkinManager::getSkin("btn_grey1")) return;
    if (!_layer) {
        build();
        // The new labels are empty, so they are filled in this same frame.
        _timer = 0;
    }
    // The parent is the dark strip behind the text; hiding it hides both.
    _statsLabel->getParent()->setVisible(_stats);
    _logLabel->getParent()->setVisible(_log);
    _tileLabel->getParent()->setVisible(_tilePosition);
    _buttonElement->setVisible(_button);
    _tileLabel->setModel(_tile);
    _timer -= seconds;
    if (_timer > 0) return;
    _timer = 1;
    if (_stats) _statsLabel->setModel(describe());
    if (_log) _logLabel->setModel(lastLines());
}

std::string TesterOverlay::describe() {
    MurroRoot* root = MurroRoot::instance();
    if (!root) return "";
    // From milliseconds to seconds. The rate is that of a single frame, no average: 20 ms give 50.
    // A frame time of 0 shows 0 and avoids the division.
    double frame = Engine::instance().getCurrentFrameDeltaTime() / 1000;
    time_t now = time(nullptr);
    char date[32];
    // `gmtime` makes this UTC, not the device's local time.
    strftime(date, sizeof date, "%m/%d/%Y %H:%M:%S", gmtime(&now));
    auto whole = [](double value) { return formatNumber(roundHalfUp(value)); };
    return "FPS: " + whole(frame > 0 ? 1 / frame : 0) + " MEM: " + whole(double(mallinfo2().uordblks) / MEGABYTE) +
           "/" + whole(HostDeviceInfo::instance().systemMemory) + " DRAWS: " + whole(root->getDrawCalls()) +
           " Version: " + root->getConfigVersion() + " PID: " + root->getPID() +
           " Mine: " + whole(root->getLastMine()) + " Time: " + date + " Region: " + whole(root->getLastRegion());
}

// Walks back from the end until it has seven lines, taking each line to end in a newline. For
// "a\nbb\n" `end` is 5: the search starts at 3, before the last newline, finds the one at 1 and
// yields "bb"; then `end` is 2 and "a" follows.
std::string TesterOverlay::lastLines() {
    std::string log = GDebug::getLog(), text;
    size_t end = log.size(), lines = 0;
    while (lines < LINES && end > 0) {
        // With `end` at 1 the subtraction would wrap around, as the type is unsigned.
        size_t start = end > 1 ? log.rfind('\n', end - 2) : std::string::npos;
        start = start == std::string::npos ? 0 : start + 1;
        std::string line = log.substr(start, std::min<size_t>(end - start - 1, LETTERS_A_LINE));
        end = start;
        // Lines of nothing but "=" and spaces, and a bare "INFO: ", are passed over without
        // counting towards the seven.
        if (line.find_first_not_of("= ") == std::string::npos || line == "INFO: ") continue;
        text = line + "\n" + text;
        ++lines;
    }
    return text;
}
