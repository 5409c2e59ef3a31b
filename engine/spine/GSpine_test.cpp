/*
 * Checks skeletons by what they draw: each test builds a small document, loads it into a `GSpine`
 * with a 64 by 32 texture and reads the corners that reach a test context. The box is centred on
 * the hand bone, so the picture's middle tells where animations and constraints have put that
 * bone. Drawn y runs downwards, bones count upwards, and `middle` converts between them.
 */
#include "engine/context/TestContext.h"
#include "engine/spine/GSpine.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include <gtest/gtest.h>

namespace {
// The same pictures in the older and the newer layout; "leg" is stored a quarter turn and lost a row and a column.
const char* OLD_ATLAS = "\npage.png\nsize: 64,32\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n"
                        "box\n  rotate: false\n  xy: 8, 4\n  size: 16, 8\n  orig: 16, 8\n  offset: 0, 0\n  index: -1\n"
                        "leg\n  rotate: true\n  xy: 32, 0\n  size: 9, 3\n  orig: 10, 4\n  offset: 1, 1\n  index: -1\n";
// `bounds` joins the older `xy` and `size`, and `offsets` joins `offset` and `orig`, so both texts
// give equal regions.
const char* NEW_ATLAS = "page.png\nsize:64,32\nfilter:Linear,Linear\nbox\nbounds:8,4,16,8\n"
                        "leg\nbounds:32,0,9,3\noffsets:1,1,10,4\nrotate:90\n";

// At rest the arm starts at (5, 0), the hand at (5 + 10, 0) = (15, 0) and the goal at (5, 10); the
// expected places below build on these. `more` stands in front of "skins", so it must be empty or
// end with its own comma.
std::string skeleton(const std::string& version, const std::string& skins, const std::string& animations,
                     const std::string& more = "") {
    return R"({"skeleton":{"spine":")" + version + R"("},"bones":[{"name":"root"},
        {"name":"arm","parent":"root","length":10,"x":5},{"name":"hand","parent":"arm","length":10,"x":10},
        {"name":"goal","parent":"root","x":5,"y":10}],
        "slots":[{"name":"a","bone":"hand","attachment":"box","color":"ff0000ff"},{"name":"b","bone":"root"}],)" +
           more + R"("skins":)" + skins + R"(,"animations":{)" + animations + "}}";
}
// Both skins have a "box" for slot `a`, so choosing "red" swaps the picture without touching the
// slot. "other" is only in the default skin; its width of 2 against 16 tells the two pictures
// apart.
const char* BOX =
    R"([{"name":"default","attachments":{"a":{"box":{"width":16,"height":8},"other":{"path":"box","width":2,"height":2}}}},
    {"name":"red","attachments":{"a":{"box":{"path":"leg","width":10,"height":4}}}}])";

struct GSpineTest : testing::Test {
    // The bitmap is as large as the atlas page, so page pixels divided by 64 and 32 are the
    // expected texture coordinates.
    void SetUp() override { texture = GTextureManager::createTexture("spineTest", *make<GBitmap>(64, 32)); }
    void TearDown() override { GTextureManager::disposeTexture("spineTest"); }
    Ref<GSpine> load(const std::string& json, const char* atlas = NEW_ATLAS) {
        Ref<GSpine> spine = make<GSpine>(atlas, texture.get());
        spine->addSkeleton("s", json);
        spine->setActiveSkeleton("s");
        return spine;
    }
    // The result refers to the context's own list, which the next call clears. Copy what has to
    // outlive another draw.
    const std::vector<TestContext::Triangles>& drawn(GSpine& spine) {
        context->triangles.clear();
        spine.render(*context, 0, 0, 1, 1, 0);
        return context->triangles;
    }
    /// The middle of the first picture, y upwards.
    GPoint middle(GSpine& spine) {
        GPoint sum;
        // Dividing by 4 gives the middle only for a picture with four corners, so this doesn't
        // suit the three-cornered mesh. `at(0)` throws when nothing was drawn.
        for (const GVertex& v : drawn(spine).at(0).vertices) sum = {sum.x + v.x / 4, sum.y - v.y / 4};
        return sum;
    }
    WeakRef<GTexture> texture;
    Ref<TestContext> context = make<TestContext>();
};
// Copies the point first, so that an expression that loads and draws a skeleton runs once and not
// once for each coordinate.
#define EXPECT_AT(point, px, py)                                                                                       \
    do {                                                                                                               \
        GPoint p = point;                                                                                              \
        EXPECT_NEAR(p.x, px, 0.01);                                                                                    \
        EXPECT_NEAR(p.y, py, 0.01);                                                                                    \
    } while (0)
} // namespace

TEST_F(GSpineTest, BothAtlasLayoutsShowTheSamePictures) {
    for (const char* atlas : {OLD_ATLAS, NEW_ATLAS}) {
        Ref<GSpine> spine = load(skeleton("4.1", BOX, ""), atlas);
        const auto& box = drawn(*spine).at(0);
        EXPECT_EQ(box.color.green, 0);
        // The corners go top left, top right, bottom right, bottom left. The box is 16 by 8 around
        // (15, 0), so the first is at (7, -4).
        EXPECT_EQ(box.vertices[0].x, 15 - 8); // top left
        EXPECT_EQ(box.vertices[0].y, -4);
        EXPECT_EQ(box.vertices[0].u, 8 / 64.f);
        EXPECT_EQ(box.vertices[2].v, 12 / 32.f);
        spine->setSkin("red");
        const auto& leg = drawn(*spine).at(0);
        // The whole picture is 10 by 4 and would begin at 15 - 5 = 10. One column is trimmed on
        // the left and one row at the bottom, so the corners move in to x = 11 and y = 1.
        EXPECT_EQ(leg.vertices[0].x, 15 - 5 + 1); // without the trimmed column
        EXPECT_EQ(leg.vertices[3].y, 2 - 1);
        EXPECT_EQ(leg.vertices[0].u, 32 / 64.f); // its top runs up the left side of its place in the page
        EXPECT_EQ(leg.vertices[0].v, 9 / 32.f);
        EXPECT_EQ(leg.vertices[1].v, 0);
        EXPECT_EQ(leg.vertices[2].u, 35 / 64.f);
    }
}

TEST_F(GSpineTest, AnimationsOfBothVersions) {
    // Places follow from the arm at (5, 0) with the hand 10 further on: turned by 90 degrees that
    // gives (5, 10), by 180 degrees (-5, 0). From 170 to -170 the short way is 20 degrees, so
    // halfway is 180. The last three cases write one curve in three layouts; the 4.1 one holds
    // absolute times and values, for x and then for y. At 0.25 s the curve gives about 0.106 of
    // 10, hence 15 + 1.06.
    struct Case {
        const char* version;
        const char* timeline;
        double time, x, y;
    } cases[] = {
        {"3.6", R"("rotate":[{"angle":0},{"time":1,"angle":90}])", 1, 5, 10},
        {"3.6", R"("rotate":[{"angle":170},{"time":1,"angle":-170}])", 0.5, -5, 0}, // the short way
        {"4.1", R"("rotate":[{"value":0},{"time":1,"value":180}])", 0.5, 5, 10},
        {"4.1", R"("translate":[{"curve":"stepped"},{"time":1,"x":4,"y":2}])", 0.9, 15, 0},
        {"4.1", R"("translatey":[{},{"time":1,"value":2}])", 0.5, 15, 1},
        {"4.1", R"("scale":[{"x":2,"y":1}])", 0.5, 25, 0},
        {"3.8", R"("translate":[{"curve":0.5,"c2":0,"c3":0.5,"c4":1},{"time":1,"x":10}])", 0.25, 16.06, 0},
        {"3.6", R"("translate":[{"curve":[0.5,0,0.5,1]},{"time":1,"x":10}])", 0.25, 16.06, 0},
        {"4.1", R"("translate":[{"curve":[0.5,0,0.5,10,0.5,0,0.5,0]},{"time":1,"x":10}])", 0.25, 16.06, 0},
    };
    for (const Case& c : cases) {
        // Names the case when a check in this round fails.
        SCOPED_TRACE(std::string(c.version) + c.timeline);
        Ref<GSpine> spine =
            load(skeleton(c.version, BOX, R"("move":{"bones":{"arm":{)" + std::string(c.timeline) + "}}}"));
        spine->setAnimation(0, "move", false);
        spine->update(c.time * 1000);
        EXPECT_AT(middle(*spine), c.x, c.y);
    }
}

TEST_F(GSpineTest, ConstraintsLeadBones) {
    // With two bones of length 10 and a goal 10 away, the three points form an equal-sided
    // triangle, so the hand starts at 10 * 0.866 to one side and 5 up. In the fifth case x goes
    // half the way from 15 to 5 + 2, which is 11. In the last one `mixY` is left out and has to
    // follow `mixX`: otherwise the arm would rise by 10 as well and the middle would be at (5,
    // 20).
    struct Case {
        const char* constraint;
        double x, y;
    } cases[] = {
        {R"("ik":[{"name":"i","bones":["arm"],"target":"goal"}],)", 5, 10},
        // The arm bends to one side or the other and its tip (10 further than the picture's middle) is at the goal.
        {R"("ik":[{"name":"i","bones":["arm","hand"],"target":"goal"}],)", 5 + 10 * 0.866, 5},
        {R"("ik":[{"name":"i","bones":["arm","hand"],"target":"goal","bendPositive":false}],)", 5 - 10 * 0.866, 5},
        {R"("transform":[{"name":"t","bones":["hand"],"target":"goal","mixRotate":0}],)", 5, 10},
        {R"("transform":[{"name":"t","bones":["hand"],"target":"goal","x":2,"mixX":0.5,"mixY":0}],)", 11, 0},
        {R"("transform":[{"name":"t","bones":["arm"],"target":"goal","local":true,"rotation":90,"mixX":0}],)", 5, 10},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.constraint);
        EXPECT_AT(middle(*load(skeleton("4.1", BOX, "", c.constraint))), c.x, c.y);
    }

    // Points come in threes: handle before, point, handle after. That leaves one curve from (0,
    // 20) to (30, 20) with evenly spaced handles, a straight line whose half is (15, 20).
    const char* skins = R"({"default":{"a":{"box":{"width":2,"height":2}},
        "b":{"way":{"type":"path","vertexCount":6,"vertices":[0,20,0,20,10,20,20,20,30,20,30,20]}}}})";
    std::string json =
        skeleton("4.1", skins, "", R"("path":[{"name":"p","bones":["hand"],"target":"b","position":0.5}],)");
    Ref<GSpine> spine = load(json);
    // Slot `b` has no picture in the setup, so the constraint has no path to follow until this.
    spine->setAttachment("b", "way");
    spine->update(0);
    EXPECT_AT(middle(*spine), 15, 20);
}

TEST_F(GSpineTest, MeshesFollowTheirBonesAndDeform) {
    // There are more numbers than two for each corner, so they are weighted: a bone count, then
    // bone, x, y and weight for each. The second corner hangs half on the root at 2 and half on
    // the hand at 15 + 2 = 17, which gives 9.5.
    const char* skins = R"([{"name":"default","attachments":{"a":{"box":{"type":"mesh","path":"box",
        "uvs":[0,0,1,0,1,1],"triangles":[0,1,2],"vertices":[1,0,5,0,1, 2,0,2,0,0.5,2,2,0,0.5, 1,0,0,0,1]},
        "twin":{"type":"linkedmesh","parent":"box","path":"leg"}}}}])";
    std::string json = skeleton("4.1", skins, R"("m":{"attachments":{"default":{"a":{"box":{"deform":[
        {"curve":[0.5,0,0.5,1]},{"time":1,"offset":1,"vertices":[8]}]}}}}})");
    Ref<GSpine> spine = load(json);
    // A copy, because the draws below clear the context's list.
    auto first = drawn(*spine).at(0).vertices;
    EXPECT_EQ(first[0].x, 5);
    EXPECT_EQ(first[1].x, (2 + 17) / 2.0);
    EXPECT_EQ(first[2].u, 24 / 64.f);
    // The animation deforms only "box"; the linked "twin" has to move with it. Offset 1 is the
    // first corner's y, and this symmetric curve is at half of 8 after half a second: 4 up, drawn
    // at -4.
    spine->setAttachment("a", "twin");
    spine->setAnimation(0, "m", false);
    spine->update(500);
    EXPECT_NEAR(drawn(*spine).at(0).vertices[0].y, -4, 0.01);
    EXPECT_EQ(drawn(*spine).at(0).vertices.size(), 3u);
}

TEST_F(GSpineTest, TellsOfEndsAndEventsAndMixes) {
    Ref<GSpine> spine = load(skeleton("4.1", BOX, R"(
        "step":{"bones":{"arm":{"translate":[{},{"time":1,"x":10}]}},"events":[{"time":0.5,"name":"foot"}],
                "slots":{"a":{"attachment":[{"time":0.5,"name":"other"}]}},
                "drawOrder":[{"time":0.5,"offsets":[{"slot":"a","offset":1}]}]},
        "rest":{"bones":{"arm":{"translate":[{"y":10}]}}})"));
    std::string log;
    spine->onAnimationComplete.add(bind(spine.get(), [&](int track) { log += "end" + std::to_string(track) + " "; }));
    spine->onEvent.add(bind(spine.get(), [&](int, const std::string& name) { log += name + " "; }));
    spine->setAnimation(0, "step");
    // 2.5 seconds of a one-second loop: the event comes at 0.5, 1.5 and 2.5, the ends at 1 and 2.
    for (int i = 0; i < 25; ++i) spine->update(100);
    EXPECT_EQ(log, "foot end0 foot end0 foot ");
    EXPECT_EQ(spine->getAnimation(), "step");
    // The loop stands at 0.5 again, where "other" with its width of 2 is switched in. Slot `b`
    // shows nothing, so `a` stays the first drawing despite the new order.
    EXPECT_EQ(drawn(*spine).at(0).vertices[1].x - drawn(*spine).at(0).vertices[0].x, 2);

    EXPECT_THROW(spine->setAnimation(0, "fly"), std::runtime_error);
    EXPECT_THROW(spine->setSkin("blue"), std::runtime_error);
    spine->setActiveSkeleton("nobody");
    EXPECT_EQ(spine->getAnimation(), "step");

    spine->mixDuration = 1;
    spine->setAnimation(0, "rest");
    // Half of the mix: y is midway between 0 of "step" and 10 of "rest".
    spine->update(500);
    EXPECT_NEAR(middle(*spine).y, 5, 0.01);
    spine->update(500);
    EXPECT_AT(middle(*spine), 15, 10);
    // "rest" switches no picture, so after the mix the setup's box with its width of 16 is back.
    EXPECT_EQ(drawn(*spine).at(0).vertices[1].x - drawn(*spine).at(0).vertices[0].x, 16);

    log.clear();
    spine->setAnimation(0, "step", false);
    spine->addAnimation(0, "rest", true);
    // Disposes the spine from inside its own callback. The remaining updates then run on a
    // disposed spine and must neither fail nor log anything.
    spine->onAnimationComplete.add(bind(spine.get(), [&](int) { spine->dispose(); }));
    for (int i = 0; i < 20; ++i) spine->update(100);
    EXPECT_EQ(log, "foot end0 ");
}
