#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include <string>
#include <vector>

/// Makes one smooth percentage of the start-up's steps. Each step has a target that the value comes near while the step
/// runs, but never passes.
class LoadingProgressCounterManager : public AbstractGameObject {
public:
    static constexpr const char* LOGIN = "login";
    static constexpr const char* GENERATOR = "generator";
    static constexpr const char* PROGRESS_LOCA_DOWNLOAD = "loca_download";
    static constexpr const char* PROGRESS_LOADERS_ZIP = "loaders_zip";
    static constexpr const char* PROGRESS_LOADERS_LOAD = "loaders_load"; // and 1 to 5
    static constexpr const char* PROGRESS_LOADERS_PARSE = "loaders_parse";
    static constexpr const char* PROGRESS_GAME_INIT = "game_init"; // and 0 to 6
    static constexpr const char* PROGRESS_MINE_INIT = "mine_init";
    static constexpr const char* PROGRESS_MINE_LOAD = "mine_load"; // and 1 to 5
    static constexpr const char* PROGRESS_MINE_SOUNDS = "mine_sounds";
    static constexpr const char* PROGRESS_MINE_RENDER = "mine_render";
    static constexpr const char* PROGRESS_END = "end";

    void addProgress(const std::string& id, int targetPercentage);
    void setStep(const std::string& id); // it begins now, and the one before it is complete
    void update(double delta); // milliseconds
    /// Runs to 100 in half a second, then calls back.
    void finish(const Callback<>& callback);
    bool isActive() const { return _isActive; }
    double getProgressCurrentValue() const { return _progressCurrentValue; }

    GCallback2<double, const std::string&> onProgress; // the value and its step
    GCallback0 onProgressFinished;

    /// For the tween and the frame; refuses what is beyond the step's target.
    void setProgressCurrentValue(double value);

protected:
    void dispose_protected() override;

private:
    struct LoadingProgressStruct {
        std::string id;
        int percentage = 0;
    };
    const LoadingProgressStruct* getProgressObject(const std::string& id) const;
    void stop_finish();

    std::vector<LoadingProgressStruct> _progressObjects;
    std::string _currentStep; // "": none, or an unknown one
    int _currentTarget = 0;
    double _progressCurrentValue = 0, _prevPercentage = 0;
    bool _isActive = false, _finishing = false, _wasFinished = false;
};
