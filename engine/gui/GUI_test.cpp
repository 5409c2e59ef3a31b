#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/GDebug.h"
#include "engine/components/GCameraController.h"
#include "engine/context/TestContext.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUILayout.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/input/GMouseInput.h"
#include "engine/input/GPointer.h"
#include "engine/node/GNode.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include <cmath>
#include <gtest/gtest.h>
#include <random>

namespace {

class Controller : public Object {
public:
    std::string told;
    WeakRef<GUIElement> victim;
    void tap(const GMouseInput& input) {
        told += input.type + " " + static_cast<GUIElement*>(input.target.get())->getName() + ";";
    }
    void close() {
        told += "close;";
        if (victim) victim->dispose();
    }
};
const Register<Controller> controllerClass("TestGuiController", [](auto& c) {
    c.method("tap", &Controller::tap);
    c.method("close", &Controller::close);
});

struct Gui : testing::Test {
    GCameraController* camera = GNode::createWithComponent<GCameraController>();
    Ref<GNode> cameraNode = camera->getNode();
    GUI* gui = GNode::createWithComponent<GUI>();
    Ref<Controller> controller = make<Controller>();
    Gui() {
        Engine::instance().initialize(nullptr);
        Engine::instance().resize(0, 0, 1000, 500);
        camera->setViewport(1000, 500);
        Engine::instance().root()->addChild(gui->getNode());
        gui->getNode()->setMouseEnabled(true);
        gui->setBounds({0, 0, 1000, 500});
    }
    ~Gui() override {
        Engine::instance().disposeAll();
        GUISkinManager::disposeAll();
        GDebug::clear();
    }
    GUIElement* show(const std::string& xml) {
        Ref<GUIElement> made = GPrototypeFactory::create<GUIElement>(*GXmlPrototypeParser::fromXml(xml, "test.xml"));
        gui->getRoot()->addChild(made);
        made->setController(controller);
        return made;
    }
    void tap(double x, double y) {
        GPointer::handle(GPointer::PRESS, x, y);
        GPointer::handle(GPointer::RELEASE, x, y);
    }
};

TEST_F(Gui, PlacesByAnchors) {
    GUIElement* e =
        show(R"(<element anchorLeft="0.5" anchorRight="1" anchorTop="0" anchorBottom="1" left="10" right="20">
        <element name="middle" anchorAlign="MIDDLE_CENTER" pivotAlign="MIDDLE_CENTER" preferredWidth="100" preferredHeight="50" anchorX="5"/>
        <element name="list" preferredWidth="300"><horizontal gap="-5" noGapAfterLast="true"/>
            <element name="a" preferredWidth="40" preferredHeight="10"/><element visible="false" preferredWidth="40"/>
            <element name="b" preferredWidth="60" anchorY="7"/></element></element>)");
    EXPECT_EQ(e->getWorldLeft(), 510);
    EXPECT_EQ(e->getFinalWidth(), 470);
    GUIElement* middle = e->getChildByName("middle");
    EXPECT_EQ(middle->getWorldLeft(), 510 + 235 + 5 - 50);
    EXPECT_EQ(middle->getWorldTop(), 225);
    EXPECT_EQ(e->getChildByName("list->b")->getWorldLeft(), 510 + 35);
    EXPECT_EQ(e->getChildByName("list->b")->getWorldTop(), 7);
    EXPECT_EQ(e->getChildByName("list")->getMinWidth(), 95);
    middle->setAnchorLeft(0.9); // its alignment holds
    middle->setPreferredWidth(200);
    EXPECT_EQ(middle->getWorldLeft(), 510 + 235 + 5 - 100);
    Ref<GUIElement> kept = middle;
    e->removeChild(middle);
    EXPECT_TRUE(std::isnan(kept->getWorldLeft()));
}

TEST_F(Gui, WhatLiesInARowMovesWithIt) {
    GUIElement* row = show(R"(<element anchorTop="1" anchorBottom="1" anchorY="-100"><horizontal/>
        <element preferredWidth="40" preferredHeight="40"><element name="inside" anchorY="5" preferredWidth="10" preferredHeight="10"/></element></element>)");
    GUIElement* inside = row->getChildByName("inside", true);
    EXPECT_EQ(inside->getWorldTop(), 405);
    gui->setBounds({0, 0, 1000, 400});
    EXPECT_EQ(inside->getWorldTop(), 305);
}

TEST_F(Gui, ARowThatFitsIsNeverWiderThanItsParent) {
    const std::string tile =
        R"(<element preferredWidth="40" preferredHeight="40"><element name="inside" anchorX="10" preferredWidth="20" preferredHeight="20"/></element>)";
    GUIElement* box =
        show(R"(<element preferredWidth="100" preferredHeight="40"><element name="row" anchorLeft="0.5" pivotX="0.5">
        <horizontal gap="10" noGapAfterLast="true" fits="true"/>)" +
             tile + tile + "</element></element>");
    GUIElement* row = box->getChildByName("row");
    row->setPreferredHeight(40);
    auto inside = [&](int tile) { return row->getChildAt(tile)->getChildByName("inside"); };
    EXPECT_EQ(inside(1)->getWorldLeft(), 5 + 40 + 10 + 10);
    box->setPreferredWidth(84); // the gap gives way
    EXPECT_EQ(inside(1)->getWorldLeft(), 40 + 4 + 10);
    EXPECT_EQ(inside(1)->getFinalWidth(), 20);
    box->setPreferredWidth(40); // half as large, in the middle of the row
    EXPECT_EQ(inside(1)->getWorldLeft(), 20 + 5);
    EXPECT_EQ(inside(1)->getWorldTop(), 10);
    EXPECT_EQ(inside(1)->getFinalWidth(), 10);
    EXPECT_EQ(row->getFinalWidth(), 40);
}

TEST_F(Gui, WhatIsScaledKeepsItsShape) {
    GUIElement* box = show(
        R"(<element preferredWidth="200" preferredHeight="50"><element name="board" preferredWidth="200" preferredHeight="100">
        <scaled/><element name="last" anchorX="160" anchorY="60" preferredWidth="40" preferredHeight="40"/></element></element>)");
    GUIElement* last = box->getChildByName("last", true);
    EXPECT_EQ(last->getWorldLeft(), 50 + 80); // half as large, in the middle
    EXPECT_EQ(last->getWorldBottom(), 50);
    EXPECT_EQ(last->getFinalWidth(), 20);
    box->setPreferredHeight(100);
    EXPECT_EQ(last->getWorldLeft(), 160);
}

TEST_F(Gui, StatesAddUp) {
    GUIElement* e = show(R"(<element preferredWidth="1" preferredWidth.big="5" visible.gone="false" preferredHeight="2">
        <element name="child" anchorX.big="9" anchorX="3"/></element>)");
    GUIElement* child = e->getChildByName("child");
    e->setPreferredHeight(7);
    e->setState("big");
    e->setState("gone");
    e->setState("unknown");
    EXPECT_EQ(e->getPreferredWidth(), 5);
    EXPECT_FALSE(e->isVisible());
    EXPECT_EQ(child->getAnchorX(), 9);
    EXPECT_EQ(e->getState(), "gone");
    EXPECT_EQ(child->getState(), "big");
    e->setState("default");
    EXPECT_EQ(e->getPreferredWidth(), 1);
    EXPECT_TRUE(e->isVisible());
    EXPECT_EQ(child->getAnchorX(), 3);
    EXPECT_EQ(e->getPreferredHeight(), 7);
}

TEST_F(Gui, EventsRiseAndAClickMayEndItsElement) {
    GUIElement* e = show(R"(<element name="panel" preferredWidth="200" preferredHeight="200" mouseClick="tap">
        <element name="off" mouseEnabled="false" preferredWidth="100" preferredHeight="100">
            <element name="button" preferredWidth="50" preferredHeight="50" mouseDown="tap" mouseClick="close"/></element>
        <element name="holder" preferredWidth="200" preferredHeight="200"/></element>)");
    tap(20, 20);
    EXPECT_EQ(controller->told, "mouseDown button;close;click panel;");
    controller->told.clear();
    controller->victim = e;
    tap(20, 20);
    EXPECT_EQ(controller->told, "mouseDown button;close;");
    Object::sweep();
    tap(20, 20);
    EXPECT_EQ(controller->told, "mouseDown button;close;");
}

TEST_F(Gui, ATapIsPressedAndLiftedOnTheSameThingWithoutADrag) {
    show(R"(<element name="panel" preferredWidth="300" preferredHeight="100" mouseUp="tap">
        <element name="a" preferredWidth="100" preferredHeight="100" mouseUp="tap"/>
        <element name="b" anchorX="100" preferredWidth="100" preferredHeight="100" mouseClick="tap"/></element>)");
    struct {
        double from, to;
        bool isDrag;
        const char* told;
    } cases[] = {{50, 50, false, "mouseUp a;mouseUp panel;"},
                 {50, 90, false, "mouseUp a;mouseUp panel;"},
                 {50, 90, true, ""},
                 {50, 150, false, ""},
                 {50, 250, false, ""}, // from a button onto the panel that holds it
                 {250, 50, false, ""},
                 {400, 50, false, ""},
                 {210, 250, false, "mouseUp panel;"},
                 {210, 290, false, ""}}; // a swipe, though nothing follows it
    for (const auto& c : cases) {
        controller->told.clear();
        GPointer::handle(GPointer::PRESS, c.from, 50);
        GPointer::handle(GPointer::MOVE, c.to, 51);
        if (c.isDrag) GPointer::startDrag();
        GPointer::handle(GPointer::RELEASE, c.to, 50);
        EXPECT_EQ(controller->told, c.told) << c.from << " to " << c.to;
    }
}

/// A button below a list's "mouseDown", on a screen that is drawn.
struct Looks : Gui {
    GUIElement* list = nullptr;
    GUIElement* button = nullptr;
    Looks() {
        Engine::instance().initialize(make<TestContext>());
        list = show(R"(<element name="list" preferredWidth="900" preferredHeight="500" mouseDown="tap">
            <element name="b" preferredWidth="200" preferredHeight="100" mouseClick="tap"/>
            <element name="cover" visible="false" preferredWidth="200" preferredHeight="100" mouseClick="tap"/></element>)");
        button = list->getChildByName("b");
    }
    ~Looks() override { Engine::instance().initialize(nullptr); }
    void look(double seconds, double frame = 16, double speed = 0) {
        for (double ms = 0; ms < seconds * 1000; ms += frame) {
            button->setAnchorX(button->getAnchorX() + speed * frame / 1000);
            Engine::instance().frame(frame);
        }
    }
    bool isTapped() {
        controller->told.clear();
        tap(button->getWorldLeft() + 100, button->getWorldTop() + 50);
        EXPECT_EQ(controller->told.substr(0, 15), "mouseDown list;"); // it can always be pulled
        return controller->told == "mouseDown list;click b;";
    }
};

TEST_F(Looks, ATouchMeansWhatHasLainThere) {
    struct {
        const char* name;
        std::function<void()> happens;
        bool isMeantAtOnce;
    } cases[] = {{"nothing", [] {}, true},
                 {"it sinks under the finger", [&] { button->setAnchorY(button->getAnchorY() + 7); }, true},
                 {"it lies a row higher", [&] { button->setAnchorY(button->getAnchorY() + 100); }, false},
                 {"all of the list does", [&] { list->setAnchorY(list->getAnchorY() + 100); }, false},
                 {"it means something else", [&] { list->renew(); }, false},
                 {"it was away", [&] { list->setVisible(false), look(0.1), list->setVisible(true); }, false},
                 {"the list drifts", [&] { look(1, 16, 200); }, true},
                 {"the list glides", [&] { look(0.3, 16, 2000); }, false}};
    EXPECT_FALSE(isTapped()); // nobody has seen it at all
    for (const auto& c : cases) {
        list->setAnchorY(0), button->setAnchorX(0), button->setAnchorY(0);
        look(0.3);
        c.happens();
        EXPECT_EQ(isTapped(), c.isMeantAtOnce) << c.name;
        look(0.05);
        EXPECT_EQ(isTapped(), c.isMeantAtOnce) << c.name;
        look(0.2);
        EXPECT_TRUE(isTapped()) << c.name;
    }
}

TEST_F(Looks, PicturesCountNotHiccups) {
    for (auto [frame, pictures] : {std::pair(50.0, 5), {300.0, 5}, {16.0, 14}}) {
        list->setVisible(false), look(0.1), list->setVisible(true);
        for (int i = 1; i <= pictures; ++i) {
            Engine::instance().frame(frame);
            EXPECT_EQ(GPointer::isMeantAt(100, 50), i == pictures) << frame << " " << i;
        }
    }
}

TEST_F(Looks, APressMeansWhatWasThereAllTheTime) {
    for (double early : {0.1, 0.3}) {
        button->renew();
        look(early);
        controller->told.clear();
        GPointer::handle(GPointer::PRESS, 100, 50);
        look(0.3);
        if (early > 0.2) button->renew(); // another price, while the finger rests
        GPointer::handle(GPointer::RELEASE, 100, 50);
        EXPECT_EQ(controller->told, "mouseDown list;") << early;
    }
}

/// "Collect" lies on a button that offers a film, and goes when it is tapped.
TEST_F(Looks, ASecondTapMeansTheSameAgain) {
    struct {
        std::vector<double> pauses;
        double x;
        bool startsFilm;
    } cases[] = {{{0.1}, 100, false},
                 {{0.4}, 100, false},
                 {{0.4, 0.25}, 100, true}, // what was refused doesn't prolong it
                 {{0.7}, 100, true},
                 {{0.1}, 180, true}};
    GUIElement* collect = list->getChildByName("cover");
    collect->onMouseClick().add(bind([&] { collect->setVisible(false); }));
    for (const auto& c : cases) {
        collect->setVisible(true), look(1);
        tap(100, 50);
        for (double pause : c.pauses) look(pause), controller->told.clear(), tap(c.x, 50);
        EXPECT_EQ(controller->told == "mouseDown list;click b;", c.startsFilm) << c.pauses.front() << " " << c.x;
    }
    for (int card = 0; card < 3; ++card) {
        collect->setVisible(true), look(0.25), controller->told.clear();
        tap(100, 50);
        EXPECT_EQ(controller->told, "mouseDown list;click cover;") << card;
    }
}

TEST_F(Looks, WhatLiesBesideTheLastTapIsMeantAtOnce) {
    GUIElement* neighbour = list->getChildByName("cover");
    neighbour->setAnchorX(200), neighbour->setVisible(true), look(1);
    tap(190, 50), controller->told.clear();
    tap(210, 50);
    EXPECT_EQ(controller->told, "mouseDown list;click cover;");
}

TEST_F(Gui, AButtonThatSinksAwayIsLeft) {
    GUIElement* e =
        show(R"(<element name="b" preferredWidth="50" preferredHeight="50" mouseOver="tap" mouseOut="tap"/>)");
    GPointer::handle(GPointer::PRESS, 10, 2);
    e->setAnchorY(7);
    Engine::instance().frame(16);
    EXPECT_EQ(controller->told, "mouseOver b;mouseOut b;");
}

TEST_F(Gui, ElementsGetClonesOfRegisteredSkins) {
    Ref<GBitmap> picture = make<GBitmap>(10, 20);
    GTextureManager::createTexture("picture", *picture);
    Ref<Object> made = GPrototypeFactory::createInstance(
        *GXmlPrototypeParser::fromXml(R"(<textureSkin id="shop" texture="@picture" scaleX="2"/>)"));
    GUIElement* e = show(R"(<element skin="@shop"/>)");
    GUISkin* skin = GUISkinManager::getSkin("shop");
    ASSERT_TRUE(skin);
    EXPECT_NE(e->getSkin(), skin);
    EXPECT_EQ(e->getSkin()->getOrigin(), skin);
    EXPECT_EQ(e->getFinalWidth(), 20);
    EXPECT_EQ(e->getFinalHeight(), 20);
    static_cast<GUITextureSkin*>(skin)->setTextureId("g2d_white");
    EXPECT_EQ(static_cast<GUITextureSkin*>(e->getSkin())->getTextureId(), "g2d_white");
    Ref<GUISkin> clone = e->getSkin();
    e->setSkin(nullptr);
    EXPECT_TRUE(clone->isDisposed());
    EXPECT_FALSE(skin->isDisposed());
    show(R"(<element skin="@nowhere" wings="2"/>)");
    EXPECT_NE(GDebug::getLog().find("test.xml:1: there is no skin nowhere"), std::string::npos);
    EXPECT_NE(GDebug::getLog().find("has no attribute wings"), std::string::npos);
    GTextureManager::disposeTexture("picture");
}

TEST_F(Gui, EveryChangeReachesTheLayout) {
    std::minstd_rand dice(11);
    auto roll = [&](int sides) { return int(dice() >> 8) % sides; };
    std::vector<Ref<GUIElement>> all = {gui->getRoot()};
    for (int i = 0; i < 40; ++i) {
        Ref<GUIElement> e = make<GUIElement>();
        if (int kind = roll(4); kind < 2) {
            Ref<GUILayout> layout =
                kind ? Ref<GUILayout>(make<GUIVerticalLayout>()) : Ref<GUILayout>(make<GUIHorizontalLayout>());
            layout->setUseChildrenHeight(roll(2));
            e->setLayout(layout);
        }
        all[size_t(roll(int(all.size())))]->addChild(e);
        all.push_back(e);
    }
    auto places = [&] {
        std::string text;
        for (const Ref<GUIElement>& e : all) {
            bool seen = e->getGui();
            for (GUIElement* above = e; above; above = above->getParent()) seen = seen && above->isVisible();
            if (seen)
                text += std::to_string(e->getWorldLeft()) + " " + std::to_string(e->getWorldTop()) + " " +
                        std::to_string(e->getFinalWidth()) + " " + std::to_string(e->getFinalHeight()) + "\n";
        }
        return text;
    };
    for (int step = 0; step < 3000; ++step) {
        GUIElement* e = all[size_t(1 + roll(40))];
        switch (roll(10)) {
        case 0: e->setPreferredWidth(roll(200)); break;
        case 1: e->setPreferredHeight(roll(200)); break;
        case 2: e->setVisible(roll(3)); break;
        case 3: e->setAnchorRight(roll(3) / 2.0); break;
        case 4: e->setAnchorTop(roll(3) / 2.0); break;
        case 5: e->setLeft(roll(50)); break;
        case 6: all[size_t(roll(41))]->addChild(e); break;
        case 7:
            if (e->getParent()) e->getParent()->removeChild(e);
            break;
        case 8:
            if (e->getLayout()) e->getLayout()->setGap(roll(20) - 5);
            break;
        case 9: e->getMinWidth(); break;
        }
        if (roll(3)) continue;
        std::string quick = places();
        for (const Ref<GUIElement>& each : all) each->setDirty();
        ASSERT_EQ(quick, places()) << "after step " << step;
    }
}

TEST_F(Gui, AnEventMayEndAnything) {
    const char* xml = R"(<element name="panel" preferredWidth="200" preferredHeight="200" mouseClick="tap">
        <element name="button" preferredWidth="50" preferredHeight="50" mouseDown="tap" mouseOut="tap"/></element>)";
    GUIElement* e = show(xml);
    e->getChildByName("button")->onMouseClick().add(bind([&] {
        e->getChildByName("button")->onMouseClick().removeAll();
        tap(20, 20); // an event within an event
        controller->told += "again;";
        e->getParent()->removeChild(e); // nobody holds it any more
    }));
    tap(20, 20);
    EXPECT_EQ(controller->told, "mouseDown button;mouseDown button;click panel;mouseOut button;again;click panel;");
    Engine::instance().frame(16);
    e = show(xml);
    e->getChildByName("button")->onMouseClick().add(bind([&] { gui->getNode()->dispose(); }));
    tap(20, 20);
    Engine::instance().frame(16);
    gui = GNode::createWithComponent<GUI>();
    Engine::instance().root()->addChild(gui->getNode());
    gui->getNode()->setMouseEnabled(true);
    gui->setBounds({0, 0, 1000, 500});
    show(xml)->onMouseDown().add(bind([&] { Engine::instance().disposeAll(); })); // the game starts anew
    tap(20, 20);
    Engine::instance().frame(16);
    controller->told.clear();
    tap(20, 20);
    EXPECT_EQ(controller->told, "");
}

TEST_F(Gui, ANamedHandlerComesBackAfterItsListWasEmptied) {
    GUIElement* e = show(R"(<element name="b" preferredWidth="50" preferredHeight="50" mouseClick="tap"/>)");
    int others = 0;
    e->onMouseClick().removeAll();
    e->onMouseClick().add(bind([&] { ++others; }));
    e->setMouseClick("tap");
    e->setMouseClick("tap");
    tap(5, 5);
    EXPECT_EQ(controller->told, "click b;");
    EXPECT_EQ(others, 1);
}

TEST(Prototypes, AClassIsNamedShortOrInFull) {
    const Class* node = GPrototypeFactory::getPrototypeClass("GNode");
    EXPECT_TRUE(node);
    for (const char* name : {"node", "com_engine_node_GNode"})
        EXPECT_EQ(GPrototypeFactory::getPrototypeClass(name), node) << name;
    for (const char* name : {"g2d_GNode", "my_GNode", "com_engine_node_"})
        EXPECT_FALSE(GPrototypeFactory::getPrototypeClass(name)) << name;
}

TEST(Prototypes, BrokenXmlNamesItsLine) {
    try {
        GXmlPrototypeParser::fromXml("<element>\n<element>\n</element", "popup.xml");
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_TRUE(std::string(error.what()).starts_with("popup.xml:3:")) << error.what();
    }
    std::string endless; // the reader would fall through the stack's floor
    for (int i = 0; i < 100000; ++i) endless += "<a>";
    for (int i = 0; i < 100000; ++i) endless += "</a>";
    EXPECT_THROW(GXmlPrototypeParser::fromXml(endless), std::runtime_error);
}

TEST(Prototypes, WhatAnotherFileBroughtInNamesItsLineThere) {
    Ref<GPrototype> popup = GXmlPrototypeParser::fromXml(
        "<element>\n<?from stage_part.xml:12?><element/><element/></element>", "popup.xml");
    EXPECT_EQ(popup->children[0]->place(), "popup.xml:2 > stage_part.xml:12");
    EXPECT_EQ(popup->children[1]->place(), "popup.xml:2");
}

TEST(GuiTree, NothingIsLeft) {
    Object::sweep();
    int before = Object::liveCount();
    {
        Ref<GUIElement> root = make<GUIElement>();
        for (int i = 0; i < 2000; ++i) {
            Ref<GUIElement> e = make<GUIElement>();
            e->setName("item" + std::to_string(i));
            e->userData = e;
            (i % 7 ? root->getChildAt(root->getChildCount() - 1) : root.get())->addChild(e);
        }
        for (int i = 0; i < 10000; ++i) ASSERT_TRUE(root->getChildByName("item1999", true));
        root->getChildByName("item1999", true)->dispose();
        EXPECT_FALSE(root->getChildByName("item1999", true));
        root->dispose();
    }
    Object::sweep();
    EXPECT_EQ(Object::liveCount(), before);
}

} // namespace
