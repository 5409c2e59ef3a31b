/*
 * Times tiles drawn by the engine against as many quads drawn by SDL, then a larger and sparser
 * floor, and lookups by name in a tree. Each benchmark builds its scene before the timed loop, so
 * that only frames or lookups are measured. Both renderers take their quads from the picture that
 * page makes, and fixed seeds give the same scene in every run. A drawing pass ends in glFinish on
 * both sides, which makes them comparable.
 */
#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/gui/GUIElement.h"
#include "engine/node/GNode.h"
#include "engine/testing/OffscreenStage.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tilemap/GTileMap.h"
#include <SDL.h>
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>
#include <random>

// The engine beside SDL's own renderer, in one run: the machines' speed varies, so only the relation counts. The first
// argument is the picture's width; a tiny one shows what the processor does, a large one what filling costs.

namespace {

constexpr int LAYERS = 13, COLUMNS = 35, ROWS = 20; // 9,100 quads, as a mine shows them
constexpr double CELL = 60;

// Eight by eight blocks of 64 pixels, each of its own colour: the pixel (130, 70) lies in column
// 2, row 1 and gets 60 and 30. The largest value is 7 * 30 = 210, so neither spills out of its
// byte.
Ref<GBitmap> page() {
    Ref<GBitmap> picture = make<GBitmap>(512, 512);
    for (int y = 0; y < 512; ++y)
        for (int x = 0; x < 512; ++x)
            picture->setPixel(x, y, 0xC0000000u | uint32_t(x / 64 * 30) << 16 | uint32_t(y / 64 * 30) << 8 | 90);
    return picture;
}

int heightOf(int width) { return width * 9 / 16; }

struct Floor {
    OffscreenStage stage;
    std::vector<Ref<GTile>> tiles;

    /// `filled`: the share of cells in each layer; the others are empty.
    Floor(int width, int columns, int rows, double filled) : stage(width, heightOf(width)) {
        if (!stage.works()) return;
        GTexture* whole = GTextureManager::createTexture("page", *page());
        // Tile 10 is cut from (128, 64). Only 60 of each block's 64 pixels are taken, the size of
        // a cell.
        for (int i = 0; i < 64; ++i)
            tiles.push_back(make<GTile>(GTextureManager::createSubTexture(
                *whole, std::to_string(i), {double(i % 8 * 64), double(i / 8 * 64), 60, 60})));
        auto* camera = GNode::createWithComponent<GCameraController>();
        Engine::instance().root()->addChild(camera->getNode());
        camera->setViewport(COLUMNS * CELL, ROWS * CELL);
        std::minstd_rand dice(7);
        for (int layer = 0; layer < LAYERS; ++layer) {
            auto* map = GNode::createWithComponent<GTileMap>();
            map->setSize(columns, rows, CELL, CELL);
            // The lowest layer has no gaps. With 0.12 in the others, the numbers 0 to 119 out of
            // 1,000 set a tile.
            for (int i = 0; i < columns * rows; ++i)
                if (layer == 0 || double(dice() % 1000) < filled * 1000) map->setTile(i, tiles[dice() % tiles.size()]);
            map->getNode()->setPosition(COLUMNS * CELL / 2, ROWS * CELL / 2);
            Engine::instance().root()->addChild(map->getNode());
        }
    }
    void run(benchmark::State& state) {
        if (!stage.works()) return state.SkipWithError("this machine has no GL");
        for (auto _ : state) {
            Engine::instance().frame(16);
            // Waits until the drawing is done; otherwise the loop would time little more than the
            // handing over of commands.
            glFinish();
        }
        state.counters["calls"] = Engine::instance().getDrawCalls();
    }
};

void quads(benchmark::State& state) { Floor(int(state.range(0)), COLUMNS, ROWS, 1).run(state); }
void floorAsInPlay(benchmark::State& state) { Floor(int(state.range(0)), 60, 60, 0.12).run(state); }

void quadsOfSdl(benchmark::State& state) {
    int width = int(state.range(0)), height = heightOf(width);
    // Both hints must be set before the step that reads them: SDL_Init for the first,
    // SDL_CreateRenderer for the second.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    SDL_Init(SDL_INIT_VIDEO);
    SDL_Window* window = SDL_CreateWindow("", 0, 0, width, height, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    SDL_Renderer* renderer = window ? SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED) : nullptr;
    if (!renderer) return state.SkipWithError(SDL_GetError());
    Ref<GBitmap> picture = page();
    SDL_Texture* texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, 512, 512);
    SDL_UpdateTexture(texture, nullptr, picture->data(), 512 * 4);
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear); // as the game's
    float zoom = float(width / (COLUMNS * CELL));
    std::minstd_rand dice(7);
    std::vector<SDL_Rect> sources;
    for (int i = 0; i < LAYERS * COLUMNS * ROWS; ++i)
        sources.push_back({int(dice() % 8 * 64), int(dice() % 8 * 64), 60, 60});
    for (auto _ : state) {
        SDL_RenderClear(renderer);
        for (size_t i = 0; i < sources.size(); ++i) {
            // Every 700 quads cover the grid once: quad 735 is cell 35, which is column 0 of row 1
            // in the second layer.
            int cell = int(i % (COLUMNS * ROWS));
            SDL_FRect target{float(cell % COLUMNS * CELL) * zoom, float(cell / COLUMNS * CELL) * zoom,
                             float(CELL) * zoom, float(CELL) * zoom};
            SDL_RenderCopyF(renderer, texture, &sources[i], &target);
        }
        // SDL collects its copies in a batch; they must be sent to GL before glFinish can wait for
        // them.
        SDL_RenderFlush(renderer);
        glFinish();
    }
    SDL_DestroyTexture(texture);
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void tenThousandNames(benchmark::State& state) {
    Ref<GUIElement> root = make<GUIElement>();
    std::vector<Ref<GUIElement>> all = {root};
    std::vector<std::string> names;
    std::minstd_rand dice(7);
    for (int i = 0; i < 2000; ++i) {
        Ref<GUIElement> element = make<GUIElement>();
        names.push_back("element" + std::to_string(i));
        element->setName(names.back());
        // The parent is any element made so far, so the tree grows to uneven depths.
        all[dice() % all.size()]->addChild(element);
        all.push_back(element);
    }
    // 7 and 2000 share no divisor, so the 10,000 lookups ask for each name five times, in leaps of
    // seven.
    for (auto _ : state)
        for (int i = 0; i < 10000; ++i)
            benchmark::DoNotOptimize(root->getChildByName(names[size_t(i * 7 % 2000)], true));
}

BENCHMARK(quads)->Name("9100 quads")->Arg(2048)->Arg(128)->Unit(benchmark::kMillisecond);
BENCHMARK(quadsOfSdl)->Name("9100 quads, SDL")->Arg(2048)->Arg(128)->Unit(benchmark::kMillisecond);
BENCHMARK(floorAsInPlay)->Name("a floor as in play")->Arg(2048)->Arg(128)->Unit(benchmark::kMillisecond);
BENCHMARK(tenThousandNames)->Name("10000 names in 2000 elements")->Unit(benchmark::kMillisecond);

} // namespace
