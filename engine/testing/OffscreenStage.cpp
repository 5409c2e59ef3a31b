#include "engine/testing/OffscreenStage.h"
#include "engine/Engine.h"
#include "engine/context/GLContext.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/text/GFontManager.h"
#include "engine/textures/GTexture.h"
#include "engine/textures/GTextureManager.h"
#include <SDL.h>

OffscreenStage::OffscreenStage(int width, int height) {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_Init(SDL_INIT_VIDEO)) return;
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    auto* window = SDL_CreateWindow("", 0, 0, width, height, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    _window = window;
    _gl = window ? SDL_GL_CreateContext(window) : nullptr;
    if (!_gl) return;
    Engine::instance().resize(0, 0, width, height);
    Engine::instance().initialize(make<GLContext>());
}

OffscreenStage::~OffscreenStage() {
    Engine& engine = Engine::instance();
    engine.disposeAll();
    GUISkinManager::disposeAll();
    GFontManager::disposeAll();
    for (GTexture* texture : GTextureManager::getTextures()) texture->dispose();
    if (IGContext* context = engine.getContext()) {
        Ref<IGContext> held = context;
        held->dispose();
        engine.initialize(nullptr);
    }
    Object::sweep();
    if (_gl) SDL_GL_DeleteContext(_gl);
    if (_window) SDL_DestroyWindow(static_cast<SDL_Window*>(_window));
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Ref<GBitmap> OffscreenStage::frame(double milliseconds) {
    Engine::instance().frame(milliseconds);
    return Engine::instance().getContext()->readPixels();
}
