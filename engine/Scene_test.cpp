#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/node/GNode.h"
#include <cmath>
#include <gtest/gtest.h>

namespace {

TEST(Scene, ChildrenMoveAndGo) {
    Object::sweep();
    int before = Object::liveCount();
    {
        Ref<GNode> a = make<GNode>("a"), b = make<GNode>("b"), child = make<GNode>("child"), other = make<GNode>("other");
        a->addChild(child);
        a->addChild(other);
        a->addChild(child);
        EXPECT_EQ(a->getChildAt(1), child.get());
        b->addChild(child);
        EXPECT_EQ(a->getChildCount(), 1);
        child->addChild(b);   // would be a ring
        EXPECT_EQ(child->getChildCount(), 0);
        a->setPosition(10, 20);
        a->setScale(2, 2);
        a->setRotation(M_PI / 2);
        a->setRed(3);
        a->addChild(child);
        child->setPosition(5, 0);
        child->setRed(0.5);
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
    EXPECT_EQ(camera->getViewport().zoom, 1);
    EXPECT_EQ(camera->getViewport().screenLeft, -240);
    EXPECT_EQ(camera->getViewport().screenRight, 2160);
    engine.resize(0, 0, 960, 1080);
    EXPECT_EQ(camera->getViewport().zoom, 0.5);
    EXPECT_EQ(camera->getViewport().screenTop, -540);
    EXPECT_EQ(camera->screenToWorld(480, 540), (GPoint{960, 540}));
    engine.disposeAll();
}

TEST(Scene, AFrameKeepsItsOrderAndItsId) {
    Engine& engine = Engine::instance();
    std::string order;
    int id = engine.getCurrentFrameId(), seen = 0;
    engine.onUpdate.add(bind([&](double delta) { order += "u" + std::to_string(int(delta)); seen = engine.getCurrentFrameId(); }));
    engine.onPreRender.add(bind([&] { order += "p"; }));
    engine.frame(5000);
    EXPECT_EQ(order, "u100p");
    EXPECT_EQ(seen, id);
    engine.setAutoUpdateAndRender(false);
    engine.frame(16);
    EXPECT_EQ(engine.getCurrentFrameId(), id + 1);
    engine.setAutoUpdateAndRender(true);
    engine.disposeAll();
}

} // namespace
