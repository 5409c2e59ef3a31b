/*
 * Draws the same turned atlas picture with the clip player and then with the skeleton player, and
 * reads pixels back to compare both with one expectation. It needs a working offscreen GL stage
 * and is skipped without one.
 */
#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/components/clip/GClip.h"
#include "engine/node/GNode.h"
#include "engine/spine/GSpineComponent.h"
#include "engine/testing/OffscreenStage.h"
#include "engine/textures/GTextureManager.h"
#include <gtest/gtest.h>

/// A picture that is red on its left and blue on its right, stored a quarter turn against the clock: the same atlas
/// must show it upright in the clip player and in the skeleton player.
TEST(ClipDrawing, TurnedPicturesStandUpright) {
    OffscreenStage stage(100, 100);
    if (!stage.works()) GTEST_SKIP() << "no GL here";
    GCameraController* camera = GNode::createWithComponent<GCameraController>();
    Engine::instance().root()->addChild(camera->getNode());
    Ref<GBitmap> page = make<GBitmap>(64, 64);
    page->fill(4, 4, 20, 20, 0xFF0000FF); // the right half lies above
    page->fill(4, 24, 20, 20, 0xFFFF0000);
    GTexture* texture = GTextureManager::createTexture("turned", *page);
    // The atlas gives the upright size, 40 by 20, while the turned picture takes up 20 by 40 on
    // the page: x 4 to 24, y 4 to 44, which is what the two fills cover.
    const char* atlas = "turned.png\nsize: 64,64\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n"
                        "sign\nrotate: true\nxy: 4,4\nsize: 40,20\norig: 40,20\noffset: 0,0\nindex: -1\n";
    // The clip parser insists on slots, bones, skins and animations, and on bones inside an
    // animation, so the still animation carries an empty one.
    const char* json = R"({"slots":[{"name":"s","bone":"root","attachment":"sign"}],"bones":[{"name":"root"}],
        "skins":{"default":{"s":{"sign":{"width":40,"height":20}}}},"animations":{"still":{"bones":{}}}})";

    auto expectSign = [&](const char* player) {
        Ref<GBitmap> picture = stage.frame();
        EXPECT_EQ(picture->getPixel(35, 50), 0xFFFF0000) << player;
        EXPECT_EQ(picture->getPixel(65, 50), 0xFF0000FF) << player;
        // Upright, the sign covers y 40 to 60, so this point lies above it. Left on its side it
        // would reach from 30 to 70 and cover the point.
        EXPECT_NE(picture->getPixel(50, 35), 0xFFFF0000) << player;
    };
    GClip* clip = GNode::createWithComponent<GClip>();
    Engine::instance().root()->addChild(clip->getNode());
    clip->setup("turned", atlas, texture);
    clip->addStructureLoaded("turned", json);
    clip->setActiveStructure("turned", "still");
    expectSign("clip");
    // Both players draw at the same place, so a visible clip could make the skeleton's check pass.
    clip->getNode()->setVisible(false);

    GSpineComponent* spine = GNode::createWithComponent<GSpineComponent>();
    Engine::instance().root()->addChild(spine->getNode());
    spine->setup(atlas, texture);
    spine->addSkeleton("default", json);
    spine->setActiveSkeleton("default");
    expectSign("skeleton");
}
