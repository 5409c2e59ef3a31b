#include "host/device/HostWindow.h"
#include "base/Text.h"
#include "host/device/HostDevice.h"
#include "host/device/HostDeviceInfo.h"
#include <SDL.h>
#include <epoxy/gl.h>
#include <stdexcept>
#include <utility>

namespace {

SDL_Window* window(void* pointer) { return static_cast<SDL_Window*>(pointer); }

std::string nameOf(SDL_Keycode key) {
    switch (key) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return "escape";
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return "return";
    case SDLK_BACKSPACE: return "backspace";
    case SDLK_DELETE: return "delete";
    case SDLK_LEFT: return "left";
    case SDLK_RIGHT: return "right";
    case SDLK_UP: return "up";
    case SDLK_DOWN: return "down";
    case SDLK_HOME: return "home";
    case SDLK_END: return "end";
    case SDLK_TAB: return "tab";
    }
    return toLowerCase(SDL_GetKeyName(key));
}

/// Of the current GL context.
void readGraphics(DeviceChips& chips) {
    auto text = [](GLenum name) {
        const GLubyte* told = glGetString(name);
        return told ? std::string(reinterpret_cast<const char*>(told)) : "";
    };
    chips.graphics = text(GL_RENDERER);
    chips.graphicsVersion = text(GL_VERSION);
    chips.shaderLevel = epoxy_gl_version();
    chips.supportsInstancing = chips.shaderLevel >= 30;
    glGetIntegerv(GL_MAX_DRAW_BUFFERS, &chips.renderTargets);
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &chips.textureSize);
}

bool isHeldInTheHand() {
    std::string platform = SDL_GetPlatform();
    return platform == "Android" || platform == "iOS";
}

/// SDL draws into memory when it finds no display, as if there were one. Whoever chose that driver knows.
bool isSeen() {
    std::string driver = SDL_GetCurrentVideoDriver();
    return SDL_GetHint(SDL_HINT_VIDEODRIVER) || (driver != "offscreen" && driver != "dummy");
}

} // namespace

HostWindow::HostWindow(const Options& options) : _options(options) {
    if (options.headless) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // a finger is told once, as a finger
    if (SDL_Init(SDL_INIT_VIDEO | SDL_INIT_EVENTS))
        throw std::runtime_error(std::string("No display: ") + SDL_GetError());
    if (!options.headless && !isSeen())
        throw std::runtime_error("There is no display to open a window on. Without one the game plays scripts: "
                                 "--headless SCRIPT --pictures DIR");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    create(options.width, options.height);
    _gl = _window ? SDL_GL_CreateContext(window(_window)) : nullptr;
    if (!_gl) throw std::runtime_error(std::string("This machine can't draw with OpenGL ES 3: ") + SDL_GetError());
    SDL_GL_SetSwapInterval(options.headless ? 0 : 1);
    DeviceChips& chips = HostDeviceInfo::instance().chips;
    readGraphics(chips);
    SDL_DisplayMode mode;
    if (!SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window(_window)), &mode))
        chips.refreshRate = mode.refresh_rate;
    readSize();
    HostDevice::handlers.shareText = bind([](const std::string& text) { SDL_SetClipboardText(text.c_str()); });
    if (options.headless) return;
    HostDevice::handlers.keepAwake =
        bind([](bool value) { value ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); });
    HostDevice::handlers.showKeyboard = bind(this, [this](bool value, const GRectangle& field) {
        double scale = getScale();
        SDL_Rect kept{int(field.x / scale), int(field.y / scale), int(field.width / scale), int(field.height / scale)};
        if (!value) return SDL_StopTextInput();
        SDL_SetTextInputRect(&kept);
        SDL_StartTextInput();
    });
    HostDevice::handlers.openUrl = bind([](const std::string& url) { SDL_OpenURL(url.c_str()); });
}

HostWindow::~HostWindow() {
    if (_gl) SDL_GL_DeleteContext(_gl);
    if (_window) SDL_DestroyWindow(window(_window));
    SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS);
}

void HostWindow::create(int width, int height) {
    Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI;
    flags |= _options.headless ? SDL_WINDOW_HIDDEN : SDL_WINDOW_RESIZABLE;
    if (_options.fullscreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    _window =
        SDL_CreateWindow(_options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
}

void HostWindow::resize(int width, int height) {
    if (_options.headless) {
        // The size of an offscreen window is fixed: the same context draws into a new one.
        SDL_Window* last = window(_window);
        create(width, height);
        SDL_GL_MakeCurrent(window(_window), _gl);
        SDL_DestroyWindow(last);
    } else {
        SDL_SetWindowSize(window(_window), width, height);
    }
    readSize();
}

void HostWindow::loseGraphics() {
    SDL_GL_DeleteContext(_gl);
    _gl = SDL_GL_CreateContext(window(_window));
    HostDevice::onGraphicsLost().dispatch();
}

void HostWindow::readSize() {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window(_window), &width, &height);
    if (width == HostDevice::screen.width && height == HostDevice::screen.height) return;
    HostDevice::setSize(width, height);
    readSafeArea();
    if (_options.headless || !isHeldInTheHand()) return; // a monitor's density says nothing about how near one sits
    float dpi = 0;
    if (!SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window(_window)), nullptr, &dpi, nullptr))
        HostDevice::screen.dpi = dpi;
}

void HostWindow::readSafeArea() {
    SDL_Rect usable;
    int display = SDL_GetWindowDisplayIndex(window(_window));
    switch (SDL_GetDisplayOrientation(display)) {
    case SDL_ORIENTATION_LANDSCAPE: HostDevice::screen.orientation = HostDevice::LANDSCAPE_RIGHT_UP; break;
    case SDL_ORIENTATION_LANDSCAPE_FLIPPED: HostDevice::screen.orientation = HostDevice::LANDSCAPE_LEFT_UP; break;
    default: break;
    }
    // What a desk's display keeps for itself are docks, not notches, and no window is below them.
    if (_options.headless || !isHeldInTheHand() || SDL_GetDisplayUsableBounds(display, &usable)) return;
    SDL_Rect whole;
    if (SDL_GetDisplayBounds(display, &whole) || !whole.w || !whole.h) return;
    double x = HostDevice::screen.width / whole.w, y = HostDevice::screen.height / whole.h;
    HostDevice::screen.safeArea = {(usable.x - whole.x) * x, (whole.y + whole.h - usable.y - usable.h) * y,
                                   usable.w * x, usable.h * y};
}

void HostWindow::setFocus(bool focused) {
    if (_focused == focused) return;
    _focused = focused;
    HostDevice::onFocusChanged().dispatch(focused);
}

double HostWindow::getScale() const {
    int width = 0, height = 0;
    SDL_GetWindowSize(window(_window), &width, &height);
    return width && HostDevice::screen.width ? HostDevice::screen.width / width : 1;
}

void HostWindow::readEvents() {
    double width = HostDevice::screen.width, height = HostDevice::screen.height, scale = getScale();
    auto press = [](HostDevice::PointerEvent::Action action, double x, double y) {
        HostDevice::pointer.push_back({action, x, y, false});
    };
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
        case SDL_QUIT: HostDevice::quit(); break;
        case SDL_WINDOWEVENT:
            // The mouse comes and goes all the time; anything else may have cost the window its picture.
            if (event.window.event != SDL_WINDOWEVENT_ENTER && event.window.event != SDL_WINDOWEVENT_LEAVE)
                _uncovered = true;
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) readSize();
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST || event.window.event == SDL_WINDOWEVENT_MINIMIZED)
                setFocus(false);
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) setFocus(true);
            break;
        case SDL_DISPLAYEVENT: readSafeArea(); break;
        case SDL_APP_WILLENTERBACKGROUND: setFocus(false); break;
        case SDL_APP_DIDENTERFOREGROUND: setFocus(true); break;
        case SDL_RENDER_DEVICE_RESET: // the system has made a new context
            _gl = SDL_GL_GetCurrentContext();
            HostDevice::onGraphicsLost().dispatch();
            break;
        case SDL_APP_LOWMEMORY: HostDevice::onLowMemory().dispatch(); break;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT)
                press(HostDevice::PointerEvent::PRESS, event.button.x * scale, event.button.y * scale);
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT)
                press(HostDevice::PointerEvent::RELEASE, event.button.x * scale, event.button.y * scale);
            break;
        case SDL_MOUSEMOTION:
            press(HostDevice::PointerEvent::MOVE, event.motion.x * scale, event.motion.y * scale);
            break;
        case SDL_MOUSEWHEEL:
            HostDevice::wheelX += event.wheel.preciseX;
            HostDevice::wheelY += event.wheel.preciseY;
            break;
        case SDL_FINGERDOWN:
            HostDevice::touch(int(event.tfinger.fingerId), HostTouch::BEGAN, event.tfinger.x * width,
                              event.tfinger.y * height);
            break;
        case SDL_FINGERMOTION:
            HostDevice::touch(int(event.tfinger.fingerId), HostTouch::MOVED, event.tfinger.x * width,
                              event.tfinger.y * height);
            break;
        case SDL_FINGERUP:
            HostDevice::touch(int(event.tfinger.fingerId), HostTouch::ENDED, event.tfinger.x * width,
                              event.tfinger.y * height);
            break;
        case SDL_KEYDOWN:
            HostDevice::keys.push_back({nameOf(event.key.keysym.sym), "", bool(event.key.keysym.mod & KMOD_SHIFT),
                                        bool(event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI)), event.key.repeat != 0});
            if (event.key.keysym.sym == SDLK_v && HostDevice::keys.back().control && SDL_HasClipboardText())
                if (char* pasted = SDL_GetClipboardText()) {
                    HostDevice::keys.push_back({"", pasted});
                    SDL_free(pasted);
                }
            break;
        case SDL_TEXTINPUT: HostDevice::keys.push_back({"", event.text.text}); break;
        default: break;
        }
    }
}

bool HostWindow::takeUncovered() { return std::exchange(_uncovered, false); }

void HostWindow::swap() { SDL_GL_SwapWindow(window(_window)); }

void HostWindow::waitForEvents(int milliseconds) { SDL_WaitEventTimeout(nullptr, milliseconds); }
