#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/context/TestContext.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/input/GPointer.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include "game/screens/utils/ButtonBase.h"
#include <gtest/gtest.h>

namespace {

struct Buttons : testing::Test {
    GCameraController* camera = GNode::createWithComponent<GCameraController>();
    Ref<GNode> cameraNode = camera->getNode();
    GUI* gui = GNode::createWithComponent<GUI>();
    Ref<GUIElement> element =
        make<GUIElement>(make<GUITextureSkin>("", GTextureManager::getTexture("g2d_white")).get());
    int clicks = 0;
    Ref<Button> button;

    Buttons() {
        Engine::instance().initialize(make<TestContext>());
        Engine::instance().resize(0, 0, 1000, 500);
        camera->setViewport(1000, 500);
        Engine::instance().root()->addChild(gui->getNode());
        gui->getNode()->setMouseEnabled(true);
        gui->setBounds({0, 0, 1000, 500});
        element->setAnchorX(100);
        element->setAnchorY(100);
        element->setPreferredWidth(200);
        element->setPreferredHeight(100);
        gui->getRoot()->addChild(element);
        button = Button::create(element, bind([this] { ++clicks; }), nullptr);
        for (int i = 0; i < 15; ++i) Engine::instance().frame(16); // he has seen it
    }
    ~Buttons() override {
        GPointer::reset();
        button->dispose();
        Engine::instance().disposeAll();
    }
};

TEST_F(Buttons, ClickOnReleaseAndCancelOnLeaving) {
    GPointer::handle(GPointer::PRESS, 150, 150);
    EXPECT_EQ(element->getAnchorY(), 107);
    EXPECT_EQ(clicks, 0);
    GPointer::handle(GPointer::RELEASE, 150, 150);
    EXPECT_EQ(element->getAnchorY(), 100);
    EXPECT_EQ(clicks, 1);

    GPointer::handle(GPointer::PRESS, 150, 150);
    GPointer::handle(GPointer::MOVE, 600, 150);
    EXPECT_EQ(element->getAnchorY(), 100);
    GPointer::handle(GPointer::RELEASE, 150, 150);
    EXPECT_EQ(clicks, 1);

    button->setEnabled(false);
    GPointer::handle(GPointer::PRESS, 150, 150);
    GPointer::handle(GPointer::RELEASE, 150, 150);
    EXPECT_EQ(clicks, 1);
}

/// A press at the very edge: the button sinks away under the resting finger, and the click counts all the same.
TEST_F(Buttons, AButtonThatSinksAwayIsStillClicked) {
    GPointer::handle(GPointer::PRESS, 150, 102);
    GPointer::frame();
    GPointer::frame();
    GPointer::handle(GPointer::RELEASE, 150, 102);
    EXPECT_EQ(clicks, 1);

    for (double end : {103, 90}) { // a thumb that rolls up: it stays on the button, or leaves it
        GPointer::handle(GPointer::PRESS, 150, 115);
        GPointer::handle(GPointer::MOVE, 150, 104);
        GPointer::frame();
        GPointer::handle(GPointer::RELEASE, 150, end);
        EXPECT_EQ(clicks, 2);
    }
    EXPECT_EQ(element->getAnchorY(), 100);
    EXPECT_FALSE(Engine::instance().getContext()->onMouseInput.hasListeners());
}

TEST_F(Buttons, ASecondTapAtTheVeryEdgeIsHurriedToo) {
    std::vector<bool> hurried;
    button->dispose();
    button = Button::create(element, bind([&] { hurried.push_back(GPointer::isHurried()); }), nullptr);
    for (double y : {102, 102, 120, 102}) {
        GPointer::handle(GPointer::PRESS, 150, y);
        Engine::instance().frame(16);
        GPointer::handle(GPointer::RELEASE, 150, y);
        element->renew(); // it offers something else now
        for (int i = 0; i < 25; ++i) Engine::instance().frame(16);
    }
    EXPECT_EQ(hurried, (std::vector{false, true, true, true}));
    EXPECT_FALSE(GPointer::isHurried());
}

/// A popup has come meanwhile, or a call: what was pressed isn't meant any more, wherever the finger is lifted.
TEST_F(Buttons, AForgottenPressIsNoClick) {
    for (double y : {150, 102}) {
        GPointer::handle(GPointer::PRESS, 150, y);
        GPointer::frame();
        GPointer::forgetPress();
        EXPECT_EQ(element->getAnchorY(), 100);
        GPointer::handle(GPointer::RELEASE, 150, y);
        GPointer::handle(GPointer::PRESS, 150, y);
        GPointer::handle(GPointer::CANCEL, 150, y);
    }
    EXPECT_EQ(clicks, 0);
    GPointer::handle(GPointer::PRESS, 150, 150);
    GPointer::handle(GPointer::RELEASE, 150, 150);
    EXPECT_EQ(clicks, 1);
}

TEST_F(Buttons, DisposingInsideTheClick) {
    Ref<Button2> closing;
    closing = Button2::create(7, element, bind([&](Button2* clicked) {
                                  clicks += clicked->data.toInt();
                                  clicked->dispose();
                                  element->dispose();
                              }),
                              nullptr);
    GPointer::handle(GPointer::PRESS, 150, 150);
    GPointer::handle(GPointer::RELEASE, 150, 150);
    EXPECT_EQ(clicks, 7);
    EXPECT_EQ(ButtonBase::create(element, {}, nullptr, Class::of<GUIElement>()), nullptr);
}

} // namespace
