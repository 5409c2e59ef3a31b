#pragma once
#include "host/device/HostWindow.h"
#include <functional>

class GBitmap;
class MurroRoot;

/// The running program: a window, the engine that draws into it, and the root component that both feed.
class HostApplication : public Object {
public:
    struct Options {
        HostWindow::Options window;
        std::string shippedFiles, storage; // folders
        std::string device; // its id; empty: the machine's own
    };
    explicit HostApplication(const Options& options); // throws std::runtime_error when it can't start
    void start();

    /// One frame of so many seconds. What goes wrong in it is reported, and the next one runs as usual.
    bool frame(double seconds); // false: an error has ended it
    /// Frame after frame in the machine's own time, until somebody quits.
    void run();
    HostWindow& getWindow() const { return *_window; }
    MurroRoot& getRoot() const { return *_root; }

protected:
    void onDispose() override;

private:
    bool attempt(const std::function<void()>& step);
    Ref<HostWindow> _window;
    Ref<MurroRoot> _root;
};
