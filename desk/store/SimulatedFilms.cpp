#include "desk/store/SimulatedFilms.h"
#include "desk/driver/Driver.h"
#include "engine/tween/GTween.h"
#include <cstdlib>
#include <stdexcept>

namespace {

std::string mood = "usual";
double delay = 0; // seconds

const bool worded = [] {
    Driver::addWord("films", [](Driver&, const Driver::Words& w) {
        mood = w.size() > 1 ? w[1] : "";
        delay = w.size() > 2 ? std::atof(w[2].c_str()) : 0;
        if (mood != "late" && mood != "gone" && mood != "fail" && mood != "usual")
            throw std::runtime_error("films are late, gone, fail or usual");
        FilmAds::hasFilms = mood != "gone";
    });
    return true;
}();

} // namespace

bool SimulatedFilms::isVideoAvailable() const { return FilmAds::isVideoAvailable(); }

void SimulatedFilms::showVideo(const std::string& placementName) {
    if (mood == "fail") onVideoShowFailSignal.dispatch("somebody else has bought this moment");
    else FilmAds::showVideo(placementName);
}

void SimulatedFilms::reward() {
    if (mood == "late") GTween::delay(delay, bind(this, [this] { FilmAds::reward(); }));
    else FilmAds::reward();
}
