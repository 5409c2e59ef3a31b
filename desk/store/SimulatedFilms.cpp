#include "desk/store/SimulatedFilms.h"
#include "desk/driver/Driver.h"
#include "desk/phone/Told.h"
#include "engine/files/GFileSystem.h"
#include "engine/tween/GTween.h"
#include "host/services/DeviceLibraries.h"
#include "host/video/VideoScreen.h"
#include <cstdlib>
#include <filesystem>
#include <map>
#include <stdexcept>

SimulatedFilms::SimulatedFilms()
    : _screen(make<VideoScreen>()), _film(GFileSystem::applicationDirectory + "/assets/advert.mp4") {}

void SimulatedFilms::setMood(Mood mood, double delay) {
    _mood = mood;
    _delay = delay;
    if (_isStarted) tell(&Listener::onRewardedVideoAvailabilityChanged, hasFilms());
}

/// A film goes with the game that has shown it.
void SimulatedFilms::setListener(Listener* listener) {
    _listener = listener;
    if (!listener) _screen->stop(false);
}

void SimulatedFilms::setUserId(const std::string& playerId) { Told::add("films user " + playerId); }
void SimulatedFilms::setSegment(const std::string& name) { Told::add("films segment " + name); }

void SimulatedFilms::init(const std::string&) {
    Told::add("films start");
    _isStarted = std::filesystem::exists(_film);
    tell(&Listener::onRewardedVideoAvailabilityChanged, hasFilms());
}

bool SimulatedFilms::isShowing() const { return _screen->isPlaying(); }

void SimulatedFilms::play(const std::string& adUnit, void (SimulatedFilms::*ended)()) {
    _screen->play(_film, true, 0, bind(this, ended));
    onImpression.dispatch({.adNetwork = "desk", .adUnit = adUnit, .instanceName = "advert", .revenue = 0.01});
}

void SimulatedFilms::onDispose() {
    _screen->dispose();
    IAdMediationSdk::onDispose();
}

// Films that pay

void SimulatedFilms::showRewardedVideo(const std::string& placement) {
    Error error{509, _mood == FAIL ? "somebody else has bought this moment" : "No ads to show"};
    if (!hasFilms() || _mood == FAIL || isShowing()) return tell(&Listener::onRewardedVideoAdShowFailed, &error);
    _placement = {placement, "film", 1};
    play("rewarded_video", &SimulatedFilms::rewardedVideoEnded);
    tell(&Listener::onRewardedVideoAdOpened);
    tell(&Listener::onRewardedVideoAdStarted);
    if (_mood == CLICK)
        GTween::delay(1, bind(this, [this] { tell(&Listener::onRewardedVideoAdClicked, &_placement); }));
}

void SimulatedFilms::rewardedVideoEnded() {
    if (_screen->wasSeenToItsEnd()) {
        tell(&Listener::onRewardedVideoAdEnded);
        reward(_placement, _mood == LATE ? _delay : 0);
    }
    tell(&Listener::onRewardedVideoAdClosed);
}

void SimulatedFilms::reward(const Placement& placement, double delay) {
    if (!delay && _listener) return tell(&Listener::onRewardedVideoAdRewarded, &placement);
    GTween::delay(delay, bind(this, [this, placement] { reward(placement, 0); }));
}

// Between two screens

void SimulatedFilms::loadInterstitial() {
    GTween::delay(0, bind(this, [this] {
                      _isInterstitialLoaded = hasFilms();
                      if (hasFilms()) tell(&Listener::onInterstitialAdReady);
                      else tell(&Listener::onInterstitialAdLoadFailed, Error{509, "No ads to show"});
                  }));
}

void SimulatedFilms::showInterstitial(const std::string&) {
    if (!isInterstitialReady() || isShowing())
        return tell(&Listener::onInterstitialAdShowFailed, Error{509, "No ads to show"});
    _isInterstitialLoaded = false;
    play("interstitial", &SimulatedFilms::interstitialEnded);
    tell(&Listener::onInterstitialAdOpened);
    tell(&Listener::onInterstitialAdShowSucceeded);
    if (_mood == CLICK) tell(&Listener::onInterstitialAdClicked);
}

void SimulatedFilms::interstitialEnded() { tell(&Listener::onInterstitialAdClosed); }

static const bool worded =
    (Driver::addWord("films",
                     [](Driver&, const Driver::Words& words) {
                         static const std::map<std::string, SimulatedFilms::Mood> MOODS = {
                             {"usual", SimulatedFilms::USUAL}, {"late", SimulatedFilms::LATE},
                             {"gone", SimulatedFilms::GONE},   {"fail", SimulatedFilms::FAIL},
                             {"click", SimulatedFilms::CLICK}, {"capped", SimulatedFilms::CAPPED}};
                         auto mood = words.size() > 1 ? MOODS.find(words[1]) : MOODS.end();
                         if (mood == MOODS.end())
                             throw std::runtime_error("films are late, gone, fail, click, capped or usual");
                         auto* films = dynamic_cast<SimulatedFilms*>(DeviceLibraries::get().advertising.get());
                         films->setMood(mood->second, words.size() > 2 ? std::atof(words[2].c_str()) : 0);
                     }),
     true);
