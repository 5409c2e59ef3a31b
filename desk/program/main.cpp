#include "base/Clock.h"
#include "base/Random.h"
#include "base/Text.h"
#include "client/Config.h"
#include "desk/chat/ChatCloud.h"
#include "desk/chat/TalkativeMembers.h"
#include "desk/driver/Driver.h"
#include "desk/driver/OtherDevice.h"
#include "desk/phone/DeskAdQuality.h"
#include "desk/phone/DeskAnalytics.h"
#include "desk/phone/DeskApple.h"
#include "desk/phone/DeskAttribution.h"
#include "desk/phone/DeskFacebook.h"
#include "desk/phone/DeskHuawei.h"
#include "desk/phone/DeskNotifications.h"
#include "desk/phone/DeskSharing.h"
#include "desk/server/Cashier.h"
#include "desk/server/FloorLedger.h"
#include "desk/server/Ledger.h"
#include "desk/server/LocalServer.h"
#include "desk/store/SimulatedFilms.h"
#include "desk/store/SimulatedOfferWall.h"
#include "desk/store/SimulatedStore.h"
#include "engine/GDebug.h"
#include "engine/files/GFileSystem.h"
#include "game/people/notifications/HostNotifications.h"
#include "game/session/CoreSession.h"
#include "host/boot/HostApplication.h"
#include "host/device/HostDevice.h"
#include "host/services/DeviceLibraries.h"
#include "host/services/StaticNativeExtension.h"
#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <iostream>
#ifdef __GLIBC__
#include <malloc.h>
#endif
#include <memory>
#include <optional>
#include <stdexcept>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

// `./play --help` prints the same file before anything is built.
constexpr const char* USAGE =
#include "desk/program/usage.inc"
    ;

struct Arguments {
    HostApplication::Options options;
    int firstLine = 1; // of the first script
    int64_t now = 1768478400000; // a Thursday noon: every run begins at the same time
    bool forgets = false; // the storage, at the end
    std::vector<std::string> scripts;
    std::string pictures, server;
    std::optional<int> serve; // the port; 0: any that is free
    bool log = false, help = false, isTester = false;
};

std::string homeFolder() {
    const char* data = std::getenv("XDG_DATA_HOME");
    if (data && *data) return std::string(data) + "/murro";
    const char* home = std::getenv("HOME");
    return std::string(home && *home ? home : ".") + "/.local/share/murro";
}

/// Keys lie there, and the id by which the server knows a guest: others on this machine have no business in it. A folder
/// that was there before, and isn't ours by its name, keeps its rights, so the files in it need their own.
void keepPrivate(const std::string& folder) {
    ::umask(077);
    bool isOurs = !std::filesystem::exists(folder) || folder == homeFolder();
    std::filesystem::create_directories(folder);
    if (isOurs) std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
}

/// Two that write into one folder undo each other's work without a word. The system opens the lock when this process ends
/// or becomes another one.
void holdAlone(const std::string& storage, const char* lock) {
    int file = ::open((storage + "/" + lock).c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (file >= 0 && ::flock(file, LOCK_EX | LOCK_NB) && errno == EWOULDBLOCK)
        throw std::runtime_error("The game runs already with " + storage + ". --storage DIR is for another player");
}

/// A folder for one run, so that each begins as on a new device.
std::string freshFolder() {
    std::string pattern = std::string(std::getenv("TMPDIR") ? std::getenv("TMPDIR") : "/tmp") + "/murro-XXXXXX";
    if (!mkdtemp(pattern.data())) throw std::runtime_error("Can't make a folder for this run");
    return pattern;
}

Arguments read(int count, char** words) {
    Arguments arguments;
    arguments.options.shippedFiles = GFileSystem::getParent(words[0]) + "/shipped";
    for (int i = 1; i < count; ++i) {
        std::string word = words[i];
        auto value = [&]() -> std::string {
            if (++i >= count) throw std::invalid_argument(word + " needs a value");
            return words[i];
        };
        if (word == "--headless") {
            arguments.options.window.headless = true;
            while (i + 1 < count && words[i + 1][0] != '-') arguments.scripts.push_back(words[++i]);
        } else if (word == "--pictures") arguments.pictures = value();
        else if (word == "--storage") arguments.options.storage = value();
        else if (word == "--shipped") arguments.options.shippedFiles = value();
        else if (word == "--fullscreen") arguments.options.window.fullscreen = true;
        else if (word == "--server") arguments.server = value();
        else if (word == "--serve") arguments.serve = std::atoi(value().c_str());
        else if (word == "--log") arguments.log = true;
        else if (word == "--tester") arguments.isTester = true;
        else if (word == "--line") arguments.firstLine = std::atoi(value().c_str());
        else if (word == "--now") arguments.now = std::atoll(value().c_str());
        else if (word == "--forget") arguments.forgets = true;
        else if (word == "--help" || word == "-h") arguments.help = true;
        else if (word == "--size") {
            std::vector<std::string> sides = split(value(), "x");
            if (sides.size() != 2) throw std::invalid_argument("--size is written 1920x1080");
            arguments.options.window.width = std::atoi(sides[0].c_str());
            arguments.options.window.height = std::atoi(sides[1].c_str());
        } else throw std::invalid_argument("What is " + word + "?");
    }
    if (arguments.options.window.headless && arguments.scripts.empty() && !arguments.serve)
        throw std::invalid_argument("--headless needs a script");
    return arguments;
}

/// What the system does to an app in the background: not one more line of this process runs. A new one takes its place and
/// goes on with the script, on the same device.
[[noreturn]] void startAnew(const Arguments& arguments, const AppEnded& end) {
    int64_t now = Clock::utcMilliseconds() + int64_t(end.seconds * 1000);
    std::vector<std::string> words{"murro", "--headless"};
    auto script = std::find(arguments.scripts.begin(), arguments.scripts.end(), end.script);
    words.insert(words.end(), script, arguments.scripts.end());
    for (const std::string& word :
         {std::string("--line"), std::to_string(end.line + 1), std::string("--now"), std::to_string(now),
          std::string("--pictures"), arguments.pictures, std::string("--storage"), arguments.options.storage,
          std::string("--shipped"), arguments.options.shippedFiles})
        words.push_back(word);
    if (!arguments.server.empty()) words.insert(words.end(), {"--server", arguments.server});
    if (arguments.forgets) words.push_back("--forget");
    if (arguments.log) words.push_back("--log");
    if (arguments.isTester) words.push_back("--tester");
    std::vector<char*> list;
    for (std::string& word : words) list.push_back(word.data());
    list.push_back(nullptr);
    std::cout.flush();
    ::execv("/proc/self/exe", list.data());
    throw std::runtime_error("The program can't start anew");
}

void play(Arguments& arguments) {
    bool headless = arguments.options.window.headless, fresh = headless && arguments.options.storage.empty();
    arguments.forgets |= fresh;
    HostDevice::silent = headless;
    if (headless && !arguments.serve) { // what happens by chance happens in each run
        Clock::useSteps(arguments.now);
        Random::seed(uint64_t(arguments.now));
        if (fresh && arguments.server.empty()) arguments.options.device = md5Hex("desk"); // on a server of its own
    }
    if (arguments.options.storage.empty()) arguments.options.storage = fresh ? freshFolder() : homeFolder();
    if (!arguments.pictures.empty()) std::filesystem::create_directories(arguments.pictures); // for others to look at
    keepPrivate(arguments.options.storage);
    // a player may join the world that another process keeps in the same folder
    if (!arguments.serve) holdAlone(arguments.options.storage, "device.lock");
    if (arguments.server.empty()) holdAlone(arguments.options.storage, "server.lock");
    std::string players = arguments.options.storage + "/server", cdn = arguments.options.shippedFiles + "/../cdn";
    std::unique_ptr<LocalServer> world;
    if (arguments.server.empty()) world = std::make_unique<LocalServer>(players, cdn, arguments.serve.value_or(0));
    else LocalServer::join(arguments.server);
    if (world) world->getServer().keepsActions = headless;
    if (world && headless) { // scripts ask for it
        world->getServer().offerSkins(false);
        Cashier::offersPacks = false;
        if (fresh) world->getServer().setProfile("quests_f", "1,2,3,4,5,6,7,8,9,10,11,12,34,101,102,103,104,105");
        world->getServer().setProfile("play_bonus_active", "1"); // no daily presents
    }
    if (world && arguments.isTester) world->getServer().setProfile("access", "tester");
    if (arguments.serve) {
        std::cout << "Serving " << world->getListener().getAddress() << " until Enter is pressed\n";
        std::cin.get();
        world = nullptr;
        if (arguments.forgets) GFileSystem::deleteDirectory(arguments.options.storage);
        return;
    }
    CoreSession::install();
    Ref<HostApplication> application = make<HostApplication>(arguments.options);
    Ledger::follow();
    FloorLedger::follow();
    Ref<DeskNotifications> reminders = make<DeskNotifications>(!headless);
    StaticNativeExtension::instance().setPushNotificationExtension(make<HostNotifications>(reminders));
    IStoreModule::install(make<SimulatedStore>(arguments.options.storage));
    IFacebookSdk::install(make<DeskFacebook>(arguments.options.storage));
    AdvertisingIdentifierManager::install(make<DeskApple>(arguments.options.storage));
    DeskHuawei::install(arguments.options.storage);
    DeviceLibraries::get() = {.attribution = make<DeskAttribution>(),
                              .analytics = make<DeskAnalytics>(),
                              .advertising = make<SimulatedFilms>(),
                              .ironSourceWall = make<SimulatedIronSourceWall>(),
                              .tapjoy = make<SimulatedTapjoy>(),
                              .adQuality = make<DeskAdQuality>()};
    DeskSharing::install();
    Ref<ChatCloud> cloud = make<ChatCloud>(arguments.options.storage);
    if (!headless || !world) cloud->share(Config::GATEWAY_URL); // scripts talk to the members only
    Ref<TalkativeMembers> members = make<TalkativeMembers>(cloud.get());
    chat::CloudDatabase::install(cloud);
    application->start();
    if (headless) {
        Driver driver(*application, arguments.pictures);
        try {
            for (const std::string& script : arguments.scripts)
                driver.run(script, std::exchange(arguments.firstLine, 1));
        } catch (const AppEnded& end) {
            startAnew(arguments, end);
        }
    } else {
        application->run();
    }
    application->dispose();
    reminders->dispose();
    if (arguments.forgets) {
        GFileSystem::deleteDirectory(arguments.options.storage);
        if (headless) OtherDevice::forget();
    }
}

} // namespace

int main(int count, char** words) {
#ifdef __GLIBC__
    mallopt(M_ARENA_MAX, 1); // else each thread keeps what it has used once
#endif
    try {
        Arguments arguments = read(count, words);
        GDebug::console = [log = arguments.log](int priority, const std::string& line) {
            if (log || priority >= GDebug::ERROR) std::cerr << line << "\n";
        };
        if (arguments.help) std::cout << USAGE;
        else play(arguments);
        return 0;
    } catch (const std::invalid_argument& error) {
        std::cerr << error.what() << "\n" << USAGE;
        return 2;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
