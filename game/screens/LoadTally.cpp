#include "game/screens/LoadTally.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "game/media/assets/Asset.h"
#include <cmath>

LoadTally::Amounts LoadTally::getAmounts() {
    return {std::round(Clock::sinceStart() * 1000), double(Asset::bytes_cached), double(Asset::bytes_downloaded)};
}

std::string LoadTally::end() {
    Amounts now = getAmounts();
    auto write = [](const char* name, double amount, double& total, double unit) {
        auto cut = [unit](double value) { return formatNumber(std::trunc(value / unit * 100) / 100); };
        total += amount;
        return name + (":[" + cut(amount) + " / " + cut(total) + "] ");
    };
    constexpr double MEGABYTE = 1024 * 1024;
    return write("time", now.time - _began.time, _total.time, 1) +
           write("cache", now.cached - _began.cached, _total.cached, MEGABYTE) +
           write("dwnld", now.downloaded - _began.downloaded, _total.downloaded, MEGABYTE);
}
