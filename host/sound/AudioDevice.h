#pragma once
#include "host/services/IAudioDevice.h"
#include <vector>

class AudioSource;

/// Plays through OpenAL. A machine without sound, or a silent run, takes part in everything but is not heard.
class AudioDevice : public IAudioDevice {
public:
    explicit AudioDevice(bool silent = false);
    void load(const std::string& path, const Loaded& loaded) override;
    Ref<IAudioSource> createSource(IAudioClip* clip) override;
    bool isHeard() const { return _context; }
    void update(); // once a frame: streamed sounds go on

protected:
    void onDispose() override;

private:
    void onFocusChanged(bool hasFocus);
    void* _device = nullptr;
    void* _context = nullptr;
    std::vector<WeakRef<AudioSource>> _streamed;
};
