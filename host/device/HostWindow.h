#pragma once
#include "base/Object.h"
#include <string>

/// The window that shows the game, or a picture in memory when there is no display. It turns the system's events into
/// what HostDevice tells.
class HostWindow : public Object {
public:
    struct Options {
        std::string title = "Murro";
        int width = 1600, height = 900;
        bool headless = false;
        bool fullscreen = false;
    };
    /// Throws std::runtime_error when the machine can't draw.
    explicit HostWindow(const Options& options);
    ~HostWindow() override;

    void readEvents(); // all since the last call, into HostDevice
    void swap(); // shows what was drawn, in step with the display
    bool takeUncovered(); // the system may have lost what was shown, since the last call
    void waitForEvents(int milliseconds); // in place of a frame while the game is away
    /// A headless window takes another size at once; the pictures that were loaded stay.
    void resize(int width, int height);
    void loseGraphics(); // what phones do now and then while the app is away
    bool hasFocus() const { return _focused; }

private:
    void create(int width, int height);
    void readSize();
    void readSafeArea();
    double getScale() const; // pixels a unit of the window system
    void setFocus(bool focused);
    void* _window = nullptr;
    void* _gl = nullptr;
    Options _options;
    bool _focused = true, _uncovered = true;
};
