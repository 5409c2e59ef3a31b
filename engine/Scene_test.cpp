/*
 * Checks the node tree, the camera's fitting, which node a pointer hits, and the order of a frame.
 * The tests that use the engine share one instance, so each ends with disposeAll to leave no nodes
 * or listeners to the next.
 */
#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/components/GText.h"
#include "engine/input/GMouseInput.h"
#include "engine/input/GPointer.h"
#include "engine/node/GNode.h"
#include <cmath>
#include <gtest/gtest.h>

namespace {

TEST(Scene, ChildrenMoveAndGo) {
    Object::sweep();
    int before = Object::liveCount();
    {
        Ref<GNode> a = make<GNode>("a"), b = make<GNode>("b"), child = make<GNode>("child"),
                   other = make<GNode>("other");
        a->addChild(child);
        a->addChild(other);
        // A child that is added again moves to the end: child, other becomes other, child.
        a->addChild(child);
        EXPECT_EQ(a->getChildAt(1), child.get());
        b->addChild(child);
        EXPECT_EQ(a->getChildCount(), 1);
        child->addChild(b); // would be a ring
        EXPECT_EQ(child->getChildCount(), 0);
        a->setPosition(10, 20);
        a->setScale(2, 2);
        a->setRotation(M_PI / 2);
        a->setRed(3);
        a->addChild(child);
        child->setPosition(5, 0);
        child->setRed(0.5);
        // (5, 0) is doubled to (10, 0), turned by 90 degrees to (0, 10) and moved by (10, 20),
        // which gives (10, 30). Red multiplies down the tree: 3 * 0.5 = 1.5.
        EXPECT_NEAR(child->getWorldX(), 10, 1e-9);
        EXPECT_NEAR(child->getWorldY(), 30, 1e-9);
        EXPECT_EQ(child->getWorldRed(), 1.5);
        a->dispose();
        EXPECT_TRUE(child->isDisposed());
        EXPECT_TRUE(other->isDisposed());
        a->dispose();
    }
    Object::sweep();
    EXPECT_EQ(Object::liveCount(), before);
}

TEST(Scene, TheDesignBoxIsSeenWhole) {
    Engine& engine = Engine::instance();
    auto* camera = GNode::createWithComponent<GCameraController>();
    Ref<GNode> node = camera->getNode();
    engine.resize(0, 0, 2400, 1080);
    camera->setViewport(1920, 1080);
    // The smaller of 2400 / 1920 and 1080 / 1080 wins, so the height fits and the width has 480
    // units to spare, 240 on each side.
    EXPECT_EQ(camera->getViewport().zoom, 1);
    EXPECT_EQ(camera->getViewport().screenLeft, -240);
    EXPECT_EQ(camera->getViewport().screenRight, 2160);
    engine.resize(0, 0, 960, 1080);
    // Now the width decides: 960 / 1920 = 0.5. The 1,080 pixels of height show 2,160 units, 540 of
    // them above the box.
    EXPECT_EQ(camera->getViewport().zoom, 0.5);
    EXPECT_EQ(camera->getViewport().screenTop, -540);
    EXPECT_EQ(camera->screenToWorld(480, 540), (GPoint{960, 540}));
    engine.disposeAll();
}

/// A strip of 100 x 20 that is drawn three times as wide and on its side: 20 wide and 300 high, left of its place.
TEST(Scene, WhatIsTurnedAndScaledIsHitWhereItIsSeen) {
    Engine& engine = Engine::instance();
    engine.resize(0, 0, 1000, 1000);
    Ref<GNode> camera = GNode::createWithComponent<GCameraController>()->getNode(), above = make<GNode>();
    auto* strip = GNode::createWithComponent<GText>();
    strip->getRenderer().setAutoSize(false);
    strip->getRenderer().setWidth(100);
    strip->getRenderer().setHeight(20);
    engine.root()->addChild(above);
    above->addChild(strip->getNode());
    above->setScale(3, 3);
    above->setRotation(M_PI / 2);
    // Together with the parent's scale of 3 this makes 3 by 1. The quarter turn then takes a local
    // (x, y) to (-y, 3x).
    strip->getNode()->setScale(1, 1.0 / 3);
    strip->getNode()->setMouseEnabled(true);
    Ref<GNode> owner = make<GNode>();
    std::string hits;
    strip->getNode()->onMouseDown().add(bind(owner.get(), [&](const GMouseInput& input) {
        hits +=
            std::to_string(int(std::lround(input.localX))) + "," + std::to_string(int(std::lround(input.localY))) + ";";
    }));
    GPoint origin = camera->getComponent<GCameraController>()->worldToScreen(0, 0);
    // Turned back, these are (90, 10), (10/3, -10), (10/3, 30), (1, 5) and about (103, 10). Only
    // the first and the fourth lie within 100 x 20.
    for (auto [x, y] : {std::pair(-10, 270), {10, 10}, {-30, 10}, {-5, 3}, {-10, 310}}) {
        GPointer::handle(GPointer::PRESS, origin.x + x, origin.y + y);
        GPointer::handle(GPointer::RELEASE, origin.x + x, origin.y + y);
    }
    EXPECT_EQ(hits, "90,10;1,5;");
    engine.disposeAll();
}

/// The land moves while a thumb rests on it, or the thumb rolls from somebody's head to his hat.
TEST(Scene, WhatComesUnderARestingFingerIsTapped) {
    Engine& engine = Engine::instance();
    engine.resize(0, 0, 1000, 800);
    Ref<GNode> camera = GNode::createWithComponent<GCameraController>("camera")->getNode();
    engine.root()->addChild(camera);
    std::string taps;
    for (const char* name : {"ground", "digger"}) {
        auto* text = GNode::createWithComponent<GText>(name);
        text->getRenderer().setAutoSize(false);
        text->getRenderer().setWidth(name[0] == 'g' ? 400 : 100);
        text->getRenderer().setHeight(100);
        text->getNode()->setMouseEnabled(true);
        text->getNode()->onMouseUp().add(bind(text, [&taps, name](const GMouseInput&) { taps += name; }));
        engine.root()->addChild(text->getNode());
    }
    GPoint origin = camera->getComponent<GCameraController>()->worldToScreen(0, 0);
    // The first two slide 20 pixels and tap what is under the release: 110 is ground, 90 is
    // digger. The third slides 70 and taps nothing.
    for (auto [from, to] : {std::pair(90, 110), {110, 90}, {50, 120}}) {
        GPointer::handle(GPointer::PRESS, origin.x + from, origin.y + 50);
        GPointer::handle(GPointer::RELEASE, origin.x + to, origin.y + 50);
    }
    EXPECT_EQ(taps, "grounddigger");
    engine.disposeAll();
}

TEST(Scene, AFrameKeepsItsOrderAndItsId) {
    Engine& engine = Engine::instance();
    std::string order;
    int id = engine.getCurrentFrameId(), seen = 0;
    engine.onUpdate.add(bind([&](double delta) {
        order += "u" + std::to_string(int(delta));
        seen = engine.getCurrentFrameId();
    }));
    engine.onPreRender.add(bind([&] { order += "p"; }));
    engine.frame(5000);
    // The 5,000 milliseconds are cut to 100, and the update listener comes before the pre-render
    // one, hence u100p.
    EXPECT_EQ(order, "u100p");
    EXPECT_EQ(seen, id);
    engine.setAutoUpdateAndRender(false);
    engine.frame(16);
    // Only the first frame has counted; the one with automatic update off left the id alone.
    EXPECT_EQ(engine.getCurrentFrameId(), id + 1);
    engine.setAutoUpdateAndRender(true);
    // The listeners refer to this test's local variables, so they must be gone when it ends.
    engine.disposeAll();
}

} // namespace
