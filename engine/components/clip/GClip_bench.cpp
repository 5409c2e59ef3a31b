/*
 * Measures the time and heap allocations of an engine frame full of animated clips. A counting
 * operator new replaces the global one. The benchmark generates one document, fills an offscreen
 * stage with clips that share it, lets some frames pass, then compares the counter before and
 * after the timed loop.
 */
#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/components/clip/GClip.h"
#include "engine/node/GNode.h"
#include "engine/testing/OffscreenStage.h"
#include "engine/textures/GTextureManager.h"
#include <atomic>
#include <benchmark/benchmark.h>
#include <cstdlib>
#include <new>

// Atomic, because operator new may be called from several threads at once.
static std::atomic<long> allocations;

void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
#pragma GCC diagnostic ignored "-Wmismatched-new-delete"
// Both forms must use free, since the memory above comes from malloc.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

/// A chain of symbols of which each turns, moves and fades, as busy as the busiest figures.
static std::string busyClip(int symbols) {
    std::string bones = R"({"name":"root"})", slots, skin, moves;
    for (int i = 0; i < symbols; ++i) {
        std::string n = "b" + std::to_string(i), comma = i ? "," : "";
        // Every fifth symbol hangs on the root again: 20 symbols make four chains of five, b5
        // under root and b6 under b5.
        bones += R"(,{"name":")" + n + R"(","parent":")" + (i % 5 ? "b" + std::to_string(i - 1) : "root") +
                 R"(","x":4,"y":3})";
        slots += comma + R"({"name":")" + n + R"(","bone":")" + n + R"(","attachment":"p"})";
        skin += comma + "\"" + n + R"(":{"p":{"path":"part"}})";
        // The keys at time 2 repeat the values of the first ones, so the loop closes without a
        // jump.
        moves += comma + "\"" + n + R"(":{"rotate":[{"curve":[0.3,0,0.7,1]},{"time":1,"angle":20},{"time":2}],
            "translate":[{},{"time":1,"x":3},{"time":2}],"alpha":[{"value":100},{"time":1,"value":60},{"time":2,"value":100}]})";
    }
    return "{\"bones\":[" + bones + "],\"slots\":[" + slots + "],\"skins\":{\"default\":{" + skin +
           "}},\"animations\":{\"busy\":{\"bones\":{" + moves + "}}}}";
}

/// The bound to hold: 200 clips of 20 symbols in a frame of 16 ms, without an allocation.
static void clipsInAFrame(benchmark::State& state) {
    OffscreenStage stage(1920, 1080);
    // The return is needed: SkipWithError only marks the run as failed and doesn't leave the
    // function.
    if (!stage.works()) {
        state.SkipWithError("no GL here");
        return;
    }
    GNode* root = Engine::instance().root();
    GCameraController* camera = GNode::createWithComponent<GCameraController>();
    root->addChild(camera->getNode());
    camera->setViewport(1920, 1080);
    Ref<GBitmap> page = make<GBitmap>(16, 16);
    page->fill(0, 0, 16, 16, 0xFFF2644B);
    GTexture* texture = GTextureManager::createTexture("bench", *page);
    std::string json = busyClip(20);
    for (int i = 0; i < state.range(0); ++i) {
        GClip* clip = GNode::createWithComponent<GClip>();
        root->addChild(clip->getNode());
        // Twenty to a row: clip 25 stands at 525,160, and the last of 200 at 1855,960, still
        // inside the stage.
        clip->getNode()->setPosition(50 + i % 20 * 95, 60 + i / 20 * 100);
        clip->setup("bench",
                    "bench.png\nsize: 16,16\nformat: x\nfilter: x,y\nrepeat: none\npart\nrotate: false\nxy: 0,0\n"
                    "size: 16,16\norig: 16,16\noffset: 0,0\nindex: -1\n",
                    texture);
        clip->addStructureLoaded("bench", json);
        clip->setActiveStructure("bench", "busy");
    }
    // Frames ahead of the count, so that what is allocated once at the start stays out of the
    // average.
    for (int i = 0; i < 10; ++i) Engine::instance().frame(16);
    long before = allocations;
    for (auto _ : state) Engine::instance().frame(16);
    // kAvgIterations divides by the number of frames, so the bound holds when this shows 0.
    state.counters["allocations"] =
        benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(clipsInAFrame)->Arg(200)->Unit(benchmark::kMillisecond);
