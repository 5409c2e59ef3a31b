/*
 * Checks what timelines do to a symbol by parsing small JSON clips and applying their animation at
 * chosen times. Posed builds one clip per case, and its at() poses the symbol, passing on the time
 * of the pose before, so the order of calls within a test matters. Expected values combine the
 * setup pose with the keys.
 */
#include "engine/components/clip/ClipStructure.h"
#include "engine/components/clip/ClipStructureParser.h"
#include "engine/components/clip/animation/Animation.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include <gtest/gtest.h>

namespace {
/// One symbol at (100, 50), turned by 10 degrees, with scale 2 and the pictures "a" and "b"; one timeline moves it.
struct Posed {
    explicit Posed(const std::string& kind, const std::string& keys) {
        // The loader below gets no atlas, so it looks for pictures under npc_preview_ and their
        // path. The textures outlive one Posed in the manager, hence the check before creating
        // them.
        for (const char* id : {"npc_preview_a", "npc_preview_b"})
            if (!GTextureManager::getTexture(id)) GTextureManager::createTexture(id, *make<GBitmap>(4, 4));
        std::string timelines = "{\"" + kind + "\":[" + keys + "]}";
        // Attachment keys belong under the animation's "slots", the other kinds under "bones"; the
        // unused one stays an empty object.
        bool slot = kind == "attachment";
        std::string json = R"({"slots":[{"name":"s","bone":"arm","attachment":"a"}],
            "bones":[{"name":"arm","x":100,"y":50,"rotation":10,"scaleX":2,"scaleY":2}],
            "skins":{"default":{"s":{"a":{},"b":{}}}},
            "animations":{"move":{"slots":{"arm":)" +
                           (slot ? timelines : "{}") + R"(},"bones":{"arm":)" + (slot ? "{}" : timelines) + "}}}}";
        ClipStructureParser parser(make<GAtlasAttachmentLoader>(nullptr).get());
        data = parser.readStructureData(json, "timelineTest");
        // Each Posed reads different keys under the same name, so no structure may stay known for
        // the next one.
        ClipStructureParser::getKnownStructures().clear();
        structure = make<ClipStructure>(data.get());
    }
    Symbol& at(double time) {
        data->animations[0]->apply(structure.get(), last, time, true, nullptr, 0);
        last = time;
        return *structure->symbols[0];
    }
    // Stands for "no pose yet", as in a TrackEntry.
    double last = -1;
    Ref<ClipStructureData> data;
    Ref<ClipStructure> structure;
};
} // namespace

TEST(TimelineTest, ValuesAtTimes) {
    // The setup rotation of 10 is added: 170 gives 180 at the start, and 180 halfway gives 190.
    const char* turn = R"({"time":0,"angle":170},{"time":1,"angle":-170})";
    const char* walk = R"({"time":0},{"time":1,"x":10,"y":4})";
    // Factors of the setup scale 2: the stepped key holds 1 until the second key, so 0.999 gives 2
    // and time 1 gives 6.
    const char* jump = R"({"time":0,"x":1,"y":1,"curve":"stepped"},{"time":1,"x":3,"y":2},{"time":2,"x":1,"y":1})";
    const char* fade = R"({"time":0,"value":0},{"time":2,"value":100})";
    // The curve starts slowly: a quarter of the time covers only 1.85 of the 10, while half the
    // time covers 5.
    const char* ease = R"({"time":0,"curve":[0.25,0,0.75,1]},{"time":1,"x":10})";
    auto x = [](Symbol& s) { return s.x; };
    auto angle = [](Symbol& s) { return s.rotation; };
    auto scale = [](Symbol& s) { return s.scaleX; };
    auto alpha = [](Symbol& s) { return s.alpha; };
    struct Case {
        const char* kind;
        const char* keys;
        double time;
        double (*value)(Symbol&);
        double expected;
    } cases[] = {
        {"rotate", turn, 0.5, angle, 190}, // the short way, through 180
        {"rotate", turn, 0, angle, 180},
        {"translate", walk, 2.5, x, 105}, // every timeline repeats by itself
        {"translate", walk, 1, x, 110},
        {"scale", jump, 0.999, scale, 2},
        {"scale", jump, 1, scale, 6},
        {"scale", jump, 1.5, scale, 4},
        {"scale", jump, 2, scale, 2}, // back at the first key, where others still show the last
        {"alpha", fade, 1, alpha, 0.5},
        {"alpha", R"({"value":50},{"value":50})", 9, alpha, 0.5},
        {"translate", ease, 0.5, x, 105},
        {"translate", ease, 0.25, x, 101.85},
        {"translate", R"({"time":1,"x":5},{"time":2,"x":7})", 0.5, x, 100},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(std::string(c.kind) + " " + c.keys + " at " + std::to_string(c.time));
        // The temporary Posed lives until the end of this statement, so the symbol is still there
        // when its value is read.
        double value = c.value(Posed(c.kind, c.keys).at(c.time));
        // Makes -170 and 190 count as the same angle. The plus turns the lambda into the function
        // pointer it is compared with.
        if (c.value == +angle) value = value < 0 ? value + 360 : value;
        EXPECT_NEAR(value, c.expected, 0.05);
    }
}

// A lone key at 0.5 is expected to show its picture at 0.5 but not at 0.2 or 0.8. A key without a
// name clears the picture, and an unknown name gives none.
TEST(TimelineTest, PicturesAtTimes) {
    struct Case {
        const char* keys;
        double time;
        const char* picture;
    } cases[] = {
        {R"({"time":0,"name":"b"})", 7, "b"},
        {R"({"time":0.5,"name":"b"})", 0.5, "b"},
        {R"({"time":0.5,"name":"b"})", 0.2, ""},
        {R"({"time":0.5,"name":"b"})", 0.8, ""},
        {R"({"time":0.5,"name":"b"},{"time":1,"name":"a"})", 0.2, "b"},
        {R"({"time":0,"name":"a"},{"time":1},{"time":2,"name":"b"})", 1.5, ""},
        {R"({"time":0,"name":"a"},{"time":1},{"time":2,"name":"b"})", 2, "b"},
        {R"({"time":0,"name":"nobody"})", 0, ""},
    };
    for (const Case& c : cases) {
        Symbol& symbol = Posed("attachment", c.keys).at(c.time);
        EXPECT_EQ(symbol.attachment ? symbol.attachment->getName() : "", c.picture) << c.keys << " at " << c.time;
    }
}

TEST(TimelineTest, HidesForAPartOfEachPeriod) {
    Posed clip("hide", R"({"time":0,"hidden":false},{"time":0.5,"hidden":true},{"time":1,"hidden":false})");
    for (auto [time, hidden] : std::vector<std::pair<double, bool>>{{0, false},
                                                                    {0.4, false},
                                                                    {0.6, true},
                                                                    {0.9, true},
                                                                    {1.1, false},
                                                                    {1.4, false},
                                                                    {1.7, true},
                                                                    {2.2, false}}) {
        // Spoils the pose before each time that should show the symbol. The last one, 2.2, follows
        // the hidden 1.7, so the 7 must be gone again afterwards.
        if (!hidden) clip.structure->symbols[0]->x = 7;
        EXPECT_EQ(clip.at(time).hidden, hidden) << time;
    }
    EXPECT_EQ(clip.structure->symbols[0]->x, 100); // shown again from its setup pose

    // With a hidden first key the symbol is expected to stay hidden at each of these times, even
    // at 1, where the key says otherwise.
    Posed first("hide", R"({"time":0,"hidden":true},{"time":1,"hidden":false})");
    for (double time : {0.0, 0.5, 1.0, 1.5}) EXPECT_TRUE(first.at(time).hidden);
}

TEST(TimelineTest, StandsStillWhileHidden) {
    Posed clip("translate", R"({"time":0,"x":1},{"time":1,"x":11})");
    // 3.5 wraps to 0.5 in a period of 1, halfway from 1 to 11: 100 + 6.
    Symbol& symbol = clip.at(3.5);
    EXPECT_EQ(symbol.x, 106);
    symbol.hidden = true;
    // While hidden the local time is 0, so the first key's 1 applies.
    EXPECT_EQ(clip.at(7).x, 101);
    symbol.hidden = false;
    // The first pose after showing sets the new beginning to 7.3; 7.8 is then 0.5 into the
    // timeline.
    clip.at(7.3);
    EXPECT_NEAR(clip.at(7.8).x, 106, 1e-9);
    // 0.2 lies before that beginning of 7.3, which falls back to 0, so that 0.5 below means 0.5
    // again.
    clip.at(0.2); // a restarted track starts anew
    EXPECT_NEAR(clip.at(0.5).x, 106, 1e-9);
}

TEST(TimelineTest, FlipsWithTheTrackAndWithoutALoop) {
    Posed clip("flipX", R"({"time":0.5,"x":true},{"time":1,"x":false})");
    EXPECT_FALSE(clip.at(0.2).flipX);
    EXPECT_TRUE(clip.at(0.6).flipX);
    // A loop of length 1 would turn 1.6 into 0.6 and flip the symbol; here the last key holds
    // instead.
    EXPECT_FALSE(clip.at(1.6).flipX);
    EXPECT_FALSE(clip.at(0.1).flipX); // back before the first key: the end still holds
}

TEST(TimelineTest, ARemovedSymbolMovesNoMore) {
    Posed clip("translate", R"({"time":0,"x":1},{"time":1,"x":11})");
    clip.structure->removeSymbolByName("arm");
    // The symbol's place stays as null, so the indices held by other timelines keep their meaning.
    EXPECT_EQ(clip.structure->symbols[0], nullptr);
    EXPECT_TRUE(clip.structure->drawOrder2.empty());
    EXPECT_EQ(clip.data->animations[0]->getTimelines()[0], nullptr);
    // Passes if the animation steps over the emptied timeline.
    clip.data->animations[0]->apply(clip.structure.get(), 0, 1, true, nullptr, 0);
}
