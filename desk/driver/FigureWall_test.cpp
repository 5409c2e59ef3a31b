/*
 * Builds a wall for each figure document in a fixed list of shipped folders and renders each pose
 * into a recording context. A pose passes when it leaves at least one quad or triangle there.
 * Files that can't be read make the wall throw, which fails the test too. The engine has to get
 * its context before the first wall is built, and is emptied again at the end.
 */
#include "desk/driver/FigureWall.h"
#include "engine/Engine.h"
#include "engine/components/GRenderable.h"
#include "engine/context/TestContext.h"
#include "engine/files/GFileSystem.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include <filesystem>
#include <gtest/gtest.h>

/// Every figure that the build made can be read, and shows something in each of its movements.
TEST(Figures, AllThatTheArtMadeMove) {
    // The shipped files are expected beside the test program, whatever the working directory is.
    std::filesystem::path shipped = std::filesystem::path(testing::internal::GetArgvs()[0]).parent_path() / "shipped";
    GFileSystem::applicationDirectory = shipped.string();
    Ref<TestContext> context = make<TestContext>();
    Engine::instance().initialize(context);
    int figures = 0;
    for (const char* folder : {"murro2", "murro/old", "npc", "tutorial/mine/graphics/npc", "companion", "spines",
                               "loading", "camp_upper/egypt"})
        for (auto& file : std::filesystem::directory_iterator(shipped / "assets" / folder)) {
            if (file.path().extension() != ".json") continue;
            SCOPED_TRACE(file.path().filename().string());
            Ref<GNode> wall = FigureWall::build("assets/" + std::string(folder) + "/" + file.path().filename().string(),
                                                "", 1920, 1080);
            // Steps over the labels, which sit at the odd indices. They would draw something even
            // where the figure doesn't.
            for (int i = 0; i < wall->getChildCount(); i += 2) {
                context->quads.clear();
                context->triangles.clear();
                GCamera camera;
                // Rendered directly through the node's first component, which has to be the
                // figure's renderable: the cast doesn't check it.
                static_cast<GRenderable*>(wall->getChildAt(i)->getComponents()[0].get())->render(camera, false);
                EXPECT_FALSE(context->quads.empty() && context->triangles.empty()) << i / 2;
            }
            wall->dispose();
            ++figures;
        }
    // Without a lower bound, folders that came out empty would let the test pass with nothing
    // looked at.
    EXPECT_GE(figures, 60);
    // Engine and textures are shared by the whole process, so whatever test runs next must not
    // find this one's context or pictures.
    Engine::instance().disposeAll();
    Engine::instance().initialize(nullptr);
    GTextureManager::disposeAll();
}
