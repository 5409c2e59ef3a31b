/*
 * Checks how atlas texts and clip documents are read, using small texts written into the tests.
 * The fixture builds a chain of one 64 by 32 texture, a texture loader, an atlas and an attachment
 * loader, and the parser gets the last of these. Results are remembered by clip id in a static
 * map, so the helper takes a fresh id for each read, and the map is emptied after each test.
 * Broken documents are checked by the full text of their error.
 */
#include "engine/components/clip/ClipReport.h"
#include "engine/components/clip/ClipStructureParser.h"
#include "engine/components/clip/Exception.h"
#include "engine/components/clip/animation/Animation.h"
#include "engine/components/clip/atlas/GAtlasTextureLoader.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include <gtest/gtest.h>

namespace {
// Tabs, a carriage return, a turned picture, one with a split line and one in a second block of the same image.
const char* ATLAS = "\npage.png\r\n"
                    "\tsize: 64,32\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: xy\n"
                    "arm\n  rotate: false\n  xy: 2, 4\n  size: 10, 12\n  orig: 14, 16\n  offset: 1, 3\n  index: -1\n"
                    "leg\n  rotate: true\n  xy: 20, 0\n  size: 8, 6\n  orig: 8, 6\n  offset: 0, 0\n  index: 2\n"
                    "\n\npage2.png\nformat: RGBA8888\nfilter: Nearest,Linear\nrepeat: none\n"
                    "panel\n  rotate: True\n  xy: 0, 0\n  size: 4, 4\n  split: 1, 2, 3, 4\n  orig: 4, 4, 5, 6, 7\n"
                    "  pad: 9, 9\n  offset: 0, 0\n  index: x\n";

struct ClipStructureParserTest : testing::Test {
    // Each object is built on the one before it, so the order is fixed: the atlas asks the texture
    // loader for its pages, and the attachment loader looks its pictures up in the atlas.
    void SetUp() override {
        texture = GTextureManager::createTexture("clipParserTest", *make<GBitmap>(64, 32));
        textures = make<GAtlasTextureLoader>("clipParserTest", nullptr, texture);
        atlas = make<Atlas>(ATLAS, textures.get());
        loader = make<GAtlasAttachmentLoader>(atlas.get());
    }
    // The map of known structures outlives the fixture. Left filled, it would carry data read with
    // this loader into the next test, where one case expects the map to be empty.
    void TearDown() override {
        ClipStructureParser::getKnownStructures().clear();
        loader->dispose();
    }
    Ref<ClipStructureData> read(const std::string& json) {
        return ClipStructureParser(loader.get()).readStructureData(json, "clip" + std::to_string(++number));
    }
    // A document that reads without an error gives "read", so a missing error shows up as a plain
    // mismatch of texts.
    std::string errorOf(const std::string& json) {
        try {
            read(json);
        } catch (const Exception& e) {
            return e.msg;
        }
        return "read";
    }
    // Static, so that the count runs on from test to test and no id comes twice. The test of the
    // warning also builds its expected text from it.
    static inline int number = 0;
    GTexture* texture = nullptr;
    Ref<GAtlasTextureLoader> textures;
    Ref<Atlas> atlas;
    Ref<GAtlasAttachmentLoader> loader;
};

// Both arguments are bare members without braces, and `more` must end with a comma because
// "animations" follows it directly. The skin names its pictures once by slot ("s1", which sits on
// arm) and once by bone ("leg"), so both ways of finding the symbol are covered.
std::string clipWith(const std::string& animations, const std::string& more = "") {
    return R"({"slots":[{"name":"s1","bone":"arm","attachment":"a","color":"ff000080","additive":true},
        {"name":"s0","bone":"leg","attachment":""}],
        "bones":[{"name":"root","x":10,"y":20},{"name":"arm","parent":"root","scaleX":0.5},{"name":"leg","parent":"arm"}],
        "skins":{"red":{},"default":{"s1":{"a":{"path":"arm","x":3,"scaleY":2},"b":{"type":"mesh"}},"leg":{"l":{"name":"leg"}}}},)" +
           more + R"("animations":{)" + animations + "}}";
}
} // namespace

TEST_F(ClipStructureParserTest, ReadsTextAtlases) {
    ASSERT_EQ(atlas->pages.size(), 2u);
    EXPECT_EQ(atlas->pages[0]->name, "page.png");
    EXPECT_EQ(atlas->pages[0]->uWrap, "repeat");
    EXPECT_EQ(atlas->pages[1]->width, 64); // from the texture: the size line is missing
    const AtlasRegion& arm = *atlas->findRegion("arm");
    EXPECT_EQ(arm.originalHeight, 16);
    // The right edge as a share of the page: 2 from the left plus 10 wide is 12 of 64.
    EXPECT_EQ(arm.u2, 12 / 64.0);
    EXPECT_EQ(arm.rendererObject->getId(), "clipParserTest_arm");
    const AtlasRegion& leg = *atlas->findRegion("leg");
    EXPECT_TRUE(leg.rotate);
    EXPECT_TRUE(leg.rendererObject->isRotated());
    // The atlas gives the size before the turn, 8 by 6. On the page the picture lies on its side,
    // so the rectangle is 6 wide and 8 high.
    EXPECT_EQ(leg.rendererObject->getRegion(), (GRectangle{20, 0, 6, 8}));
    EXPECT_EQ(arm.rendererObject->getPivotX(),
              1); // 14 wide with 1 cut off on the left: its middle lies 1 further right
    EXPECT_EQ(arm.rendererObject->getPivotY(), 1); // 16 high with 3 cut off below
    const AtlasRegion& panel = *atlas->findRegion("panel");
    // The atlas says "True" here, and just the lower-case word counts.
    EXPECT_FALSE(panel.rotate);
    EXPECT_EQ(panel.splits, (std::vector<int>{1, 2, 3, 4}));
    // Lines are taken by position, not by their key: the one after split has four values too, so
    // it becomes the pads although it is called orig. Its rest, "6, 7", is no number and gives 0.
    EXPECT_EQ(panel.pads, (std::vector<int>{4, 4, 5, 0})); // the fourth value takes the rest of its line
    EXPECT_EQ(atlas->findRegion("tail"), nullptr);
    // The first text lacks the colon after size, the second ends where the page still needs more
    // lines.
    EXPECT_THROW(make<Atlas>("page.png\nsize 4,4\n", textures.get()), std::runtime_error);
    EXPECT_THROW(make<Atlas>("page.png\nsize: 4,4\n", textures.get()), std::runtime_error);
}

TEST_F(ClipStructureParserTest, ReadsSymbolsAndSkins) {
    Ref<ClipStructureData> data =
        read(clipWith("", R"("pivots":[{"x":1,"y":2},{}],"skeleton":{"spine":"2.1","width":7},)"));
    // Without "bounds" the width falls back to a default. The last check of this test shows that
    // an empty "bounds" object gives 0 instead.
    EXPECT_EQ(data->boundsW, 200);
    EXPECT_EQ(data->pivots, (std::vector<GPoint>{{1, 2}, {0, 0}}));
    EXPECT_EQ(data->version, "2.1");
    EXPECT_EQ(data->hash, std::nullopt);
    const SymbolData& arm = *data->getSymbol("arm");
    EXPECT_EQ(arm.getParent()->getName(), "root");
    EXPECT_EQ(arm.scaleX, 0.5);
    // The draw index is the place in the list of slots, not of bones: arm belongs to the first
    // slot, and root has no slot, hence its -1 below.
    EXPECT_EQ(arm.drawIndex, 0);
    EXPECT_EQ(arm.attachment->x, 3);
    EXPECT_EQ(arm.attachment->scaleY, 2);
    EXPECT_EQ(arm.attachment->getTexture()->getId(), "clipParserTest_arm");
    EXPECT_EQ(arm.attachment_r, 1);
    // The last two digits of ff000080 are the alpha: 80 in hexadecimal is 128.
    EXPECT_EQ(arm.attachment_a, 128 / 255.0);
    EXPECT_TRUE(arm.attachment_add);
    const SymbolData& leg = *data->getSymbol("leg");
    EXPECT_EQ(leg.attachment, nullptr); // an empty name leaves it without, and names that
    EXPECT_EQ(leg.attachment_name, "");
    EXPECT_EQ(data->getSymbol("root")->drawIndex, -1);
    // Skins keep the order of the document, so "red" comes before "default".
    EXPECT_EQ(data->skins[0]->getName(), "red");
    // The second argument is a picture of type mesh, which gives no attachment. The numbers are
    // symbol indices in the order of the bones: arm is 1, leg is 2, and 99 is past the end.
    EXPECT_EQ(data->defaultAttachmentBase->getAttachment(1, "b"), nullptr);
    EXPECT_NE(data->defaultAttachmentBase->getAttachment(2, "l"), nullptr);
    EXPECT_EQ(data->defaultAttachmentBase->getAttachment(99, "l"), nullptr);
    EXPECT_EQ(read(clipWith("", R"("bounds":{},)"))->boundsW, 0);
}

TEST_F(ClipStructureParserTest, TypesAndDurationsOfAnimations) {
    // "type" counts just when "map" holds a value. A single key is too few for rotate and flipX,
    // which then add neither a timeline nor length, while one key is enough for hide and
    // attachment. The length is the latest key of the kept timelines, 4 out of 3 and 4, unless the
    // document gives its own, even 0.
    struct Case {
        const char* animation;
        const char* type;
        double duration;
        size_t timelines;
    } cases[] = {
        {R"({"type":"once","bones":{}})", "loop", 0, 0},
        {R"({"type":"once","map":1,"bones":{}})", "once", 0, 0},
        {R"({"map":null,"bones":{}})", "loop", 0, 0},
        {R"({"bones":{"arm":{"rotate":[{"time":3}],"hide":[{"time":2}],"flipX":[{"time":4}],"scale":[],"dance":[{},{"time":9}]}}})",
         "loop", 2, 1},
        {R"({"bones":{"arm":{"rotate":[{},{"time":3}],"flipX":[{},{"time":4}]}}})", "loop", 4, 2},
        {R"({"duration":0,"bones":{"arm":{"rotate":[{},{"time":3}]}}})", "loop", 0, 1},
        {R"({"slots":{"arm":{"attachment":[{"time":5}]},"nobody":{"attachment":[{}]}},"bones":{}})", "loop", 5, 2},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.animation);
        // The local name hides the method, hence `this->`. The reference outlives the returned Ref
        // because the map of known structures still holds the data.
        const Animation& read = *this->read(clipWith("\"a\":" + std::string(c.animation)))->getAnimation("a");
        EXPECT_EQ(read.getType(), c.type);
        EXPECT_EQ(read.duration, c.duration);
        EXPECT_EQ(read.getTimelines().size(), c.timelines);
    }
}

TEST_F(ClipStructureParserTest, NamesWhatIsWrongAndRemembersNothingOfIt) {
    auto clip = [](const std::string& slots, const std::string& bones, const std::string& skins = "{}") {
        return "{\"slots\":[" + slots + "],\"bones\":[" + bones + "],\"skins\":" + skins + ",\"animations\":{}}";
    };
    struct Case {
        std::string json, error;
    } cases[] = {
        {clip("", "{}"), "name cannot be null."},
        {clip("", R"({"name":"a","parent":"b"})"), "Parent bone not found: b"},
        {clip("{}", R"({"name":"a"})"), "symbolName cannot be null."},
        {clip(R"({"bone":"c"})", R"({"name":"a"})"), "Slot bone not found: c"},
        {clip(R"({"bone":"a","color":"ff00ff"})", R"({"name":"a"})"),
         "Color hexidecimal length must be 8, recieved: ff00ff"},
        {clipWith(R"("x":{"slots":{"arm":{"color":[{}]}},"bones":{}})"),
         "Invalid timeline type for a slot: color (arm)"},
        {clipWith(R"("x":{"bones":{"tail":{}}})"), "Symbol not found: tail"},
        {clipWith(R"("x":{})"), "The clip document has no \"bones\"."},
    };
    for (const Case& c : cases) EXPECT_EQ(errorOf(c.json), c.error) << c.json;

    // Static, so that the lambda can write to it without a capture; a capturing lambda would not
    // turn into the plain function pointer that the hook takes.
    static std::string warned;
    warned.clear();
    auto old = std::exchange(
        ClipReport::warning, +[](const std::string&, const std::string& text) { warned = text; });
    EXPECT_EQ(errorOf("no json"), "The clip document has no \"slots\".");
    // The checks before this line are EXPECT, not ASSERT, so the hook is put back even when one of
    // them fails.
    ClipReport::warning = old;
    EXPECT_EQ(warned, "Failed parse on: no json id: clip" + std::to_string(number));
    EXPECT_TRUE(ClipStructureParser::getKnownStructures().empty());

    ClipStructureParser parser(loader.get());
    Ref<ClipStructureData> first = parser.readStructureData(clipWith(""), "same");
    // The second text could not be read at all, so getting `first` back proves that a known id is
    // answered without a look at the text.
    EXPECT_EQ(parser.readStructureData("no json", "same"), first);
}
