#include "client/timers/IdTimer.h"
#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/context/TestContext.h"
#include "engine/gui/GUI.h"
#include "engine/input/GFocusManager.h"
#include "engine/input/GPointer.h"
#include "engine/node/GNode.h"
#include "host/device/HostDevice.h"
#include "host/services/TextInputWrapper.h"
#include <gtest/gtest.h>

namespace {

struct TextFields : testing::Test {
    GCameraController* camera = nullptr;
    Ref<GNode> cameraNode;
    GUI* gui = nullptr;
    int changes = 0, ends = 0, delayed = 0;
    void SetUp() override {
        HostDevice::reset();
        Engine::instance().initialize(make<TestContext>());
        Engine::instance().resize(0, 0, 1000, 500);
        Engine::instance().onUpdate.add(bind(&IdTimer::processTick));
        camera = GNode::createWithComponent<GCameraController>();
        cameraNode = camera->getNode();
        camera->setViewport(1000, 500);
        gui = GNode::createWithComponent<GUI>();
        Engine::instance().root()->addChild(gui->getNode());
        gui->getNode()->setMouseEnabled(true);
        gui->setBounds({0, 0, 1000, 500});
    }
    void TearDown() override { Engine::instance().disposeAll(); }
    Ref<TextInputWrapper> field(double y, const std::string& text, int delay = 0) {
        Ref<GUIElement> place = make<GUIElement>();
        place->setName("name");
        place->setAnchorY(y);
        place->setPreferredWidth(300);
        place->setPreferredHeight(60);
        gui->getRoot()->addChild(place);
        Ref<TextInput> input = make<TextInput>(place);
        input->text = text;
        Ref<TextInputWrapper> wrapper = make<TextInputWrapper>(input, delay);
        wrapper->onChange().add(bind([this] { ++changes; }));
        wrapper->onEnter().add(bind([this] { ++ends; }));
        wrapper->onDelayedChange().add(bind([this] { ++delayed; }));
        EXPECT_FALSE(place->isVisible());
        return wrapper;
    }
    void frame(std::vector<HostDevice::Keystroke> keys = {}) {
        HostDevice::keys = std::move(keys);
        Engine::instance().frame(16);
        HostDevice::endFrame();
    }
    void tap(double x, double y) {
        GPointer::handle(GPointer::PRESS, x, y);
        GPointer::handle(GPointer::RELEASE, x, y);
    }
    std::string shown() {
        return gui->getRoot()->getChildByName("name_field", true)->getChildAt(0)->getModel().toText();
    }
};

TEST_F(TextFields, TypingEditsAtTheCaretAndTellsOfEachChange) {
    Ref<TextInputWrapper> name = field(0, "Ab", 100);
    frame({{"", "x"}});
    EXPECT_EQ(name->getText(), "Ab"); // nobody gave it the keyboard yet
    tap(150, 30);
    frame({{"left", ""}, {"", "ž"}});
    EXPECT_EQ(name->getText(), "Ažb");
    EXPECT_EQ(shown(), "Až|b");
    frame({{"backspace", ""}});
    EXPECT_EQ(name->getText(), "Ab");
    EXPECT_EQ(changes, 2); // the way back to the first text is one too
    EXPECT_EQ(delayed, 0);
    for (int i = 0; i < 10; ++i) frame();
    EXPECT_EQ(delayed, 1);
    frame({{"return", ""}});
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(GFocusManager::getFocus(), nullptr);
    frame({{"", "late"}});
    EXPECT_EQ(name->getText(), "Ab");
    name->dispose();
}

TEST_F(TextFields, ATapElsewhereEndsTheEditAndAnotherFieldTakesOver) {
    Ref<TextInputWrapper> first = field(0, ""), second = field(100, "");
    tap(150, 30);
    frame({{"", "a"}});
    tap(150, 130);
    frame({{"", "b"}});
    EXPECT_EQ(first->getText() + "," + second->getText(), "a,b");
    EXPECT_EQ(ends, 1);
    tap(800, 400);
    EXPECT_EQ(ends, 2);
    second->setFocus();
    second->setLineType(TextInputWrapperLineType::MultiLineNewline);
    frame({{"return", ""}, {"", "c"}});
    EXPECT_EQ(second->getText(), "b\nc");
    second->setVisible(false);
    EXPECT_EQ(ends, 3);
    second->setFocus();
    EXPECT_EQ((frame({{"", "d"}}), second->getText()), "b\nc");
    second->setAlignment("middleCenter");
    first->dispose();
    second->dispose();
}

} // namespace
