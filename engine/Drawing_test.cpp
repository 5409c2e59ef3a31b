#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/components/GSprite.h"
#include "engine/context/GLContext.h"
#include "engine/node/GNode.h"
#include "engine/testing/OffscreenStage.h"
#include "engine/textures/GTextureManager.h"
#include "engine/textures/GTexturePage.h"
#include "engine/textures/PageMemory.h"
#include "engine/tilemap/GTileMap.h"
#include <cmath>
#include <cstdlib>
#include <functional>
#include <gtest/gtest.h>
#include <random>

namespace {

/// Four fields: red, green, blue and clear.
Ref<GBitmap> fields() {
    Ref<GBitmap> b = make<GBitmap>(16, 16);
    b->fill(0, 0, 8, 8, 0xFFFF0000);
    b->fill(8, 0, 8, 8, 0xFF00FF00);
    b->fill(0, 8, 8, 8, 0xFF0000FF);
    return b;
}

bool near(uint32_t a, uint32_t b, int by = 2) {
    for (int shift = 0; shift < 24; shift += 8)
        if (std::abs(int(a >> shift & 255) - int(b >> shift & 255)) > by) return false;
    return true;
}

#define EXPECT_PIXEL(picture, x, y, color)                                                                             \
    EXPECT_TRUE(near(picture->getPixel(x, y), color))                                                                  \
        << std::hex << picture->getPixel(x, y) << " at " << std::dec << x << ", " << y

struct Drawing : testing::Test {
    OffscreenStage stage{200, 100};
    GCameraController* camera = GNode::createWithComponent<GCameraController>();
    Ref<GNode> held = camera->getNode();
    void SetUp() override {
        if (!stage.works()) GTEST_SKIP() << "this machine has no GL";
        camera->setViewport(200, 100);
    }
    GSprite* sprite(const std::string& texture, double x, double y) {
        auto* made = GNode::createWithComponent<GSprite>();
        made->setTextureId(texture);
        made->getNode()->setPosition(x, y);
        Engine::instance().root()->addChild(made->getNode());
        return made;
    }
};

TEST_F(Drawing, ASpriteKeepsItsTexels) {
    GTextureManager::createTexture("fields", *fields());
    sprite("fields", 20, 20);
    GSprite* turned = sprite("fields", 60, 20);
    turned->getNode()->setRotation(M_PI / 2);
    GSprite* half = sprite("fields", 100, 20);
    half->getNode()->setAlpha(0.5);
    GSprite* bright = sprite("fields", 140, 20);
    bright->getNode()->setGreen(0.25);
    bright->getNode()->setRed(3);
    Ref<GBitmap> picture = stage.frame();
    EXPECT_PIXEL(picture, 13, 13, 0xFF0000);
    EXPECT_PIXEL(picture, 26, 13, 0x00FF00);
    EXPECT_PIXEL(picture, 13, 26, 0x0000FF);
    EXPECT_PIXEL(picture, 26, 26, 0);
    EXPECT_PIXEL(picture, 65, 15, 0xFF0000); // a quarter turn clockwise: top left comes to the top right
    EXPECT_PIXEL(picture, 65, 25, 0x00FF00);
    EXPECT_PIXEL(picture, 95, 15, 0x800000);
    EXPECT_PIXEL(picture, 145, 15, 0x004000);
    EXPECT_EQ(Engine::instance().getDrawCalls(), 1);
}

TEST_F(Drawing, ADeviceShortOfMemoryShowsTheSameFromASixteenth) {
    Ref<GBitmap> large = make<GBitmap>(256, 256);
    large->fill(0, 0, 128, 256, 0xFFFF0000);
    size_t before = GTextureManager::getTextureBytes();
    PageMemory::divisor = 4;
    GSprite* shown = (GTextureManager::createTexture("large", *large), sprite("large", 50, 50));
    shown->getNode()->setScale(0.25, 0.25);
    Ref<GBitmap> picture = stage.frame();
    EXPECT_EQ(GTextureManager::getTextureBytes() - before, 64 * 64 * 4);
    EXPECT_PIXEL(picture, 30, 30, 0xFF0000);
    EXPECT_PIXEL(picture, 70, 70, 0);
    GTextureManager::disposeTexture("large");
    EXPECT_EQ(GTextureManager::getTextureBytes(), before);
    PageMemory::divisor = 1;
}

TEST_F(Drawing, ATextureShowsWhatIsDrawnIntoIt) {
    GTextureManager::createTexture("fields", *fields());
    GTexture* target = GTextureManager::createRenderTexture("target", 32, 32);
    IGContext* context = Engine::instance().getContext();
    Engine::instance().onPreRender.addOnce(bind([&] {
        context->setRenderTarget(target);
        context->draw(*GTextureManager::getTexture("fields"), 16, 16, 1, 1, 0);
        context->resetRenderTarget();
    }));
    sprite("target", 50, 50);
    Ref<GBitmap> picture = stage.frame();
    EXPECT_PIXEL(picture, 45, 45, 0xFF0000);
    EXPECT_PIXEL(picture, 55, 45, 0x00FF00);
    EXPECT_PIXEL(picture, 45, 55, 0x0000FF);
    EXPECT_PIXEL(context->readTexture(*target), 10, 10, 0xFF0000);
}

TEST_F(Drawing, JoiningChangesNothing) {
    std::mt19937 chance(5);
    auto random = [&](double low, double high) { return std::uniform_real_distribution<double>(low, high)(chance); };
    for (int i = 0; i < 9; ++i) {
        Ref<GBitmap> noise = make<GBitmap>(16, 16);
        for (int p = 0; p < 256; ++p) noise->setPixel(p % 16, p / 16, uint32_t(chance()));
        GTextureManager::createTexture("noise" + std::to_string(i), *noise);
    }
    std::vector<Ref<GFilter>> filters{
        nullptr, nullptr, make<GDesaturateFilter>(),
        make<GColorMatrixFilter>(std::array<double, 20>{0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 1, 0, 0, 0, 20, 0, 0, 0, 1, 0})};
    for (int i = 0; i < 400; ++i) {
        GSprite* s = sprite("noise" + std::to_string(chance() % 9), random(-10, 210), random(-10, 110));
        GNode* node = s->getNode();
        node->setRotation(chance() % 2 ? random(0, 6) : 0);
        node->setScale(random(-2, 2), random(0.5, 2));
        if (chance() % 2) node->setColor(int(chance() & 0xFFFFFF));
        if (chance() % 5 == 0) node->setAlpha(random(0, 2));
        s->setBlendMode(GBlendMode(chance() % 4));
        s->setFilter(filters[chance() % 4]);
    }
    auto* context = static_cast<GLContext*>(Engine::instance().getContext());
    Ref<GBitmap> joined = stage.frame();
    int joinedCalls = Engine::instance().getDrawCalls();
    context->joinsRuns = false;
    Ref<GBitmap> apart = stage.frame();
    EXPECT_LT(joinedCalls, Engine::instance().getDrawCalls());
    int different = 0;
    for (int i = 0; i < 200 * 100; ++i)
        different += !near(joined->getPixel(i % 200, i / 200), apart->getPixel(i % 200, i / 200), 3);
    EXPECT_EQ(different, 0);
}

TEST_F(Drawing, AStillPictureIsLeftAlone) {
    GTextureManager::createTexture("fields", *fields());
    GSprite* shown = sprite("fields", 20, 20);
    auto* context = static_cast<GLContext*>(Engine::instance().getContext());
    context->skipsStill = true;
    auto isDrawn = [&] {
        stage.frame();
        return context->hasNewPicture();
    };
    struct Case {
        const char* what;
        std::function<void()> change;
    };
    for (const Case& one :
         {Case{"it moved", [&] { shown->getNode()->setX(21); }},
          Case{"a film's next picture",
               [] {
                   GTexturePage* page = GTextureManager::getTexture("fields")->getPage();
                   page->update(make<GBitmap>(page->getWidth(), page->getHeight()));
               }},
          Case{"another texture in its place", [] { GTextureManager::createTexture("fields", *fields()); }},
          Case{"the window was covered", [&] { context->redraw(); }}}) {
        for (int i = 0; i < 5; ++i) stage.frame();
        EXPECT_FALSE(isDrawn()) << "before " << one.what;
        one.change();
        EXPECT_TRUE(isDrawn()) << one.what;
    }
}

TEST_F(Drawing, LargePicturesShrinkWhereMemoryIsShort) {
    Ref<GBitmap> large = make<GBitmap>(1024, 1024);
    large->fill(0, 0, 512, 1024, 0xFFFF0000);
    large->fill(512, 0, 512, 1024, 0x800000FF);
    size_t before = GTextureManager::getTextureBytes();
    for (bool isThere : {false, true}) {
        PageMemory::divisor = isThere ? 1 : 2;
        GTextureManager::createTexture("large", *large);
        PageMemory::divisor = 1;
        if (isThere) PageMemory::shrink();
        EXPECT_EQ(GTextureManager::getTextureBytes() - before, 1024u * 1024u);
        GSprite* shown = sprite("large", 100, 50);
        shown->getNode()->setScale(0.1, 0.1);
        Ref<GBitmap> picture = stage.frame();
        EXPECT_PIXEL(picture, 60, 50, 0xFFFF0000);
        EXPECT_PIXEL(picture, 140, 50, 0xFF000080);
        shown->getNode()->dispose();
        GTextureManager::disposeTexture("large");
        EXPECT_EQ(GTextureManager::getTextureBytes(), before);
    }
}

TEST_F(Drawing, AMapDrawsWhatIsInViewInOneCall) {
    GTextureManager::createTexture("fields", *fields());
    auto* map = GNode::createWithComponent<GTileMap>();
    map->setSize(60, 60, 16, 16);
    std::vector<Ref<GTile>> tiles;
    for (int i = 0; i < 3600; ++i)
        map->setTile(i, tiles.emplace_back(make<GTile>(GTextureManager::getTexture("fields"))));
    map->getNode()->setPosition(480, 480);
    Engine::instance().root()->addChild(map->getNode());
    Ref<GTile> large = make<GTile>(GTextureManager::getTexture("g2d_white"));
    large->sizeX = large->sizeY = 2;
    map->setTile(1, 1, large);
    EXPECT_EQ(map->getTile(2, 2), large.get());
    Ref<GBitmap> picture = stage.frame();
    EXPECT_PIXEL(picture, 2, 2, 0xFF0000);
    EXPECT_PIXEL(picture, 10, 2, 0x00FF00);
    EXPECT_PIXEL(picture, 24, 24, 0xFFFFFF);
    EXPECT_LE(Engine::instance().getDrawCalls(), 2);
    map->setTile(1, 1, nullptr);
    EXPECT_EQ(map->getTile(2, 2), nullptr);
}

TEST(Textures, BrokenOnesAreAnError) {
    EXPECT_EQ(GTextureManager::createTexture("broken", std::string_view("no picture")), nullptr);
    GTexture* texture = GTextureManager::createTexture("page", *fields());
    EXPECT_TRUE(GTextureManager::createSubTextures(*texture, "<atlas>\n<part").empty());
    auto parts = GTextureManager::createSubTextures(
        *texture, R"(<atlas><SubTexture name="a" x="0" y="0" width="8" height="8"/></atlas>)");
    ASSERT_EQ(parts.size(), 1u);
    EXPECT_EQ(parts[0]->getId(), "page_a");
    texture->dispose();
    EXPECT_EQ(GTextureManager::getTexture("page_a"), nullptr);
}

} // namespace
