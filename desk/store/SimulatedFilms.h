#pragma once
#include "host/ads/FilmAds.h"

/// An advertising network with the moods of real ones: `films late 3` tells a play-through's game only three seconds after
/// its end that a film was seen, `films gone` has none any more, `films fail` can't start it, `films usual` is well again.
class SimulatedFilms : public FilmAds {
public:
    bool isVideoAvailable() const override;
    void showVideo(const std::string& placementName) override;

protected:
    void reward() override;
};
