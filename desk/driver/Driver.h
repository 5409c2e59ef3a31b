#pragma once
#include "engine/geom/GPoint.h"
#include <climits>
#include <functional>
#include <map>
#include <string>
#include <vector>

class HostApplication;

/// Thrown by `leave 3700 ended`: while the player was away, the system ended the app. The script goes on behind that line.
struct AppEnded {
    std::string script;
    int line;
    double seconds;
};

/// Plays a script against the running game: taps what a player would tap, lets time pass in steps, checks what is on
/// the screen and saves pictures. `desk/README.md` explains its words.
class Driver {
public:
    static constexpr double FRAME = 1.0 / 60; // seconds

    Driver(HostApplication& application, std::string pictures);
    /// Runs a whole script; throws std::runtime_error that names file and line of what failed.
    void run(const std::string& path, int firstLine = 1, int lastLine = INT_MAX);
    void runLine(const std::string& line);

    using Words = std::vector<std::string>;
    void runWords(const Words& words);

    /// Whoever has something of his own to drive adds a word for it.
    using Action = std::function<void(Driver&, const Words&)>;
    static void addWord(const std::string& word, Action action);

    void frame(bool shown = false, double seconds = FRAME);
    void pass(double seconds);
    void savePicture(const std::string& name);
    // "120,80", a name or a quoted text; throws when it isn't there
    GPoint whereIs(const std::string& what) const;
    HostApplication& getApplication() const { return _application; }
    const std::string& getPictures() const { return _pictures; } // their folder; "": none are saved

private:
    static std::map<std::string, Action>& words();
    static void addOwnWords();
    HostApplication& _application;
    std::string _pictures;
};
