#include "desk/driver/OtherDevice.h"
#include "base/Clock.h"
#include "client/Config.h"
#include "desk/driver/Driver.h"
#include "desk/server/LocalServer.h"
#include "engine/files/GFileSystem.h"
#include <filesystem>
#include <fstream>
#include <spawn.h>
#include <stdexcept>
#include <sys/wait.h>
#include <unistd.h>

static std::string getFolder() {
    return std::filesystem::path(GFileSystem::storageDirectory + "/").parent_path().string() + "-tablet";
}

void OtherDevice::forget() { std::filesystem::remove_all(getFolder()); }

/// `;` stands between two lines.
static std::string writeScript(const Driver::Words& words) {
    std::filesystem::create_directories(getFolder());
    std::string file = getFolder() + "/elsewhere.txt";
    std::ofstream script(file);
    for (size_t i = 1; i < words.size(); ++i) script << (words[i] == ";" ? "\n" : words[i] + " ");
    return file;
}

static void playOn(const Driver& driver, const std::string& script) {
    std::string game = std::filesystem::read_symlink("/proc/self/exe");
    std::vector<std::string> words{game,
                                   "--headless",
                                   script,
                                   "--server",
                                   Config::GATEWAY_URL,
                                   "--storage",
                                   getFolder(),
                                   "--now",
                                   std::to_string(Clock::utcMilliseconds())};
    if (!driver.getPictures().empty()) words.insert(words.end(), {"--pictures", driver.getPictures()});
    std::vector<char*> list;
    for (std::string& word : words) list.push_back(word.data());
    list.push_back(nullptr);
    pid_t device = 0;
    int result = 1;
    if (posix_spawn(&device, game.c_str(), nullptr, nullptr, list.data(), environ) == 0) waitpid(device, &result, 0);
    if (result) throw std::runtime_error("The other device has failed");
}

/// `elsewhere` alone: he has begun on another device, and does nothing there.
static const bool worded = (Driver::addWord("elsewhere",
                                            [](Driver& driver, const Driver::Words& words) {
                                                if (words.size() > 1) return playOn(driver, writeScript(words));
                                                if (!LocalServer::instance())
                                                    throw std::runtime_error("The game's server runs elsewhere");
                                                LocalServer::instance()->getServer().playElsewhere();
                                            }),
                            true);
