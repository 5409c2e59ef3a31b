#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/context/TestContext.h"
#include "engine/files/GFileOutput.h"
#include "engine/files/GFileSystem.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/input/GPointer.h"
#include "engine/node/GNode.h"
#include "engine/text/GFontManager.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/DataFileDeserializer.h"
#include "host/wrapper/GridLayoutGroup.h"
#include "host/wrapper/HostEngineWrapper.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/ScrollRect.h"
#include "host/wrapper/ScrollView.h"
#include "host/wrapper/Slider.h"
#include "host/wrapper/Text.h"
#include <gtest/gtest.h>

namespace {

std::vector<std::string> calls;

/// A behaviour as screens write them: fields that a template fills, and methods that buttons call.
class Card : public UIBehaviour, public IUpdate {
public:
    WeakRef<Text> Title;
    std::vector<WeakRef<Image>> Icons;
    WeakRef<Object> Row;
    TextAnchor side = TextAnchor::UpperLeft;
    int clicks = 0, updates = 0;
    void onBuy() { ++clicks; }
    void Update(double) override { ++updates; }

protected:
    void Awake() override {
        calls.push_back("awake " + getUiObject()->getName() + (Title ? " " + Title->getText() : ""));
    }
    void Start() override { calls.push_back("start " + getUiObject()->getName()); }
};
const Register<Card, UIBehaviour> registered("WrapperTestCard", [](auto& c) {
    c.property("Title", &Card::Title);
    c.property("Icons", &Card::Icons);
    c.property("Row", &Card::Row);
    c.property("side", &Card::side);
    c.method("onBuy", &Card::onBuy);
});

struct Wrapper : testing::Test {
    Ref<GNode> scene;
    WeakRef<GUI> gui;
    void SetUp() override {
        calls.clear();
        Engine& engine = Engine::instance();
        engine.initialize(make<TestContext>());
        engine.resize(0, 0, 1000, 800);
        HostEngineWrapper::Initialize();
        scene = make<GNode>("scene");
        engine.root()->addChild(scene);
        auto* camera = GNode::createWithComponent<DummyMurroCameraController>("camera");
        camera->enable();
        scene->addChild(camera->GCameraController::getNode());
        camera->setViewport(1000, 800, true);
        gui = GNode::createWithComponent<GUI>("gui");
        gui->getNode()->setMouseEnabled(true);
        gui->setBounds({0, 0, 1000, 800});
        scene->addChild(gui->getNode());
    }
    void TearDown() override {
        HostEngineWrapper::Dispose();
        Engine::instance().disposeAll();
        Engine::instance().initialize(nullptr);
        scene = nullptr;
        Object::sweep();
    }
    IMurroCameraController* camera() {
        return dynamic_cast<IMurroCameraController*>(Engine::instance().getCameras().front());
    }
    static void press(double x, double y) { GPointer::handle(GPointer::PRESS, x, y); }
    static void moveTo(double x, double y) { GPointer::handle(GPointer::MOVE, x, y); }
    static void release(double x, double y) { GPointer::handle(GPointer::RELEASE, x, y); }
    void frame(int count = 1) {
        for (int i = 0; i < count; ++i) Engine::instance().frame(16);
    }
    /// An object shown on the screen, its upper left corner there.
    Ref<UiObject> shown(double x, double y, double width, double height) {
        Ref<UiObject> object = make<UiObject>("root");
        RectTransform& r = *object->getRectTransform();
        r.SetGUIElementParent(gui->getRoot());
        r.setAnchorAlignment(TextAnchor::UpperLeft);
        r.setSizeDeltaX(width);
        r.setSizeDeltaY(height);
        r.setAnchoredPositionX(x + width / 2);
        r.setAnchoredPositionY(-y - height / 2);
        return object;
    }
    static Ref<UiObject> child(UiObject* parent, const std::string& name, double width = 0, double height = 0) {
        Ref<UiObject> object = make<UiObject>(name);
        object->getTransform()->SetParent(parent->getTransform());
        object->getRectTransform()->setSizeDeltaX(width);
        object->getRectTransform()->setSizeDeltaY(height);
        return object;
    }
};

TEST_F(Wrapper, rectangleHasUpwardsAxis) {
    Ref<UiObject> object = shown(0, 0, 0, 0);
    RectTransform& r = *child(object, "r")->getRectTransform();
    EXPECT_EQ(r.GetGUIElement()->getAnchorTop(), 1);
    r.setSizeDeltaX(100);
    r.setSizeDeltaY(40);
    r.setAnchoredPositionX(10);
    r.setAnchoredPositionY(20);
    EXPECT_EQ(r.getOffsetMinX(), -40);
    EXPECT_EQ(r.getOffsetMaxX(), 60);
    EXPECT_EQ(r.getOffsetMinY(), 0);
    EXPECT_EQ(r.getOffsetMaxY(), 40);
    EXPECT_EQ(r.GetGUIElement()->getAnchorY(), -20);
    r.setPivotX(0);
    EXPECT_EQ(r.getAnchoredPositionX(), -40);
    EXPECT_EQ(r.getOffsetMaxX(), 60);
    r.setPivotX(0.5);
    r.setOffsetMinX(50);
    EXPECT_EQ(r.getSizeDeltaX(), 10);
    EXPECT_EQ(r.getOffsetMaxX(), 60);

    object->getRectTransform()->setSizeDeltaX(300);
    r.setAnchorMaxX(1);
    EXPECT_EQ(r.getRectW(), 300);
    r.setOffsetMinX(20);
    r.setOffsetMaxX(-30);
    EXPECT_EQ(r.getRectW(), 250);
    r.setAnchoredPositionX(r.getAnchoredPositionX() + 5);
    EXPECT_EQ(r.getRectW(), 250);
    EXPECT_EQ(r.getOffsetMinX(), 25);
}

TEST_F(Wrapper, allAwakeBeforeTheFirstStarts) {
    Ref<UiObject> root = make<UiObject>("root");
    root->SetActive(false);
    Card* card = root->AddComponent<Card>();
    Ref<UiObject> below = child(root, "below");
    below->AddComponent<Card>();
    EXPECT_TRUE(calls.empty());
    root->SetActive(true);
    EXPECT_EQ(calls, (std::vector<std::string>{"awake root", "awake below", "start root", "start below"}));
    root->SetActive(false);
    root->SetActive(true);
    EXPECT_EQ(calls.size(), 4u);

    root->getRectTransform()->SetGUIElementParent(gui->getRoot());
    frame(2);
    EXPECT_EQ(card->updates, 2);
    card->setEnabled(false);
    frame();
    EXPECT_EQ(card->updates, 2);
    EXPECT_EQ(below->GetComponentInParent<Card>(), card);
    EXPECT_EQ(root->GetComponentInParent<Card>(), nullptr);
    EXPECT_EQ(root->GetComponentsInChildren<Card>().size(), 1u);
}

TEST_F(Wrapper, destroyedTreeGoesWithItsFrame) {
    int before = 0;
    for (int round = 0; round < 2; ++round) { // the first makes what stays: textures and names
        before = Object::liveCount();
        Ref<UiObject> root = shown(0, 0, 100, 100);
        child(root, "below")->AddComponent<Image>();
        root->AddComponent<Text>();
        frame();
        GUIElement* element = root->getRectTransform()->GetGUIElement();
        HostEngineWrapper::Destroy(root);
        HostEngineWrapper::Destroy(root);
        EXPECT_FALSE(element->isVisible());
        EXPECT_TRUE(root->isDestroyed());
        root = nullptr;
        frame(2);
    }
    EXPECT_EQ(gui->getRoot()->getChildCount(), 0);
    EXPECT_EQ(Object::liveCount(), before) << Class::liveObjects();
}

const char* const CARD =
    "o:go_1\r\ns|name|card\r\no:rt_1\r\nf|sizeDeltaX|200\r\n---\r\no:cls_1|WrapperTestCard\r\nr|Title|txt_9\r\n"
    "a|Icons|img_1##go_2\r\nar|Row|rt_1\r\nd|side|LowerRight\r\nd|sizeDeltaX|x\r\n"
    "o:go_2\r\np:go_1\r\ns|name|title\r\no:txt_9\r\ns|text|Hello\r\ni|fontSize|24\r\nd|alignment|Bottom\r\n"
    "o:img_1\r\nb|raycastTarget|True\r\nr|nothing|cls_77\r\no:zzz_1\r\no:cls_4|Button";

TEST_F(Wrapper, templateBecomesATree) {
    std::string file = GFileSystem::applicationDirectory;
    GFileSystem::applicationDirectory = testing::TempDir();
    GFileSystem::createDirectory(testing::TempDir() + "/assets/prefabs");
    Ref<GFileOutput> output = make<GFileOutput>(testing::TempDir() + "/assets/prefabs/CardPrefab.txt");
    output->writeBytes(CARD);
    output->flush();
    Ref<UiObject> root = HostEngineWrapper::InstanteniatePrefab("CardPrefab");
    EXPECT_THROW(HostEngineWrapper::InstanteniatePrefab("Missing"), std::runtime_error);
    GFileSystem::applicationDirectory = file;

    EXPECT_EQ(root->getName(), "card");
    EXPECT_EQ(root->getRectTransform()->getSizeDeltaX(), 200);
    Card* card = root->GetComponent<Card>();
    ASSERT_TRUE(card && card->Title);
    EXPECT_EQ(card->Title->getText(), "Hello");
    EXPECT_EQ(card->Title->getAlignment(), TextAlignmentOptions::Bottom);
    ASSERT_EQ(card->Icons.size(), 2u);
    EXPECT_TRUE(card->Icons[0] && card->Icons[0]->isRaycastTarget());
    EXPECT_FALSE(card->Icons[1]);
    EXPECT_EQ(card->side, TextAnchor::LowerRight);
    EXPECT_TRUE(card->Title->GetComponent<wrapper::Button>());
    EXPECT_EQ(calls.front(), "awake card Hello");

    Ref<UiObject> copy = HostEngineWrapper::InstanteniateUiObject(*root);
    EXPECT_EQ(copy->getRectTransform()->getSizeDeltaX(), 200);
    EXPECT_EQ(copy->GetComponentInChildren<Text>()->getText(), "Hello");

    for (const char* broken : {"", "o:img_1", "o:go_1\np:go_7", "s|name|x"})
        EXPECT_THROW(DataFileDeserializer::Deserialize(broken), std::runtime_error) << broken;
}

TEST_F(Wrapper, pictureShrinksIntoItsRectangle) {
    Ref<GBitmap> bitmap = make<GBitmap>(100, 50);
    Ref<GTexture> texture = GTextureManager::createTexture("wide", *bitmap);
    Ref<UiObject> object = shown(0, 0, 50, 50);
    Image* image = object->AddComponent<Image>();
    image->setSprite("wide");
    frame();
    EXPECT_EQ(image->getTextureSkin()->getScaleX(), 0.5);
    EXPECT_EQ(image->getTextureSkin()->getScaleY(), 1);
    image->setPreserveAspect(true);
    frame();
    EXPECT_EQ(image->getImageElement()->getPreferredHeight(), 25);
    image->setNativeSize(true);
    frame();
    EXPECT_EQ(object->getRectTransform()->getRectW(), 50); // at the scale that it had
    image->setRectW(64);
    image->setBorderZ(10);
    image->setRectW(128);
    EXPECT_EQ(image->getTextureSkin()->sliceRight, 118);
    image->setSprite("unknown");
    frame();
    texture->dispose();
}

TEST_F(Wrapper, textWrapsAndShrinksIntoItsRectangle) {
    std::string font = "<font><info size=\"32\"/><common lineHeight=\"32\" base=\"26\"/><chars>";
    for (const char* code : {"32", "97", "98"})
        font += std::string("<char id=\"") + code +
                "\" x=\"0\" y=\"0\" width=\"10\" height=\"10\" xoffset=\"0\" yoffset=\"0\" xadvance=\"10\"/>";
    GFontManager::createTextureFont("font_bold", GTextureManager::getTexture("g2d_white"), font + "</chars></font>");
    Ref<UiObject> object = shown(0, 0, 101, 200);
    Text* text = object->AddComponent<Text>();
    auto lines = [&] {
        frame();
        return text->getFontSkin()->getTextRenderer().getText();
    };
    text->setFontTexture("font_bold");
    text->setFontSize(32);
    text->setEnableWordWrapping(true);
    text->setText("aaaa bbbb aaaa bb\nb");
    EXPECT_EQ(lines(), "aaaa bbbb\naaaa bb\nb");
    object->getRectTransform()->setSizeDeltaX(301); // wrapped anew from the whole text
    EXPECT_EQ(lines(), "aaaa bbbb aaaa bb\nb");
    object->getRectTransform()->setSizeDeltaX(61);
    EXPECT_EQ(lines(), "aaaa\nbbbb\naaaa\nbb\nb");

    text->setEnableAutoSizing(true);
    text->setFontSizeMax(40);
    text->setFontSizeMin(20);
    text->setEnableWordWrapping(false);
    text->setText("aaaaaa"); // 60 wide at size 32
    lines();
    EXPECT_EQ(text->getFontSkin()->getFontScale(), 1);
    text->setText("aaaaaaaaaaaaaaaaaaaaaaaaaaaa"); // fits at no size: the smallest stays
    lines();
    EXPECT_EQ(text->getFontSkin()->getFontScale(), 20 / 32.0);
    GFontManager::disposeAll();
}

TEST_F(Wrapper, linesOfLayoutGroups) {
    struct Case {
        TextAnchor alignment;
        std::vector<double> y;
    };
    for (const Case& c : {Case{TextAnchor::UpperLeft, {-10, -40, -80}}, Case{TextAnchor::MiddleLeft, {-60, -90, -130}},
                          Case{TextAnchor::LowerLeft, {-110, -140, -180}}}) {
        Ref<UiObject> object = shown(0, 0, 300, 200);
        auto* group = object->AddComponent<VerticalLayoutGroup>();
        group->setSpacing(5);
        group->setChildAlignment(c.alignment);
        std::vector<Ref<UiObject>> children;
        for (double height : {20, 30, 40}) children.push_back(child(object, "child", 60, height));
        Ref<UiObject> ignored = child(object, "ignored", 60, 500);
        ignored->AddComponent<LayoutElement>()->ignoreLayout = true;
        frame();
        for (int i = 0; i < 3; ++i) EXPECT_EQ(children[i]->getRectTransform()->getAnchoredPositionY(), c.y[i]);
        EXPECT_EQ(children[0]->getRectTransform()->getAnchoredPositionX(), 30);

        children[0]->SetActive(false); // the others close the gap
        frame();
        if (c.alignment == TextAnchor::UpperLeft) {
            EXPECT_EQ(children[1]->getRectTransform()->getAnchoredPositionY(), -15);
        }
        object->AddComponent<ContentSizeFitter>()->verticalFit = ContentSizeFitter::FitType_MinSize;
        group->setPaddingTop(6);
        frame();
        EXPECT_EQ(object->getRectTransform()->getSizeDeltaY(), 81);
    }
    Ref<UiObject> row = shown(0, 0, 300, 100);
    auto* group = row->AddComponent<HorizontalLayoutGroup>();
    group->setSpacing(10);
    group->setChildAlignment(TextAnchor::UpperCenter);
    Ref<UiObject> a = child(row, "a", 50, 20), b = child(row, "b", 70, 20);
    frame();
    EXPECT_EQ(a->getRectTransform()->getAnchoredPositionX(), 110);
    EXPECT_EQ(b->getRectTransform()->getAnchoredPositionX(), 180);
}

TEST_F(Wrapper, gridFillsItsCells) {
    Ref<UiObject> object = shown(0, 0, 330, 200);
    auto* grid = object->AddComponent<GridLayoutGroup>();
    std::vector<Ref<UiObject>> children;
    for (int i = 0; i < 5; ++i) children.push_back(child(object, "cell"));
    frame(); // cells of no size end too
    grid->setCellSizeX(100), grid->setCellSizeY(50), grid->setSpacingX(10), grid->setSpacingY(10);
    auto places = [&] {
        frame();
        std::vector<std::pair<double, double>> found;
        for (auto& c : children)
            found.emplace_back(c->getRectTransform()->getAnchoredPositionX(),
                               c->getRectTransform()->getAnchoredPositionY());
        return found;
    };
    using Places = std::vector<std::pair<double, double>>;
    EXPECT_EQ(places(), (Places{{50, -25}, {160, -25}, {270, -25}, {50, -85}, {160, -85}}));
    grid->setConstraint(GridLayoutGroup::Constraint_FixedColumnCount), grid->setConstraintCount(2),
        grid->setStartAxis(GridLayoutGroup::Axis_Vertical);
    EXPECT_EQ(places(), (Places{{50, -25}, {50, -85}, {50, -145}, {160, -25}, {160, -85}}));
    grid->setStartAxis(GridLayoutGroup::Axis_Horizontal), grid->setConstraint(GridLayoutGroup::Constraint_Flexible);
    grid->setStartCorner(GridLayoutGroup::Corner_UpperRight);
    EXPECT_EQ(places()[0], (std::pair<double, double>{270, -25}));
}

TEST_F(Wrapper, buttonCallsItsControllerByName) {
    std::string report;
    HostEngineWrapper::SetErrorLog([&](const std::string& message) { report = message; });
    Ref<UiObject> object = shown(100, 100, 80, 40);
    Card* card = object->AddComponent<Card>();
    Image* image = object->AddComponent<Image>();
    image->setRaycastTarget(true);
    auto* button = object->AddComponent<wrapper::Button>();
    button->setImage(image);
    button->setController(card);
    button->setMethod("missing");
    EXPECT_EQ(report, "Method missing on WrapperTestCard does not exists (root)");
    button->setMethod("onBuy");
    frame(15);
    press(140, 120);
    EXPECT_EQ(object->getRectTransform()->GetGUIElement()->getRed(), 1.2);
    EXPECT_EQ(image->getImageElement()->getWorldTop(), 107);
    release(140, 120);
    EXPECT_EQ(card->clicks, 1);
    EXPECT_EQ(image->getImageElement()->getWorldTop(), 100);

    button->setEnabled(false); // a grey one does nothing
    press(140, 120);
    release(140, 120);
    EXPECT_EQ(card->clicks, 1);

    int others = 0; // a callback may end the image under the others
    image->AddCallback(MouseEvents::MouseDown, bind(object, [&] { object->Destroy(); }));
    image->AddCallback(MouseEvents::MouseDown, bind([&] { ++others; }));
    press(140, 120);
    EXPECT_EQ(others, 0);
    release(140, 120);
}

TEST_F(Wrapper, sliderFollowsHandleAndTrack) {
    Ref<UiObject> track = shown(100, 100, 200, 20);
    Ref<UiObject> fill = child(track, "fill"), handle = child(track, "handle", 30, 0);
    std::vector<double> heard;
    Ref<Slider> whole = make<Slider>();
    whole->setFillRect(fill->getRectTransform());
    whole->setHandleRect(handle->getRectTransform());
    whole->onValueChanged.add(bind([&](double value) { heard.push_back(value); }));
    track->AddComponent(whole);
    frame(); // no range yet: nothing to divide by
    whole->setMaxValue(10);
    whole->setWholeNumbers(true);
    frame();
    press(192, 110);
    release(192, 110);
    EXPECT_EQ(whole->getValue(), 5);
    frame();
    EXPECT_EQ(fill->getRectTransform()->getRectW(), 100);
    press(200, 110);
    moveTo(900, 500);
    EXPECT_EQ(whole->getValue(), 10);
    release(900, 500);
    moveTo(110, 110);
    whole->setEnabled(false);
    press(120, 110);
    release(120, 110);
    EXPECT_EQ(heard, (std::vector<double>{5, 10}));
}

TEST_F(Wrapper, contentIsDraggedAndSpringsBack) {
    Ref<UiObject> window = shown(0, 0, 400, 400);
    Ref<UiObject> inside = child(window, "inside", 800, 800);
    Ref<ScrollRect> scroll = make<ScrollRect>();
    scroll->content = inside->getRectTransform();
    scroll->viewport = window->getRectTransform();
    window->AddComponent(scroll);
    RectTransform& r = *inside->getRectTransform();
    r.setAnchoredPositionX(200);
    r.setAnchoredPositionY(200);
    frame();
    press(100, 100);
    moveTo(110, 110);
    EXPECT_EQ(r.getAnchoredPositionX(), 210);
    EXPECT_EQ(r.getAnchoredPositionY(), 190);
    moveTo(390, 110); // far beyond its edge: it resists
    EXPECT_LT(r.getAnchoredPositionX(), 450);
    release(390, 110);
    frame(200);
    EXPECT_NEAR(r.getAnchoredPositionX(), 400, 10);
}

TEST_F(Wrapper, aShortListStaysAtTheTop) {
    Ref<UiObject> window = shown(0, 0, 400, 400);
    Ref<UiObject> inside = child(window, "inside", 400, 100);
    Ref<ScrollRect> scroll = make<ScrollRect>();
    scroll->content = inside->getRectTransform();
    scroll->viewport = window->getRectTransform();
    window->AddComponent(scroll);
    RectTransform& r = *inside->getRectTransform();
    double top = 400 * (1 - r.getAnchorMinY()) - 100 * (1 - r.getPivotY());
    r.setAnchoredPositionY(top);
    frame();
    for (int type : {ScrollRect::MovementType_Elastic, ScrollRect::MovementType_Clamped}) {
        scroll->movementType = type;
        press(100, 100);
        moveTo(100, 180);
        release(100, 180);
        frame(200);
        EXPECT_NEAR(r.getAnchoredPositionY(), top, 2) << type;
    }
}

TEST_F(Wrapper, longListMakesOnlyWhatIsInView) {
    Ref<UiObject> window = shown(0, 0, 400, 600);
    Ref<UiObject> inside = child(window, "inside");
    inside->AddComponent<VerticalLayoutGroup>()->setSpacing(10);
    Ref<ScrollView> view = make<ScrollView>();
    view->content = inside->getRectTransform();
    view->viewport = window->getRectTransform();
    view->vertical = true;
    view->setInertia(true);
    window->AddComponent(view);
    view->SetUiCamera(camera());
    view->SetPoolMode();

    int made = 0, tapped = 0;
    std::vector<Ref<UiObject>> pool;
    std::map<int, Ref<UiObject>> items;
    Ref<Object> owner = make<UiObject>();
    view->InvalidateCallback()->add(bind(owner, [&](int index, bool hide, int anchor) {
        if (hide) {
            auto found = items.find(index);
            if (found == items.end()) return;
            view->RemoveItem(found->second->getRectTransform()->GetGUIElement());
            pool.push_back(found->second);
            items.erase(found);
            return;
        }
        Ref<UiObject>& item = items[index];
        if (!item && !pool.empty()) item = pool.back(), pool.pop_back();
        if (!item) {
            item = make<UiObject>("item");
            item->AddComponent<Image>()->AddCallback(MouseEvents::MouseUp, bind([&] { ++tapped; }));
            item->getRectTransform()->setSizeDeltaX(400);
            item->getRectTransform()->setSizeDeltaY(100);
            ++made;
        }
        view->AddItem(item->getRectTransform()->GetGUIElement());
        view->SetElementPosition(item->GetComponent<Image>(), anchor);
    }));
    view->SetItemSizes(std::vector<int>(2000, 100));
    frame();
    EXPECT_EQ(items.size(), 6u);
    EXPECT_EQ(items[1]->getRectTransform()->GetGUIElement()->getWorldTop(), 110);

    int afterStart = made;
    for (int i = 0; i < 20; ++i) {
        press(200, 500);
        for (int y = 480; y >= 100; y -= 40) {
            moveTo(200, y);
            frame();
            ASSERT_LE(items.size(), 9u);
        }
        release(200, 100);
        frame(20);
    }
    EXPECT_GT(view->getScrollController()->getCurrentIndex(), 60);
    EXPECT_EQ(tapped, 0);
    EXPECT_LE(made, afterStart + 3);
    view->SetToEnd();
    EXPECT_TRUE(items.contains(1999));
    EXPECT_EQ(items[1999]->getRectTransform()->GetGUIElement()->getWorldBottom(), 600);
    frame(300);
    EXPECT_FALSE(DragController::isActive());
    for (auto& [index, item] : items) item->Destroy();
}

} // namespace
