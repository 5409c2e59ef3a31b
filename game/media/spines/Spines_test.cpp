/*
 * Tests the loading, sharing and release of skeletons, their animations and the image skin,
 * without a network or a screen. A fake HTTP client answers by hand, a test context records what
 * is drawn, and settle() drives background work, tweens and timers, so time passes only when a
 * test says so. ship() puts files into the asset storage, which stands for a network that works
 * again. Most checks compare the texture of the first quad drawn.
 */
#include "client/testing/FakeHttpClient.h"
#include "client/timers/IdTimer.h"
#include "engine/Engine.h"
#include "engine/assets/GAsset.h"
#include "engine/context/TestContext.h"
#include "engine/files/BackgroundWork.h"
#include "engine/files/GFileSystem.h"
#include "engine/gui/GUIElement.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tween/GTween.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/backend/storage/LocalStorageService.h"
#include "game/media/assets/ImageAssetSkin.h"
#include "game/media/spines/SpineExtended.h"
#include "game/media/spines/SpineManager.h"
#include "game/media/spines/SpineSkin.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace {

// The first five characters, "spine", are cut off and replaced wherever this is stored, so that
// each skeleton gets a page name of its own.
const char* ATLAS = "spine.png\nsize: 8,8\nformat: x\nfilter: x,y\nrepeat: none\npart\nrotate: false\nxy: 0,0\nsize: "
                    "8,8\norig: 8,8\noffset: 0,0\nindex: -1\n";
const char* CLIP =
    R"({"bounds":{"width":40,"height":20},"slots":[{"name":"s","bone":"b","attachment":"part"}],"bones":[{"name":"b"}],
    "skins":{"default":{"s":{"part":{}}}},"animations":{"idle":{"bones":{}}}})";

struct Spines : testing::Test {
    // The process id keeps test processes that run side by side out of each other's files.
    std::string folder = std::filesystem::temp_directory_path() / ("murro-spines-" + std::to_string(getpid()));
    Ref<FakeHttpClient> http = make<FakeHttpClient>();
    Ref<TestContext> context = make<TestContext>();
    Ref<SpineManager> manager;

    Spines() {
        std::filesystem::remove_all(folder);
        GFileSystem::storageDirectory = folder;
        IHttpClient::init(http);
        LocalStorageService::cdnRoot = [] { return std::string("http://cdn/"); };
        Engine::instance().initialize(context);
        for (const char* name : {"loading", "undefined"}) {
            std::string path = std::string("assets/loading/") + name;
            std::string atlas = ATLAS;
            // "loading" and the rest from ".png" on give the page "loading.png".
            EmbeddedData::instance()->addData(path + ".atlas", {name + atlas.substr(5), nullptr});
            EmbeddedData::instance()->addData(path + ".json", {CLIP, nullptr});
            EmbeddedData::instance()->addData(path + ".png", {"", make<GBitmap>(8, 8)});
        }
        // Made last, because its constructor already reads the two shared skeletons that were
        // registered above.
        manager = make<SpineManager>();
    }
    ~Spines() override {
        // The manager goes first, while the engine, the tweens and the timers it worked with still
        // exist.
        manager->dispose();
        IHttpClient::init(nullptr);
        GTween::disposeAll();
        IdTimer::clearAll();
        Engine::instance().initialize(nullptr);
        std::filesystem::remove_all(folder);
    }
    /// Puts a skeleton where the file cache finds it.
    void ship(const std::string& asset) {
        // "gui/a" becomes "mobile/graphics/gui/a" with three endings, and its atlas names the page
        // "a.png", from the last part of the path alone.
        std::string id = "mobile/graphics/" + asset, atlas = ATLAS;
        LocalStorageService::assets()->writeBytes(id + ".atlas",
                                                  std::filesystem::path(asset).filename().string() + atlas.substr(5));
        LocalStorageService::assets()->writeBytes(id + ".json", CLIP);
        LocalStorageService::assets()->writeBytes(id + ".png", make<GBitmap>(8, 8)->encodePng());
        settle();
    }
    void settle(double seconds = 0.5) {
        // The default of 0.5 makes five rounds of 100 milliseconds. Work is finished before the
        // clocks move, so that its results can start tweens and timers in the same round; the call
        // after the loop finishes what the last round began.
        for (double t = 0; t < seconds; t += 0.1) {
            BackgroundWork::finish();
            GTween::update(100);
            IdTimer::processTick(100);
        }
        BackgroundWork::finish();
    }
    std::string drawn(GUISkin& skin) {
        // Quads of an earlier drawing would otherwise be taken for this one. An empty text means
        // that nothing was drawn.
        context->quads.clear();
        skin.render(*context, 0, 0, 100, 100, 1, 1, 1, 1);
        return context->quads.empty() ? "" : context->quads[0].texture;
    }
};

TEST_F(Spines, ABatchLoadsWhatIsThereAndRemembersWhatIsNot) {
    ship("gui/a");
    ship("gui/b");
    EXPECT_EQ(manager->batchAddSpine("a", "gui/a")->getId(), "mobile/graphics/gui/a");
    // An id that is known keeps its loader, and the other path is ignored.
    EXPECT_EQ(manager->batchAddSpine("a", "gui/other"), manager->getSpineLoader("a"));
    manager->batchAddSpine("b", "gui/b");
    manager->batchAddSpine("gone", "gui/gone");
    manager->batchLoad();
    for (int i = 0; i < 5; ++i) {
        // The size is read anew on each pass, so a request that is sent during an answer gets its
        // 404 too. The 20 seconds after each round give the failed ones time to try again.
        for (size_t request = 0; request < http->sent.size(); ++request) http->answer(request, "", 404);
        settle(20);
    }
    EXPECT_TRUE(manager->isSpineLoaded("a"));
    EXPECT_TRUE(manager->isSpineFailed("gone"));
    EXPECT_FALSE(manager->isSpineLoaded("unknown"));
    EXPECT_EQ(manager->getSpineInstance<BaseSpine>("unknown"), nullptr);
    // The properties reach the fields of the spine by their names, so the object needs no setter
    // calls.
    Ref<AutoCreationSpine> card =
        manager->getSpineInstance<AutoCreationSpine>("a", Dynamic::object({{"id", 3}, {"index", 1}}));
    EXPECT_EQ(card->id, 3);
    EXPECT_EQ(card->index, 1);
    // The clip is made once per spine object and then kept.
    EXPECT_EQ(card->getClip(), card->getClip());
}

TEST_F(Spines, AFigureThatDidntComeIsFetchedWhenItIsAskedForAgain) {
    auto ask = [&] {
        manager->batchAddSpine("late", "gui/late");
        manager->batchLoad();
        settle();
    };
    ask();
    // Request i must have been sent before it can be answered, so each 404 is followed by 17
    // seconds in which the next attempt goes out. After the fifth the loader counts as failed.
    for (size_t i = 0; i < 5; ++i, settle(17)) http->answer(i, "", 404);
    EXPECT_TRUE(manager->isSpineFailed("late"));
    Ref<SpineSkin> skin = make<SpineSkin>();
    // Attached after the failure, so the skin shows the shared sign at once. The same skin must
    // change to its own clip later, without being attached again.
    skin->attachSpine(manager->getSpineInstance<ButtonSpine>("late"));
    EXPECT_EQ(drawn(*skin), "undefined_part");
    ship("gui/late"); // the network is back
    ask();
    EXPECT_TRUE(manager->isSpineLoaded("late"));
    EXPECT_EQ(drawn(*skin), "late_part");
    skin->dispose();
}

TEST_F(Spines, AFigureThatSomebodyWaitsForIsAskedForAgain) {
    int shown = 0;
    for (const char* id : {"late", "unwanted"}) manager->batchAddSpine(id, std::string("gui/") + id);
    // This is the only difference between the two skeletons: somebody waits for "late", nobody for
    // "unwanted".
    manager->getSpineLoader("late")->whenLoaded(bind(manager.get(), [&](SPINELoader*) { ++shown; }));
    manager->batchLoad();
    settle();
    for (size_t i = 0; i < 10; ++i) {
        http->answer(i, "", 404);
        // Two loaders with five attempts each make ten answers, and time passes after each pair.
        // After the last pair it doesn't, so the files are there before the loader that is waited
        // for asks again.
        if (i % 2 && i < 9) settle(17); // both try anew
    }
    for (const char* id : {"late", "unwanted"}) ship(std::string("gui/") + id); // the network is back
    settle(60);
    EXPECT_EQ(shown, 1);
    // Its files are there as well, but without a waiting callback or a new batch nothing asks for
    // them.
    EXPECT_FALSE(manager->isSpineLoaded("unwanted"));
}

TEST_F(Spines, ASkinWaitsForItsSpineAndSharesTheLoadingClip) {
    ship("gui/button");
    manager->batchAddSpine("button", "gui/button");
    Ref<SpineSkin> first = make<SpineSkin>(), second = make<SpineSkin>();
    int own = 0;
    // The signal is for the spine's own clip only: the loading clip that attachSpine() sets
    // doesn't count, so the number is 1 after loading.
    first->getOnSetClip().add(bind(first.get(), [&own](SpineSkin*) { ++own; }));
    // The skeleton is queued but batchLoad() hasn't run, so both skins have to start with the
    // shared loading clip.
    first->attachSpine(manager->getSpineInstance<ButtonSpine>("button"));
    second->attachSpine(manager->getSpineInstance<ButtonSpine>("button"));
    EXPECT_EQ(drawn(*first), "loading_spine_part");
    second->dispose();
    Object::sweep();
    EXPECT_EQ(drawn(*first), "loading_spine_part"); // others still show it
    manager->batchLoad();
    settle();
    EXPECT_EQ(own, 1);
    EXPECT_EQ(drawn(*first), "button_part");
    EXPECT_EQ(first->getMinWidth(), 40);
    first->setPreferred(20, 20);
    // The clip is 40 by 20. A preferred width of 20 allows a scale of 0.5, a height of 20 allows
    // 1; the smaller one counts for both, which makes the height 10.
    EXPECT_EQ(first->getMinHeight(), 10);
    Engine::instance().onUpdate.dispatch(16);

    manager->disposeSpine("button"); // the clip that shows keeps its picture
    Object::sweep();
    EXPECT_EQ(drawn(*first), "button_part");
    first->dispose();
    first = nullptr;
    Object::sweep();
    // The skin held the last reference to the spine, so the texture goes with it.
    EXPECT_EQ(GTextureManager::getTexture("button"), nullptr);
}

TEST_F(Spines, OnlySoManyLoadAtATime) {
    std::vector<Ref<SPINELoader>> loaders;
    for (int i = 0; i < 7; ++i) {
        loaders.push_back(SPINELoader::getInstance("l" + std::to_string(i), "x/" + std::to_string(i)));
        loaders.back()->load();
        // The second call must neither take another of the places nor queue the loader twice.
        loaders.back()->load();
    }
    // Five of the seven load and two wait for a place, yet a waiting one also says that it is
    // loading.
    EXPECT_EQ(SPINELoader::getLoadingCount(), 5);
    EXPECT_TRUE(loaders[6]->isLoading());
    EXPECT_EQ(SPINELoader::getInstance("l0", "y"), loaders[0].get());
    // Number 5 leaves the queue without having held a place. Number 0 then frees one, which number
    // 6 takes, so 1, 2, 3, 4 and 6 make five again.
    loaders[5]->dispose(); // while it waits: the next one takes its turn
    loaders[0]->dispose();
    EXPECT_EQ(SPINELoader::getLoadingCount(), 5);
    for (auto& loader : loaders) loader->dispose();
    EXPECT_EQ(SPINELoader::getLoadingCount(), 0);
}

TEST_F(Spines, ASkeletonStartsAnAnimationOnlyOnce) {
    GTexture* texture = GTextureManager::createTexture("hero", *make<GBitmap>(8, 8));
    Ref<SpineExtended> spine = make<SpineExtended>();
    // Asked for before init(), which must do no harm either.
    spine->playAnimation("open");
    spine->init();
    spine->playAnimation("open"); // without a skeleton: logged, no harm
    spine->getSpine()->setup(ATLAS, texture, "default");
    // The event at second 1 gives "open" its length of one second.
    spine->getSpine()->addSkeleton(
        "default", R"({"bones":[{"name":"b"}],"animations":{"open":{"events":[{"time":1}]},"idle":{}}})");
    spine->getSpine()->setActiveSkeleton("default");
    GSpine* skeleton = spine->getSpine()->getSpine();
    int ended = 0;
    skeleton->onAnimationComplete.add(bind(skeleton, [&ended](int) { ++ended; }));
    spine->playAnimation(
        "open", {.changeSkeleton = true, .loop = false}); // there is no skeleton of that name: the only one plays it
    skeleton->update(600);
    // Asking for the running animation must not restart it. 600 and 600 milliseconds pass the end
    // at 1000 once; after a restart it would stand at 600 and nothing would have ended.
    spine->playAnimation("open", {.changeSkeleton = true, .loop = false});
    skeleton->update(600);
    EXPECT_EQ(ended, 1);
    spine->playAnimation("dance");
    // An unknown name leaves the present animation in place.
    EXPECT_EQ(skeleton->getAnimation(), "open");
    spine->dispose();
    EXPECT_EQ(spine->getSpine(), nullptr);
    GTextureManager::disposeTexture("hero");
}

// An asset whose loading ends when the test calls finish(), not when data arrives.
struct PictureAsset : GAsset {
    using GAsset::GAsset;
    void dataLoaded(std::string) override {}
    void finish() { loadingDone(); }
};

TEST_F(Spines, AnImageSkinSpinsUntilItsPictureIsThere) {
    GTextureManager::createTexture("loading_asset", *make<GBitmap>(8, 8));
    Ref<ImageAssetSkin> skin = make<ImageAssetSkin>();
    Ref<PictureAsset> asset = make<PictureAsset>(nullptr, "", "chest");
    skin->setPreferred(100, 100);
    skin->attachAsset(asset);
    skin->setRotation(1);
    Engine::instance().onUpdate.dispatch(100);
    EXPECT_EQ(skin->getTextureId(), "loading_asset");
    // The spinning picture has a rotation of its own. The 1 that was set is kept for the real
    // picture and is back once that shows.
    EXPECT_NEAR(skin->getRotation(), 0.5, 1e-9);
    GTextureManager::createTexture("chest", *make<GBitmap>(200, 100));
    asset->finish();
    EXPECT_EQ(skin->getTextureId(), "chest");
    // 200 by 100 has to fit into 100 by 100: the width allows 0.5 and the height 1, so both are
    // drawn at 0.5.
    EXPECT_EQ(skin->getScaleY(), 0.5);
    Engine::instance().onUpdate.dispatch(100);
    EXPECT_EQ(skin->getRotation(), 1);
    skin->dispose();
    // A disposed skin takes no asset any more, not even one that has finished.
    skin->attachAsset(asset);
    EXPECT_EQ(skin->getTexture(), nullptr);
    GTextureManager::disposeTexture("chest");
    GTextureManager::disposeTexture("loading_asset");
}

} // namespace
