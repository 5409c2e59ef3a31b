/*
 * Runs loading, caching, atlas cutting and mine preloading end to end against a fake server. A
 * test asks for something, plays the server by answering a numbered entry of http->sent, then
 * calls settle, which moves a virtual clock and lets decoding, pauses and retries happen without
 * real waiting. Entries are numbered in the order of sending, retries included, so one request
 * more or less shifts all later indexes. The managers under test are shared by the whole process,
 * so the fixture empties them after each test.
 */
#include "client/testing/FakeHttpClient.h"
#include "client/timers/IdTimer.h"
#include "engine/files/BackgroundWork.h"
#include "engine/files/GFileOutput.h"
#include "engine/files/GFileSystem.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tween/GTween.h"
#include "game/backend/storage/LocalStorageService.h"
#include "game/media/assets/AssetManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/AssetsPreloader.h"
#include "game/media/assets/MissingAssets.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/assets/ScrollAssetsCache.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace {

// The pixels are left as they are, but the bytes are a real PNG, so the decoder runs and the size
// can be checked afterwards.
std::string picture(int width, int height) { return make<GBitmap>(width, height)->encodePng(); }

// Puts a file among those that come with the game, apart from the download cache under
// storageDirectory. It is flushed so that the bytes are on disk when the test goes on to load
// them.
void write(const std::string& path, const std::string& bytes) {
    Ref<GFileOutput> file = make<GFileOutput>(GFileSystem::applicationDirectory + "/" + path);
    file->writeBytes(bytes);
    file->flush();
}

struct Assets : testing::Test {
    // The process id keeps test runs side by side from wiping each other's files.
    std::string folder = std::filesystem::temp_directory_path() / ("murro-assets-" + std::to_string(getpid()));
    Ref<FakeHttpClient> http = make<FakeHttpClient>();
    Assets() {
        // A killed run may have left files under a process id that has come round again. A kept
        // download would be read from disk, and the request a test counts on never sent.
        std::filesystem::remove_all(folder);
        GFileSystem::applicationDirectory = folder + "/app";
        GFileSystem::storageDirectory = folder + "/storage";
        IHttpClient::init(http);
        LocalStorageService::cdnRoot = [] { return std::string("http://cdn/"); };
    }
    // What stays registered here is found by the next test: a texture left under "a" would be
    // taken over by a new asset "a" without decoding its answer. Assets and downloads go first,
    // then the client, timers and textures they use.
    ~Assets() override {
        AssetManager::forget();
        LocalStorageService::assets()->closeDownloads();
        Object::sweep();
        IHttpClient::init(nullptr);
        GTween::disposeAll();
        IdTimer::clearAll();
        GUISkinManager::disposeAll();
        GTextureManager::disposeAll();
        std::filesystem::remove_all(folder);
    }
    // Each step finishes background work before it moves tweens and timers on by 100 ms, so a
    // result can start its timer within the same step. Tests pass a little more than the pause
    // they wait for, such as 2.2 for 2 seconds.
    void settle(double seconds = 0.1) {
        for (double t = 0; t < seconds; t += 0.1) {
            BackgroundWork::finish();
            GTween::update(100);
            IdTimer::processTick(100);
        }
        // The last tick may have started work, such as a decoding, whose result the test looks at
        // next.
        BackgroundWork::finish();
    }
};

// An id becomes a path below the cache folder, so one that is empty, absolute, or has an empty,
// "." or ".." part resolves to "" and names no file. Backslashes don't get round this.
TEST_F(Assets, NoIdLeavesTheCacheFolder) {
    LocalStorageService* cache = LocalStorageService::assets();
    for (const char* id : {"", "..", "../x", "a/../../x", "/etc/passwd", "a//b", "a\\..\\b", "."})
        EXPECT_EQ(cache->resolvePath(id), "") << id;
    EXPECT_EQ(cache->resolvePath("quarn/tiles.quarn"), folder + "/storage/assets/quarn/tiles.quarn");
    EXPECT_FALSE(cache->deleteFile(""));
}

// Both callers ask before an answer is there, so they share one request and are served in the
// order in which they asked.
TEST_F(Assets, AFileIsFetchedOnceAndKept) {
    LocalStorageService* cache = LocalStorageService::assets();
    std::string heard;
    auto done = [&](const char* who) {
        return bind([&heard, who](const Resource& r) { heard += who + r.bytes + ";"; });
    };
    auto failed = bind([&](const LoadError& e) { heard += "failed " + e.message; });
    cache->load("a/b.txt", done("1"), failed);
    cache->load("a/b.txt", done("2"), failed);
    ASSERT_EQ(http->sent.size(), 1u);
    EXPECT_EQ(http->sent[0].exchange.url, "http://cdn/a/b.txt?ver=0");
    http->answer(0, ""); // nothing came: tried again after 2 seconds
    settle(2.2);
    ASSERT_EQ(http->sent.size(), 2u);
    // Twenty seconds hold both the wait for the silent server and the pause after it, which has
    // grown from 2 to 4 seconds.
    settle(20); // no answer at all counts as a failure too
    ASSERT_EQ(http->sent.size(), 3u);
    http->answer(http->sent.size() - 1, "text");
    settle();
    EXPECT_EQ(heard, "1text;2text;");
    // With no client nothing can be sent, so the third text can only come from what was kept.
    IHttpClient::init(nullptr); // the server has gone
    cache->load("a/b.txt", done("3"), failed);
    settle();
    EXPECT_EQ(heard, "1text;2text;3text;");
}

// The pauses double: 2, 4, 8 and 16 seconds, which is 2 << i. The fifth failure is final and
// reported to the caller; the 32 seconds that the loop then lets pass would reveal a sixth
// request.
TEST_F(Assets, GivesUpAfterFiveAttempts) {
    std::string message;
    LocalStorageService::assets()->load("x", {}, bind([&](const LoadError& e) { message = e.message; }));
    for (int i = 0; i < 5; ++i) {
        ASSERT_EQ(int(http->sent.size()), i + 1);
        http->answer(size_t(i), "", 500);
        settle(2 << i); // the pause before the next one
        settle(0.2);
    }
    EXPECT_EQ(message, "Cant load:http://cdn/x?ver=0 error 500");
    EXPECT_EQ(http->sent.size(), 5u);
}

// At first neither atlas file exists, and the screen must still report that it is ready. An atlas
// shared by two screens lives until the second one lets go.
TEST_F(Assets, AScreenOpensThoughItsAtlasIsBroken) {
    static PackageDescriptor* atlas = PackageDescriptor::createAtlas("assets/test/t.xml", "assets/test/t.png");
    Ref<ScreenAssetWrapper> one = make<ScreenAssetWrapper>(nullptr, "one", atlas, true),
                            two = make<ScreenAssetWrapper>(nullptr, "two", atlas, true);
    int ready = 0;
    Callback<> callback = bind([&] { ++ready; });
    one->initialize(callback);
    // The same callback given again while loading runs is called once, not twice.
    one->initialize(callback);
    settle(0.5);
    EXPECT_EQ(ready, 1);
    EXPECT_TRUE(one->isInitialized());
    one->dispose();

    write("assets/test/t.xml", R"(<a><s name="test_part" x="0" y="0" width="4" height="4"/></a>)");
    write("assets/test/t.png", picture(8, 8));
    // After dispose the wrapper starts afresh and finds the files written above. ready goes from 1
    // to 3, once for each screen.
    one->initialize(callback); // tried again
    two->initialize(callback);
    settle(0.5);
    EXPECT_EQ(ready, 3);
    EXPECT_TRUE(GTextureManager::getTexture("test_part"));
    one->dispose();
    EXPECT_TRUE(GTextureManager::getTexture("test_part")); // the other screen still shows it
    two->dispose();
    EXPECT_FALSE(GTextureManager::getTexture("test_part"));
}

TEST_F(Assets, GroupsEndOnceEach) {
    AssetManager* manager = AssetManager::getInstance();
    ImageAsset *a = manager->createImageAsset("a", "a"), *b = manager->createImageAsset("b", "b");
    // The id alone names an asset: a different source under a known id is ignored, and asking for
    // that id as another kind gives null.
    EXPECT_EQ(manager->createImageAsset("a", "other"), a);
    EXPECT_EQ(manager->createTiledAsset("a", "a", 0, 0, 8, 8), nullptr);
    std::string ended;
    manager->loadAssets({a, b}, bind([&] { ended += "1"; }));
    manager->loadAssets({b}, bind([&] { ended += "2"; }));
    http->answer(0, picture(20, 10));
    settle();
    EXPECT_EQ(ended, "");
    // Request 0 was for a; 1 to 5 are the attempts for b, which both groups wait for but which is
    // fetched once. 17 seconds outlast the longest pause between attempts, 16. A failure ends a
    // group just as a success does.
    for (size_t i = 1; i < 6; ++i, settle(17)) http->answer(i, "", 404);
    EXPECT_EQ(ended, "12");
    EXPECT_TRUE(a->getTexture());
    EXPECT_TRUE(b->isFailed());
    // The picture is there already, so the group ends inside the call, with no settle.
    manager->loadAssets({a}, bind([&] { ended += "3"; }));
    EXPECT_EQ(ended, "123");
    // Stands for two owners, as BaseAssetsWrapper::keep would have counted them. Each disposeAsset
    // takes one away.
    a->users = 2;
    manager->disposeAsset(a);
    EXPECT_TRUE(GTextureManager::getTexture("a")) << "somebody else still shows it";
    manager->disposeAsset(a);
    EXPECT_FALSE(GTextureManager::getTexture("a"));
}

/// A hotel's Wi-Fi answers with its own page, a phone loses a block: neither may keep a mine closed.
TEST_F(Assets, ABrokenPictureIsFetchedOnceMoreAndThenDoneWithout) {
    LocalStorageService* cache = LocalStorageService::assets();
    AssetManager* manager = AssetManager::getInstance();
    const std::string page = "<html>Log in</html>", whole = picture(20, 10);
    std::string damaged = whole;
    damaged[50] ^= 0x55; // only the decoder can find that
    // kept is what the cache holds before the load, answers is what the server sends in turn, and
    // hasTexture tells whether a picture comes of it.
    struct Case {
        std::string kept;
        std::vector<std::string> answers;
        bool hasTexture;
    };
    // A broken answer earns one more request: page then whole gives a picture, page twice gives
    // none. A broken file in the cache is replaced by a good answer in the same way; the last case
    // keeps just the first 43 bytes of the picture.
    const Case cases[] = {{"", {page, whole}, true},           {"", {page, page}, false}, {"", {damaged, whole}, true},
                          {"", {damaged, damaged}, false},     {page, {whole}, true},     {damaged, {whole}, true},
                          {whole.substr(0, 43), {whole}, true}};
    int number = 0;
    for (const auto& [kept, answers, hasTexture] : cases) {
        std::string name = "p" + std::to_string(++number);
        // This is the path under which an image of that name is looked up. The settle below lets
        // the writing end before load reads it.
        if (!kept.empty()) cache->writeBytes("mobile/graphics/all/" + name + ".png", kept);
        settle();
        ImageAsset* asset = manager->createImageAsset(name, name);
        asset->load();
        settle();
        for (const std::string& answer : answers) {
            // The last entry is the request now open, and 2.2 seconds outlast the pause of 2
            // before a retry.
            http->answer(http->sent.size() - 1, answer);
            settle(2.2);
        }
        // An asset without its picture still counts as loaded, so that whoever waits can go on.
        // Broken bytes must not stay in the cache, or the next load would read them again.
        EXPECT_TRUE(asset->isLoaded()) << name;
        EXPECT_EQ(bool(asset->getTexture()), hasTexture) << name;
        EXPECT_EQ(cache->hasOnLocal("mobile/graphics/all/" + name + ".png"), hasTexture) << name;
        if (hasTexture) continue;
        // Being loaded without a picture doesn't stop a later group from asking for it: a new
        // request goes out.
        manager->loadAssets({asset}, {}); // he is out of the hotel, and looks again
        http->answer(http->sent.size() - 1, whole);
        settle();
        EXPECT_TRUE(asset->getTexture()) << name;
    }
}

/// Assets outlive the session: one that waited for ever could never be loaded again, and its mine never be entered.
TEST_F(Assets, WhoWaitsHearsThatDownloadsEndWithTheSession) {
    AssetManager* manager = AssetManager::getInstance();
    ImageAsset *a = manager->createImageAsset("a", "a"), *b = manager->createImageAsset("b", "b");
    std::string ended;
    manager->loadAssets({a, b}, bind([&] {
                            ended += "1";
                            // Asks for b again from inside the closing of the downloads. The new
                            // download must survive that closing, and the comparison with "1" lets
                            // it be started only once.
                            if (ended == "1") manager->loadAssets({b}, bind([&] { ended += "2"; })); // at once
                        }));
    LocalStorageService::assets()->closeDownloads();
    EXPECT_EQ(ended, "1");
    EXPECT_TRUE(a->isFailed());
    manager->loadAssets({a}, bind([&] { ended += "3"; }));
    for (size_t i = 0; i < http->sent.size(); ++i) http->answer(i, picture(2, 2));
    settle();
    // Only the length is compared, because groups 2 and 3 may end in either order.
    EXPECT_EQ(ended.size(), 3u);
    EXPECT_TRUE(a->getTexture() && b->getTexture());
}

TEST_F(Assets, WhoAsksAgainWaitsForNoPauseAndNoDeadConnection) {
    ImageAsset* asset = AssetManager::getInstance()->createImageAsset("a", "a");
    asset->load();
    // The increment comes before settle, so the waits are 4, 8 and 0.1 seconds. The first two
    // cover the pauses of 2 and 4; the pause of 8 after the third failure has only just begun.
    for (size_t i = 0; i < 3; ++i, settle(i == 3 ? 0.1 : 2 << i)) http->answer(i, "", 500);
    ASSERT_EQ(http->sent.size(), 3u) << "the next attempt comes in eight seconds";
    // Asking again cuts the running pause short and sends at once.
    asset->load();
    ASSERT_EQ(http->sent.size(), 4u);
    asset->load(); // it has just begun
    ASSERT_EQ(http->sent.size(), 4u);
    settle(4);
    // The age of the open request decides: a fresh one was left alone above, but after 4 seconds
    // without an answer it is closed and replaced.
    asset->load();
    ASSERT_EQ(http->sent.size(), 5u);
    EXPECT_FALSE(http->sent[3].open);
    http->answer(4, picture(2, 2));
    settle();
    EXPECT_TRUE(asset->getTexture());
}

TEST_F(Assets, WhatDidntComeIsAskedForAsLongAsItsOwnerIsThere) {
    Ref<ScreenAssetWrapper> screen = make<ScreenAssetWrapper>(nullptr, "screen");
    Ref<ScrollAssetsCache> shelf = make<ScrollAssetsCache>(screen);
    // Created without being queued. The shelf hands it to the screen when update finds it among
    // the visible ones, and the screen's loadAssets then sends the request.
    ImageAsset* card = screen->createAsset("card", false, "graphics/map/", false);
    shelf->addToVisible(card);
    ASSERT_TRUE(shelf->update());
    screen->loadAssets();
    auto fail = [&] { // all that is asked for in the next two minutes
        // The whole list is answered anew each second, because retries are added to it while time
        // passes.
        for (int i = 0; i < 120; ++i, settle(1))
            for (size_t request = 0; request < http->sent.size(); ++request) http->answer(request, "", 500);
    };
    fail();
    // One round is five attempts, so more than ten requests mean that a third round has begun
    // without anybody calling loadAssets again.
    EXPECT_GT(http->sent.size(), 10u);
    EXPECT_FALSE(shelf->update()) << "the screen asks already";

    // He leaves and comes back: it is asked for at once.
    screen->dispose();
    // Lets the attempts end that were still running when the screen went. From then on nobody
    // wants the card, and 100 seconds must bring no new request.
    fail();
    size_t before = http->sent.size();
    settle(100);
    EXPECT_EQ(http->sent.size(), before);
    screen->initialize({});
    shelf = make<ScrollAssetsCache>(screen);
    shelf->addToVisible(card);
    ASSERT_TRUE(shelf->update());
    screen->loadAssets();
    http->answer(http->sent.size() - 1, picture(2, 2));
    settle();
    EXPECT_TRUE(card->getTexture());
}

TEST_F(Assets, WhatDidntComeIsAskedForSoonAfterTheNetwork) {
    Ref<MissingAssets> missing = make<MissingAssets>();
    int asked = 0;
    // All three calls name one id, so the later wait takes the place of the earlier one. The third
    // pause is longer than 30 seconds, and one callback is pending, not three.
    for (int i = 0; i < 3; ++i) missing->wait("x", bind([&] { ++asked; })); // each pause is longer
    settle(30);
    EXPECT_EQ(asked, 0);
    // A file that arrives, whichever it is, shows that the network is back, and shortens the pause
    // to at most 16 seconds.
    LocalStorageService::assets()->load("another", {}, {});
    http->answer(0, "text");
    settle(16);
    EXPECT_EQ(asked, 1);
}

TEST_F(Assets, APictureStaysAsLongAsSomebodyShowsIt) {
    Ref<BaseAssetsWrapper> screen = make<BaseAssetsWrapper>(nullptr), popup = make<BaseAssetsWrapper>(nullptr),
                           hasty = make<BaseAssetsWrapper>(nullptr);
    popup->createAsset("p");
    popup->loadAssets();
    http->answer(0, picture(20, 10));
    settle();
    // enqueueAsset takes a loaded picture for its new owner at once. That makes two users, so one
    // is left when the popup goes.
    screen->createAsset("p"); // it is there already: nothing to load
    popup->dispose();
    EXPECT_TRUE(GTextureManager::getTexture("p"));
    screen->dispose();
    EXPECT_FALSE(GTextureManager::getTexture("p"));
    hasty->createAsset("late");
    hasty->loadAssets();
    // The owner goes before the answer comes, so no user is counted on arrival, and letGoUnused
    // disposes of the picture a tick later.
    hasty->dispose();
    http->answer(1, picture(20, 10));
    settle(0.3);
    EXPECT_FALSE(GTextureManager::getTexture("late")) << "nobody waits for it any more";
}

TEST_F(Assets, ASkinWaitsForItsPicture) {
    // Constructing the skin registers it under its name: the reference is dropped here, yet
    // getSkin finds it below.
    make<AssetSkin>("asset");
    Ref<GUIElement> element = make<GUIElement>(GUISkinManager::getSkin("asset"));
    auto* skin = dynamic_cast<AssetSkin*>(element->getSkin());
    ASSERT_TRUE(skin);
    ImageAsset* asset = AssetManager::getInstance()->createImageAsset("p", "p");
    // The anchor of 20 holds only while the loading picture is shown. 100 is the width to fit: a
    // picture 200 wide is scaled by 0.5, and its height of 50 becomes 25.
    skin->attachAsset(asset, 100, 20);
    EXPECT_EQ(skin->getTextureId(), "loading_big");
    EXPECT_EQ(element->getAnchorY(), 20);
    asset->load();
    http->answer(0, picture(200, 50));
    settle();
    EXPECT_EQ(element->getAnchorY(), 0);
    EXPECT_EQ(skin->getScaleX(), 0.5);
    EXPECT_EQ(element->getFinalHeight(), 25);

    Ref<ScreenAssetWrapper> screen = make<ScreenAssetWrapper>(nullptr, "screen");
    // Created through a screen, whose MissingAssets asks again after the five failed attempts,
    // requests 1 to 5. The skin then takes the picture of request 6 without being attached anew.
    ImageAsset* late = screen->createAsset("late");
    skin->attachAsset(late, 100);
    screen->loadAssets();
    for (size_t i = 1; i < 6; ++i, settle(17)) http->answer(i, "", 500);
    EXPECT_FALSE(skin->getTexture());
    ASSERT_EQ(http->sent.size(), 7u) << "after a while it is asked for again";
    http->answer(6, picture(200, 100));
    settle();
    EXPECT_EQ(element->getFinalHeight(), 50);
    screen->dispose();
    element->dispose();
}

TEST_F(Assets, FramesAreCutWithTheirBorder) {
    AnimatedAsset* strip = AssetManager::getInstance()->createAnimatedAsset("s", "s", 0, 0, 30, 20, 5);
    // Before loading, a strip names the placeholder, while a sheet names nothing, since its number
    // of frames follows from the picture's size.
    EXPECT_EQ(strip->getTextureIds("mine"), (std::vector<std::string>{"dev"}));
    TiledAsset* sheet = AssetManager::getInstance()->createTiledAsset("t", "t", 0, 0, 64, 64);
    EXPECT_TRUE(sheet->getTextureIds("mine").empty());
    strip->load();
    sheet->load();
    http->answer(0, picture(100, 60));
    http->answer(1, picture(265, 300));
    settle();
    // Frames of 30 by 20 lie in cells of 32 by 22. A width of 100 holds three columns, so frame 4
    // is in column 1 of row 1, at 32, 22. The sheet's cells are 66 wide and high: 265 / 66 and 300
    // / 66 both give 4, hence 16 frames.
    EXPECT_EQ(strip->getParts()[4].area, (GRectangle{32, 22, 32, 22}));
    EXPECT_EQ(strip->getTextureIds("mine")[2], "mine_s_X|X_2");
    EXPECT_EQ(sheet->getTextureIds("mine").size(), 16u);
}

TEST_F(Assets, AnAtlasIsPackedFromTheTurnedPicture) {
    ImageAsset* asset = AssetManager::getInstance()->createImageAsset("fossil", "fossil");
    asset->setKeepBitmap(true);
    // Set before the picture is there, the flip is applied when it comes: the painted column 0 of
    // 4 ends up as column 3.
    asset->flipX();
    asset->load();
    Ref<GBitmap> loaded = make<GBitmap>(4, 2);
    loaded->fill(0, 0, 1, 2, 0xFFFF0000);
    http->answer(0, loaded->encodePng());
    settle();
    EXPECT_EQ(asset->getBitmap()->getPixel(3, 0), 0xFFFF0000);
    // A quarter turn makes 2 by 4 of 4 by 2. Each change starts from the unturned picture, so
    // rotate(0) and a second flip, which cancels the first, bring the column back to 0.
    asset->rotate(90);
    EXPECT_EQ(asset->getParts()[0].area, (GRectangle{0, 0, 2, 4}));
    asset->rotate(0);
    asset->flipX();
    EXPECT_EQ(asset->getBitmap()->getPixel(0, 0), 0xFFFF0000);
}

// Stores the plan's callback instead of calling it, so a test decides when the plan comes, if at
// all, and can see from done whether it was asked for. It is installed as the instance for as long
// as it lives.
struct Mines : IMineGraphics {
    Callback<const std::vector<Dynamic>&> done;
    void loadFloors(int, const Callback<const std::vector<Dynamic>&>& callback) override { done = callback; }
    std::string backgroundGraphic(int id) override { return "bg" + std::to_string(id); }
    std::string backgroundSound(int) override { return "hum"; }
    std::string addonGraphic(int) override { return ""; }
    std::string subtypeGraphic(int id) override { return "sub" + std::to_string(id); }
    std::string draggableGraphic(int) override { return ""; }
    std::string tokenGraphic(int) override { return ""; }
    std::string objectGraphic(int id, const std::string&) override { return "skin" + std::to_string(id); }
    Mines() { instance = this; }
    ~Mines() override { instance = nullptr; }
};

TEST_F(Assets, MinesArePreloadedOneFileAtATime) {
    Mines mines;
    AssetsPreloader* preloader = AssetManager::getInstance()->getAssetsPreloader();
    preloader->preloadMine(5);
    preloader->pause();
    preloader->unpause(); // the plan isn't read yet: the mine must not count as done
    // Lists may come as an array, like exit, or as one bare object, like loot_area, and both must
    // be read. In spawning_subtypes the number after each colon counts: "1:4,2:9" gives sub4 and
    // sub9.
    mines.done(std::vector<Dynamic>{
        Dynamic::fromJson(R"({"backgrounds":{"background":{"id":"3"}},"exits":{"exit":[{"mobile_asset":"exit"}]},
        "loot_areas":{"loot_area":{"object_id":7,"type":"murro_skin"}},"mobile_assets":{"spawning_subtypes":"1:4,2:9"}})")});
    // Waking up while a file is on its way must not start another beside it.
    for (int i = 0; i < 3; ++i) preloader->pause(), preloader->unpause();
    EXPECT_EQ(http->sent.size(), 1u);
    std::vector<std::string> urls;
    // The list grows while the loop runs, as each answer brings the next request; it ends when the
    // preloader asks for nothing more.
    for (size_t i = 0; i < http->sent.size(); ++i) {
        urls.push_back(http->sent[i].exchange.url);
        // The sixth file is the sound, which needs the opening bytes of an Ogg file instead of a
        // PNG.
        http->answer(i, i == 5 ? "OggS" : picture(1, 1));
        settle();
    }
    EXPECT_EQ(urls, (std::vector<std::string>{"http://cdn/mobile/graphics/all/bg3.png?ver=0",
                                              "http://cdn/mobile/graphics/all/exit.png?ver=0",
                                              "http://cdn/mobile/graphics/all/sub4.png?ver=0",
                                              "http://cdn/mobile/graphics/all/sub9.png?ver=0",
                                              "http://cdn/mobile/graphics/gui/murro_skin/skin7.png?ver=0",
                                              "http://cdn/mobile/sounds/ogg/hum.ogg?ver=0"}));
}

TEST_F(Assets, ASessionThatEndsLeavesItsMinesToTheNext) {
    AssetsPreloader* preloader = AssetManager::getInstance()->getAssetsPreloader();
    const std::vector<Dynamic> floors = {
        Dynamic::fromJson(R"({"exits":{"exit":[{"mobile_asset":"one"},{"mobile_asset":"two"}]}})")};
    // The session ends once while the plan is awaited and once with the first file on its way.
    // Only the second round sends anything, hence one request after both.
    for (bool isPlanRead : {false, true}) {
        Mines ended;
        preloader->preloadMine(5);
        preloader->unpause(); // the first screen is there
        if (isPlanRead) ended.done(floors);
        preloader->mineGraphicsGone();
        IMineGraphics::instance = nullptr;
        LocalStorageService::assets()->closeDownloads();
    }
    EXPECT_EQ(http->sent.size(), 1u);
    Mines next;
    preloader->unpause();
    ASSERT_TRUE(next.done);
    next.done(floors);
    // Request 0 ended with its session, so "one" is fetched again as request 1 and "two" as
    // request 2, three in all.
    for (size_t i = 1; i < http->sent.size(); ++i, settle()) http->answer(i, picture(1, 1));
    EXPECT_EQ(http->sent.size(), 3u);
    // Emptied so that a new request for the plan would show.
    next.done = {};
    preloader->preloadMine(5);
    EXPECT_FALSE(next.done) << "all of it is here";
}

TEST_F(Assets, AMineOfWhichSomethingDidntComeIsPreloadedWhenItIsAskedForAgain) {
    AssetsPreloader* preloader = AssetManager::getInstance()->getAssetsPreloader();
    Mines mines;
    preloader->preloadMine(5);
    mines.done({Dynamic::fromJson(R"({"exits":{"exit":{"mobile_asset":"exit"}}})")});
    // These are all the attempts for the mine's only file. After the last one the mine is
    // forgotten, so preloadMine asks for its plan again.
    for (size_t i = 0; i < 5; ++i, settle(17)) http->answer(i, "", 500);
    mines.done = {};
    preloader->preloadMine(5);
    EXPECT_TRUE(mines.done);
}

} // namespace
