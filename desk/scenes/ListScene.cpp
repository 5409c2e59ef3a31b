/*
 * Puts a panel built from a text template on the screen and scrolls two thousand rows in it, with
 * row objects for the part in view. The constructor makes a camera and a GUI, deserializes the
 * screen and hangs it under the GUI's root. The behaviour named in the template then ties itself
 * to the scroll view in Start. From there the scroll view tells onItem which indexes appear and
 * which go, and rows wander between a map of shown ones and a pool of spare ones.
 */
#include "desk/scenes/ListScene.h"
#include "base/Register.h"
#include "desk/driver/Showroom.h"
#include "engine/Engine.h"
#include "engine/gui/GUI.h"
#include "gui/cameras/IMurroCameraController.h"
#include "host/wrapper/DataFileDeserializer.h"
#include "host/wrapper/HostEngineWrapper.h"
#include "host/wrapper/RectTransform.h"

static const Register<ListScene> scene("ListScene");
// These names are the ones the template uses: "r|List|sw_list" fills the field List, and
// "s|method|onCheer" names the button's method. Rename a member here and the template has to
// follow.
static const Register<ListSceneBehaviour, UIBehaviour> behaviour("ListSceneBehaviour", [](auto& c) {
    c.property("List", &ListSceneBehaviour::List);
    c.property("Message", &ListSceneBehaviour::Message);
    c.property("Jump", &ListSceneBehaviour::Jump);
    c.method("onCheer", &ListSceneBehaviour::onCheer);
});

namespace {

// One bit serves both as the camera's mask and as the GUI's camera group, which is what brings the
// two together. PLAYERS goes with the slider's maxValue in the template, 1999, the last index.
constexpr int CAMERA = 1 << 18, PLAYERS = 2000;
// The GUI is this high whatever the stage measures; the width follows from the stage's shape.
constexpr double HEIGHT = 1536;

// An "r" line refers to another object by its id, and may do so before that object appears:
// cls_screen names sw_list, which comes much later.
const char* const SCREEN = R"(o:go_screen
s|name|listScreen
o:rt_screen
f|anchorMaxX|1
f|anchorMaxY|1
o:cls_screen|ListSceneBehaviour
r|List|sw_list
r|Message|txt_message
r|Jump|sld_jump
---
o:go_panel
p:go_screen
o:rt_panel
f|anchorMinX|0.5
f|anchorMinY|0.5
f|sizeDeltaX|1240
f|sizeDeltaY|1420
o:img_panel
s|sprite|panel_wood
i|rectW|160
i|rectH|172
i|borderX|62
i|borderW|62
i|borderZ|62
i|borderY|74
---
o:go_title
p:go_panel
s|name|title
o:rt_title
f|anchorMinX|0.5
f|anchorMinY|1
f|sizeDeltaX|900
f|sizeDeltaY|90
f|anchoredPositionY|-100
o:txt_title
s|fontTexture|oswald_bold
i|fontSize|38
s|text|Two thousand diggers
d|alignment|Center
f|r|0.42
f|g|0.26
f|b|0.15
---
o:go_message
p:go_panel
s|name|message
o:rt_message
f|anchorMinX|0.5
f|anchorMinY|1
f|sizeDeltaX|1000
f|sizeDeltaY|96
f|anchoredPositionY|-190
o:txt_message
s|fontTexture|oswald_bold
b|enableAutoSizing|true
i|fontSizeMax|26
i|fontSizeMin|12
b|enableWordWrapping|true
b|Color|true
s|text|Whoever digs deepest <color 0xC93A2E>this week</color> wins the golden pickaxe and a place in the museum of the old town.
d|alignment|Center
f|r|0.42
f|g|0.26
f|b|0.15
---
o:go_list
p:go_panel
s|name|list
o:rt_list
f|anchorMaxX|1
f|anchorMaxY|1
f|offsetMinX|90
f|offsetMaxX|-130
f|offsetMinY|210
f|offsetMaxY|-260
o:sw_list
r|viewport|rt_viewport
r|content|rt_content
b|vertical|true
b|inertia|true
r|VerticalScrollbar|cls_bar
o:go_viewport
p:go_list
o:rt_viewport
f|anchorMaxX|1
f|anchorMaxY|1
o:go_content
p:go_viewport
o:rt_content
o:vlg_content
f|spacing|14
f|paddingTop|6
d|childAlignment|UpperCenter
---
o:go_bar
p:go_panel
s|name|bar
o:rt_bar
f|anchorMinX|1
f|anchorMaxY|1
f|sizeDeltaX|24
f|anchoredPositionX|-98
f|offsetMinY|210
f|offsetMaxY|-260
o:img_bar
s|sprite|bar_bg
i|rectW|64
i|rectH|46
i|borderX|11
i|borderW|20
i|borderZ|11
i|borderY|20
o:cls_bar|ScrollBar
r|Handle|rt_handle
o:go_handle
p:go_bar
o:rt_handle
f|anchorMaxX|1
f|anchorMaxY|1
o:img_handle
s|sprite|bar_gold
i|rectW|48
i|rectH|34
i|borderX|11
i|borderW|16
i|borderZ|11
i|borderY|16
---
o:go_jump
p:go_panel
s|name|jump
o:rt_jump
f|anchorMinX|0.5
f|sizeDeltaX|620
f|sizeDeltaY|46
f|anchoredPositionX|-170
f|anchoredPositionY|140
o:img_jump
s|sprite|bar_bg
i|rectW|64
i|rectH|46
i|borderX|28
i|borderW|20
i|borderZ|28
i|borderY|20
o:go_fill
p:go_jump
o:rt_fill
o:img_fill
s|sprite|bar_green
i|rectW|48
i|rectH|34
i|borderX|20
i|borderW|16
i|borderZ|20
i|borderY|16
o:go_knob
p:go_jump
s|name|knob
o:rt_knob
f|sizeDeltaX|60
o:img_knob
s|sprite|slider_knob
b|preserveAspect|true
o:go_jump
o:go_slider
p:go_jump
o:sld_jump
r|fillRect|rt_fill
r|handleRect|rt_knob
f|maxValue|1999
b|wholeNumbers|true
---
o:go_cheer
p:go_panel
s|name|btn_cheer
o:rt_cheer
f|anchorMinX|1
f|sizeDeltaX|300
f|sizeDeltaY|120
f|anchoredPositionX|-270
f|anchoredPositionY|145
o:img_cheer
s|sprite|btn_green1
i|rectW|120
i|rectH|120
i|borderX|45
i|borderW|40
i|borderZ|45
i|borderY|50
b|raycastTarget|true
o:btn_cheer
r|image|img_cheer
r|controller|cls_screen
s|method|onCheer
o:txt_cheer
s|fontTexture|oswald_bold
i|fontSize|28
s|text|CHEER
d|alignment|Center
)";

// The height of 130 is repeated in Start, where the list learns its row sizes, so change both
// together. The list is 1240 - 90 - 130 = 1020 wide, which leaves room for rows of 980.
const char* const ITEM = R"(o:go_item
s|name|item
o:rt_item
f|sizeDeltaX|980
f|sizeDeltaY|130
o:img_item
s|sprite|panel_card
i|rectW|90
i|rectH|90
i|borderX|36
i|borderW|36
i|borderZ|36
i|borderY|36
---
o:go_icon
p:go_item
o:rt_icon
f|anchorMinY|0.5
f|sizeDeltaX|96
f|sizeDeltaY|96
f|anchoredPositionX|90
o:img_icon
s|sprite|ico_mine
b|preserveAspect|true
---
o:go_name
p:go_item
o:rt_name
f|anchorMaxX|1
f|anchorMaxY|1
f|offsetMinX|170
f|offsetMaxX|-40
o:txt_name
s|fontTexture|oswald_bold
i|fontSize|27
d|alignment|Left
f|r|0.42
f|g|0.26
f|b|0.15
)";

} // namespace

ListScene::ListScene() : _node(make<GNode>("listScene")) {
    Showroom::loadArt();
    HostEngineWrapper::Initialize();
    Engine::instance().root()->addChild(_node);
    const GRectangle& stage = Engine::instance().getStageViewRect();
    // A stage of 1920 by 1080 gives 1536 * 1920 / 1080, about 2731 units.
    double width = HEIGHT * stage.width / stage.height;
    auto* camera = GNode::createWithComponent<DummyMurroCameraController>("listCamera");
    camera->getContextCamera().mask = CAMERA;
    camera->enable();
    _node->addChild(camera->getNode());
    camera->setViewport(width, HEIGHT, true);
    auto* gui = GNode::createWithComponent<GUI>("listGui");
    gui->getNode()->setCameraGroup(CAMERA);
    gui->getNode()->setMouseEnabled(true);
    gui->setBounds({0, 0, width, HEIGHT});
    _node->addChild(gui->getNode());

    _screen = DataFileDeserializer::Deserialize(SCREEN, "ListScene");
    _screen->getRectTransform()->SetGUIElementParent(gui->getRoot());
    // Deserializing has already filled the behaviour's fields, so the list can be reached here.
    _screen->GetComponent<ListSceneBehaviour>()->List->SetUiCamera(camera);
}

void ListScene::onDispose() {
    // The screen hangs under the GUI inside _node, so it goes while its parent still exists.
    _screen->Destroy();
    _node->dispose();
    Object::onDispose();
}

void ListSceneBehaviour::Start() {
    List->InvalidateViewPort(); // the template had no size before it was shown
    List->SetPoolMode();
    List->InvalidateCallback()->add(bind(this, &ListSceneBehaviour::onItem));
    // One height for each row, given before any row is made. The callback is added first, so that
    // calls caused by the sizes reach onItem too.
    List->SetItemSizes(std::vector<int>(PLAYERS, 130));
    // The slider hands over a double; the template asks for whole numbers up to 1999, so the cast
    // loses nothing.
    Jump->onValueChanged.add(bind(this, [this](double index) { List->SetToIndex(int(index)); }));
}

// Called for one index at a time: with hide set its row goes back to the pool, otherwise the row
// is fetched or made if need be and then placed at anchor.
void ListSceneBehaviour::onItem(int index, bool hide, int anchor) {
    auto found = _items.find(index);
    if (hide) {
        if (found == _items.end()) return;
        List->RemoveItem(found->second->getRectTransform()->GetGUIElement());
        // The pool takes its reference before the map gives up its own, so the row outlives the
        // move.
        _pool.push_back(found->second);
        _items.erase(found);
        return;
    }
    // A new index gets an empty entry here, which the next lines fill. The reference stays good
    // meanwhile, as nothing else touches the map.
    Ref<UiObject>& item = _items[index];
    if (!item) {
        // A row is deserialized when no spare one is left, so their number grows to the most that
        // were shown at once and then stays.
        if (_pool.empty()) _pool.push_back(DataFileDeserializer::Deserialize(ITEM, "ListScene item"));
        item = _pool.back();
        _pool.pop_back();
        // A row from the pool still bears its former text, so it is written anew. Index 0 gives
        // 7919 * 3 % 9973 = 3811, hence "1.  Digger 3811".
        item->GetComponentInChildren<Text>()->setText(std::to_string(index + 1) + ".  Digger " +
                                                      std::to_string(7919 * (index + 3) % 9973));
        List->AddItem(item->getRectTransform()->GetGUIElement());
    }
    // Also done for a row that was already shown, since its anchor may have changed.
    List->SetElementPosition(item->getRectTransform(), anchor);
}

void ListSceneBehaviour::onCheer() { Message->setText("Cheers: " + std::to_string(++_cheers)); }

void ListSceneBehaviour::OnDestroy() {
    // A row is either in the map or in the pool, never in both, so the two loops destroy each one
    // once.
    for (auto& [index, item] : _items) item->Destroy();
    for (const Ref<UiObject>& item : _pool) item->Destroy();
    UIBehaviour::OnDestroy();
}
