#include "desk/driver/Driver.h"
#include "base/Class.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/http/IHttpClient.h"
#include "desk/driver/SceneFinder.h"
#include "desk/driver/Showroom.h"
#include "engine/Engine.h"
#include "engine/GDebug.h"
#include "engine/context/GLContext.h"
#include "engine/files/BackgroundWork.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileSystem.h"
#include "engine/input/GPointer.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTexture.h"
#include "engine/textures/GTextureManager.h"
#include "game/Core.h"
#include "game/screens/Curtain.h"
#include "host/boot/BrindleSplashScreen.h"
#include "host/boot/HostApplication.h"
#include "host/device/HostDevice.h"
#include "host/device/HostDeviceInfo.h"
#include "host/http/HostHttpClient.h"
#include <algorithm>
#include <chrono>
#include <cmath>
#include <filesystem>
#include <iostream>
#include <stdexcept>
#include <sys/resource.h>

namespace {

constexpr double PATIENCE = 3000; // milliseconds of real time for a server's answer
constexpr double LONGEST_WAIT = 30; // seconds of the game

[[noreturn]] void fail(const std::string& reason) { throw std::runtime_error(reason); }

/// A line's words; what stands in quotes is one, and keeps them.
Driver::Words wordsOf(const std::string& line) {
    Driver::Words words;
    std::string word;
    bool quoted = false;
    for (char c : line + " ") {
        if (c == '"') quoted = !quoted;
        if (c == '#' && !quoted && word.empty()) break;
        if (quoted || (c != ' ' && c != '\t' && c != '\r')) word += c;
        else if (!word.empty()) words.push_back(std::exchange(word, ""));
    }
    if (quoted) fail("a quote is not closed");
    return words;
}

std::string bare(const std::string& word) {
    return word.size() > 1 && word.front() == '"' ? word.substr(1, word.size() - 2) : word;
}

const std::string& at(const Driver::Words& words, size_t index, const char* what) {
    if (index >= words.size()) fail(std::string(what) + " is missing");
    return words[index];
}

double number(const Driver::Words& words, size_t index, const char* what) {
    auto value = parseNumber(at(words, index, what));
    if (!value) fail(std::string(what) + " is no number: " + words[index]);
    return *value;
}

double numberOr(const Driver::Words& words, size_t index, double otherwise) {
    return index < words.size() ? number(words, index, "the number") : otherwise;
}

std::optional<GPoint> pointOf(const std::string& word) {
    std::vector<std::string> parts = split(word, ",");
    if (parts.size() != 2) return {};
    auto x = parseNumber(parts[0]), y = parseNumber(parts[1]);
    if (!x || !y) return {};
    return GPoint{*x, *y};
}

GPoint point(const Driver::Words& words, size_t index) {
    auto found = pointOf(at(words, index, "a point X,Y"));
    if (!found) fail("this is no point X,Y: " + words[index]);
    return *found;
}

bool isSeen(const std::string& what) {
    auto found = SceneFinder::find(what);
    return found && found->onScreen;
}

/// Whether a person has had the time to see it.
bool takesTaps(const std::string& what) {
    auto found = SceneFinder::find(what);
    return (!Core::instance || Core::instance->getCurtain()->takesInput()) &&
           (!found || GPointer::isMeantAt(found->middle.x, found->middle.y));
}

void waitFor(Driver& driver, const std::string& what, bool seen, double seconds) {
    for (double passed = 0; isSeen(what) != seen; passed += Driver::FRAME) {
        if (passed >= seconds)
            fail(what + (seen ? " didn't appear in " : " didn't go in ") + formatNumber(seconds) + " s");
        driver.frame();
    }
}

void slide(Driver& driver, GPoint from, GPoint to, double seconds) {
    HostDevice::touch(0, HostTouch::BEGAN, from.x, from.y);
    driver.frame();
    int steps = std::max(2, roundHalfUp(seconds / Driver::FRAME));
    for (int i = 1; i <= steps; ++i) {
        double part = double(i) / steps;
        HostDevice::touch(0, HostTouch::MOVED, from.x + (to.x - from.x) * part, from.y + (to.y - from.y) * part);
        driver.frame();
    }
    HostDevice::touch(0, HostTouch::ENDED, to.x, to.y);
    driver.frame();
}

void pinch(Driver& driver, GPoint middle, double from, double to, double seconds) {
    auto fingers = [&](HostTouch::Phase phase, double distance) {
        HostDevice::touch(0, phase, middle.x - distance / 2, middle.y);
        HostDevice::touch(1, phase, middle.x + distance / 2, middle.y);
        driver.frame();
    };
    fingers(HostTouch::BEGAN, from);
    int steps = std::max(2, roundHalfUp(seconds / Driver::FRAME));
    for (int i = 1; i <= steps; ++i) fingers(HostTouch::MOVED, from + (to - from) * i / steps);
    fingers(HostTouch::ENDED, to);
}

/// The device takes another shape. What the system would tell is told in the next frame.
void setScreen(Driver& driver, const Driver::Words& words) {
    static const HostDevice::Screen usual = HostDevice::screen;
    driver.getApplication().getWindow().resize(int(number(words, 1, "the width")), int(number(words, 2, "the height")));
    HostDevice::Screen& screen = HostDevice::screen;
    screen.dpi = usual.dpi, screen.orientation = usual.orientation;
    for (size_t i = 3; i < words.size(); ++i) {
        if (words[i] == "dpi") screen.dpi = number(words, ++i, "the density");
        else if (words[i] == "left") screen.orientation = HostDevice::LANDSCAPE_LEFT_UP;
        else if (words[i] == "right") screen.orientation = HostDevice::LANDSCAPE_RIGHT_UP;
        else if (words[i] == "safe") {
            screen.safeArea = {number(words, i + 1, "x"), number(words, i + 2, "y"), number(words, i + 3, "the width"),
                               number(words, i + 4, "the height")};
            i += 4;
        } else fail("a screen has no " + words[i]);
    }
    driver.frame();
}

void leave(Driver& driver, double seconds, bool ended) {
    HostDevice::onFocusChanged().dispatch(false);
    if (ended) throw AppEnded{"", 0, seconds};
    driver.frame();
    Clock::step(seconds * 1000);
    HostDevice::onFocusChanged().dispatch(true);
    driver.frame();
    driver.frame();
}

using Time = std::chrono::steady_clock;
Time::time_point lastMeasure = Time::now(); // that of the program's start at first
double longestFrame = 0; // since then, in milliseconds, without drawing

void measure(const std::string& what) {
    rusage used{};
    getrusage(RUSAGE_SELF, &used);
    double seconds = std::chrono::duration<double>(Time::now() - lastMeasure).count();
    std::cout << what << ": " << formatNumber(std::round(seconds * 1000)) << " ms, the longest frame "
              << formatNumber(std::round(longestFrame)) << " ms, memory at most " << used.ru_maxrss / 1024 << " MB, "
              << GTextureManager::getTextureBytes() / (1 << 20) << " MB of textures, " << Object::liveCount()
              << " objects\n";
    lastMeasure = Time::now();
    longestFrame = 0;
}

std::vector<std::string> linesOf(const std::string& path) {
    Ref<GFileInput> file = make<GFileInput>(path);
    if (!file->open()) fail("Can't read " + path);
    return split(file->getBytes(), "\n");
}

/// The first and the last line of what stands below a title like `# The old lever`. Other comments follow no empty line.
std::pair<int, int> chapterOf(const std::string& path, const std::string& title) {
    std::vector<std::string> lines = linesOf(path);
    auto findTitle = [&](size_t from, const std::string& text) {
        while (from < lines.size() && !(lines[from].starts_with("# " + text) && (!from || lines[from - 1].empty())))
            ++from;
        return from;
    };
    size_t begin = findTitle(0, title);
    if (begin == lines.size()) fail(path + " has no chapter \"" + title + "\"");
    return {int(begin) + 1, int(findTitle(begin + 1, ""))};
}

/// Over white it is lighter than over black: something shines through.
bool isEmpty(uint32_t black, uint32_t white) {
    constexpr int SHADE = 24, ALIKE = 8; // of 255. Popups darken what lies below; what has moved changes its colour
    int least = 255, most = 0;
    for (int shift : {0, 8, 16}) {
        int difference = int(white >> shift & 255) - int(black >> shift & 255);
        least = std::min(least, difference), most = std::max(most, difference);
    }
    return least > SHADE && most - least < ALIKE;
}

/// Fails at an edge beside which nothing is drawn. Dark art is drawn: so the same moment is looked at over both grounds.
void expectFilled(Driver& driver) {
    auto* context = dynamic_cast<GLContext*>(Engine::instance().getContext());
    if (!context) return;
    driver.frame(true);
    Ref<GBitmap> black = context->readPixels();
    context->emptiness = 1;
    driver.getApplication().frame(0);
    Ref<GBitmap> white = context->readPixels();
    context->emptiness = 0;
    int width = black->getWidth(), height = black->getHeight();
    auto look = [&](const char* side, int x, int y, int stepX, int stepY) {
        int empty = 0, length = stepX ? width : height;
        for (int i = 0; i < length; ++i, x += stepX, y += stepY)
            empty += isEmpty(black->getPixel(x, y), white->getPixel(x, y));
        if (empty > length / 50) fail("nothing is drawn at the screen's " + std::string(side) + " edge");
    };
    look("left", 1, 0, 0, 1); // a pixel inwards: pictures may end in the middle of the last one
    look("right", width - 2, 0, 0, 1);
    look("upper", 0, 1, 1, 0);
    look("lower", 0, height - 2, 1, 0);
}

void listTextures() {
    for (GTexture* texture : GTextureManager::getTextures()) std::cout << "  " << texture->getId() << "\n";
    std::cout << "  " << GTextureManager::getTextureBytes() << " bytes\n";
}

} // namespace

Driver::Driver(HostApplication& application, std::string pictures)
    : _application(application), _pictures(std::move(pictures)) {
    addOwnWords();
}

std::map<std::string, Driver::Action>& Driver::words() {
    static auto* map = new std::map<std::string, Action>;
    return *map;
}

void Driver::addWord(const std::string& word, Action action) { words()[word] = std::move(action); }

void Driver::addOwnWords() {
    // Time
    addWord("wait", [](Driver& d, const Words& w) { d.pass(number(w, 1, "the time")); });
    addWord("frames", [](Driver& d, const Words& w) {
        for (int i = int(number(w, 1, "the count")); i > 0; --i) d.frame(false, numberOr(w, 2, FRAME));
    });
    addWord("until",
            [](Driver& d, const Words& w) { waitFor(d, at(w, 1, "the element"), true, numberOr(w, 2, LONGEST_WAIT)); });
    addWord("gone", [](Driver& d, const Words& w) {
        waitFor(d, at(w, 1, "the element"), false, numberOr(w, 2, LONGEST_WAIT));
    });

    // Fingers and keys
    addWord("finger", [](Driver& d, const Words& w) {
        static std::map<int, GPoint> places;
        int id = int(number(w, 1, "the finger's number"));
        bool isLifted = at(w, 2, "where to, or up") == "up", isDown = places.contains(id);
        if (!isLifted) places[id] = d.whereIs(w[2]);
        GPoint p = places[id];
        if (isLifted) places.erase(id);
        HostDevice::touch(id, isLifted ? HostTouch::ENDED : isDown ? HostTouch::MOVED : HostTouch::BEGAN, p.x, p.y);
        d.frame();
    });
    addWord("tap", [](Driver& d, const Words& w) {
        // Who looks for a thing taps it a moment after it has come. A thumb that taps a point doesn't look.
        constexpr int A_LOOK = 40, SPLASH = 240; // frames; a puzzle that has begun below the splash stops it
        bool looks = !pointOf(at(w, 1, "what to tap"));
        for (int i = 0; i < SPLASH && looks && BrindleSplashScreen::isShown(); ++i) d.frame();
        for (int i = 0; i < A_LOOK && looks && !takesTaps(w[1]); ++i) d.frame();
        GPoint p = d.whereIs(at(w, 1, "what to tap"));
        HostDevice::touch(0, HostTouch::BEGAN, p.x, p.y);
        d.frame();
        d.frame();
        HostDevice::touch(0, HostTouch::ENDED, p.x, p.y);
        d.frame();
    });
    addWord("press", [](Driver& d, const Words& w) {
        GPoint p = d.whereIs(at(w, 1, "what to press"));
        HostDevice::touch(0, HostTouch::BEGAN, p.x, p.y);
        d.frame();
    });
    addWord("move", [](Driver& d, const Words& w) {
        GPoint p = d.whereIs(at(w, 1, "where to"));
        HostDevice::touch(0, HostTouch::MOVED, p.x, p.y);
        d.frame();
    });
    addWord("release", [](Driver& d, const Words&) {
        if (HostDevice::touches.empty()) fail("no finger is down");
        HostDevice::touch(0, HostTouch::ENDED, HostDevice::touches[0].x, HostDevice::touches[0].y);
        d.frame();
    });
    addWord("drag", [](Driver& d, const Words& w) {
        GPoint from = d.whereIs(at(w, 1, "what to drag")), by = point(w, 2);
        slide(d, from, {from.x + by.x, from.y + by.y}, numberOr(w, 3, 0.3));
    });
    addWord("pinch", [](Driver& d, const Words& w) {
        pinch(d, point(w, 1), number(w, 2, "the first distance"), number(w, 3, "the last distance"),
              numberOr(w, 4, 0.3));
    });
    addWord("wheel", [](Driver& d, const Words& w) { HostDevice::wheelY = number(w, 1, "the turn"), d.frame(); });
    addWord("key", [](Driver& d, const Words& w) { HostDevice::keys.push_back({at(w, 1, "the key"), ""}), d.frame(); });
    addWord("type", [](Driver& d, const Words& w) {
        for (uint32_t code : codePoints(bare(at(w, 1, "the text")))) {
            HostDevice::keys.push_back({"", fromCodePoint(code)});
            d.frame();
        }
    });

    // The device
    addWord("screen", setScreen);
    addWord("crash", [](Driver&, const Words&) { throw AppEnded{"", 0, 0}; });
    addWord("leave", [](Driver& d, const Words& w) { leave(d, numberOr(w, 1, 0), w.size() > 2 && w[2] == "ended"); });
    addWord("memory", [](Driver& d, const Words&) { HostDevice::onLowMemory().dispatch(), d.frame(); });
    addWord("graphics", [](Driver& d, const Words&) { d._application.getWindow().loseGraphics(), d.frame(); });
    addWord("offline", [](Driver&, const Words&) { HostDeviceInfo::instance().online = false; });
    addWord("online", [](Driver&, const Words&) { HostDeviceInfo::instance().online = true; });

    // Looking
    addWord("see", [](Driver&, const Words& w) {
        if (!isSeen(at(w, 1, "what to see"))) fail(w[1] + " isn't on the screen");
    });
    addWord("miss", [](Driver&, const Words& w) {
        if (isSeen(at(w, 1, "what to miss"))) fail(w[1] + " is on the screen");
    });
    addWord("text", [](Driver&, const Words& w) {
        auto found = SceneFinder::find(at(w, 1, "the element"));
        if (!found) fail(w[1] + " isn't there");
        std::string text = SceneFinder::textOf(*found), expected = bare(at(w, 2, "the text"));
        if (text != expected) fail(w[1] + " says \"" + text + "\", not \"" + expected + "\"");
    });
    addWord("show", [](Driver& d, const Words& w) {
        Showroom::show(bare(at(w, 1, "the prototype")), w.size() > 2 ? bare(w[2]) : "");
        d.frame();
    });
    addWord("picture", [](Driver& d, const Words& w) {
        d.savePicture(bare(at(w, 1, "the picture's name")));
        for (const char* missing : {"\"??\"", "\"?[ NULL ]?\""})
            if (auto found = SceneFinder::find(missing)) fail("There are no words for " + SceneFinder::textOf(*found));
    });
    addWord("filled", [](Driver& d, const Words& w) {
        d.runWords({"picture", at(w, 1, "the picture's name")});
        expectFilled(d);
    });
    addWord("tree", [](Driver&, const Words&) { std::cout << SceneFinder::describe(); });
    addWord("textures", [](Driver&, const Words&) { listTextures(); });
    addWord("objects", [](Driver& d, const Words& w) {
        static int remembered = 0;
        Object::sweep();
        for (int i = 0; i < 40 && at(w, 1, "remember, same or list") == "same" && Object::liveCount() > remembered;
             ++i) {
            d.pass(0.5); // something may be moving just now
            Object::sweep();
        }
        if (at(w, 1, "remember, same or list") == "list") std::cout << Class::liveObjects() << "\n";
        else if (w[1] == "remember") remembered = Object::liveCount();
        else if (Object::liveCount() > remembered)
            fail(formatNumber(Object::liveCount() - remembered) + " objects more than before: " + Class::liveObjects());
    });
    addWord("log", [](Driver&, const Words&) { std::cout << GDebug::getLog(); });
    addWord("measure", [](Driver&, const Words& w) { measure(bare(at(w, 1, "a name"))); });
    addWord("times", [](Driver& d, const Words& w) {
        std::vector<Words> lines(1);
        for (size_t i = 2; i < w.size(); ++i) {
            if (w[i] == ";") lines.emplace_back();
            else lines.back().push_back(w[i]);
        }
        for (int i = int(number(w, 1, "the count")); i > 0; --i)
            for (const Words& line : lines) d.runWords(line);
    });
    addWord("play", [](Driver& d, const Words& w) {
        const std::string& path = at(w, 1, "a script");
        if (w.size() == 2) d.run(path);
        for (size_t i = 2; i < w.size(); ++i) {
            auto [first, last] = chapterOf(path, bare(w[i]));
            d.run(path, first, last);
        }
    });
    addWord("say", [](Driver&, const Words& w) { std::cout << bare(at(w, 1, "what to say")) << "\n"; });
}

void Driver::frame(bool shown, double seconds) {
    auto* context = dynamic_cast<GLContext*>(Engine::instance().getContext());
    if (context) context->showsScreen = shown;
    if (auto* http = dynamic_cast<HostHttpClient*>(IHttpClient::instance())) http->settle(PATIENCE);
    BackgroundWork::finish();
    Clock::step(seconds * 1000);
    Time::time_point start = Time::now();
    _application.frame(seconds);
    longestFrame = std::max(longestFrame, std::chrono::duration<double, std::milli>(Time::now() - start).count());
}

void Driver::pass(double seconds) {
    for (int frames = std::max(1, roundHalfUp(seconds / FRAME)); frames > 0; --frames) frame();
}

GPoint Driver::whereIs(const std::string& what) const {
    if (auto p = pointOf(what)) return *p;
    auto found = SceneFinder::find(what);
    if (!found) fail(what + " isn't there");
    if (!found->onScreen)
        fail(what + " lies beyond the screen, at " + formatNumber(found->middle.x) + "," +
             formatNumber(found->middle.y));
    return found->middle;
}

void Driver::savePicture(const std::string& name) {
    frame(true);
    IGContext* context = Engine::instance().getContext();
    if (_pictures.empty() || !context) return;
    std::string path = _pictures + "/" + name + ".png";
    GFileSystem::createDirectory(GFileSystem::getParent(path));
    Ref<GBitmap> picture = context->readPixels();
    if (!picture || !picture->savePng(path)) fail("can't write the picture " + path);
    // The game's files are its owner's alone; pictures are for whoever may look into their folder.
    using std::filesystem::perms;
    perms files = perms::owner_read | perms::owner_write | perms::group_read | perms::others_read;
    std::filesystem::permissions(path, std::filesystem::status(_pictures).permissions() & files);
}

void Driver::runLine(const std::string& line) { runWords(wordsOf(line)); }

void Driver::runWords(const Words& parts) {
    if (parts.empty()) return;
    auto found = words().find(parts[0]);
    if (found == words().end()) fail("there is no word " + parts[0]);
    found->second(*this, parts);
}

void Driver::run(const std::string& path, int firstLine, int lastLine) {
    int number = 0;
    for (const std::string& line : linesOf(path)) {
        if (++number < firstLine || number > lastLine) continue;
        try {
            runLine(line);
        } catch (const AppEnded& end) {
            throw AppEnded{path, number, end.seconds};
        } catch (const std::exception& error) {
            std::string reason = path + ":" + std::to_string(number) + ": " + error.what();
            try {
                savePicture("failed");
            } catch (const std::exception&) {
                // The first failure is the one to tell.
            }
            throw std::runtime_error(reason);
        }
    }
}
